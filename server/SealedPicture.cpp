/*
 * Shifts the bytes of a picture by a repeating key, between a version byte and a trailer. Sealing
 * runs through the change of keys, so both share one loop.
 */
#include "SealedPicture.h"

namespace {
const QByteArray version = "\x01";
const QByteArray trailer = QByteArray::fromHex("FFFFDDDDFFFF");
}

QByteArray SealedPicture::seal(const QByteArray& picture, const QByteArray& key)
{
    return withOtherKey(version + picture + trailer, QByteArray(1, 0), key);
}

QByteArray SealedPicture::withOtherKey(QByteArray sealed, const QByteArray& from, const QByteArray& to)
{
    if (!sealed.startsWith(version) || !sealed.endsWith(trailer))
        return sealed;
    // i counts from the first picture byte, behind the version. Neither key may be empty, as its
    // size is the divisor.
    for (qsizetype i = 0; i < sealed.size() - trailer.size() - 1; ++i)
        sealed[i + 1] = char(sealed[i + 1] - from[i % from.size()] + to[i % to.size()]);
    return sealed;
}
