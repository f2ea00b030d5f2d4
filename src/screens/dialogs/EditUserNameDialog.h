#pragma once

#include "screens/dialogs/InputAlertDialog.h"

// Asks how somebody without a name is to be called.
class EditUserNameDialog : public InputAlertDialog {
protected:
    void createView() override;
};
