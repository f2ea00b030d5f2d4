/*
 * Merges a partial record into the two fields: a missing, non-text or empty value leaves what was
 * there, so only clear() empties them.
 */
#include "sys/touchID/VOTouchItem.h"

void VOTouchItem::update(const QJsonObject& data)
{
    const auto take = [&data](const char* name, QString& field) {
        if (const QString text = data[QLatin1String(name)].toString(); !text.isEmpty())
            field = text;
    };
    take("account", account);
    take("secret", secret);
}

void VOTouchItem::clear() { *this = {}; }

QJsonObject VOTouchItem::data() const { return {{"account", account}, {"secret", secret}}; }
