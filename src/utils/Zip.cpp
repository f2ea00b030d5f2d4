/*
 * Packs bytes in one call and unpacks them piece by piece, as the unpacked size is not known
 * beforehand.
 */
#include "utils/Zip.h"

#include "utils/bytesOf.h"

#include <zlib.h>

QByteArray Zip::pack(const QByteArray& bytes)
{
    // The largest size the result can have; compress replaces it with the real one.
    uLongf size = compressBound(bytes.size());
    QByteArray packed(size, Qt::Uninitialized);
    if (compress(bytesOf(packed), &size, bytesOf(bytes), bytes.size()) != Z_OK)
        return {};
    packed.truncate(size);
    return packed;
}

std::optional<QByteArray> Zip::unpack(const QByteArray& packed)
{
    z_stream stream = {};
    stream.next_in = const_cast<Bytef*>(bytesOf(packed)); // it only reads them
    stream.avail_in = packed.size();
    if (inflateInit(&stream) != Z_OK)
        return std::nullopt;

    QByteArray bytes;
    char part[16384];
    int state = Z_OK;
    while (state == Z_OK) {
        stream.next_out = reinterpret_cast<Bytef*>(part);
        stream.avail_out = sizeof part;
        state = inflate(&stream, Z_NO_FLUSH);
        // The call that reaches the end may still deliver bytes, so they are kept before the state
        // is looked at.
        bytes.append(part, sizeof part - stream.avail_out);
    }
    inflateEnd(&stream);
    // Input that ends too early stops the loop with an error state.
    if (state != Z_STREAM_END)
        return std::nullopt;
    return bytes;
}
