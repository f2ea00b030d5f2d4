#include "platform/LiveVideo.h"

#include "platform/Canvas.h"
#include "platform/Stage.h"
#include "platform/media/MediaThread.h"
#include "platform/media/PictureView.h"

#include <QImage>

#include <cmath>

LiveVideo::LiveVideo(QSizeF box)
    : m_box(box)
{
}

LiveVideo::~LiveVideo() { show(nullptr); }

void LiveVideo::show(const std::shared_ptr<PictureFeed>& pictures)
{
    if (pictures == m_pictures)
        return;
    if (m_view)
        MediaThread::pictures().run([view = std::exchange(m_view, nullptr)] { view->stop(); });
    m_pictures = pictures;
    m_shown.reset();
    m_pictureSize = {};
    change();
    if (!pictures)
        return;
    m_view = std::make_shared<PictureView>(pictures);
    MediaThread::pictures().run(
        [view = m_view, onImage = MediaThread::tell<&LiveVideo::takeImage>(this)] { view->start(onImage); });
}

void LiveVideo::setBox(QSizeF box)
{
    if (box == std::exchange(m_box, box))
        return;
    change();
}

// Pictures come as large as they are drawn, so that a frame of the app only copies them.
void LiveVideo::takeImage(const QImage& image, const QSize& pictureSize, const PictureView* view)
{
    if (view != m_view.get())
        return;
    m_pictureSize = pictureSize;
    m_shown = make<Pixels>(image);
    const Matrix matrix = stageMatrix();
    m_view->setWanted({int(std::lround(std::hypot(matrix.a, matrix.b) * m_box.width())),
        int(std::lround(std::hypot(matrix.c, matrix.d) * m_box.height()))});
    change();
}

void LiveVideo::paint(Canvas& canvas) const
{
    if (!m_shown || m_box.isEmpty())
        return;
    const Matrix own = canvas.matrix();
    canvas.setMatrix(Matrix::scale(m_box.width() / m_shown->width(), m_box.height() / m_shown->height()).then(own));
    canvas.drawPixels(*m_shown, false);
    canvas.setMatrix(own);
}

void LiveVideo::change()
{
    ++m_version;
    changed();
}
