#pragma once

#include "screens/dialogs/InputAlertDialog.h"

// Asks for the mail address that something goes to. None at all is fine: the mail app asks again.
class SendEmailDialog : public InputAlertDialog {
protected:
    void createView() override;
    bool isReady() const override { return true; }
};
