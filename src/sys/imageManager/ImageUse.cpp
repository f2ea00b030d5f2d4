/*
 * Ties each counted use of a picture to one dispose(): a move hands the use over, and release()
 * empties the member first, so repeating it does nothing.
 */
#include "sys/imageManager/ImageUse.h"

ImageUse::ImageUse(const std::shared_ptr<ImageBitmapData>& bitmap)
    : m_bitmap(bitmap)
{
    if (bitmap)
        bitmap->incUseCount();
}

ImageUse& ImageUse::operator=(ImageUse&& other) noexcept
{
    if (this != &other) {
        release();
        m_bitmap = std::move(other.m_bitmap);
    }
    return *this;
}

ImageUse::~ImageUse() { release(); }

void ImageUse::release()
{
    if (const auto bitmap = std::exchange(m_bitmap, nullptr))
        bitmap->dispose();
}
