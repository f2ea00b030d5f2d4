/*
 * Draws a shared bitmap at its own size; a missing or freed one gives an empty box.
 */
#include "platform/Picture.h"

#include "platform/Canvas.h"
#include "platform/Pixels.h"

Picture::Picture(std::shared_ptr<Pixels> bitmap, bool smooth)
    : m_bitmap(std::move(bitmap))
    , m_smooth(smooth)
{
}

void Picture::setBitmap(const std::shared_ptr<Pixels>& bitmap)
{
    if (bitmap == m_bitmap)
        return;
    m_bitmap = bitmap;
    changed();
}

QRectF Picture::contentBox() const { return m_bitmap && !m_bitmap->isFree() ? QRectF(m_bitmap->rect()) : QRectF(); }

void Picture::paint(Canvas& canvas) const
{
    if (m_bitmap && !m_bitmap->isFree())
        canvas.drawPixels(*m_bitmap, m_smooth);
}

quint64 Picture::contentVersion() const
{
    // The id starts at bit 32, the version at bit 1, and smooth is bit 0: version 3 and smooth
    // give 7 in the lower half.
    return m_bitmap ? m_bitmap->objectId() << 32 ^ m_bitmap->version() << 1 ^ quint64(m_smooth) : 0;
}
