#pragma once

#include "gui/button/OptionSwitcher.h"

// A settings row whose icon and label stand where the owner says, before create().
class OptionSwitcherCustomLayout : public OptionSwitcher {
public:
    int iconPosition = 0; // the icon's centre
    int textPosition = 0; // the label's start

protected:
    void updateViewPort() override;
};
