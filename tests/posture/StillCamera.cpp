/*
 * Feeds a camera view with a still grey picture, so that nothing in it moves by itself. camera()
 * hands out a View, whose timer sends the picture at the ordered rate. It is painted once, and the
 * sending ends with the View.
 */
#include "StillCamera.h"

#include <QTimer>

namespace {
// Light above on the left, so that each turn shows; without edges, which depend on how it was scaled.
LivePicture picture(QSize size)
{
    constexpr int darkest = 40;
    constexpr double range = 170;
    LivePicture picture(size);
    // Brightness falls from 210 at the upper left to 125 at the upper right and nearly 40 at the
    // lower right.
    for (int y = 0; y < picture.lines(0); ++y)
        for (int x = 0; x < picture.size().width(); ++x)
            picture.plane(0)[y * picture.bytesPerLine(0) + x]
                = uchar(darkest + range * (1 - 0.5 * x / picture.size().width() - 0.5 * y / picture.size().height()));
    for (const int colour : {1, 2})
        std::fill_n(picture.plane(colour), picture.bytesPerLine(colour) * picture.lines(colour), uchar(128));
    return picture;
}

class View : public MediaDevices::Input {
public:
    View(const MediaDevices::CameraOrder& order, const MediaDevices::OnPicture& onPicture)
    {
        QObject::connect(
            &m_timer, &QTimer::timeout, &m_timer, [seen = picture(order.size), onPicture] { onPicture(seen); });
        m_timer.start(1000 / order.framesPerSecond);
    }

private:
    QTimer m_timer {};
};
}

std::unique_ptr<MediaDevices::Input> StillCamera::camera(const CameraOrder& order, const OnPicture& onPicture)
{
    return std::make_unique<View>(order, onPicture);
}
