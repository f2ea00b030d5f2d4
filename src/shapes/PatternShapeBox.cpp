#include "shapes/PatternShapeBox.h"

void PatternShapeBox::setBitmapData(const std::shared_ptr<Pixels>& bitmap)
{
    m_bitmap = bitmap;
    redraw();
}

void PatternShapeBox::redraw()
{
    graphics().clear();
    if (!m_bitmap)
        return;
    graphics().beginBitmapFill(m_bitmap, {}, true, false);
    graphics().drawRoundRect(0, 0, width(), height(), radius());
    graphics().endFill();
}
