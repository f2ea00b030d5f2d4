#pragma once

#include "gui/lightbox/ZoomPanContainer.h"

// For cutting out: knows what part of the picture lies in the view port.
class ZoomPanContainerExtended : public ZoomPanContainer {
public:
    using ZoomPanContainer::ZoomPanContainer;

    void setAllowHide(bool allow) { m_allowHide = allow; }
    // In pixels of the picture.
    QRectF getViewportRectForImage() const;
    // The view port goes to another place, and shows the same part there.
    void moveViewport(const QRectF& box);
    // Ends the way back into the view port at once.
    void settle() { checkBounds(0); }

protected:
    bool allowThrowHide() const override { return m_allowHide; }

private:
    bool m_allowHide = true;
};
