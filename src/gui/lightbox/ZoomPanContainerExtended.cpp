#include "gui/lightbox/ZoomPanContainerExtended.h"

QRectF ZoomPanContainerExtended::getViewportRectForImage() const
{
    return {
        (leftOffset - x()) / scaleX(), (topOffset - y()) / scaleX(), viewWidth() / scaleX(), viewHeight() / scaleX()};
}
