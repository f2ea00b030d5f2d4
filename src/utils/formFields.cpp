/*
 * Walks through nested JSON and collects one form field for each value that is present, building
 * its name on the way down.
 */
#include "utils/formFields.h"

#include "utils/Convert.h"

#include <QJsonArray>

namespace {
void flatten(const QString& name, const QJsonValue& value, HttpClient::Fields& fields)
{
    if (value.isObject()) {
        const QJsonObject object = value.toObject();
        for (auto it = object.begin(); it != object.end(); ++it)
            flatten(name + '[' + it.key() + ']', it.value(), fields);
    } else if (value.isArray()) {
        const QJsonArray list = value.toArray();
        // The index counts absent entries, too: a null followed by "b" gives only "users[1]".
        // Empty lists and objects leave no field.
        for (int i = 0; i < list.size(); ++i)
            flatten(name + '[' + QString::number(i) + ']', list[i], fields);
    } else if (Convert::isPresent(value)) {
        fields.append({name, Convert::toText(value)});
    }
}
}

HttpClient::Fields formFields(const QJsonObject& data)
{
    HttpClient::Fields fields;
    for (auto it = data.begin(); it != data.end(); ++it)
        flatten(it.key(), it.value(), fields);
    return fields;
}
