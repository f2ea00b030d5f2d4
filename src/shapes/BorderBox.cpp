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
    setRadius(m_firstCorner);
}

void BorderBox::redraw()
{
    const BoxDrawing box {.colour = m_border.colour, .width = width(), .height = height(), .corner = radius()};
    FastUtils::drawBorderBoxToGraphics(graphics(), box, m_border.thickness, m_border.inner);
    BoxDrawing inside = m_border.inner ? box.inset(m_border.thickness) : box;
    inside.colour = color();
    inside.alpha = transparency();
    FastUtils::addBox(graphics(), inside);
}
