/*
 * Composes the content of a file from its kind and name: a picture sealed with the key, a WAV
 * melody or a short document. Nothing is stored, and the same arguments give the same bytes.
 */
#include "Sample.h"

#include "Picture.h"
#include "SealedPicture.h"

#include <QRegularExpression>
#include <QtEndian>
#include <cmath>
#include <numbers>

namespace {
constexpr int rate = 8000;
constexpr int seconds = 7;
constexpr int thumbShare = 3;

template <class Number> QByteArray littleEndian(Number value)
{
    QByteArray bytes(sizeof value, 0);
    qToLittleEndian(value, bytes.data());
    return bytes;
}

// Three notes, again and again.
QByteArray melody()
{
    QByteArray sound;
    for (int i = 0; i < rate * seconds; ++i) {
        // A note lasts 2000 samples, a quarter of a second: i = 4500 gives 4500 / 2000 % 3 = 2,
        // the third pitch.
        const double pitch = std::array {261.6, 329.6, 392.0}[size_t(i / (rate / 4) % 3)];
        sound += char(128 + 60 * std::sin(2 * std::numbers::pi * pitch * i / rate));
    }
    // 36 counts the header after the size field. One channel of one-byte samples makes bytes a
    // second equal to samples a second, hence rate twice.
    return "RIFF" + littleEndian(quint32(36 + sound.size())) + "WAVEfmt " + littleEndian(quint32(16))
        + littleEndian(quint16(1)) + littleEndian(quint16(1)) + littleEndian(quint32(rate))
        + littleEndian(quint32(rate)) + littleEndian(quint16(1)) + littleEndian(quint16(8)) + "data"
        + littleEndian(quint32(sound.size())) + sound;
}
}

QByteArray Sample::of(const QString& kind, const QString& name, bool thumb, const QByteArray& key)
{
    static const QRegularExpression size("^(\\d+)x(\\d+)$");
    if (const auto sides = size.match(kind); sides.hasMatch()) {
        // Whole division: 640x480 becomes a thumb of 213x160.
        const int share = thumb ? thumbShare : 1;
        return SealedPicture::seal(
            Picture::png(name, sides.captured(1).toInt() / share, sides.captured(2).toInt() / share), key);
    }
    return kind == "voice" ? melody() : "%PDF-1.4\n" + name.toUtf8() + "\n%%EOF\n";
}
