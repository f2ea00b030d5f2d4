/*
 * Shifts the bytes of a picture file by the units of a key, in slices through FrameWork. encrypt
 * and decrypt differ in where they start reading, in the sign and in the head of the output; run
 * does the work for both.
 */
#include "sys/crypter/ImageCrypter.h"

#include "sys/echo/echo.h"
#include "utils/FrameWork.h"

namespace {
constexpr char version = 1;
constexpr int bytesPerFrame = 5000;

// `direction` is 1 to encipher, -1 to decipher.
void run(const QByteArray& input, qsizetype from, const QString& key, int direction, const QByteArray& head,
    const Answer<QByteArray>& callback)
{
    struct Work {
        QByteArray input;
        qsizetype position;
        QByteArray output;
        qsizetype keyPosition = 0;
    };
    const auto work = std::make_shared<Work>(Work {input, from, head});
    work->output.reserve(head.size() + input.size() - from);
    FrameWork::run(
        [work, key, direction] {
            const qsizetype end = qMin(work->position + bytesPerFrame, work->input.size());
            // An input that ends exactly at a slice's end takes one more, empty step.
            const bool more = work->position + bytesPerFrame <= work->input.size();
            for (; work->position < end; ++work->position) {
                int code = 0;
                // An empty key leaves the bytes unchanged.
                if (!key.isEmpty()) {
                    code = key[work->keyPosition].unicode();
                    work->keyPosition = work->keyPosition + 1 < key.size() ? work->keyPosition + 1 : 0;
                }
                // The cast wraps round at 256: 250 + 10 becomes 4, and 4 - 10 becomes 250 again.
                work->output += static_cast<char>(work->input[work->position] + direction * code);
            }
            return more;
        },
        [work, callback] { callback(work->output); });
}
}

void ImageCrypter::encrypt(const QByteArray& plain, const QString& key, const Answer<QByteArray>& callback)
{
    run(plain, 0, key, 1, QByteArray(1, version), callback);
}

void ImageCrypter::decrypt(const QByteArray& enciphered, const QString& key, const Answer<QByteArray>& callback)
{
    // Empty input has no version byte either and takes this way out.
    if (!enciphered.startsWith(version)) {
        echo("ImageCrypter", "decrypt", "unsupported algorythm!");
        callback(enciphered);
        return;
    }
    run(enciphered, 1, key, -1, {}, callback);
}
