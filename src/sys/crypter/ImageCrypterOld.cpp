/*
 * Enciphers stretches of JPEG data in place and can undo it from a trailer. cryptJPEG notes
 * offsets with placesIn, XORs the stretches with a Salsa20 stream in cryptPlaces and appends the
 * offsets; decryptJPEG reads them, cuts them off and runs the same XOR. The offsets have to travel
 * along because enciphered bytes may be FF themselves, so a new search would find other places.
 * The remaining ciphers XOR the whole data, with the stream or with the repeated key.
 */
#include "sys/crypter/ImageCrypterOld.h"

#include "sys/crypter/Salsa20.h"
#include "sys/echo/echo.h"

#include <QtEndian>

#include <algorithm>
#include <optional>

namespace {
constexpr quint32 notFound = 4294967295;
const QByteArray trailerMark = QByteArray::fromHex("ddddffffffffdddd");

using Offsets = QList<quint32>;

// Where the picture was enciphered: from each of `tables` and `stuffed` to the next FF byte.
struct Places {
    Offsets marks {}; // every FF
    Offsets tables {}; // behind the head of each quantisation table
    Offsets stuffed {}; // behind each stuffed byte
};

Places placesIn(const QByteArray& plain)
{
    Places places;
    for (qsizetype i = 0; i < plain.size(); ++i) {
        if (plain[i] != '\xff')
            continue;
        places.marks += i;
        // FF DB, two bytes of length and one for precision and table number make five, so the
        // table's values start at i + 5.
        if (i + 1 < plain.size() && plain[i + 1] == '\xdb')
            places.tables += i + 5;
        if (i + 1 < plain.size() && plain[i + 1] == '\0')
            places.stuffed += i + 2;
    }
    return places;
}

QByteArray trailerOf(const Places& places)
{
    QByteArray trailer = trailerMark;
    const auto write = [&trailer](quint32 number) {
        const quint32 bigEndian = qToBigEndian(number);
        trailer.append(reinterpret_cast<const char*>(&bigEndian), sizeof bigEndian);
    };
    for (const Offsets* list : {&places.marks, &places.tables, &places.stuffed}) {
        // Each list is its count and then its offsets, four bytes each. With one mark and no other
        // entries the trailer has 8 + 8 + 4 + 4 = 24 bytes.
        write(list->size());
        std::for_each(list->begin(), list->end(), write);
    }
    return trailer;
}

std::optional<Places> readTrailer(const QByteArray& data, qsizetype at)
{
    at += trailerMark.size();
    const auto read = [&] {
        const auto number = qFromBigEndian<quint32>(data.constData() + at);
        at += 4;
        return number;
    };
    Places places;
    for (Offsets* list : {&places.marks, &places.tables, &places.stuffed}) {
        if (data.size() - at < 4)
            return std::nullopt;
        const quint32 count = read();
        // The rest is divided because count * 4 could wrap in 32 bits: 1073741824 * 4 would be 0
        // and pass.
        if ((data.size() - at) / 4 < count)
            return std::nullopt;
        for (quint32 i = 0; i < count; ++i)
            *list += read();
    }
    return places;
}

QByteArray keyBytes(const QList<int>& key)
{
    QByteArray bytes;
    for (const int number : key)
        bytes += static_cast<char>(number);
    return bytes;
}

Salsa20 streamOf(const QList<int>& key)
{
    const QByteArray bytes = keyBytes(key);
    // The first 16 numbers are the key and the next 8 the nonce. Fewer than 24 make Salsa20 throw;
    // further ones are ignored.
    return Salsa20(bytes.left(16), bytes.mid(16, 8));
}

// Its own inverse.
void cryptPlaces(QByteArray& data, const Places& places, const QList<int>& key)
{
    // Each stretch gets its own copy at position 0, so none depends on the length of those before
    // it.
    const Salsa20 fresh = streamOf(key);
    for (const Offsets* list : {&places.tables, &places.stuffed}) {
        for (const quint32 start : *list) {
            // The search needs ascending marks, as placesIn writes them. With marks 0, 2 and 90, a
            // table at 7 covers bytes 7 to 89.
            const auto end = std::upper_bound(places.marks.begin(), places.marks.end(), start);
            // A stretch with no FF behind it stays as it is. The other tests matter for offsets
            // read from a trailer, which may not fit the data.
            if (end == places.marks.end() || *end > data.size() || *end <= start)
                continue;
            const qsizetype length = *end - start;
            data.replace(start, length, Salsa20(fresh).crypt(data, start, length));
        }
    }
}
}

QByteArray ImageCrypterOld::getJpegXORFlag() { return QByteArray::fromHex("ffffddddffff"); }

QByteArray& ImageCrypterOld::cryptJPEG(QByteArray& data, const QList<int>& key)
{
    if (searchBytes(trailerMark, data, 1) != notFound) {
        decryptJPEG(data, key);
        return data;
    }
    const Places places = placesIn(data);
    cryptPlaces(data, places, key);
    return data += trailerOf(places);
}

bool ImageCrypterOld::decryptJPEG(QByteArray& data, const QList<int>& key)
{
    const quint32 end = searchBytes(trailerMark, data, 1);
    const auto places = end == notFound ? std::nullopt : readTrailer(data, end);
    if (!places)
        return false;
    const qsizetype sizeBefore = data.size();
    // Nothing has changed up to here, so a failed read leaves the data whole. The offsets count
    // within the picture without its trailer.
    data.truncate(end);
    cryptPlaces(data, *places, key);
    echo("ImageCrypterOld", "decryptJPEG", QString("DECRYPT %1 %2").arg(sizeBefore).arg(data.size()));
    return true;
}

void ImageCrypterOld::encode(QByteArray& data, const QList<int>& key)
{
    data = streamOf(key).crypt(data, 0, data.size());
}

void ImageCrypterOld::encodeXOR(QByteArray& data, const QList<int>& key)
{
    // An empty key would mean a division by zero in the index below.
    if (key.isEmpty())
        return;
    for (qsizetype i = 0; i < data.size(); ++i)
        data[i] = static_cast<char>(data[i] ^ key[i % key.size()]);
}

QByteArray& ImageCrypterOld::cryptJpegXOR(QByteArray& data, const QList<int>& key)
{
    encodeXOR(data, key);
    return data;
}

void ImageCrypterOld::decryptJpegXOR(QByteArray& data, const QList<int>& key) { encodeXOR(data, key); }

quint32 ImageCrypterOld::searchBytes(const QByteArray& needle, const QByteArray& haystack, quint32 start)
{
    // indexOf gives -1 for no match, which the cast turns into notFound.
    return needle.isEmpty() ? notFound : static_cast<quint32>(haystack.indexOf(needle, start));
}
