#include "platform/PictureFile.h"

#include <QFile>
#include <QPainter>
#include <QSvgRenderer>

namespace {
std::shared_ptr<Pixels> drawSvg(QSvgRenderer& picture, QSize size)
{
    auto pixels = make<Pixels>(size.width(), size.height());
    QPainter painter(&pixels->edit());
    picture.render(&painter, QRectF(pixels->rect()));
    return pixels;
}
}

std::shared_ptr<Pixels> PictureFile::load(const QString& path)
{
    if (path.endsWith(QLatin1String(".svg"))) {
        QSvgRenderer picture(path);
        return picture.isValid() ? drawSvg(picture, picture.defaultSize()) : nullptr;
    }
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? Pixels::decode(file.readAll()) : nullptr;
}

std::shared_ptr<Pixels> PictureFile::draw(const QString& path, QSize box, bool covers)
{
    const auto mode = covers ? Qt::KeepAspectRatioByExpanding : Qt::KeepAspectRatio;
    if (path.endsWith(QLatin1String(".svg"))) {
        QSvgRenderer picture(path);
        if (!picture.isValid())
            return nullptr;
        return drawSvg(picture, picture.defaultSize().scaled(box, mode));
    }
    const auto own = load(path);
    if (!own)
        return nullptr;
    const QSize size = own->rect().size().scaled(box, mode).expandedTo({1, 1});
    auto pixels = make<Pixels>(size.width(), size.height());
    pixels->draw(
        *own, {.matrix = Matrix::scale(double(size.width()) / own->width(), double(size.height()) / own->height())});
    return pixels;
}
