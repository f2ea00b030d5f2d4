#pragma once

#include "sys/imageManager/ImageBitmapData.h"

// A view that hands out the bitmap it shows.
class IBitmapProvider {
public:
    virtual ~IBitmapProvider() = default;
    virtual std::shared_ptr<ImageBitmapData> getBitmapData() const = 0;
};
