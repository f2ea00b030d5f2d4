#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/dialogManager/DialogData.h"

class IconButton;
class Input;
class Picture;
class RoundedButton;
class ScrollPanel;
class StrenghtIndicator;

// Asks for the PIN that locks a chat: readable, since the partner must type the same. Reports 1 and the PIN, or 0.
class ScreenSetPinDialog : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void onBack() override; // the dialog is being closed, by whomever

protected:
    void createView() override;
    void drawView() override;

private:
    void drawPicture();
    int layOutContent();
    QString pin() const;
    void check();
    void onOk();

    DialogAnswer m_callback {};
    std::shared_ptr<Sprite> m_box {};
    std::shared_ptr<Picture> m_picture {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<Picture> m_title {};
    std::shared_ptr<Sprite> m_outline {};
    std::shared_ptr<Input> m_input {};
    std::shared_ptr<StrenghtIndicator> m_strength {};
    std::shared_ptr<Picture> m_hint {};
    std::shared_ptr<RoundedButton> m_ok {};
    std::shared_ptr<IconButton> m_close {};
};
