/*
 * Holds colour constants fixed at compile time, written as red, green and blue bytes; a single one
 * carries alpha as well.
 */
#pragma once

#include "platform/Colour.h"

// The colours of widgets and screens that AppTheme does not have.
class MainColors {
public:
    static constexpr Rgb RED = 0xCD3F43;
    static constexpr Rgb RED_DARK = 0xA12D31;
    // The same value as RED_DARK, but a change to one does not reach the other.
    static constexpr Rgb RED_DARK_MORE = 0xA12D31;
    static constexpr Rgb RED_LIGHT = 0xDA2E22;
    static constexpr Rgb GREY = 0x93A2AE;
    static constexpr Rgb GREY_LIGHT2 = 0xBEC9CE;
    static constexpr Rgb GREY_LIGHT = 0xF7F7F7;
    // Alpha is the top byte: 0x44 of 0xFF, about 27 percent, over black.
    static constexpr Argb GREY_ALPHA = 0x44000000;
    static constexpr Rgb DARK_BLUE = 0x3E4756;
    static constexpr Rgb GREEN = 0x77C043;
    static constexpr Rgb GREEN_LIGHT = 0x88C927;
    static constexpr Rgb GREEN_MEDIUM = 0x83C324;
    static constexpr Rgb GREEN_DARK = 0x6FA61E;
    static constexpr Rgb WHITE = 0xFFFFFF;
    static constexpr Rgb PINK_DARK = 0x412A37;
    static constexpr Rgb YELLOW = 0xFF9C00;
    static constexpr Rgb YELLOW_LIGHT = 0xF39C12;
    // Equal to GREY.
    static constexpr Rgb BLUE_LIGHT = 0x93A2AE;
    static constexpr Rgb BLUE_MEDIUM = 0x707F90;
    static constexpr Rgb CHAT_COLOR_1 = 0xC4DEF1;
};
