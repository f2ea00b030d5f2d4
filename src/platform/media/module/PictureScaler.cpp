/*
 * Scales and converts pictures with libswscale. fit() makes a new YUV 4:2:0 picture that fits a
 * box, and paint() writes 32 bit pixels into the caller's memory. Both go through scale(), which
 * keeps one context for as long as sizes and kinds stay the same.
 */
#include "platform/media/module/PictureScaler.h"

extern "C" {
#include <libavutil/pixfmt.h>
#include <libswscale/swscale.h>
}

PictureScaler::~PictureScaler() { sws_freeContext(m_context); }

// The result only points into the picture, which must outlive its use.
PictureScaler::Source PictureScaler::sourceOf(const LivePicture& picture)
{
    Source source {.size = picture.size(), .kind = AV_PIX_FMT_YUV420P};
    for (int i = 0; i < 3; ++i) {
        source.planes[std::size_t(i)] = picture.plane(i);
        source.strides[std::size_t(i)] = picture.bytesPerLine(i);
    }
    return source;
}

LivePicture PictureScaler::fit(const Source& source, QSize box)
{
    // Bounding the box by the source prevents enlarging: 1920x1080 into 640x640 gives 640x360,
    // while 320x240 into 640x480 stays as it is.
    const QSize fitted = source.size.scaled(box.boundedTo(source.size), Qt::KeepAspectRatio);
    LivePicture picture(fitted.expandedTo({2, 2}));
    uchar* const planes[] = {picture.plane(0), picture.plane(1), picture.plane(2), nullptr};
    const int strides[] = {picture.bytesPerLine(0), picture.bytesPerLine(1), picture.bytesPerLine(2), 0};
    scale(source, picture.size(), AV_PIX_FMT_YUV420P, planes, strides);
    return picture;
}

void PictureScaler::paint(const Source& source, QSize size, uchar* to, int stride)
{
    uchar* const planes[] = {to, nullptr, nullptr, nullptr};
    const int strides[] = {stride, 0, 0, 0};
    scale(source, size, AV_PIX_FMT_RGB32, planes, strides);
}

void PictureScaler::scale(const Source& source, QSize size, int kind, uchar* const* planes, const int* strides)
{
    // This frees the old context when anything differs, so the result must replace the pointer.
    m_context = sws_getCachedContext(m_context, source.size.width(), source.size.height(), AVPixelFormat(source.kind),
        size.width(), size.height(), AVPixelFormat(kind), SWS_FAST_BILINEAR, nullptr, nullptr, nullptr);
    if (m_context)
        sws_scale(m_context, source.planes.data(), source.strides.data(), 0, source.size.height(), planes, strides);
}
