/*
 * Draws the latest picture of a feed, which a PictureView on another thread has scaled and turned
 * beforehand. show() starts a view, and its pictures arrive in takePicture(), which in return
 * tells the view what size and turn the stage now wants. A new layout therefore shows in later
 * pictures; until then paint() stretches and turns back the one it has.
 */
#include "platform/LiveVideo.h"

#include "platform/Canvas.h"
#include "platform/Stage.h"
#include "platform/media/MediaThread.h"
#include "platform/media/PictureView.h"

#include <cmath>
#include <numbers>

namespace {
constexpr double nearly = 0.002;

// The right angles by which the map turns; 0 also for one that does something else.
int quartersOf(const Matrix& matrix)
{
    // A quarter turn has a = 0 and b = 1, which gives 1; the opposite turn gives -1, which becomes
    // 3 below. A mirrored map has a negative determinant and counts as 0.
    const double quarters = std::atan2(matrix.b, matrix.a) / std::numbers::pi * 2;
    const bool isPlain
        = matrix.a * matrix.d - matrix.b * matrix.c > 0 && std::abs(quarters - std::round(quarters)) < nearly;
    return isPlain ? (int(std::lround(quarters)) + 4) % 4 : 0;
}

// From a turned image to the box in which the picture stands upright.
Matrix turnBack(int quarters, QSizeF image, QSizeF box)
{
    // An odd number of quarters swaps the sides of the image. With 1 quarter, an image of 480 x
    // 640 and a box of 640 x 480, x and y are 1; the image's corner (480, 0) lands on (0, 0) and
    // its (0, 0) on (0, 480).
    const double x = box.width() / (quarters % 2 == 0 ? image.width() : image.height());
    const double y = box.height() / (quarters % 2 == 0 ? image.height() : image.width());
    const Matrix maps[] = {{x, 0, 0, y, 0, 0}, {0, -y, x, 0, 0, box.height()},
        {-x, 0, 0, -y, box.width(), box.height()}, {0, y, -x, 0, box.width(), 0}};
    return maps[quarters];
}

// Copying needs no more than a place.
Matrix onWholePixels(const Matrix& matrix)
{
    // Only a map that neither scales nor turns is rounded, such as from 10.4 to 10; others stay
    // exact.
    const bool isPlace = std::abs(matrix.a - 1) < nearly && std::abs(matrix.d - 1) < nearly
        && std::abs(matrix.b) < nearly && std::abs(matrix.c) < nearly;
    return isPlace ? Matrix::translation(std::round(matrix.tx), std::round(matrix.ty)) : matrix;
}
}

LiveVideo::LiveVideo(QSizeF box)
    : m_box(box)
{
}

LiveVideo::~LiveVideo() { show(nullptr); }

void LiveVideo::show(const std::shared_ptr<PictureFeed>& pictures)
{
    if (pictures == m_pictures)
        return;
    // The closure keeps the old view alive until it has stopped on its own thread. Emptying m_view
    // at once makes takePicture() refuse what that view still sends.
    if (m_view)
        MediaThread::pictures().run([view = std::exchange(m_view, nullptr)] { view->stop(); });
    m_pictures = pictures;
    m_shown.reset();
    m_pictureSize = {};
    change();
    if (!pictures)
        return;
    m_view = MediaThread::pictures().make<PictureView>(pictures);
    MediaThread::pictures().run(
        [view = m_view, onPicture = MediaThread::tell<&LiveVideo::takePicture>(this)] { view->start(onPicture); });
}

void LiveVideo::setBox(QSizeF box)
{
    if (box == std::exchange(m_box, box))
        return;
    change();
}

// Pictures come as large and as turned as they are drawn, so that a frame of the app only copies them.
void LiveVideo::takePicture(const ViewedPicture& picture, const PictureView* view)
{
    // A picture may have been under way when its view was replaced.
    if (view != m_view.get())
        return;
    m_pictureSize = picture.size;
    m_shown = make<Pixels>(picture.image);
    m_quarters = picture.quarters;
    const Matrix matrix = stageMatrix();
    // The lengths of the mapped axes give the size on the stage: a box 320 wide under a = 0, b = 2
    // asks for 640.
    m_view->setWanted({int(std::lround(std::hypot(matrix.a, matrix.b) * m_box.width())),
                          int(std::lround(std::hypot(matrix.c, matrix.d) * m_box.height()))},
        quartersOf(matrix));
    change();
}

void LiveVideo::paint(Canvas& canvas) const
{
    if (!m_shown || m_box.isEmpty())
        return;
    const Matrix own = canvas.matrix();
    // The image is first fitted to the box, then placed where the canvas stands. m_quarters came
    // with this very picture, so it is right even if the stage has turned since.
    canvas.setMatrix(onWholePixels(turnBack(m_quarters, m_shown->rect().size(), m_box).then(own)));
    canvas.drawPixels(*m_shown, false);
    canvas.setMatrix(own);
}

void LiveVideo::change()
{
    ++m_version;
    changed();
}
