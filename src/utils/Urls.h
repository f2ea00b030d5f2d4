#pragma once

#include <QString>

#include <initializer_list>
#include <utility>

// Addresses with values from outside in them: ids from messages must not add fields to a request that
// carries the session key.
class Urls {
public:
    using Field = std::pair<const char*, QString>;

    // "base?method=stickers.img&id=.."
    static QString build(const QString& base, std::initializer_list<Field> query);
    // A file that one of the bank's servers keeps. The key tells who asks for it.
    static QString file(const QString& server, const QString& key, const QString& uid);
    static bool isFile(const QString& address);
    // A value as it may stand in a query; ordinary ids stay as they are.
    static QString encode(const QString& value);
    // The picture proxy reads addresses in an old form of its own: %XX up to 255, %uXXXX above.
    static QString encodeForProxy(const QString& address);

    // A page or picture of the web: an address from outside may name a file of this device, too.
    static bool isWeb(const QString& address);

    // The text without the session ids and picture keys of the addresses in it.
    static QString forLog(const QString& text);
};
