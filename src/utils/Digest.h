#pragma once

#include <QByteArray>
#include <QString>

// Digests of texts (of their UTF-8 bytes) and random bytes fit for keys.
class Digest {
public:
    // 32 and 40 lower-case hexadecimal digits.
    static QString md5(const QString& text);
    static QString sha1(const QString& text);

    static QByteArray hmacSha256(const QByteArray& message, const QByteArray& key);
    static QByteArray randomBytes(int count);
};
