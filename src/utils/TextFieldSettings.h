#pragma once

#include "platform/TextField.h"

// A label: its text and how it looks.
struct TextFieldSettings {
    QString text {};
    Rgb color = 0;
    double size = 10;
    Align align = Align::Left;
};
