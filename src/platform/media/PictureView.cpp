#include "platform/media/PictureView.h"

#include "platform/media/MediaLibrary.h"

namespace {
constexpr int largestSide = 4096;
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

void PictureView::setWanted(QSize size)
{
    const QSize possible = size.boundedTo({largestSide, largestSide});
    m_width = possible.width();
    m_height = possible.height();
    m_waits = false;
}

void PictureView::take(const LivePicture& picture)
{
    MediaLibrary* const library = MediaLibrary::load();
    if (!library || m_waits)
        return;
    const QSize wanted(m_width, m_height);
    QImage image(wanted.isEmpty() ? picture.size : wanted, QImage::Format_RGB32);
    library->paint(picture, image.size(), image.bits(), int(image.bytesPerLine()));
    m_waits = true;
    m_onImage(image, picture.size, this);
}
