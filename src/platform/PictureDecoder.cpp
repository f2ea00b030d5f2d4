#include "platform/PictureDecoder.h"

#include "platform/Background.h"
#include "platform/Pixels.h"

#include <QBuffer>
#include <QImageReader>
#include <QtEndian>

namespace {
constexpr qsizetype recordHead = 8;

// A subject of its own for each piece of work: they need not wait for each other.
QString nextSubject()
{
    static quint64 last = 0;
    return "PictureDecoder." + QString::number(++last);
}

QImage readPicture(const QByteArray& bytes)
{
    QBuffer buffer;
    buffer.setData(bytes);
    buffer.open(QIODevice::ReadOnly);
    const QByteArray format = QImageReader::imageFormat(&buffer);
    if (format != "jpeg" && format != "png" && format != "gif")
        return {};
    QImage image = QImageReader(&buffer, format).read();
    // The form that bitmaps have, or the app's thread would have to convert it.
    if (!image.isNull())
        image.convertTo(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    return image;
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
        nextSubject(), [bytes] { return readPicture(bytes); }, asPixels(std::move(answer)));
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
