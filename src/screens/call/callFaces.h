#pragma once

#include "platform/Colour.h"
#include "sys/assets/IconId.h"

#include <QSize>
#include <memory>

class ImageBitmapData;

// The buttons of the call screens: new bitmaps, for the buttons that show them.
namespace CallColour {
constexpr Rgb answer = 0x77C043;
constexpr Rgb answerEdge = 0x599230;
constexpr Rgb other = 0x93A2AE;
constexpr Rgb otherEdge = 0x6B7884;
constexpr Rgb hangUp = 0xCD3F43;
constexpr Rgb hangUpEdge = 0xA12D31;
constexpr Rgb ground = 0x222533; // behind a talk
}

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
