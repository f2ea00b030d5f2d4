#pragma once

#include "platform/TextField.h"
#include "sys/theme/AppTheme.h"

// The plain text field that widgets and rows draw their texts with.
class UIFactory {
public:
    // One line high and empty; a size of -1 is 0.3 finger sizes.
    static std::shared_ptr<TextField> createTextField(
        int fontSize = -1, bool multiline = false, bool autosize = false, Rgb colour = AppTheme::BLACK);
    // As wide as its text. Sizes are in fingers.
    static std::shared_ptr<TextField> createLabel(double size, Rgb colour, const QString& text = {});
    // Wraps at the width that it is given, and is as high as it needs.
    static std::shared_ptr<TextField> createParagraph(double size, Rgb colour, Align align = Align::Center);
};
