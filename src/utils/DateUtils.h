#pragma once

#include <QDateTime>
#include <QJsonObject>
#include <QString>

// Short labels for dates and durations, in the device's time zone.
class DateUtils {
public:
    // "3 min ago", "09:05" today, "Yesterday", "05.03.2024"; "" for no date.
    static QString getComfortDateRepresentationWithMinutes(const QDateTime& date);
    // "09:05" today, "Yesterday", "05.03" this year, "05.03.2024".
    static QString getComfortDateRepresentation(const QDateTime& date, bool showCurrentYear = true);
    // "1 Days 1 hours 1 Minutes ", with a blank behind each part; "" below a minute.
    static QString getComfortTimeRepresentation(double milliseconds);

    static bool isToday(const QDateTime& date);
    static double getInHours(int milliseconds) { return milliseconds / 3600000.0; }

    // The milliseconds since 1970 as a text. An empty text is the year 1970, a text that is no number no
    // date.
    static QString toString(const QDateTime& date);
    static QDateTime fromString(const QString& text);

    // The fields of a record, which lists them itself: its describe(visit) calls visit(name, value) for each.
    template <class T> static QJsonObject getObjectVariableByClass(const T& object)
    {
        QJsonObject fields;
        object.describe([&](const char* name, const QJsonValue& value) { fields.insert(name, value); });
        return fields;
    }
};
