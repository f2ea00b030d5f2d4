#pragma once

#include <QByteArray>

#include <optional>

// AES with 256-bit keys, in the two forms that the app uses.
class Aes {
public:
    // For what never leaves the device: a random key of `keySize` bytes; changed bytes are noticed.
    static constexpr int keySize = 32;
    static QByteArray seal(const QByteArray& plain, const QByteArray& key);
    static std::optional<QByteArray> open(const QByteArray& sealed, const QByteArray& key);

    // For what peers and servers read: the salted form of `openssl enc -aes-256-cbc -md md5`. A wrong pass
    // phrase may go unnoticed and then gives random bytes.
    static QByteArray encryptSalted(const QByteArray& plain, const QByteArray& passPhrase);
    static std::optional<QByteArray> decryptSalted(const QByteArray& salted, const QByteArray& passPhrase);
};
