#include "platform/media/module/PictureScaler.h"

extern "C" {
#include <libavutil/pixfmt.h>
#include <libswscale/swscale.h>
}

#include <algorithm>

PictureScaler::~PictureScaler() { sws_freeContext(m_context); }

PictureScaler::Source PictureScaler::sourceOf(const LivePicture& picture)
{
    const int width = picture.size.width();
    return {.size = picture.size,
        .kind = AV_PIX_FMT_YUV420P,
        .planes = {picture.plane(0), picture.plane(1), picture.plane(2)},
        .strides = {width, width / 2, width / 2}};
}

LivePicture PictureScaler::fit(const Source& source, QSize box)
{
    const QSize fitted = source.size.scaled(box.boundedTo(source.size), Qt::KeepAspectRatio);
    LivePicture picture;
    picture.size = {std::max(2, fitted.width() & ~1), std::max(2, fitted.height() & ~1)};
    picture.planes = QByteArray(picture.pixels() * 3 / 2, Qt::Uninitialized);
    const Source target = sourceOf(picture);
    uchar* const start = reinterpret_cast<uchar*>(picture.planes.data());
    uchar* const planes[] = {
        start, start + (target.planes[1] - target.planes[0]), start + (target.planes[2] - target.planes[0]), nullptr};
    scale(source, picture.size, target.kind, planes, target.strides.data());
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
    m_context = sws_getCachedContext(m_context, source.size.width(), source.size.height(), AVPixelFormat(source.kind),
        size.width(), size.height(), AVPixelFormat(kind), SWS_FAST_BILINEAR, nullptr, nullptr, nullptr);
    if (m_context)
        sws_scale(m_context, source.planes.data(), source.strides.data(), 0, source.size.height(), planes, strides);
}
