#pragma once

#include <QtGlobal>

using Rgb = quint32; // 0xRRGGBB
using Argb = quint32; // 0xAARRGGBB

// What happens to each channel when an object is drawn: c * multiplier + offset (offset in 0..255).
struct ColourTransform {
    double red = 1;
    double green = 1;
    double blue = 1;
    double alpha = 1;
    double redOffset = 0;
    double greenOffset = 0;
    double blueOffset = 0;
    double alphaOffset = 0;

    bool operator==(const ColourTransform&) const = default;

    // Mixes every colour towards the tint: c * (1 - amount) + tint * amount; alpha is kept.
    static ColourTransform tint(Rgb colour, double amount = 1);
    // This transform applied after `inner`.
    ColourTransform over(const ColourTransform& inner) const;
    bool isIdentity() const { return *this == ColourTransform {}; }
    // The same for a single colour.
    Rgb apply(Rgb colour) const;
};
