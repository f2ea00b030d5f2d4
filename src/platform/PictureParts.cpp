/*
 * Walks through the chunks of a PNG or the markers of a JPEG by their lengths, without unpacking
 * anything. Both walks stay within the bytes when a length is wrong or the file is cut short.
 */
#include "platform/PictureParts.h"

#include <QtEndian>

#include <algorithm>

namespace {
constexpr QByteArrayView pictureChunks[] = {"IHDR", "PLTE", "tRNS", "IDAT", "IEND"};
constexpr qsizetype pngHead = 8;
constexpr qsizetype chunkFrame = 12; // length, name and checksum

constexpr uchar firstSegment = 0xC0;
constexpr uchar firstRestart = 0xD0;
constexpr uchar pictureStart = 0xD8;
constexpr uchar pictureEnd = 0xD9;
constexpr uchar scanStart = 0xDA;

// Restart markers and the picture start, D0 to D8, stand alone, as does anything below C0.
bool hasLength(uchar marker) { return marker >= firstSegment && (marker < firstRestart || marker > pictureStart); }
}

QByteArray PictureParts::pictureAlone(const QByteArray& png)
{
    QByteArray picture = png.first(std::min(pngHead, png.size()));
    for (qsizetype at = pngHead; at + chunkFrame <= png.size();) {
        // The length counts the data alone: 13 bytes of it make a chunk of 25. One that claims
        // more than is left ends with the file.
        const qsizetype size
            = std::min(chunkFrame + qsizetype(qFromBigEndian<quint32>(png.constData() + at)), png.size() - at);
        const QByteArrayView chunk = QByteArrayView(png).sliced(at, size);
        if (std::ranges::find(pictureChunks, chunk.sliced(4, 4)) != std::end(pictureChunks))
            picture.append(chunk.data(), size);
        at += size;
    }
    return picture;
}

// Goes from marker to marker as decoders do: they pass over whatever else stands between two segments.
int PictureParts::scans(const QByteArray& jpeg)
{
    int count = 0;
    for (qsizetype at = jpeg.indexOf('\xFF'); at >= 0; at = jpeg.indexOf('\xFF', at)) {
        // Any number of FF bytes may stand before a marker.
        while (at < jpeg.size() && jpeg[at] == '\xFF')
            ++at;
        if (at + 3 > jpeg.size() || uchar(jpeg[at]) == pictureEnd)
            break;
        const auto marker = uchar(jpeg[at++]);
        count += marker == scanStart;
        // The length includes its own two bytes; a smaller one is taken as 2, so the walk still
        // passes them.
        if (hasLength(marker))
            at += std::max<qsizetype>(qFromBigEndian<quint16>(jpeg.constData() + at), 2);
    }
    return count;
}
