/*
 * Reads pictures and brings them to the size of a box. An SVG is rendered at its final size in
 * read(); any other picture is decoded at its own size there and scaled in finish(). read() deals
 * in QImage alone and may run on another thread, while the Pixels are made in finish(), on the
 * thread that asks for the result.
 */
#include "platform/PictureFile.h"

#include "platform/pictureFormat.h"

#include <QFile>
#include <QImageReader>
#include <QPainter>
#include <QSvgRenderer>
#include <future>

namespace {
bool isSvg(const QString& path) { return path.endsWith(QLatin1String(".svg")); }

// Where in the box the whole picture lies.
QRect placeOf(QSize own, QSize box, bool covers)
{
    // A picture of 200 by 100 in a box of 100 by 100 becomes 100 by 50 when it has to fit. When it
    // covers, it stays 200 by 100 and starts at x -50, which cuts both sides evenly. No side falls
    // below 1.
    const QSize size
        = own.scaled(box, covers ? Qt::KeepAspectRatioByExpanding : Qt::KeepAspectRatio).expandedTo({1, 1});
    return {{covers ? (box.width() - size.width()) / 2 : 0, 0}, size};
}

QImage drawSvg(QSvgRenderer& picture, QSize size, const QRectF& place)
{
    QImage image(size, QImage::Format_ARGB32_Premultiplied);
    // A new QImage holds whatever was in memory; the picture is painted over clear pixels.
    image.fill(0);
    QPainter painter(&image);
    picture.render(&painter, place);
    return image;
}

// What costs most, on any thread: an SVG as it is to be seen, or any other picture at its own size.
QImage read(const QString& path, std::optional<QSize> box = {}, bool covers = false)
{
    if (isSvg(path)) {
        QSvgRenderer picture(path);
        if (!picture.isValid())
            return {};
        const QRect place = placeOf(picture.defaultSize(), box.value_or(picture.defaultSize()), covers);
        // Covering needs a box; without one, the picture keeps its default size.
        return drawSvg(picture, covers ? *box : place.size(), place);
    }
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? QImageReader(&file, pictureFormat(file)).read() : QImage();
}

std::shared_ptr<Pixels> pixelsOf(QImage image) { return image.isNull() ? nullptr : make<Pixels>(std::move(image)); }

std::shared_ptr<Pixels> fit(const std::shared_ptr<Pixels>& own, QSize box, bool covers)
{
    const QRect place = placeOf(own->rect().size(), box, covers);
    const QSize shown = covers ? box : place.size();
    auto pixels = make<Pixels>(shown.width(), shown.height());
    const Matrix scale = Matrix::scale(double(place.width()) / own->width(), double(place.height()) / own->height());
    // The shift comes after the scale, as it is counted in pixels of the box.
    pixels->draw(*own, {.matrix = scale.then(Matrix::translation(place.x(), 0))});
    return pixels;
}

std::shared_ptr<Pixels> finish(const QString& path, QImage image, QSize box, bool covers)
{
    const auto own = pixelsOf(std::move(image));
    return own && !isSvg(path) ? fit(own, box, covers) : own;
}
}

std::shared_ptr<Pixels> PictureFile::load(const QString& path) { return pixelsOf(read(path)); }

std::shared_ptr<Pixels> PictureFile::draw(const QString& path, QSize box, bool covers)
{
    return finish(path, read(path, box, covers), box, covers);
}

std::function<std::shared_ptr<Pixels>()> PictureFile::begin(const QString& path, QSize box, bool covers)
{
    // Shared, because std::function must be copyable and a future is not.
    const auto image = std::make_shared<std::future<QImage>>(
        std::async(std::launch::async, [=] { return read(path, box, covers); }));
    // Waits if the reading is not done yet. A future gives its value once, so the returned
    // function may be called only once.
    return [=] { return finish(path, image->get(), box, covers); };
}
