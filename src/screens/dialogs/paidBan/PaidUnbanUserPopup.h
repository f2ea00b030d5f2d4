#pragma once

#include "screens/dialogs/paidBan/PaidBanPopup.h"

class UserBanRavloVO;

// Buys somebody out of jail: why he is there, who has paid for it, and what his freedom costs. See
// PaidBan::paidUnbanUser().
class PaidUnbanUserPopup : public PaidBanPopup {
public:
    PaidUnbanUserPopup();

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void dispose() override;

protected:
    Price price() const override;
    int layOutPage(int width) override;
    void onNext() override;
    bool isWanted() const override; // he may be free before anybody has paid
    void onBanUpdated(const QString& uid) override;

private:
    qint64 timeLeft() const; // milliseconds
    int drawBan(int width);

    // While the full record is awaited, a thin bar runs along the bottom of the grey area.
    void growBar();
    void shrinkBar();
    void onBarGrows(double part);
    void onBarShrinks(double part);

    std::shared_ptr<UserBanRavloVO> m_ban {};
    std::shared_ptr<Sprite> m_info {};
    std::shared_ptr<Sprite> m_bar {};
    std::shared_ptr<TextField> m_expiry {};
    std::shared_ptr<TextField> m_price {};
};
