/*
 * Reads account limits from nested arrays, where position tells the meaning.
 */
#include "sys/payments/vo/AccountLimit.h"

#include "utils/Convert.h"

#include <QJsonArray>

ItemAccountLimit::ItemAccountLimit(const QJsonValue& element)
{
    // A short array leaves the rest at their defaults: two elements give type and current, while
    // maxLimit stays 0.
    const QJsonArray parts = element.toArray();
    if (parts.size() > 0)
        type = Convert::toText(parts[0]);
    if (parts.size() > 1)
        current = Convert::toInt32(parts[1]);
    if (parts.size() > 2)
        maxLimit = Convert::toInt32(parts[2]);
    if (parts.size() > 3)
        currency = Convert::toText(parts[3]);
}

void AccountLimit::update(const QJsonValue& limits)
{
    // Nothing is merged: a value that is no array leaves the list empty.
    vector.clear();
    for (const QJsonValue element : limits.toArray())
        vector.emplace_back(element);
}
