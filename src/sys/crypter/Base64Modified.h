#pragma once

#include <QByteArray>
#include <QString>

// Base64 that reads as far as a text goes: it stops at the first character that belongs to no whole group.
class Base64Modified {
public:
    static QString encode(const QByteArray& bytes);
    static QByteArray decode(const QString& text);
};
