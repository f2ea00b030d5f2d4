/*
 * Fills a shape with a slanted lower edge: at a height of 100 the left side reaches 100 and the
 * right 36. With a corner set it is a plain rounded rectangle.
 */
#include "shapes/BlikBox.h"

void BlikBox::redraw()
{
    constexpr double rightEdge = 0.36;
    Graphics& shape = graphics();
    shape.clear();
    shape.beginFill(color(), transparency());
    if (radius() == 0) {
        shape.moveTo(0, 0);
        shape.lineTo(width(), 0);
        shape.lineTo(width(), height() * rightEdge);
        shape.lineTo(0, height());
    } else {
        shape.drawRoundRect(0, 0, width(), height(), radius());
    }
    shape.endFill();
}
