/*
 * Builds short labels for moments and durations, and turns moments into epoch milliseconds as text
 * and back. Both date labels run the same ladder, whose order matters: no valid date, today,
 * yesterday, then a numeric date. The days are calendar days in local time, measured against Clock
 * rather than the system's own time.
 */
#include "utils/DateUtils.h"

#include "langs/Lang.h"
#include "platform/Clock.h"
#include "utils/Convert.h"

#include <cmath>

namespace {
constexpr qint64 minute = 60000;
constexpr qint64 hour = 60 * minute;
constexpr qint64 day = 24 * hour;

// Only `date` is converted, so `other` must already be in local time. 23:59 and 00:01 are
// different days.
bool isSameDay(const QDateTime& date, const QDateTime& other)
{
    return date.isValid() && date.toLocalTime().date() == other.date();
}

QDateTime dayAgo() { return Clock::localTime().addMSecs(-day); }

QString format(const QDateTime& date, const char* form) { return date.toLocalTime().toString(form); }

QString part(double number, const QString& unit)
{
    // A part of zero vanishes with its unit.
    return number > 0 ? Convert::numberText(number) + " " + unit + " " : "";
}
}

QString DateUtils::getComfortDateRepresentationWithMinutes(const QDateTime& date)
{
    if (!date.isValid())
        return "";
    if (isToday(date)) {
        const qint64 age = date.msecsTo(Clock::localTime());
        // 30 seconds give 0 whole minutes and are raised to 1; a moment slightly ahead of the
        // clock also reads as 1.
        return age < 10 * minute ? QString::number(qMax<qint64>(1, age / minute)) + " " + Lang::minAgo
                                 : format(date, "HH:mm");
    }
    return isSameDay(date, dayAgo()) ? Lang::textYesterday.text() : format(date, "dd.MM.yyyy");
}

QString DateUtils::getComfortDateRepresentation(const QDateTime& date, bool showCurrentYear)
{
    if (!date.isValid())
        return "";
    if (isToday(date))
        return format(date, "HH:mm");
    if (isSameDay(date, dayAgo()))
        return Lang::textYesterday;
    const bool otherYear = date.toLocalTime().date().year() != dayAgo().date().year();
    return format(date, showCurrentYear && otherYear ? "dd.MM.yyyy" : "dd.MM");
}

QString DateUtils::getComfortTimeRepresentation(double milliseconds)
{
    // Written as a negation so that NaN ends here too.
    if (!(milliseconds > 0))
        return "";
    // Each remainder drops the larger unit: 93780000 ms are 1 day, 2 hours and 3 minutes.
    return part(std::floor(milliseconds / day), Lang::days)
        + part(std::floor(std::fmod(milliseconds, day) / hour), Lang::textHours)
        + part(std::floor(std::fmod(milliseconds, hour) / minute), Lang::textMinutes);
}

bool DateUtils::isToday(const QDateTime& date) { return isSameDay(date, Clock::localTime()); }

QString DateUtils::toString(const QDateTime& date)
{
    return date.isValid() ? QString::number(date.toMSecsSinceEpoch()) : "NaN";
}

QDateTime DateUtils::fromString(const QString& text)
{
    const double milliseconds = Convert::parseNumber(text);
    return std::isnan(milliseconds) ? QDateTime()
                                    : QDateTime::fromMSecsSinceEpoch(Convert::toInt64(std::round(milliseconds)));
}
