#include "platform/PictureDecoder.h"

#include "platform/Background.h"
#include "platform/PictureParts.h"
#include "platform/Pixels.h"
#include "platform/pictureFormat.h"

#include <QFile>
#include <QImageReader>
#include <QLoggingCategory>
#include <QTransform>
#include <QtEndian>

#include <algorithm>
#include <ctime>
#include <mutex>

namespace {
constexpr qsizetype recordHead = 8;
constexpr qint64 mostPixels = 32 * 1024 * 1024; // that the reader takes
constexpr qint64 mostWholePixels = mostPixels / 2;
constexpr int mostMegabytes = mostPixels * 4 / 1024 / 1024; // newer releases of Qt allow more
constexpr int mostScans = 100; // cameras and programs write about ten
constexpr qint64 longestWork = 3000; // milliseconds; the largest honest picture takes a sixth of it
constexpr qint64 longestPiece = 256; // bytes of a JPEG; on a few thousand its decoder may work for a minute

// What else the machine does must not count.
qint64 threadMilliseconds()
{
    timespec time {};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return qint64(time.tv_sec) * 1000 + time.tv_nsec / 1'000'000;
}

// A file that ends once its decoder has worked for too long or for nobody. Of a QBuffer a decoder may take all at once.
class TimedFile : public QIODevice {
public:
    TimedFile(const QByteArray& bytes, const QByteArray& format, const PictureWish& wish)
        : m_bytes(bytes)
        , m_longestPiece(format == "jpeg" ? longestPiece : bytes.size()) // others take no less than they ask for
        , m_isOver(wish.isOver)
    {
        open(ReadOnly | Unbuffered);
    }
    bool isLate() const { return m_isLate; }

    qint64 size() const override { return m_bytes.size(); }
    bool seek(qint64 position) override
    {
        m_position = position;
        return QIODevice::seek(position);
    }

protected:
    qint64 readData(char* to, qint64 most) override
    {
        m_isLate = m_isLate || (m_isOver && *m_isOver) || threadMilliseconds() - m_start > longestWork;
        if (m_isLate)
            return -1;
        const qint64 count = std::clamp<qint64>(size() - m_position, 0, std::min(most, m_longestPiece));
        std::copy_n(m_bytes.constData() + m_position, count, to);
        m_position += count;
        return count;
    }
    qint64 writeData(const char*, qint64) override { return -1; }

private:
    QByteArray m_bytes;
    qint64 m_longestPiece;
    std::shared_ptr<const std::atomic<bool>> m_isOver;
    qint64 m_position = 0;
    qint64 m_start = threadMilliseconds();
    bool m_isLate = false;
};

qint64 pixelsIn(QSize size) { return qint64(size.width()) * size.height(); }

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
    while (pixelsIn(size) > mostPixels)
        size /= 2;
    if (size != reader.size())
        reader.setScaledSize(size);
}

// A small file may hold a million mistakes, and Qt logs each one.
void limitReaders()
{
    static const bool once = [] {
        QImageReader::setAllocationLimit(mostMegabytes);
        QLoggingCategory::setFilterRules(QStringLiteral("qt.gui.imageio*=false"));
        return true;
    }();
    Q_UNUSED(once);
}

QImage read(QImageReader& reader)
{
    QImage image = reader.read();
    // The form that bitmaps have, or the app's thread would have to convert it.
    if (!image.isNull())
        image.convertTo(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    return image;
}

QSize fitted(QSize size, int longestSide)
{
    if (pixelsIn(size) > mostWholePixels)
        size /= 2;
    if (std::max(size.width(), size.height()) > longestSide)
        size.scale(longestSide, longestSide, Qt::KeepAspectRatio);
    return size.expandedTo({1, 1});
}

// Anybody may have sent them: what they cost is known before they are decoded, or has an end.
QImage readBytes(QByteArray bytes, const PictureWish& wish)
{
    const QByteArray format = pictureFormat(bytes);
    if (format.isEmpty() || (format == "jpeg" && PictureParts::scans(bytes) > mostScans))
        return {};
    if (format == "png")
        bytes = PictureParts::pictureAlone(bytes);
    limitReaders();
    // Two large ones at a time would take most of a phone's memory.
    static std::mutex largePictures;
    std::unique_lock turn(largePictures, std::defer_lock);
    TimedFile file(bytes, format, wish);
    QImageReader reader(&file, format);
    const QSize size = reader.size();
    // Even to read it smaller, a decoder may need room for the whole.
    if (pixelsIn(size) > mostPixels)
        return {};
    // A GIF tells the size of its first frame alone.
    if (format == "gif" || pixelsIn(size) > mostWholePixels)
        turn.lock();
    if (reader.supportsOption(QImageIOHandler::ScaledSize) && fitted(size, wish.longestSide) != size)
        reader.setScaledSize(fitted(size, wish.longestSide));
    const QImage image = read(reader);
    if (image.isNull() || file.isLate())
        return {};
    const QSize whole = image.size();
    const QSize wanted = fitted(whole, wish.longestSide);
    return wanted == whole ? image : image.scaled(wanted, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

QImage readPhoto(const QString& path)
{
    QFile file(path);
    const QByteArray format = file.open(QIODevice::ReadOnly) ? pictureFormat(file) : QByteArray();
    if (format.isEmpty())
        return {};
    limitReaders();
    QImageReader reader(&file, format);
    shrinkToFit(reader);
    const QImage image = read(reader);
    const int turn = turnOf(reader.transformation());
    return turn == 0 ? image : image.transformed(QTransform().rotate(turn));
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

void PictureDecoder::decode(const QByteArray& bytes, Answer<std::shared_ptr<Pixels>> answer, const PictureWish& wish)
{
    Background::runAside([=] { return readBytes(bytes, wish); }, asPixels(std::move(answer)));
}

void PictureDecoder::decodePhoto(const QString& path, Answer<std::shared_ptr<Pixels>> answer)
{
    Background::runAside([path] { return readPhoto(path); }, asPixels(std::move(answer)));
}

void PictureDecoder::toRecord(const Pixels& bitmap, Answer<QByteArray> answer)
{
    Background::run(
        {}, [image = bitmap.image()] { return writeRecord(image); }, std::move(answer));
}

void PictureDecoder::fromRecord(const QByteArray& record, int longestSide, Answer<std::shared_ptr<Pixels>> answer)
{
    Background::run(
        {}, [record, longestSide] { return readRecord(record, longestSide); }, asPixels(std::move(answer)));
}
