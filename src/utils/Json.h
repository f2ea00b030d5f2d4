#pragma once

#include <QJsonValue>
#include <QString>

// JSON texts of any value, not only of objects and lists.
class Json {
public:
    static QString write(const QJsonValue& value);
    // The same with every character above "~" as \uXXXX, for readers that take one byte a character.
    static QString writeAscii(const QJsonValue& value);

    // `Undefined` for a text that is no JSON.
    static QJsonValue parse(const QString& text);
};
