#pragma once

#include "utils/Convert.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QStringList>

// Copies one field of a reply, a null one too; without it the record's own field stays as it is.
template <class Field> void readField(const QJsonObject& reply, const char* name, Field& field)
{
    const QJsonValue value = reply[QLatin1String(name)];
    if (value.isUndefined())
        return;
    if constexpr (std::is_same_v<Field, bool>) {
        field = Convert::truthy(value);
    } else if constexpr (std::is_same_v<Field, int>) {
        field = Convert::toInt32(value);
    } else if constexpr (std::is_same_v<Field, double>) {
        field = Convert::toNumber(value);
    } else if constexpr (std::is_same_v<Field, QStringList>) {
        field.clear();
        for (const QJsonValue element : Convert::toList(value))
            field += Convert::toText(element);
    } else if constexpr (std::is_same_v<Field, QJsonArray>) {
        field = Convert::toList(value);
    } else if constexpr (std::is_same_v<Field, QJsonObject>) {
        field = value.toObject();
    } else {
        field = Convert::toText(value);
    }
}
