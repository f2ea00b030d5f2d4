#pragma once

#include "screens/dialogs/PopupDialogBase.h"

class OptionSwitcher;

// A dialog that the user may wish not to see again. Shown with an InfoDialogData, which hears his choice together with
// that wish.
class DismissibleDialog : public PopupDialogBase {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void onCloseButtonClick() override { answer(-1); }
    void answer(int id);

    void createSwitch(int width);
    const std::shared_ptr<OptionSwitcher>& doNotShowAgain() const { return m_switch; }
    static int switchHeight();

private:
    std::shared_ptr<OptionSwitcher> m_switch {};
};
