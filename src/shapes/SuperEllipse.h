#pragma once

#include "platform/Graphics.h"
#include "platform/Pixels.h"

// What fills a shape: a colour, or a bitmap whose edge pixels go on beyond it.
struct ShapeFill {
    Rgb color = 0x000000;
    std::shared_ptr<Pixels> bitmap {};
    Matrix matrix {};
};

// A box whose corners are a little squarer than quarter circles: the shape of avatars and cards.
class SuperEllipse {
public:
    // Clears the drawing first. A radius of half the side makes one round outline; 0 leaves the corners sharp.
    static void draw(Graphics& graphics, const QRectF& box, double radius, const ShapeFill& fill);
};
