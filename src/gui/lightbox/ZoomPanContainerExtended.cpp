/*
 * Converts between view port and picture pixels, and moves the view port while the same part of
 * the picture stays in it.
 */
#include "gui/lightbox/ZoomPanContainerExtended.h"

QRectF ZoomPanContainerExtended::getViewportRectForImage() const
{
    return {
        (leftOffset - x()) / scaleX(), (topOffset - y()) / scaleX(), viewWidth() / scaleX(), viewHeight() / scaleX()};
}

void ZoomPanContainerExtended::moveViewport(const QRectF& box)
{
    // Read before the offsets change, because it is computed from them.
    const QRectF part = getViewportRectForImage();
    leftOffset = int(box.x());
    topOffset = int(box.y());
    if (getBitmapData()) {
        const double scale = box.width() / part.width();
        setScale(scale);
        setPosition(leftOffset - part.x() * scale, topOffset - part.y() * scale);
    }
    setViewportSize(box.width(), box.height());
}
