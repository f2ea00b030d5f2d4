#pragma once

#include "sys/imageManager/ImageBitmapData.h"

// A shared picture in use. Whoever keeps this holds the picture; letting go gives it back, once.
class ImageUse {
public:
    ImageUse() = default;
    // Counts one more use of a picture, for instance of one from ImageManager::getImageFromCache().
    explicit ImageUse(const std::shared_ptr<ImageBitmapData>& bitmap);
    ImageUse(ImageUse&& other) noexcept = default;
    ImageUse& operator=(ImageUse&& other) noexcept;
    ~ImageUse();

    // False without a picture, and once the end of the session has freed it.
    explicit operator bool() const { return m_bitmap && !m_bitmap->isDisposed(); }
    const std::shared_ptr<ImageBitmapData>& bitmap() const { return m_bitmap; }
    void release();

private:
    std::shared_ptr<ImageBitmapData> m_bitmap {};
};
