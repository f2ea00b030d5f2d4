#include "StillCamera.h"

#include <QTimer>

namespace {
constexpr int beat = 20; // milliseconds

// Light in its upper left quarter, so that each turn shows.
LivePicture picture(QSize size)
{
    LivePicture picture(size);
    for (int plane = 0; plane < 3; ++plane)
        for (int y = 0; y < picture.lines(plane); ++y) {
            uchar* const line = picture.plane(plane) + y * picture.bytesPerLine(plane);
            std::fill_n(line, picture.bytesPerLine(plane), plane == 0 ? 60 : 128);
            if (plane == 0 && y < picture.lines(0) / 2)
                std::fill_n(line, picture.size().width() / 2, 180);
        }
    return picture;
}

class View : public MediaDevices::Input {
public:
    View(QSize size, const MediaDevices::OnPicture& onPicture)
    {
        QObject::connect(&m_timer, &QTimer::timeout, &m_timer, [seen = picture(size), onPicture] { onPicture(seen); });
        m_timer.start(beat);
    }

private:
    QTimer m_timer {};
};
}

std::unique_ptr<MediaDevices::Input> StillCamera::camera(const CameraOrder& order, const OnPicture& onPicture)
{
    return std::make_unique<View>(order.size, onPicture);
}
