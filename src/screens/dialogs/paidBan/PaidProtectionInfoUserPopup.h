/*
 * Declares the popup as a BaseScreen whose nodes stay null until createView() has run.
 */
#pragma once

#include "platform/TextField.h"
#include "screens/base/BaseScreen.h"

// Forward declarations are enough here, since the members are shared pointers; the .cpp includes
// the full types.
class BitmapButton;
class CircleAvatar;
class Picture;
class ScrollPanel;

// How long somebody is still protected against paid bans. See PaidBan::showProtection().
class PaidProtectionInfoUserPopup : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void onBack() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    // Parent of the other nodes, except shield and description, which scroll inside m_panel.
    std::shared_ptr<Sprite> m_sheet {};
    std::shared_ptr<CircleAvatar> m_avatar {};
    std::shared_ptr<TextField> m_name {};
    std::shared_ptr<TextField> m_contact {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<Picture> m_shield {};
    std::shared_ptr<TextField> m_description {};
    std::shared_ptr<BitmapButton> m_ok {};
};
