#pragma once

#include "gui/button/BitmapButton.h"
#include "gui/tabs/MainColors.h"
#include "platform/TextField.h"
#include "sys/theme/AppTheme.h"

// A text in a bubble with a border.
class BubbleButton : public BitmapButton {
public:
    struct Look {
        Rgb textColor = 0x0051CA;
        Rgb bgColor = AppTheme::WHITE;
        double bgOpacity = 0.1; // the fill is opaque all the same
        Rgb borderColor = 0x0051CA;
        double borderThickness = 1;
        Align textAlign = Align::Left;
    };
    // From the next text on.
    void setParams(const Look& look) { m_look = look; }
    void setText(const QString& text, int width);
    void setLine(const QString& text, int width); // a little smaller where it would break
    void fitTo(int width); // with the same text

private:
    QString m_text {};
    bool m_isLine = false;
    Look m_look {.bgColor = MainColors::CHAT_COLOR_1, .bgOpacity = 1, .borderThickness = 2};
};
