#pragma once

#include "platform/Object.h"
#include "sys/theme/AppTheme.h"

class ImageBitmapData;
class NotificationVO;

// The one bitmap into which every banner is drawn.
class BannerPlane : public Object {
public:
    static constexpr Rgb colour = AppTheme::RED_MEDIUM;
    static int height();

    const std::shared_ptr<ImageBitmapData>& draw(const NotificationVO& banner, int width);
    // For a banner that still leaves while the next one is drawn.
    std::shared_ptr<ImageBitmapData> copy() const;

private:
    void put(const std::shared_ptr<ImageBitmapData>& part, int x, int y);
    void drawIcon(const NotificationVO& banner, int y);
    void drawText(const NotificationVO& banner, int iconY);
    void drawCloseIcon();
    int closeIconX() const;

    std::shared_ptr<ImageBitmapData> m_picture {};
};
