#include "Picture.h"

#include <QCryptographicHash>
#include <QtEndian>
#include <array>

namespace {
constexpr int side = 120;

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

QByteArray chunk(const QByteArray& nameAndData)
{
    return bigEndian(quint32(nameAndData.size() - 4)) + nameAndData + bigEndian(crc(nameAndData));
}
}

QByteArray Picture::png(const QString& text)
{
    const QByteArray colours = QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Md5);
    QByteArray rows;
    for (int y = 0; y < side; ++y) {
        rows += char(0);
        for (int x = 0; x < side; ++x) {
            const bool disc = (x - side / 2) * (x - side / 2) + (y - side / 2) * (y - side / 2) < side * side / 9;
            rows += colours.mid(disc ? 3 : 0, 3);
        }
    }
    // qCompress puts the length before the zlib data that the format wants.
    return QByteArray("\x89PNG\r\n\x1a\n", 8)
        + chunk("IHDR" + bigEndian(side) + bigEndian(side) + QByteArray("\x08\x02\x00\x00\x00", 5))
        + chunk("IDAT" + qCompress(rows).mid(4)) + chunk("IEND");
}
