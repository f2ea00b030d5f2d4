#pragma once

#include "screens/dialogs/paidBan/PaidBanPopup.h"

class DDFieldButton;
class List;
class OptionSwitcher;

// Puts somebody in jail for some days: how long, and on the second page why. See PaidBan::paidBanUser().
class PaidBanUserPopup : public PaidBanPopup {
public:
    PaidBanUserPopup();

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    int getDays() const;

protected:
    Price price() const override;
    int layOutPage(int width) override;
    void layOutSecondPage(QSize size) override;
    bool canProceed() const override;
    void onNext() override;
    void showResult() override { finish(); }

private:
    QString total() const; // empty while the prices are not known
    void onDaysTap();
    void onDays(int days);
    void onIncognito(bool incognito);
    void showReasons();
    void onReasonTap(const std::shared_ptr<Object>& row);

    std::shared_ptr<TextField> m_title {};
    std::shared_ptr<TextField> m_daysTitle {};
    std::shared_ptr<DDFieldButton> m_days {};
    std::shared_ptr<OptionSwitcher> m_incognito {};
    std::shared_ptr<TextField> m_totalTitle {};
    std::shared_ptr<TextField> m_total {};
    std::shared_ptr<List> m_reasons {};
    int m_reason = 0; // 0 = not chosen
    bool m_isIncognito = false;
};
