#pragma once

#include <QJsonObject>
#include <QString>

// The deployment: endpoints, special accounts, keys. Read once at start; a key left out keeps its default.
class Settings {
public:
    // False, and nothing changes, when the file is no JSON object.
    static bool load(const QString& path);
    static void set(const QString& name, const QJsonValue& value);

    static QString text(const char* name, const char* otherwise = "");
    static int number(const char* name, int otherwise);
};
