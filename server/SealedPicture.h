#pragma once

#include <QByteArray>

// How pictures of chats rest: a version byte, each byte plus the key's, and a trailer.
class SealedPicture {
public:
    static QByteArray seal(const QByteArray& picture, const QByteArray& key);
    static QByteArray withOtherKey(QByteArray sealed, const QByteArray& from, const QByteArray& to);
};
