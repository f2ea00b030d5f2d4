#pragma once

#include "screens/dialogs/PopupDialogBase.h"
#include "sys/dialogManager/DialogData.h"

class RoundedButton;
class ScrollPanel;
struct KeyEvent;

// The alert of the whole app: a title, a text that scrolls when it is long, and one to four buttons. Reports once:
// the number of the button from 1 on, or 0.
//
// Dialogs with inputs derive from it: they add them to `content` in recreateContent(), below the text, and report
// what was typed in fireCallbackFunctionWithValue().
class ScreenAlertDialog : public PopupDialogBase {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void onBack() override;

protected:
    enum ButtonsLayout {
        BUTTONS_NO_LAYOUT,
        BUTTONS_HORIZONTAL,
        BUTTONS_VERTICAL,
    };

    void createView() override;
    void onCloseButtonClick() override;

    // Takes the callback first, so that it is called once.
    virtual void fireCallbackFunctionWithValue(int value);
    // Reports and closes. Nothing but the report where the callback has replaced this dialog by the next one.
    void answer(int value);
    virtual void btn0Clicked() { answer(1); }
    virtual void btn1Clicked() { answer(2); }
    virtual void btn2Clicked() { answer(3); }
    virtual void btn3Clicked() { answer(4); }
    // Whether the Enter key of a desktop taps the first button. Never one that the user has to choose.
    virtual bool takesEnter() const { return buttons.size() == 1; }

    // The first button is there always, the others when they have a caption.
    virtual void createFirstButton();
    virtual void createThirdButton();
    virtual void createFourthButton();

    // --- Layout, in this order ---
    void drawView() override;
    virtual void resizeButtons(ButtonsLayout layout);
    virtual void updateButtonsAreaHeight();
    virtual void recreateContent(double padding);
    void addStrip(double y); // a little empty room at the end of the content
    double getMaxContentHeight() const override;
    virtual void updateContentHeight();
    virtual void updateScrollArea();
    virtual void repositionButtons();

    ButtonsLayout currentLayout = BUTTONS_NO_LAYOUT;
    std::shared_ptr<ScrollPanel> content {};
    DialogAnswer callback {};
    Callback<> onContentTap {};
    int btnsCount = 1;
    std::shared_ptr<RoundedButton> button0 {}; // the first and main one
    std::shared_ptr<RoundedButton> button1 {};
    std::vector<std::shared_ptr<RoundedButton>> buttons {}; // all, from the first on
    int paddingRight = 0;
    double buttonsPadding = 0; // between buttons
    double contentBottomPadding = 0; // between text and buttons
    double realContentHeight = 0; // of the text as shown
    double buttonsAreaHeight = 0;

private:
    std::shared_ptr<RoundedButton> addButton(const QString& caption, bool isMain, const Callback<QString>& onTap);
    std::shared_ptr<RoundedButton> addOtherButton(int index, const Callback<QString>& onTap);
    void createSecondButton();
    QString caption(int index) const; // null = no such button
    void onTimer();
    void onKey(KeyEvent& event);
    void onPanelTap(PointerEvent& event);
    void limitButtons();
    void drawButtons();
    void putButtonsInRow();
    void showFrame(bool hasTitle, bool hasButtons);
    void freeText();

    std::vector<std::shared_ptr<Picture>> m_text {};
    int m_heightInSight = 0; // of the text down to what is shown first; 0 = its beginning
};
