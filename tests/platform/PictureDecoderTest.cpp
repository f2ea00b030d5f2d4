#include "platform/PictureDecoder.h"

#include "platform/Pixels.h"
#include "support/StageTest.h"
#include "support/peakMemory.h"

#include <QBuffer>
#include <QImageWriter>
#include <QtEndian>

#include <zlib.h>

namespace {
constexpr double patience = 60; // seconds; each picture takes about one, with the machine to itself
constexpr qsizetype pngHead = 33; // bytes before which nothing may stand

QByteArray encoded(QSize size, const char* format, bool isProgressive = false)
{
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::red);
    QBuffer file;
    QImageWriter writer(&file, format);
    writer.setProgressiveScanWrite(isProgressive);
    EXPECT_TRUE(writer.write(image));
    return file.data();
}

QByteArray number(quint32 value)
{
    QByteArray bytes(4, 0);
    qToBigEndian(value, bytes.data());
    return bytes;
}

// 8 MB that are packed to 8 KB.
QByteArray packedText()
{
    const QByteArray text = QByteArray("zTXtkey\0\0", 9) + qCompress(QByteArray(7'900'000, 'a')).mid(4);
    return number(quint32(text.size() - 4)) + text
        + number(quint32(crc32(0, reinterpret_cast<const Bytef*>(text.constData()), uInt(text.size()))));
}

// The last scan comes so many times more, `between` in front of each.
QByteArray withScans(int more, const QByteArray& between = {})
{
    const QByteArray picture = encoded({64, 64}, "jpeg", true);
    const qsizetype last = picture.lastIndexOf("\xFF\xDA");
    const QByteArray scan = picture.sliced(last).chopped(2);
    return picture.chopped(2) + (between + scan).repeated(more) + picture.right(2);
}

QByteArray claiming(quint16 width, quint16 height)
{
    QByteArray picture = encoded({64, 64}, "jpeg");
    char* const size = picture.data() + picture.indexOf("\xFF\xC0") + 5;
    qToBigEndian(height, size);
    qToBigEndian(width, size + 2);
    return picture;
}

class PictureDecoderTest : public StageTest {
protected:
    // "" for one that is refused.
    QString sizeOf(const QByteArray& file)
    {
        const auto size = std::make_shared<std::optional<QString>>();
        PictureDecoder::decode(file, [size](const std::shared_ptr<Pixels>& picture) {
            *size = picture ? QStringLiteral("%1x%2").arg(picture->width()).arg(picture->height()) : QString();
        });
        EXPECT_TRUE(untilTrue([&] { return size->has_value(); }, patience));
        return size->value_or("late");
    }
};
}

TEST_F(PictureDecoderTest, smallFilesStaySmall)
{
    QByteArray png = encoded({64, 64}, "png");
    png.insert(pngHead, packedText().repeated(60));
    const QByteArray likeScans = QByteArray("\xFF\xDA").repeated(200);
    const QByteArray comment = QByteArray("\xFF\xFE\x01\x92", 4) + likeScans;
    struct Case {
        const char* name;
        QByteArray file;
        const char* size;
    };
    const Case cases[] = {
        {"packed texts", png, "64x64"},
        {"as many scans as anybody writes", withScans(80), "64x64"},
        {"a scan again and again", withScans(100), ""},
        {"the same behind marks without a length", withScans(100, "\xFF\x01"), ""},
        {"what looks like scans", withScans(1, comment) + likeScans, "64x64"},
        {"a head that claims too much", claiming(30'000, 30'000), ""},
        {"one colour", encoded({5700, 5700}, "png"), "2850x2850"},
        {"too large", encoded({5900, 5700}, "png"), ""},
    };
    for (const Case& each : cases)
        EXPECT_EQ(sizeOf(each.file), each.size) << each.name;
    EXPECT_LT(peakMemory(), 1000);
}

TEST_F(PictureDecoderTest, picturesOfHonestPeopleAreWhole)
{
    EXPECT_EQ(sizeOf(encoded({4000, 3000}, "jpeg", true)), "4000x3000");
    EXPECT_EQ(sizeOf(encoded({1080, 9000}, "png")), "1080x9000");
}
