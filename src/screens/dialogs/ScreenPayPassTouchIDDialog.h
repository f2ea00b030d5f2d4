#pragma once

#include "screens/dialogs/InputAlertDialog.h"

// Asks for the payment password that a finger is to unlock from now on.
class ScreenPayPassTouchIDDialog : public InputAlertDialog {
protected:
    void createView() override;
};
