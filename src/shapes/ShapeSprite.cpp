/*
 * Keeps the size, colour, corner and transparency of a shape and draws it again when they are set.
 * The setters of size and scale meet in setLogicalSize(), and each change ends in the virtual
 * redraw(), which derived shapes replace.
 */
#include "shapes/ShapeSprite.h"

#include "utils/FastUtils.h"

ShapeSprite::ShapeSprite(Rgb colour, double width, double height, double transparency)
    : m_colour(colour)
    , m_width(width)
    , m_height(height)
    , m_firstWidth(width)
    , m_firstHeight(height)
    , m_alpha(transparency)
{
}

void ShapeSprite::construct()
{
    Sprite::construct();
    // The first drawing waits for construct(), because a virtual call in the constructor would not
    // reach the derived shape.
    redraw();
}

void ShapeSprite::redraw()
{
    FastUtils::drawBoxToGraphics(
        graphics(), {.colour = m_colour, .width = m_width, .height = m_height, .corner = m_corner, .alpha = m_alpha});
}

void ShapeSprite::setLogicalSize(double width, double height)
{
    m_width = width;
    m_height = height;
    redraw();
}

void ShapeSprite::setWidth(double width)
{
    if (width != m_width)
        setLogicalSize(width, m_height);
}

void ShapeSprite::setHeight(double height)
{
    if (height != m_height)
        setLogicalSize(m_width, height);
}

// Scales do not add up: a shape made 100 wide and set to 0.5 and then 2 ends at 200. The height
// stays as it is.
void ShapeSprite::setScaleX(double scale) { setLogicalSize(m_firstWidth * scale, m_height); }

void ShapeSprite::setScaleY(double scale) { setLogicalSize(m_width, m_firstHeight * scale); }

void ShapeSprite::setColor(Rgb colour)
{
    if (colour == m_colour)
        return;
    m_colour = colour;
    redraw();
}

void ShapeSprite::setRadius(double corner)
{
    if (corner == m_corner)
        return;
    m_corner = corner;
    redraw();
}

void ShapeSprite::setTransparency(double alpha)
{
    m_alpha = alpha;
    redraw();
}
