#pragma once

#include <QByteArray>
#include <QString>

// Small secrets under text keys: the phone's encrypted store. On a desktop it is one enciphered file beside
// its key, both for this user alone.
class KeyStore {
public:
    static bool isSupported();

    static QByteArray get(const QString& key); // empty = no such item
    static bool set(const QString& key, const QByteArray& value);
    static bool remove(const QString& key);
    static bool reset(); // deletes every item
};
