/*
 * Declares a screen of two parts, a top bar and a list, whose taps reach it through onItemTap, the
 * only method it adds to those of BaseScreen.
 */
#pragma once

#include "screens/base/BaseScreen.h"

class List;
class TopBarScreen;

// Everybody whom the user has invited.
class ReferralInvitesListScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    void onItemTap(const std::shared_ptr<Object>& record);

    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<List> m_list {};
};
