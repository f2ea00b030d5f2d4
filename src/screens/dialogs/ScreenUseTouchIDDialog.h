#pragma once

#include "screens/dialogs/ScreenAlertDialog.h"

// Whether a finger is to unlock the payment password.
class ScreenUseTouchIDDialog : public ScreenAlertDialog {
protected:
    void recreateContent(double padding) override;
};
