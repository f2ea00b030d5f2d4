/*
 * Wraps OpenSSL's one-shot calls for digests, message codes and random bytes. Each result is
 * checked, and a failure throws, so a caller never gets a half-filled buffer.
 */
#include "utils/Digest.h"

#include "sys/applicationError/ApplicationError.h"
#include "utils/bytesOf.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

namespace {
QString hexDigest(const QString& text, const EVP_MD* kind)
{
    const QByteArray utf8 = text.toUtf8();
    // Large enough for whichever kind is passed; `size` then tells how many bytes were really
    // written.
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (!EVP_Digest(utf8.constData(), utf8.size(), digest, &size, kind, nullptr))
        throw ApplicationError("The digest is not available");
    // The raw data is only borrowed from the stack; toHex makes the copy that outlives it.
    return QString::fromLatin1(QByteArray::fromRawData(reinterpret_cast<char*>(digest), size).toHex());
}
}

QString Digest::md5(const QString& text) { return hexDigest(text, EVP_md5()); }

QString Digest::sha1(const QString& text) { return hexDigest(text, EVP_sha1()); }

QByteArray Digest::hmacSha256(const QByteArray& message, const QByteArray& key)
{
    // SHA-256 yields 32 bytes, so the code is written straight into the array and its length needs
    // no asking.
    QByteArray code(32, '\0');
    if (!HMAC(EVP_sha256(), bytesOf(key), key.size(), bytesOf(message), message.size(),
            reinterpret_cast<unsigned char*>(code.data()), nullptr))
        throw ApplicationError("The digest is not available");
    return code;
}

QByteArray Digest::randomBytes(int count)
{
    QByteArray bytes(count, '\0');
    // Going on with guessable keys would be worse than stopping.
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), count) != 1)
        throw ApplicationError("No random numbers");
    return bytes;
}
