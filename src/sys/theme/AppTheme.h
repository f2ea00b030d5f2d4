#pragma once

#include "platform/Colour.h"

#include <QString>

// The colours of the app.
class AppTheme {
public:
    static constexpr Rgb SCREEN_BACKGROUND_COLOR = 0xFFFFFF;
    static constexpr Rgb SCREEN_BACKGROUND_COLOR_GREY = 0xF7F7F7;
    static constexpr Rgb RED_DARK = 0xA12D31;
    static constexpr Rgb RED_MEDIUM = 0xCD3F43; // the accent
    static constexpr Rgb RED_LIGHT = 0xF2CFD0;
    static constexpr Rgb GREY_DARK = 0x3B4452; // texts
    static constexpr Rgb GREY_MEDIUM = 0x93A2AE;
    static constexpr Rgb GREY_SEMI_LIGHT = 0xE6EAED;
    static constexpr Rgb GREY_LIGHT = 0xF7F7F7;
    static constexpr Rgb GREY_MEDIUM_LIGHT = 0xCCCCCC;
    static constexpr Rgb GREEN_DARK = 0x599230;
    static constexpr Rgb GREEN_MEDIUM = 0x77C043;
    static constexpr Rgb GREEN_LIGHT = 0x8ECA62;
    static constexpr Rgb WHITE = 0xFFFFFF;
    static constexpr Rgb BLACK = 0x000000;

    // The width of a button's corner ellipse, so twice the visible radius.
    static int BUTTON_CORNER_RADIUS();

    static constexpr Rgb colorPallete[24] = {
        0xC8CCCB, 0x924942, 0x927770, 0xE7BE7C, 0x925543, 0xB29881, //
        0x865863, 0xAC9993, 0x9C7862, 0x887F6E, 0x635C42, 0xBDB3A9, //
        0xC3AA58, 0xAD9265, 0x54778A, 0x9E9689, 0x4C706E, 0x868277, //
        0x9BB1BC, 0x7A9491, 0x8F9567, 0x697C80, 0x607661, 0x84A5B4, //
    };
    // An avatar's colour: the same text always gets the same one.
    static Rgb getColorFromPallete(const QString& text);
    // The next one.
    static Rgb getColorFromPallete();
    // Whether any character can stand in a letter avatar.
    static bool isLetterSupported(const QString& text);
};
