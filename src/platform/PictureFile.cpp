#include "platform/PictureFile.h"

#include <QFile>
#include <QPainter>
#include <QSvgRenderer>

namespace {
std::shared_ptr<Pixels> drawSvg(QSvgRenderer& picture, QSize size, const QRectF& place)
{
    auto pixels = make<Pixels>(size.width(), size.height());
    QPainter painter(&pixels->edit());
    picture.render(&painter, place);
    return pixels;
}
}

std::shared_ptr<Pixels> PictureFile::load(const QString& path)
{
    if (path.endsWith(QLatin1String(".svg"))) {
        QSvgRenderer picture(path);
        return picture.isValid() ? drawSvg(picture, picture.defaultSize(), QRectF({}, picture.defaultSize())) : nullptr;
    }
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? Pixels::decode(file.readAll()) : nullptr;
}

std::shared_ptr<Pixels> PictureFile::draw(const QString& path, QSize box, bool covers)
{
    const auto sizeOf = [&](QSize own) {
        return own.scaled(box, covers ? Qt::KeepAspectRatioByExpanding : Qt::KeepAspectRatio).expandedTo({1, 1});
    };
    const auto left = [&](QSize size) { return covers ? (box.width() - size.width()) / 2 : 0; };
    if (path.endsWith(QLatin1String(".svg"))) {
        QSvgRenderer picture(path);
        if (!picture.isValid())
            return nullptr;
        const QSize size = sizeOf(picture.defaultSize());
        return drawSvg(picture, covers ? box : size, QRectF({double(left(size)), 0}, size));
    }
    const auto own = load(path);
    if (!own)
        return nullptr;
    const QSize size = sizeOf(own->rect().size());
    const QSize shown = covers ? box : size;
    auto pixels = make<Pixels>(shown.width(), shown.height());
    const Matrix scale = Matrix::scale(double(size.width()) / own->width(), double(size.height()) / own->height());
    pixels->draw(*own, {.matrix = scale.then(Matrix::translation(left(size), 0))});
    return pixels;
}
