#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/dialogManager/DialogData.h"

class BitmapButton;
class Input;
class Picture;
class ScrollPanel;

// Asks for the payment password and a new one, since the server wants it changed. Reports 1 and both, or 0.
class ScreenChangePayPassDialog : public BaseScreen {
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
    std::shared_ptr<Input> addInput();
    std::shared_ptr<BitmapButton> addButton(const Callback<QString>& onTap);
    double drawContent(double width);
    double drawButtons(double y);
    double buttonsHeight() const;
    bool buttonsShareARow() const;
    bool isAcceptable() const;
    void onCancel();
    void onChange();

    DialogAnswer m_callback {};
    std::shared_ptr<Sprite> m_panel {};
    std::shared_ptr<Picture> m_title {};
    std::shared_ptr<ScrollPanel> m_content {};
    std::shared_ptr<Picture> m_message {};
    std::shared_ptr<Picture> m_rules[3] {};
    std::shared_ptr<Input> m_current {};
    std::shared_ptr<Input> m_new {};
    std::shared_ptr<Input> m_repeated {};
    std::shared_ptr<BitmapButton> m_cancel {};
    std::shared_ptr<BitmapButton> m_change {};
};
