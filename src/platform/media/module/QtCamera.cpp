/*
 * Opens a camera with Qt and hands each frame on as a YUV 4:2:0 picture that fits the ordered
 * size. open() picks the device, the constructor picks its format and starts it, and the sink then
 * calls take() for each frame. take() describes the mapped memory to the scaler, which makes a
 * copy that no longer depends on the frame.
 */
#include "platform/media/module/QtCamera.h"

#include <QCameraDevice>
#include <QImage>
#include <QMediaDevices>
#include <QVideoFrame>

extern "C" {
#include <libavutil/pixfmt.h>
}

#include <cmath>
#include <tuple>

namespace {
// Pairs each layout that Qt delivers with FFmpeg's name for the same bytes, so that the scaler
// reads frames in place. Frames of other kinds are dropped, except JPEG, which take() decodes.
constexpr std::pair<QVideoFrameFormat::PixelFormat, AVPixelFormat> kinds[] = {
    {QVideoFrameFormat::Format_YUV420P, AV_PIX_FMT_YUV420P},
    {QVideoFrameFormat::Format_YUV422P, AV_PIX_FMT_YUV422P},
    {QVideoFrameFormat::Format_YUYV, AV_PIX_FMT_YUYV422},
    {QVideoFrameFormat::Format_UYVY, AV_PIX_FMT_UYVY422},
    {QVideoFrameFormat::Format_NV12, AV_PIX_FMT_NV12},
    {QVideoFrameFormat::Format_NV21, AV_PIX_FMT_NV21},
    {QVideoFrameFormat::Format_BGRA8888, AV_PIX_FMT_BGRA},
    {QVideoFrameFormat::Format_BGRX8888, AV_PIX_FMT_BGR0},
};

// The size counts before the pace.
QCameraFormat nearest(const QCameraDevice& device, const MediaDevices::CameraOrder& order)
{
    // Tuples compare from the left and false sorts before true, so a format that is large enough
    // beats one that is not. For 640x480, 1280x720 gives (false, 614400) and wins over 320x240
    // with (true, 230400). The frame rate decides only between equal sizes.
    const auto distance = [&order](const QCameraFormat& format) {
        const QSize size = format.resolution();
        const bool tooSmall = size.width() < order.size.width() || size.height() < order.size.height();
        const int pixels = std::abs(size.width() * size.height() - order.size.width() * order.size.height());
        return std::tuple(tooSmall, pixels, std::abs(format.maxFrameRate() - float(order.framesPerSecond)));
    };
    const auto formats = device.videoFormats();
    const auto found = std::min_element(formats.begin(), formats.end(),
        [&distance](const QCameraFormat& a, const QCameraFormat& b) { return distance(a) < distance(b); });
    // A camera that lists no formats gives a null one, and the constructor then leaves its format
    // alone.
    return found == formats.end() ? QCameraFormat() : *found;
}
}

std::unique_ptr<QtCamera> QtCamera::open(
    const MediaDevices::CameraOrder& order, const MediaDevices::OnPicture& onPicture)
{
    const auto cameras = QMediaDevices::videoInputs();
    // An index outside the list falls back to the default camera, which is null when there is
    // none.
    const QCameraDevice device = cameras.value(order.index, QMediaDevices::defaultVideoInput());
    return device.isNull() ? nullptr : std::make_unique<QtCamera>(device, order, onPicture);
}

QtCamera::QtCamera(
    const QCameraDevice& device, const MediaDevices::CameraOrder& order, const MediaDevices::OnPicture& onPicture)
    : m_order(order)
    , m_onPicture(onPicture)
    , m_camera(device)
{
    const QCameraFormat format = nearest(device, order);
    if (!format.isNull())
        m_camera.setCameraFormat(format);
    m_session.setCamera(&m_camera);
    m_session.setVideoSink(&m_sink);
    QObject::connect(
        &m_sink, &QVideoSink::videoFrameChanged, &m_sink, [this](const QVideoFrame& frame) { take(frame); });
    // Started last, when session, sink and callback are in place to take the first frame.
    m_camera.start();
}

void QtCamera::take(QVideoFrame frame)
{
    if (!frame.map(QVideoFrame::ReadOnly))
        return;
    PictureScaler::Source source {.size = frame.size()};
    // Declared out here because source points into its pixels until fit() is done.
    QImage image;
    if (frame.pixelFormat() == QVideoFrameFormat::Format_Jpeg) {
        // Data that cannot be decoded gives an empty image, which the size test below drops.
        image = QImage::fromData(frame.bits(0), frame.mappedBytes(0)).convertToFormat(QImage::Format_RGB32);
        source = {.size = image.size(), .kind = AV_PIX_FMT_RGB32};
        source.planes[0] = image.constBits();
        source.strides[0] = int(image.bytesPerLine());
    } else {
        const auto kind = std::find_if(std::begin(kinds), std::end(kinds),
            [&frame](const auto& known) { return known.first == frame.pixelFormat(); });
        source.kind = kind == std::end(kinds) ? AV_PIX_FMT_NONE : kind->second;
        for (int i = 0; i < frame.planeCount(); ++i) {
            source.planes[std::size_t(i)] = frame.bits(i);
            source.strides[std::size_t(i)] = frame.bytesPerLine(i);
        }
    }
    if (source.kind != AV_PIX_FMT_NONE && !source.size.isEmpty())
        m_onPicture(m_scaler.fit(source, m_order.size));
    // Only now, since the planes of source point into the mapped memory while fit() reads them.
    frame.unmap();
}
