/*
 * Draws the box from its present colour, size, corner and transparency.
 */
#include "shapes/ShapeBox.h"

#include "utils/FastUtils.h"

void ShapeBox::redraw()
{
    FastUtils::drawBoxToGraphics(graphics(),
        {.colour = color(), .width = width(), .height = height(), .corner = radius(), .alpha = transparency()});
}
