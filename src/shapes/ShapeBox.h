#pragma once

#include "shapes/ShapeSprite.h"

// A filled rectangle that is no background.
class ShapeBox : public ShapeSprite {
public:
    ShapeBox(Rgb colour, double width, double height, double transparency = 1)
        : ShapeSprite(colour, width, height, transparency)
    {
    }
};
