/*
 * Fills fields from JSON under one rule, kept in fill(); the methods differ in how they tell an
 * unset field and how they read a value. Each adds its result to the changed flag, which therefore
 * covers a run of fills and has to be cleared before the next run.
 */
#include "vo/users/StandartVO.h"

#include "utils/Convert.h"

#include <cmath>

namespace {
// True means that a value was read, even one equal to the old. A field of 5 stays 5 when the
// source has 7, and becomes 7 with replace.
template <class Field, class Read>
bool fill(Field& field, bool isSet, const QJsonObject& source, const char* key, bool replace, Read read)
{
    if (isSet && !replace)
        return false;
    const auto value = source.constFind(QLatin1String(key));
    if (value == source.constEnd())
        return false;
    field = read(value.value());
    return true;
}
}

void StandartVO::fillFieldObject(QString& field, const QJsonObject& source, const char* key, bool replace)
{
    changed |= fill(field, !field.isNull(), source, key, replace, &Convert::asText);
}

void StandartVO::fillFieldObject(List& field, const QJsonObject& source, const char* key, bool replace)
{
    // Anything but an array gives no list, which leaves the field unset, and a later source may
    // still fill it.
    changed |= fill(field, field.has_value(), source, key, replace,
        [](const QJsonValue& value) { return value.isArray() ? List(value.toArray()) : List(); });
}

void StandartVO::fillFieldNumber(double& field, const QJsonObject& source, const char* key, bool replace)
{
    // NaN does not equal even itself, so a comparison could not find an unset number.
    changed |= fill(field, !std::isnan(field), source, key, replace, &Convert::toNumber);
}

void StandartVO::fillFieldINT(qint32& field, const QJsonObject& source, const char* key, bool replace)
{
    changed |= fill(field, field != unsetInteger, source, key, replace, &Convert::toInt32);
}

void StandartVO::fillFieldBoolean(Flag& field, const QJsonObject& source, const char* key, bool replace)
{
    changed |= fill(field, field.isSet, source, key, replace, [](const QJsonValue& value) {
        return Flag {Convert::looseEquals1(value), true};
    });
}
