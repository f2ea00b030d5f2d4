#pragma once

#include "platform/Colour.h"

#include <array>

class Node;

// How bright a colour or a drawing looks, from 0 to 1.
class ColorUtils {
public:
    static std::array<int, 3> HexToRGB(Rgb colour);
    static double getColorBrightness(Rgb colour);
    // NaN when the object shows nothing.
    static double getAverageColorBrightness(const Node& object);
};
