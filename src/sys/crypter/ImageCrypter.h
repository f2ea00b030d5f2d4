#pragma once

#include "platform/Callback.h"

#include <QByteArray>
#include <QString>

// The cipher of picture files: a version byte, then each byte plus the low byte of the key's next unit.
// Works 5,000 bytes a frame. Uploaders put ImageCrypterOld::getJpegXORFlag behind the result.
class ImageCrypter {
public:
    static void encrypt(const QByteArray& plain, const QString& key, const Answer<QByteArray>& callback);
    // Without the trailer. What has another version byte comes back as it is, within the call.
    static void decrypt(const QByteArray& enciphered, const QString& key, const Answer<QByteArray>& callback);
};
