/*
 * Builds picture files that are small but ask for much memory or time, and checks that the decoder
 * refuses them, shrinks them or reads them within bounds. Ordinary files are encoded by Qt, and
 * the others are made from these by inserting or changing bytes, or written byte by byte. sizeOf()
 * hands a file to the decoder, lets events run until the answer comes and returns the size as
 * text. Further tests look at the log, at wished sizes and at how requests share the decoder.
 */
#include "platform/PictureDecoder.h"

#include "platform/Pixels.h"
#include "support/StageTest.h"
#include "support/peakMemory.h"

#include <QBuffer>
#include <QImageWriter>
#include <QtEndian>

#include <bit>
#include <zlib.h>

namespace {
constexpr double patience = 60; // seconds; each picture takes about one, with the machine to itself
// The signature takes 8 bytes and the header chunk 25: length, name, 13 bytes of content and
// checksum.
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

QByteArray chunk(const QByteArray& nameAndContent)
{
    const auto* const start = reinterpret_cast<const Bytef*>(nameAndContent.constData());
    // The length counts the content without the 4 letters of the name, while the checksum covers
    // both.
    return number(quint32(nameAndContent.size() - 4)) + nameAndContent
        + number(quint32(crc32(0, start, uInt(nameAndContent.size()))));
}

// 8 MB that are packed to 8 KB.
QByteArray packedText() { return chunk(QByteArray("zTXtkey\0\0", 9) + qCompress(QByteArray(7'900'000, 'a')).mid(4)); }

// The last scan comes so many times more, `between` in front of each.
QByteArray withScans(int more, const QByteArray& between = {})
{
    const QByteArray picture = encoded({64, 64}, "jpeg", true);
    // FF DA begins a scan. The two bytes of the end mark are cut off the scan and the picture and
    // put back once, behind all the copies.
    const qsizetype last = picture.lastIndexOf("\xFF\xDA");
    const QByteArray scan = picture.sliced(last).chopped(2);
    return picture.chopped(2) + (between + scan).repeated(more) + picture.right(2);
}

QByteArray claiming(quint16 width, quint16 height)
{
    QByteArray picture = encoded({64, 64}, "jpeg");
    // Behind the mark stand two bytes of length and one of depth, so the height is at 5 and the
    // width at 7.
    char* const size = picture.data() + picture.indexOf("\xFF\xC0") + 5;
    qToBigEndian(height, size);
    qToBigEndian(width, size + 2);
    return picture;
}

// Its picture is followed by more packed zeros. In the midst of them one byte repeats itself.
QByteArray endlessPng(qsizetype size)
{
    // qCompress() puts 4 bytes of length in front, which do not belong to the packed data.
    QByteArray packed = qCompress(QByteArray(10'000'000, 0)).mid(4);
    const qsizetype middle = packed.size() / 2;
    packed.insert(middle, QByteArray(size, packed[middle]));
    return encoded({64, 64}, "png").first(pngHead) + chunk("IDAT" + packed) + chunk("IEND");
}

// Each comment has to find its place behind all others.
QByteArray commentedJpeg(int comments)
{
    QByteArray picture = encoded({64, 64}, "jpeg");
    // Goes in behind the two bytes of the start mark. Each comment takes 6 bytes, its length of 4
    // counting itself and two letters.
    return picture.insert(2, QByteArray("\xFF\xFE\0\4Hi", 6).repeated(comments));
}

// Colours that stand for ever longer rows, then nothing but the longest one.
QByteArray endlessGif(qsizetype size)
{
    constexpr int firstRow = 258;
    constexpr int lastRow = 4095;
    QByteArray rows;
    quint32 bits = 0;
    int count = 0;
    const auto write = [&](quint32 code, int width) {
        // Codes are packed from the lowest bit up. At most 7 bits are left from before, so with 12
        // new ones they fit easily.
        bits |= code << count;
        for (count += width; count >= 8; count -= 8, bits >>= 8)
            rows += char(bits);
    };
    write(0, 9);
    // Each code names the row that the decoder is just about to add, one pixel longer than the
    // last. Row 258 has 2 pixels, so row 4095 has 3839. The width grows with the codes, from 9
    // bits to 10 at 512.
    for (int row = firstRow; row <= lastRow; ++row)
        write(quint32(row), std::max(9, int(std::bit_width(quint32(row)))));
    // Twelve set bits are the code 4095, so every 12 bits stand for the longest row again. Bits of
    // the last code that did not fill a byte were ones too, and these go on in their place.
    rows += QByteArray(size, '\xFF');

    const QByteArray side("\x08\0", 2);
    QByteArray file = "GIF89a" + side + side + QByteArray("\xF7\0\0", 3) + QByteArray(3 * 256, 'c') // its colours
        + ',' + QByteArray(4, 0) + side + side + QByteArray("\0\x08", 2);
    // The data is cut into blocks of 255 bytes, each behind its length. A shorter rest is left
    // out.
    for (qsizetype at = 0; at + 255 <= rows.size(); at += 255)
        file += '\xFF' + rows.sliced(at, 255);
    return file;
}

// A large screen, and a first frame of one pixel.
QByteArray emptyGif(quint16 side)
{
    const QByteArray low(1, char(side));
    const QByteArray high(1, char(side >> 8));
    return "GIF89a" + low + high + low + high + QByteArray("\0\0\0", 3) + ','
        + QByteArray("\0\0\0\0\1\0\1\0\0\2\2\x44\1\0;", 15);
}

// Each frame gives back what was below it, for which the decoder keeps a second screen.
QByteArray restoringGif()
{
    const QByteArray side("\x44\x16", 2); // 5700
    const QByteArray frame = QByteArray("!\xF9\4\x0D\0\0\0\0,\0\0\0\0", 13) + side + side + QByteArray("\0\2\0", 3);
    return "GIF89a" + side + side + QByteArray("\x80\0\0abcdef", 9) + frame.repeated(3) + ';';
}

class PictureDecoderTest : public StageTest {
protected:
    // "" for one that is refused.
    QString sizeOf(const QByteArray& file, const PictureWish& wish = {})
    {
        // Shared with the callback, so that an answer after the patience has run out still finds
        // its place. No value means no answer yet, an empty text means refused.
        const auto size = std::make_shared<std::optional<QString>>();
        const auto measure = [size](const std::shared_ptr<Pixels>& picture) {
            *size = picture ? QStringLiteral("%1x%2").arg(picture->width()).arg(picture->height()) : QString();
        };
        PictureDecoder::decode(file, measure, wish);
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
    // The length 0x0192 is 402: two bytes for itself and 400 for the 200 marks. They are content
    // and must not be counted as scans.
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
        {"a large screen for one pixel", emptyGif(5790), "2895x2895"},
        {"one that is too large", emptyGif(6000), ""},
        {"rows that never end", endlessGif(30'000'000), ""},
        {"a picture that goes on below its end", endlessPng(30'000'000), ""},
    };
    for (const Case& each : cases)
        EXPECT_EQ(sizeOf(each.file), each.size) << each.name;
    // Newer releases of its decoder need no time for them.
    const QString commented = sizeOf(commentedJpeg(300'000));
    EXPECT_TRUE(commented.isEmpty() || commented == "64x64") << commented.toStdString();
    EXPECT_LT(peakMemory(), 1000);
}

TEST_F(PictureDecoderTest, whatIsWrongInAPictureFillsNoLog)
{
    // Static, so that the handler needs no capture and can be passed as a plain function.
    static int lines = 0;
    const auto former = qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString&) { ++lines; });
    QByteArray png = encoded({64, 64}, "png");
    png.insert(pngHead, chunk("tRNS" + QByteArray(6, 0)).repeated(1000));
    EXPECT_EQ(sizeOf(png), "64x64");
    qInstallMessageHandler(former);
    EXPECT_EQ(lines, 0);
}

TEST_F(PictureDecoderTest, picturesOfHonestPeopleAreWhole)
{
    // 12 million pixels come whole, while the 32 million of 5700 by 5700 above are halved.
    EXPECT_EQ(sizeOf(encoded({4000, 3000}, "jpeg", true)), "4000x3000");
    EXPECT_EQ(sizeOf(encoded({1080, 9000}, "png")), "1080x9000");
}

TEST_F(PictureDecoderTest, whatIsSeenSmallComesNoLargerThanAskedFor)
{
    for (const char* format : {"png", "jpeg"}) {
        EXPECT_EQ(sizeOf(encoded({4096, 3072}, format), {.longestSide = 2000}), "2000x1500") << format;
        EXPECT_EQ(sizeOf(encoded({300, 2000}, format), {.longestSide = 2000}), "300x2000") << format;
        // One row shrunk by the same factor would be 0.2 high, but at least one pixel has to stay.
        EXPECT_EQ(sizeOf(encoded({9000, 1}, format), {.longestSide = 2000}), "2000x1") << format;
    }
}

TEST_F(PictureDecoderTest, largePicturesTakeTurns)
{
    int answers = 0;
    for (int i = 0; i < 4; ++i)
        PictureDecoder::decode(restoringGif(), [&] { ++answers; });
    EXPECT_TRUE(untilTrue([&] { return answers == 4; }, patience));
    // One screen of 5700 by 5700 takes about 130 MB at 4 bytes a pixel, and the second as much.
    // Four pictures at once would need over 1000.
    EXPECT_LT(peakMemory(), 600);
}

TEST_F(PictureDecoderTest, whatNobodyWaitsForHoldsUpNobody)
{
    const auto isOver = std::make_shared<std::atomic<bool>>(false);
    const QByteArray slow = commentedJpeg(300'000);
    // All sixty share one flag, which is set when they are already handed in. The picture asked
    // for after them must come within the patience of sizeOf(), so the others have to be dropped.
    for (int i = 0; i < 60; ++i)
        PictureDecoder::decode(slow, {}, {.isOver = isOver});
    *isOver = true;
    EXPECT_EQ(sizeOf(encoded({64, 64}, "png")), "64x64") << "in a minute and a half";
}
