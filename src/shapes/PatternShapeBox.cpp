/*
 * Tiles the bitmap over a rounded rectangle, and draws it anew whenever the bitmap or its scale is
 * set.
 */
#include "shapes/PatternShapeBox.h"

void PatternShapeBox::setBitmapData(const std::shared_ptr<Pixels>& bitmap)
{
    m_bitmap = bitmap;
    redraw();
}

void PatternShapeBox::setPatternScaleFactor(double factor)
{
    m_factor = factor;
    redraw();
}

void PatternShapeBox::redraw()
{
    graphics().clear();
    if (!m_bitmap)
        return;
    // ownSize is a mark and no factor: -1 must not reach the matrix, where it would mirror the
    // picture.
    const bool isScaled = m_factor != ownSize;
    const Matrix scale = isScaled ? Matrix::scale(m_factor, m_factor) : Matrix {};
    graphics().beginBitmapFill(m_bitmap, scale, true, isScaled);
    graphics().drawRoundRect(0, 0, width(), height(), radius());
    graphics().endFill();
}
