#pragma once

#include "screens/base/BaseScreen.h"

#include <QSize>
#include <vector>

class AttachScreenButton;
class ScrollPanel;

// A panel of the chat's keyboard with a button for each action, in rows of three. Without a connection they are pale
// and take no taps.
class ActionPanel : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void showRecent() override;
    void dispose() override;

protected:
    using Buttons = std::vector<std::shared_ptr<AttachScreenButton>>;

    void createView() override;
    void drawView() override;
    virtual Buttons createButtons() const = 0;
    void rebuildButtons();

private:
    void removeButtons();
    void layOutButtons();
    void appear();
    void updateAvailability();

    std::shared_ptr<ScrollPanel> m_panel {};
    Buttons m_buttons {};
    QSize m_laidOutFor {};
};
