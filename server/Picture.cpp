/*
 * Draws images pixel by pixel and encodes them as PNG. Shapes come from blending colours by how
 * much of a pixel a disc covers. The bytes collect in rows, which are then compressed and wrapped
 * into chunks with length and checksum. The same text and size give the same landscape, as the
 * hash of the text alone sets its hue.
 */
#include "Picture.h"

#include <QCryptographicHash>
#include <QtEndian>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
QByteArray bigEndian(quint32 value)
{
    QByteArray bytes(4, 0);
    qToBigEndian(value, bytes.data());
    return bytes;
}

quint32 crc(const QByteArray& bytes)
{
    quint32 result = ~0u;
    for (const char byte : bytes) {
        result ^= quint8(byte);
        for (int bit = 0; bit < 8; ++bit)
            result = result & 1 ? 0xEDB88320u ^ (result >> 1) : result >> 1;
    }
    return ~result;
}

// Takes the four letters of the name together with the data, because the checksum covers both
// while the length counts the data alone: "IEND" by itself has length 0.
QByteArray chunk(const QByteArray& nameAndData)
{
    return bigEndian(quint32(nameAndData.size() - 4)) + nameAndData + bigEndian(crc(nameAndData));
}

struct Colour {
    double red = 0;
    double green = 0;
    double blue = 0;

    Colour mixedWith(const Colour& other, double part) const
    {
        return {
            std::lerp(red, other.red, part), std::lerp(green, other.green, part), std::lerp(blue, other.blue, part)};
    }
};

// Three cosines, a third of a turn apart. Lightness here runs from 0.4 to 0.78, so with the swing
// of 0.22 a channel stays between 0.18 and 1 times 255 and fits a byte.
Colour ofHue(double hue, double lightness)
{
    const auto channel
        = [&](double offset) { return 255 * (lightness + 0.22 * std::cos(2 * std::numbers::pi * (hue - offset))); };
    return {channel(0), channel(1 / 3.0), channel(2 / 3.0)};
}

// How much of the pixel a disc covers.
double cover(double x, double y, double centreX, double centreY, double radius)
{
    // Exactly on the rim this gives 0.5, so edges fade over one pixel instead of showing steps.
    return std::clamp(radius - std::hypot(x - centreX, y - centreY) + 0.5, 0.0, 1.0);
}

// A sun over a hill.
Colour colourAt(double x, double y, double width, double height, double hue)
{
    const Colour sky = ofHue(hue, 0.62).mixedWith(ofHue(hue + 0.12, 0.76), y / height);
    const Colour sun = ofHue(hue + 0.2, 0.78).mixedWith({255, 255, 255}, 0.5);
    // The hill is a disc with its centre below the picture: at height 240 the centre lies at 300
    // and the radius is 148.8, so its top shows at about 151.
    return sky.mixedWith(sun, cover(x, y, width * 0.62, height * 0.42, height * 0.16))
        .mixedWith(ofHue(hue - 0.05, 0.4), cover(x, y, width * 0.3, height * 1.25, height * 0.62));
}

// Rows of pixels, each row behind a byte 0; of three bytes a pixel, or four with the opacity.
QByteArray file(const QByteArray& rows, int width, int height, bool hasOpacity)
{
    // Eight bits a channel, colour type 6 with opacity or 2 without, then zeros for compression,
    // filter and interlacing.
    const QByteArray form = QByteArray(1, 8) + char(hasOpacity ? 6 : 2) + QByteArray(3, 0);
    // qCompress puts the length before the zlib data that the format wants.
    return QByteArray("\x89PNG\r\n\x1a\n", 8)
        + chunk("IHDR" + bigEndian(quint32(width)) + bigEndian(quint32(height)) + form)
        + chunk("IDAT" + qCompress(rows).mid(4)) + chunk("IEND");
}

void add(QByteArray& rows, const Colour& colour)
{
    rows += char(quint8(colour.red));
    rows += char(quint8(colour.green));
    rows += char(quint8(colour.blue));
}
}

QByteArray Picture::png(const QString& text, int width, int height)
{
    const double hue = quint8(QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Md5)[0]) / 256.0;
    QByteArray rows;
    for (int y = 0; y < height; ++y) {
        rows += char(0);
        for (int x = 0; x < width; ++x)
            add(rows, colourAt(x, y, width, height, hue));
    }
    return file(rows, width, height, false);
}

QByteArray Picture::cat()
{
    constexpr int side = 96;
    const Colour fur {245, 176, 76};
    const Colour black {60, 50, 50};
    QByteArray rows;
    for (int y = 0; y < side; ++y) {
        rows += char(0);
        for (int x = 0; x < side; ++x) {
            const double aside = std::abs(x - side / 2.0); // both halves are alike
            // A triangle with its tip at aside 32, y 8, that widens downwards: at y 24 it reaches
            // 10 to each side, but is cut off at aside 40.
            const bool isEar = y > 8 && y < 50 && aside > 14 && aside < 40 && y - 8 > std::abs(aside - 32) * 1.6;
            const double head = std::max(cover(x, y, 48, 56, 36), isEar ? 1.0 : 0.0);
            const double face = std::max(cover(aside, y, 14, 50, 5), cover(aside, y, 0, 64, 4));
            add(rows, fur.mixedWith(black, face));
            rows += char(quint8(255 * head));
        }
    }
    return file(rows, side, side, true);
}
