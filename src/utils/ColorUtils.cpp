/*
 * Measures brightness in two ways: a single colour by a weighted root of its squared channels, a
 * drawing by the plain mean of its colour channels, taken from a histogram.
 */
#include "utils/ColorUtils.h"

#include "platform/Node.h"
#include "platform/Pixels.h"

#include <cmath>

std::array<int, 3> ColorUtils::HexToRGB(Rgb colour)
{
    return {int(colour >> 16 & 0xFF), int(colour >> 8 & 0xFF), int(colour & 0xFF)};
}

double ColorUtils::getColorBrightness(Rgb colour)
{
    const auto [red, green, blue] = HexToRGB(colour);
    // The weights add up to 1, so white gives 1; pure green gives √0.691, about 0.83, and pure
    // blue only about 0.26.
    return std::sqrt(0.241 * red * red + 0.691 * green * green + 0.068 * blue * blue) / 255;
}

double ColorUtils::getAverageColorBrightness(const Node& object)
{
    Pixels drawing(int(object.width()), int(object.height()));
    drawing.draw(object);
    const auto counts = drawing.histogram();
    std::array<double, 4> sums {};
    for (std::size_t channel = 0; channel < sums.size(); ++channel)
        for (std::size_t value = 0; value < counts[channel].size(); ++value)
            sums[channel] += double(value) * counts[channel][value];
    // The fourth channel's sum is the measure, so an opaque white drawing gives 1 whatever its
    // size. When nothing is shown, 0 / 0 gives the NaN.
    return (sums[0] + sums[1] + sums[2]) / (3 * sums[3]);
}
