#pragma once

#include "screens/dialogs/paidBan/PaidBanPopup.h"

class DDFieldButton;

// The signed-in user buys that nobody can put him in jail for some weeks. See PaidBan::buyProtection().
class PaidBuyProtectionUserPopup : public PaidBanPopup {
public:
    PaidBuyProtectionUserPopup();

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    int getWeeks() const;

protected:
    Price price() const override;
    int layOutPage(int width) override;
    void onNext() override;
    bool isWanted() const override; // he may have bought it on his other phone
    void closeUnwanted() override;

private:
    void onWeeksTap();
    void onWeeks(int weeks);

    std::shared_ptr<Sprite> m_info {};
    std::shared_ptr<TextField> m_weeksTitle {};
    std::shared_ptr<DDFieldButton> m_weeks {};
    std::shared_ptr<TextField> m_price {};
};
