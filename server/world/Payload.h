#pragma once

#include "world/World.h"

#include <QJsonObject>

// Messages that carry a record instead of words: a mark and JSON, enciphered like any text.
class Payload {
public:
    static QString seal(const Cipher& cipher, const Chat& chat, const QJsonObject& record);
    // A record that names this server by "{bank}" is kept in clear, and sealed with the address of today.
    static QString draft(const QJsonObject& record);
    static QString sealed(const Cipher& cipher, const Chat& chat, QString text, const QString& address);
    static QString clear(const Cipher& cipher, const Chat& chat, const QString& text); // of any message
    static QJsonObject open(const Cipher& cipher, const Chat& chat, const QString& text); // empty for plain words

    static QJsonObject invoice(
        const User& from, const User& to, double amount, const QString& currency, const QString& message);
    static QJsonObject puzzle(World& world, const Chat& chat, double amount, const QString& currency);
    static QJsonObject botMenu();

    // One message of every kind that `from` can write to `to`.
    static std::vector<QJsonObject> ofEveryKind(World& world, const Chat& chat, const User& from, const User& to);
};
