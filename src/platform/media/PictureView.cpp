/*
 * Paints live pictures into images of the wanted size, turns them and hands them to the app. One
 * image is under way at a time: pictures that come before setWanted() answers it are dropped.
 */
#include "platform/media/PictureView.h"

#include "platform/media/MediaLibrary.h"

namespace {
constexpr int largestSide = 4096;
constexpr int spare = 64;

// Whoever paints it may write a little past the end of a line.
QImage imageOf(QSize size)
{
    // Lines are rounded up to 64 bytes: 100 pixels need 400 and get 448.
    const int line = (size.width() * 4 + spare - 1) / spare * spare;
    auto* const bytes = new uchar[std::size_t(line) * std::size_t(size.height()) + spare];
    // The image frees the bytes itself when its last copy goes.
    return {bytes, size.width(), size.height(), line, QImage::Format_RGB32,
        [](void* all) { delete[] static_cast<uchar*>(all); }, bytes};
}
}

PictureView::PictureView(std::shared_ptr<PictureFeed> pictures)
    : m_pictures(std::move(pictures))
{
}

void PictureView::start(const OnImage& onImage)
{
    m_onImage = onImage;
    m_pictures->attach(this, [this](const LivePicture& picture) { take(picture); });
}

void PictureView::stop() { m_pictures->detach(this); }

void PictureView::setWanted(QSize size, int quarters)
{
    const QSize possible = size.boundedTo({largestSide, largestSide});
    m_width = possible.width();
    m_height = possible.height();
    m_quarters = quarters;
    // Comes last, so that the next picture already finds the new size and turn.
    m_waits = false;
}

void PictureView::take(const LivePicture& picture)
{
    MediaLibrary* const library = MediaLibrary::load();
    if (!library || m_waits)
        return;
    const QSize wanted(m_width, m_height);
    // Until a size is set, the picture's own is used.
    QImage image = imageOf(wanted.isEmpty() ? picture.size() : wanted);
    library->paint(picture, image.size(), image.bits(), int(image.bytesPerLine()));
    const int quarters = m_quarters;
    if (quarters != 0)
        image = image.transformed(QTransform().rotate(90 * quarters));
    // Set before the call, since the app's answer may come before the call returns and must not be
    // overwritten.
    m_waits = true;
    m_onImage({image, quarters, picture.size()}, this);
}
