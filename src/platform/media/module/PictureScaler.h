#pragma once

#include "platform/media/MediaDevices.h"

#include <array>

struct SwsContext;

// Turns pictures of one size and kind into another.
class PictureScaler {
public:
    PictureScaler() = default;
    ~PictureScaler();
    PictureScaler(const PictureScaler&) = delete;
    PictureScaler& operator=(const PictureScaler&) = delete;

    struct Source {
        QSize size {};
        int kind = 0; // an AVPixelFormat
        std::array<const uchar*, 4> planes {};
        std::array<int, 4> strides {};
    };
    static Source sourceOf(const LivePicture& picture);

    // Into the box, with its proportions.
    LivePicture fit(const Source& source, QSize box);
    // 32 bits a pixel, without alpha; `to` has size.height() lines.
    void paint(const Source& source, QSize size, uchar* to, int stride);

private:
    void scale(const Source& source, QSize size, int kind, uchar* const* planes, const int* strides);

    SwsContext* m_context = nullptr;
};
