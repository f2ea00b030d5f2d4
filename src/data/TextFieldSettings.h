#pragma once

#include "platform/TextField.h"

// A label handed to whoever draws it.
struct TextFieldSettings {
    QString text = QStringLiteral("");
    Rgb color = 0;
    double size = 10;
    Align align = Align::Left;
};
