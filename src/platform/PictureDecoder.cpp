#include "platform/PictureDecoder.h"

#include "platform/Background.h"
#include "platform/Pixels.h"
#include "platform/pictureFormat.h"

#include <QBuffer>
#include <QFile>
#include <QImageReader>
#include <QTransform>
#include <QtEndian>

namespace {
constexpr qsizetype recordHead = 8;
constexpr qint64 mostPixels = 32 * 1024 * 1024; // that the reader takes

// A subject of its own for each piece of work: they need not wait for each other.
QString nextSubject()
{
    static quint64 last = 0;
    return "PictureDecoder." + QString::number(++last);
}

// Degrees, clockwise.
int turnOf(QImageIOHandler::Transformations held)
{
    switch (held) {
    case QImageIOHandler::TransformationRotate90:
        return 90;
    case QImageIOHandler::TransformationRotate180:
        return 180;
    case QImageIOHandler::TransformationRotate270:
        return 270;
    default:
        return 0;
    }
}

// Cameras make pictures that are too large for memory; read smaller, they cost no more than others.
void shrinkToFit(QImageReader& reader)
{
    QSize size = reader.size();
    while (qint64(size.width()) * size.height() > mostPixels)
        size /= 2;
    if (size != reader.size())
        reader.setScaledSize(size);
}

QImage readPicture(QIODevice& device, bool isPhoto)
{
    if (!device.open(QIODevice::ReadOnly))
        return {};
    const QByteArray format = pictureFormat(device);
    if (format.isEmpty())
        return {};
    QImageReader reader(&device, format);
    if (isPhoto)
        shrinkToFit(reader);
    QImage image = reader.read();
    if (image.isNull())
        return {};
    // The form that bitmaps have, or the app's thread would have to convert it.
    image.convertTo(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    const int turn = isPhoto ? turnOf(reader.transformation()) : 0;
    return turn == 0 ? image : image.transformed(QTransform().rotate(turn));
}

QImage readBytes(QByteArray bytes)
{
    QBuffer buffer(&bytes);
    return readPicture(buffer, false);
}

QImage readPhoto(const QString& path)
{
    QFile file(path);
    return readPicture(file, true);
}

QByteArray writeRecord(const QImage& bitmap)
{
    const QImage image = bitmap.convertToFormat(QImage::Format_ARGB32);
    const qsizetype rowSize = qsizetype(image.width()) * 4;
    QByteArray record(recordHead + rowSize * image.height(), Qt::Uninitialized);
    char* to = record.data();
    qToBigEndian(quint32(image.width()), to);
    qToBigEndian(quint32(image.height()), to + 4);
    for (int y = 0; y < image.height(); ++y)
        qToBigEndian<quint32>(image.constScanLine(y), image.width(), to + recordHead + y * rowSize);
    return record;
}

QImage readRecord(const QByteArray& record, int longestSide)
{
    if (record.size() < recordHead)
        return {};
    const quint32 width = qFromBigEndian<quint32>(record.data());
    const quint32 height = qFromBigEndian<quint32>(record.data() + 4);
    if (width == 0 || height == 0 || std::max(width, height) > quint32(longestSide)
        || record.size() < recordHead + qsizetype(width) * height * 4)
        return {};
    QImage image(int(width), int(height), QImage::Format_ARGB32);
    for (int y = 0; y < image.height(); ++y)
        qFromBigEndian<quint32>(record.data() + recordHead + qsizetype(y) * width * 4, width, image.scanLine(y));
    return image.convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

auto asPixels(Answer<std::shared_ptr<Pixels>> answer)
{
    return [answer = std::move(answer)](
               QImage image) { answer(image.isNull() ? nullptr : make<Pixels>(std::move(image))); };
}
}

void PictureDecoder::decode(const QByteArray& bytes, Answer<std::shared_ptr<Pixels>> answer)
{
    Background::run(
        nextSubject(), [bytes] { return readBytes(bytes); }, asPixels(std::move(answer)));
}

void PictureDecoder::decodePhoto(const QString& path, Answer<std::shared_ptr<Pixels>> answer)
{
    Background::run(
        nextSubject(), [path] { return readPhoto(path); }, asPixels(std::move(answer)));
}

void PictureDecoder::toRecord(const Pixels& bitmap, Answer<QByteArray> answer)
{
    Background::run(
        nextSubject(), [image = bitmap.image()] { return writeRecord(image); }, std::move(answer));
}

void PictureDecoder::fromRecord(const QByteArray& record, int longestSide, Answer<std::shared_ptr<Pixels>> answer)
{
    Background::run(
        nextSubject(), [record, longestSide] { return readRecord(record, longestSide); }, asPixels(std::move(answer)));
}
