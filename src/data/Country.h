#pragma once

#include "platform/Object.h"

#include <QJsonValue>
#include <QString>

class Country : public Object {
public:
    Country(const QString& title, const QString& code2, const QString& code3, const QString& phoneCode)
        : name(title.toLower())
        , code2(code2)
        , code3(code3)
        , phoneCode(phoneCode)
        , title(title)
    {
    }

    // The server names a country by a list: name, both codes, calling code. Null for anything else.
    static std::shared_ptr<Country> read(const QJsonValue& row);

    const QString name; // in lower case, for searches
    const QString code2;
    const QString code3;
    const QString phoneCode; // digits without "+"
    const QString title;
};
