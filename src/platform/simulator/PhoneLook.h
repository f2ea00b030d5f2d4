#pragma once

#include "platform/Colour.h"

#include <QString>
#include <memory>

class Sprite;
class TextField;

// How the phone's own views look.
class PhoneLook {
public:
    static constexpr Rgb ground = 0xF6F6F6;
    static constexpr Rgb edge = 0xB2B2B2;
    static constexpr Rgb accent = 0x007AFF;

    static double point(); // in pixels
    // What nothing may lie under, at the top and the bottom of a screen without a home button.
    static int cameraRoom();
    static int homeMarkRoom();
    static std::shared_ptr<TextField> makeText(const QString& text, Rgb colour);
    static void paintGround(Sprite& sprite, double width, double height);
};
