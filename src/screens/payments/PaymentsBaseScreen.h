#pragma once

#include "screens/base/BaseScreen.h"

class ScrollPanel;
class TopBarScreen;

// The base of the payments settings: a title bar, and below it what the user scrolls. Back leads to the screen that
// opened it, else to the payments. Each override of drawView() places its objects first and calls the base then.
class PaymentsBaseScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void onBack() override;

protected:
    void createView() override;
    void drawView() override;
    virtual QString title() const = 0;
    static int contentTop();

    std::shared_ptr<ScrollPanel> m_panel {};

private:
    void leave();

    std::shared_ptr<TopBarScreen> m_bar {};
};
