#pragma once

#include "platform/Colour.h"
#include "sys/assets/IconId.h"
#include "sys/theme/AppTheme.h"

#include <QSize>
#include <memory>

class ImageBitmapData;

struct CallColour {
    static constexpr Rgb answer = AppTheme::GREEN_MEDIUM;
    static constexpr Rgb answerEdge = AppTheme::GREEN_DARK;
    static constexpr Rgb other = AppTheme::GREY_MEDIUM;
    static constexpr Rgb otherEdge = 0x6B7884;
    static constexpr Rgb hangUp = AppTheme::RED_MEDIUM;
    static constexpr Rgb hangUpEdge = AppTheme::RED_DARK;
    static constexpr Rgb ground = 0x222533; // behind a talk
};

// The buttons of the call screens: new bitmaps, for the buttons that show them.
struct WideFace {
    IconId icon = IconId::None;
    QSize size {};
    Rgb colour = 0;
    Rgb edge = 0; // shows along the bottom
    double iconPart = 0.5; // of the height
};
std::shared_ptr<ImageBitmapData> drawWideFace(const WideFace& look);
std::shared_ptr<ImageBitmapData> drawHangUpFace(QSize size);
// A white icon on a dark disc.
std::shared_ptr<ImageBitmapData> drawRoundFace(IconId icon, int side, double darkness = 0.35);
