#pragma once

#include "gui/button/RoundedButton.h"

// A button below a dialog's content: red for the main answer, grey for the others.
class DialogButton : public RoundedButton {
public:
    DialogButton(const QString& caption, bool isMain);

protected:
    void construct() override;
};
