/*
 * Makes a camera feed and orders it to open on the picture thread. The constructor only prepares
 * the feed; construct() sends the order, and the answers come back through takeSize() and
 * takeCount().
 */
#include "platform/Camera.h"

#include "platform/Device.h"
#include "platform/media/CameraFeed.h"
#include "platform/media/MediaThread.h"

namespace {
constexpr int frontCamera = 1;
}

Camera::Camera(const Setting& setting)
    : m_setting(setting)
    , m_size(setting.size)
    , m_feed(MediaThread::pictures().make<CameraFeed>())
{
}

void Camera::construct()
{
    const MediaDevices::CameraOrder order {
        .index = m_setting.index, .size = m_setting.size, .framesPerSecond = m_setting.framesPerSecond, .turn = turn()};
    // The task holds its own share of the feed, so the feed is still there if the camera ends
    // before the task runs.
    MediaThread::pictures().run([feed = m_feed, order, onSize = MediaThread::tell<&Camera::takeSize>(this),
                                    onCount = MediaThread::tell<&Camera::takeCount>(this)] {
        onCount(MediaDevices::all().cameras());
        feed->open(order, onSize);
    });
}

std::shared_ptr<PictureFeed> Camera::pictures() const { return m_feed; }

void Camera::takeSize(QSize size)
{
    // The exchange stores the new size and hands back the old one, so onSize comes only when the
    // two differ.
    if (size == std::exchange(m_size, size))
        return;
    onSize();
}

// The sensors of phones lie on their side; those of front cameras on the other one on Android.
int Camera::turnOf(int index)
{
    const Device::Facts& facts = Device::facts();
    if (!facts.isPhone)
        return 0;
    return facts.manufacturer.startsWith(QLatin1String("Android")) && index == frontCamera ? -90 : 90;
}
