#pragma once

#include "platform/Object.h"

#include <QJsonArray>
#include <QJsonObject>

#include <limits>
#include <optional>

// The base of records that several sources fill piece by piece: a field keeps what it got first. An absent
// key leaves it alone; a present null is a value too: 0, false or no text.
class StandartVO : public Object {
public:
    bool changed = false; // a fill took a value

protected:
    // Fields are unset while they hold these, a null text or no list.
    static constexpr double unsetNumber = std::numeric_limits<double>::quiet_NaN();
    static constexpr qint32 unsetInteger = std::numeric_limits<qint32>::min();
    using List = std::optional<QJsonArray>;
    struct Flag {
        bool value = false;
        bool isSet = false;
    };

    // With `replace`, also a field that is set takes the new value.
    void fillFieldObject(QString& field, const QJsonObject& source, const char* key, bool replace = false);
    void fillFieldObject(List& field, const QJsonObject& source, const char* key, bool replace = false);
    void fillFieldNumber(double& field, const QJsonObject& source, const char* key, bool replace = false);
    void fillFieldINT(qint32& field, const QJsonObject& source, const char* key, bool replace = false);
    void fillFieldBoolean(Flag& field, const QJsonObject& source, const char* key, bool replace = false);
};
