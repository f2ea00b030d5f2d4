/*
 * Calculates with colour transforms: makes tints, joins two transforms into one and applies one to
 * a colour.
 */
#include "platform/Colour.h"

#include <algorithm>

namespace {
// Clamping comes before rounding, so 255 becomes 255.5 and is cut to 255, never 256.
int channel(double value) { return int(std::clamp(value, 0.0, 255.0) + 0.5); }
}

ColourTransform ColourTransform::tint(Rgb colour, double amount)
{
    // White at 0.5 turns black into 0 * 0.5 + 127.5, which rounds to 128.
    const double rest = 1 - amount;
    return {
        .red = rest,
        .green = rest,
        .blue = rest,
        .redOffset = (colour >> 16 & 0xFF) * amount,
        .greenOffset = (colour >> 8 & 0xFF) * amount,
        .blueOffset = (colour & 0xFF) * amount,
    };
}

ColourTransform ColourTransform::over(const ColourTransform& inner) const
{
    // The inner offsets are multiplied too: an inner offset of 100 under an outer 0.5 adds 50.
    return {
        red * inner.red,
        green * inner.green,
        blue * inner.blue,
        alpha * inner.alpha,
        red * inner.redOffset + redOffset,
        green * inner.greenOffset + greenOffset,
        blue * inner.blueOffset + blueOffset,
        alpha * inner.alphaOffset + alphaOffset,
    };
}

Rgb ColourTransform::apply(Rgb colour) const
{
    return Rgb(channel((colour >> 16 & 0xFF) * red + redOffset)) << 16
        | Rgb(channel((colour >> 8 & 0xFF) * green + greenOffset)) << 8
        | Rgb(channel((colour & 0xFF) * blue + blueOffset));
}
