#pragma once

#include "platform/TextField.h"

// A text and how it looks in a bitmap. What draws it:
//
// TextUtils::createTextFieldData   for most texts; a transparent bitmap is cropped to its letters
// TextUtils::createTextFieldImage  a long text, in pieces
// UI::renderText                   keeps the empty space around the letters, so that texts side by side line up
// UI::render...                    with a shadow, on a box, between icons
//
// All of them lay the text out with TextUtils::layOut. So does who draws texts and icons into a bitmap of his own.
struct TextLook {
    QString text = QStringLiteral("");
    double width = 100;
    std::optional<double> height {}; // the text's own unless given; UI heeds it with AutoSize::None alone
    bool multiline = true;
    bool bold = false;
    Align align = Align::Center;
    AutoSize autoSize = AutoSize::Left; // Left: no wider than the text
    double fontSize = 26;
    bool wordWrap = false;
    Rgb textColor = 0x686868;
    Argb backgroundColor = 0xFFFFFF;
    bool isTransparent = false;
    bool isItalic = false;
    bool isUnderlined = false;
    bool isHtml = false;
    bool isPass = false; // shown as dots
    bool truncate = false; // a single line that is too long ends in "..."
    QString customFont {};
    QString customName {}; // ends the bitmap's debug name
};
