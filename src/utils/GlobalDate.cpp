/*
 * Compares day and UTC offset with the last ones seen, each minute and at each activation, and
 * signals a difference.
 */
#include "utils/GlobalDate.h"

#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Timer.h"

#include <utility>

namespace {
constexpr qint64 minute = 60'000;

struct Date {
    // 0 is no day of a month, so it marks that init has not run yet.
    int day = 0;
    int offset = 0; // from UTC: after a flight the days begin elsewhere
    bool operator==(const Date&) const = default;
};
Date last {};

Date today()
{
    const QDateTime now = Clock::localTime();
    return {now.date().day(), now.offsetFromUtc()};
}

void look()
{
    const Date now = today();
    // The new date is stored before the signal goes out, so one change is told once.
    if (std::exchange(last, now) != now)
        GlobalDate::S_NEW_DATE.invoke(now.day);
}
}

QDateTime& GlobalDate::date()
{
    // Never deleted, so the reference stays good until the program ends.
    static auto* date = new QDateTime(Clock::localTime());
    return *date;
}

void GlobalDate::update() { date() = Clock::localTime(); }

QDateTime& GlobalDate::comparedDate()
{
    static auto* date = new QDateTime(Clock::localTime());
    return *date;
}

void GlobalDate::init()
{
    if (last.day != 0)
        return;
    last = today();
    static auto* timer = new Timer(minute, true);
    timer->setCallback(&look);
    timer->start();
    // On return to the app the check needn't wait for the next minute.
    Application::onActivate().add(&look);
}
