/*
 * Merges the values of JSON files and single calls into one object for the whole program; a later
 * value replaces an earlier one of the same name. Reading falls back to the caller's default when
 * the value is missing or of another type.
 */
#include "platform/Settings.h"

#include <QFile>
#include <QJsonDocument>

namespace {
QJsonObject& values()
{
    static auto* object = new QJsonObject;
    return *object;
}
}

bool Settings::load(const QString& path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return false;
    const QJsonDocument document = QJsonDocument::fromJson(file.readAll());
    if (!document.isObject())
        return false;
    const QJsonObject object = document.object();
    for (auto it = object.begin(); it != object.end(); ++it)
        values().insert(it.key(), it.value());
    return true;
}

void Settings::set(const QString& name, const QJsonValue& value) { values().insert(name, value); }

QString Settings::text(const char* name, const char* otherwise)
{
    const QJsonValue value = values().value(QLatin1String(name));
    return value.isString() ? value.toString() : QString::fromUtf8(otherwise);
}

// Neither text nor a fraction is converted: "80" and 80.5 both give the default.
int Settings::number(const char* name, int otherwise) { return values().value(QLatin1String(name)).toInt(otherwise); }
