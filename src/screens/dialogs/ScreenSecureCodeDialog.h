#pragma once

#include "screens/dialogs/InputAlertDialog.h"

// Asks for the code that protects a money transfer.
class ScreenSecureCodeDialog : public InputAlertDialog {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;

protected:
    void recreateContent(double padding) override;
};
