#pragma once

#include "screens/payments/PaymentsBaseScreen.h"
#include "sys/payments/PayReadiness.h"

class GroupListComponent;
class IconButton;
class LimitWithoutSetting;
class Preloader;
struct VOItemGL;

// Payments without the payment password: the switch, and their limits. Can be the first payments screen of a run, and
// then loads the account itself.
class PaymentsSettingsOneClickScreen : public PaymentsBaseScreen {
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
    void load();
    void onReadiness(PayReadiness::State state);
    void buildParts();

    void onSwitch(const VOItemGL& row);
    void onTerms(int button);
    void send(bool enabled);
    void show(bool enabled);
    void followSetting();

    std::shared_ptr<PayReadiness> m_readiness {};
    std::shared_ptr<GroupListComponent> m_switch {}; // null until account and limits are there
    std::shared_ptr<LimitWithoutSetting> m_limits {};
    std::shared_ptr<Preloader> m_spinner {};
    std::shared_ptr<IconButton> m_retry {};
};
