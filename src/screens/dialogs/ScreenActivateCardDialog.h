#pragma once

#include "screens/dialogs/InputAlertDialog.h"

// Asks for the digits of a new prepaid card that its masked number hides.
class ScreenActivateCardDialog : public InputAlertDialog {
protected:
    void createView() override;
    void recreateFooter(double y) override { addStrip(y); }
};
