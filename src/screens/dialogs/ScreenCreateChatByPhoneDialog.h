#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/dialogManager/DialogData.h"

class DialogButton;
class Input;
class Picture;
class ScrollPanel;

// Asks for the phone number of somebody to talk with. Reports 1 and the number as it was typed, or nothing.
class ScreenCreateChatByPhoneDialog : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void onBack() override {} // the dialog is being closed, by whomever

protected:
    void createView() override;
    void drawView() override;

private:
    int layOutContent(int width);
    void drawBox(int width, int height, int bandHeight);
    void check();
    void onOk();

    DialogAnswer m_callback {};
    std::shared_ptr<Sprite> m_box {};
    std::shared_ptr<Picture> m_title {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<Picture> m_text {};
    std::shared_ptr<Input> m_input {};
    std::shared_ptr<DialogButton> m_cancel {};
    std::shared_ptr<DialogButton> m_ok {};
};
