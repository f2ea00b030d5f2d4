#pragma once

#include "screens/keyboardScreens/attachScreen/ActionPanel.h"

// What can be attached in the open chat. Shown with an AttachScreenData.
class AttachScreen : public ActionPanel {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    // The chat is there, allows payments, or does not any more.
    void initButtons(bool showPayButtons = true);

protected:
    Buttons createButtons() const override;

private:
    bool m_showsPayButtons = true;
    bool m_sellsPictures = false;
};
