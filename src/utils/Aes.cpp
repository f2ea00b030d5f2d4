/*
 * Encrypts and decrypts whole byte arrays through OpenSSL's EVP interface, in two layouts. Either
 * way a context is set up with cipher, key and vector, and run() then passes the input through it.
 * Sealed data is nonce, tag and cipher text under AES-GCM with the caller's key; salted data is
 * marker, salt and cipher text under AES-CBC, with key and vector derived from the pass phrase.
 * Input that cannot be decrypted gives nullopt, while a cipher that cannot be set up throws.
 */
#include "utils/Aes.h"

#include "sys/applicationError/ApplicationError.h"
#include "utils/Digest.h"
#include "utils/bytesOf.h"

#include <openssl/err.h>
#include <openssl/evp.h>

#include <memory>

namespace {
constexpr int nonceSize = 12;
constexpr int tagSize = 16;
constexpr int blockSize = 16;
constexpr int saltSize = 8;
const QByteArray saltMarker = "Salted__";

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

// OpenSSL gets bare pointers without lengths, so the caller must pass a key of 32 bytes and a
// vector of 12 for GCM or 16 for CBC.
Context start(const EVP_CIPHER* kind, const QByteArray& key, const QByteArray& vector, bool encrypt)
{
    Context context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    if (!EVP_CipherInit_ex(context.get(), kind, nullptr, bytesOf(key), bytesOf(vector), encrypt))
        throw ApplicationError("The cipher is not available");
    return context;
}

// Finishes the cipher, so a context serves one input. When decrypting, the final step checks the
// tag (GCM) or the padding (CBC); if that fails, the bytes already decrypted are dropped.
std::optional<QByteArray> run(EVP_CIPHER_CTX* context, const QByteArray& input)
{
    // CBC padding adds 1 to 16 bytes, so 16 bytes of plain text need 32 here; the array is cut to
    // the written size afterwards.
    QByteArray output(input.size() + blockSize, Qt::Uninitialized);
    int size = 0;
    int rest = 0;
    if (!EVP_CipherUpdate(context, bytesOf(output), &size, bytesOf(input), input.size())
        || !EVP_CipherFinal_ex(context, bytesOf(output) + size, &rest)) {
        // The web socket lives in this thread, too, and would take what is left in the queue for its own failure.
        ERR_clear_error();
        return std::nullopt;
    }
    output.truncate(size + rest);
    return output;
}

Context startSalted(const QByteArray& salt, const QByteArray& passPhrase, bool encrypt)
{
    QByteArray key(Aes::keySize, '\0');
    QByteArray vector(blockSize, '\0');
    // Fills 32 bytes of key and 16 of vector, 48 in all, from three chained MD5 digests of 16
    // bytes. The reader must use the same digest and count to get the same key.
    EVP_BytesToKey(EVP_aes_256_cbc(), EVP_md5(), bytesOf(salt), bytesOf(passPhrase), passPhrase.size(), 1, bytesOf(key),
        bytesOf(vector));
    return start(EVP_aes_256_cbc(), key, vector, encrypt);
}
}

QByteArray Aes::seal(const QByteArray& plain, const QByteArray& key)
{
    if (key.size() != keySize)
        throw ApplicationError("The key has the wrong size");
    // Drawn anew for each call, since GCM loses its protection when a nonce is used twice with one
    // key.
    const QByteArray nonce = Digest::randomBytes(nonceSize);
    const Context context = start(EVP_aes_256_gcm(), key, nonce, true);
    const QByteArray cipher = run(context.get(), plain).value();
    QByteArray tag(tagSize, '\0');
    // The tag exists only once run() has finished the encryption, so it cannot be fetched earlier.
    EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, tagSize, tag.data());
    return nonce + tag + cipher;
}

std::optional<QByteArray> Aes::open(const QByteArray& sealed, const QByteArray& key)
{
    // The head alone takes 12 + 16 = 28 bytes. A key of the wrong size gives nullopt here, whereas
    // seal() throws.
    if (sealed.size() < nonceSize + tagSize || key.size() != keySize)
        return std::nullopt;
    const Context context = start(EVP_aes_256_gcm(), key, sealed.left(nonceSize), false);
    QByteArray tag = sealed.mid(nonceSize, tagSize);
    // Must come before run(), whose final step compares this tag with the computed one.
    EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, tagSize, tag.data());
    return run(context.get(), sealed.mid(nonceSize + tagSize));
}

QByteArray Aes::encryptSalted(const QByteArray& plain, const QByteArray& passPhrase)
{
    const QByteArray salt = Digest::randomBytes(saltSize);
    return saltMarker + salt + run(startSalted(salt, passPhrase, true).get(), plain).value();
}

std::optional<QByteArray> Aes::decryptSalted(const QByteArray& salted, const QByteArray& passPhrase)
{
    const int headSize = saltMarker.size() + saltSize;
    // At least 16 + 16 = 32 bytes, because padding gives even an empty text one full block.
    if (!salted.startsWith(saltMarker) || salted.size() < headSize + blockSize)
        return std::nullopt;
    const QByteArray salt = salted.mid(saltMarker.size(), saltSize);
    return run(startSalted(salt, passPhrase, false).get(), salted.mid(headSize));
}
