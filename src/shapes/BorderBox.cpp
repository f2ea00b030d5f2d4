/*
 * Draws the border first and adds the fill to the same graphics. Each setter of the border stores
 * its value and redraws at once, even if nothing has changed.
 */
#include "shapes/BorderBox.h"

#include "utils/FastUtils.h"

BorderBox::BorderBox(Rgb colour, const Border& border, double width, double height, double corner)
    : Box(colour, width, height)
    , m_border(border)
    , m_firstCorner(corner)
{
}

void BorderBox::construct()
{
    Box::construct();
    setChildrenTakePointer(false);
    // Box takes no corner when it is made, so the corner waits in m_firstCorner until now.
    setRadius(m_firstCorner);
}

void BorderBox::setThickness(double thickness)
{
    m_border.thickness = thickness;
    redraw();
}

void BorderBox::setBorderColor(Rgb colour)
{
    m_border.colour = colour;
    redraw();
}

void BorderBox::setBorderTransparency(double alpha)
{
    m_borderAlpha = alpha;
    redraw();
}

void BorderBox::redraw()
{
    const BoxDrawing box {
        .colour = m_border.colour, .width = width(), .height = height(), .corner = radius(), .alpha = m_borderAlpha};
    FastUtils::drawBorderBoxToGraphics(graphics(), box, m_border.thickness, m_border.inner);
    // An inner border takes its thickness from the fill; with an outer one the fill keeps the
    // whole size.
    BoxDrawing inside = m_border.inner ? box.inset(m_border.thickness) : box;
    inside.colour = color();
    inside.alpha = transparency();
    FastUtils::addBox(graphics(), inside);
}
