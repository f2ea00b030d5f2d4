#pragma once

#include "screens/keyboardScreens/attachScreen/ActionPanel.h"

// The gifts: five with a fixed value, and one of the user's choice.
class AttachGiftScreen : public ActionPanel {
protected:
    Buttons createButtons() const override;
};
