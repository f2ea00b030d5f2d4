/*
 * Turns bytes into Base64 with Qt's encoder and reads Base64 with a decoder of its own. decode
 * asks sixBits for the value of each character and joins neighbouring values into bytes.
 */
#include "sys/crypter/Base64Modified.h"

namespace {
// -1 for what is not in the alphabet, "=" and the end of the text included.
int sixBits(const QString& text, qsizetype index)
{
    const char16_t unit = index < text.size() ? text[index].unicode() : u'=';
    if (unit >= 'A' && unit <= 'Z')
        return unit - 'A';
    if (unit >= 'a' && unit <= 'z')
        return unit - 'a' + 26;
    if (unit >= '0' && unit <= '9')
        return unit - '0' + 52;
    return unit == '+' ? 62 : unit == '/' ? 63 : -1;
}
}

QString Base64Modified::encode(const QByteArray& bytes) { return QString::fromLatin1(bytes.toBase64()); }

QByteArray Base64Modified::decode(const QString& text)
{
    QByteArray bytes;
    int last = 0;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const int bits = sixBits(text, i);
        if (bits < 0)
            break;
        const int place = i % 4;
        // "TWFu" has the values 19, 22, 5 and 46: 19 << 2 | 22 >> 4 gives 77, "M".
        if (place > 0)
            bytes += static_cast<char>(last << (2 * place) | bits >> (6 - 2 * place));
        last = bits;
    }
    return bytes;
}
