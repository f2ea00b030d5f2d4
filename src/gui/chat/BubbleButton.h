#pragma once

#include "gui/button/BitmapButton.h"
#include "platform/TextField.h"

// A text in a bubble with a border.
class BubbleButton : public BitmapButton {
public:
    struct Look {
        Rgb textColor = 0x0051CA;
        Rgb bgColor = 0xFFFFFF;
        double bgOpacity = 0.1; // the fill is opaque all the same
        Rgb borderColor = 0x0051CA;
        double borderThickness = 1;
        Align textAlign = Align::Left;
    };
    // From the next text on.
    void setParams(const Look& look) { m_look = look; }
    void setText(const QString& text, int width);

private:
    Look m_look {.bgColor = 0xC4DEF1, .bgOpacity = 1, .borderThickness = 2};
};
