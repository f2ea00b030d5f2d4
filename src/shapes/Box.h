#pragma once

#include "shapes/ShapeSprite.h"

// A filled rectangle. What is one, or derives from it, counts as a background when it is tapped.
class Box : public ShapeSprite {
public:
    Box(Rgb colour, double width, double height, double transparency = 1)
        : ShapeSprite(colour, width, height, transparency)
    {
    }
};
