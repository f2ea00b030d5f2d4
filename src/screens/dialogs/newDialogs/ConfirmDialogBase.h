#pragma once

#include "screens/dialogs/newDialogs/DialogBaseScreen.h"

class DialogButton;

// A newer dialog with two buttons below its content: "Cancel" and "OK", unless it calls them otherwise.
class ConfirmDialogBase : public DialogBaseScreen {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    int calculateBGHeight() const override;
    int getMaxContentHeight() const override;

    virtual void onOkTap() = 0;
    virtual void onCancelTap() { onCloseTap(); }
    void setCaptions(const QString& cancel, const QString& ok);
    // At any time; what can't be tapped is pale.
    void enableButtons(bool ok, bool cancel = true);

private:
    void applyButtons();
    void drawButtons(int width);
    int buttonsHeight() const; // with the space around them

    std::shared_ptr<DialogButton> m_cancel {};
    std::shared_ptr<DialogButton> m_ok {};
    bool m_canCancel = true;
    bool m_canConfirm = true;
    bool m_isStacked = false; // long captions need the whole width
};
