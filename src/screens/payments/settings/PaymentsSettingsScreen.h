#pragma once

#include "screens/payments/PaymentsBaseScreen.h"

#include <array>

class BitmapButton;
class GroupListComponent;
struct VOItemGL;

// The menu of the payments settings, with the switch that unlocks the password by fingerprint, and the way out of the
// payments.
class PaymentsSettingsScreen : public PaymentsBaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    QString title() const override;

private:
    void onRow(const VOItemGL& row);
    void openPage(const QString& id) const;

    void setUnlock(bool on);
    void showUnlock();
    void askForPassword();
    void onTouchPassword(int button, const QString& password);

    void onLogoutTap();
    void drawLogout();

    std::array<std::shared_ptr<GroupListComponent>, 3> m_groups {};
    std::shared_ptr<BitmapButton> m_logout {};
    std::shared_ptr<Sprite> m_pattern {};
    QSize m_patternSize {};
};
