/*
 * Draws the box from its present colour, size, corner and transparency.
 */
#include "shapes/Box.h"

#include "utils/FastUtils.h"

void Box::redraw()
{
    FastUtils::drawBoxToGraphics(graphics(),
        {.colour = color(), .width = width(), .height = height(), .corner = radius(), .alpha = transparency()});
}
