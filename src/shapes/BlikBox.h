#pragma once

#include "shapes/ShapeSprite.h"

// The slanted highlight on a card's face.
class BlikBox : public ShapeSprite {
public:
    BlikBox(Rgb colour, double width, double height, double transparency = 1)
        : ShapeSprite(colour, width, height, transparency)
    {
    }

protected:
    void redraw() override;
};
