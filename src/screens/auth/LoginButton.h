#pragma once

#include "gui/button/BitmapButton.h"

// The login's red buttons.
class LoginButton : public BitmapButton {
public:
    void setText(const QString& text, int width);
};
