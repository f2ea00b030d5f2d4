/*
 * Draws the whole box in the side's colour and the face over it, shorter by the side: a height of
 * 40 with a side of 4 gives a face of 36.
 */
#include "shapes/Box3D.h"

#include "utils/FastUtils.h"

void Box3D::setSideColor(Rgb colour)
{
    if (colour == m_sideColour)
        return;
    m_sideColour = colour;
    redraw();
}

void Box3D::setSideHeight(uint height)
{
    if (height == m_sideHeight)
        return;
    m_sideHeight = height;
    redraw();
}

void Box3D::setAllowRedraw(bool allow)
{
    m_allowRedraw = allow;
    // Allowing it draws all that was set meanwhile; forbidding it leaves the last drawing in
    // place.
    redraw();
}

void Box3D::redraw()
{
    if (!m_allowRedraw)
        return;
    BoxDrawing box {
        .colour = m_sideColour, .width = width(), .height = height(), .corner = radius(), .alpha = transparency()};
    FastUtils::drawBoxToGraphics(graphics(), box);
    box.colour = color();
    box.height -= m_sideHeight;
    FastUtils::addBox(graphics(), box);
}
