#include "utils/GlobalDate.h"

#include "platform/Clock.h"
#include "platform/Timer.h"

namespace {
constexpr qint64 minute = 60'000;
int lastDay = 0;

void look()
{
    const int day = Clock::localTime().date().day();
    if (day == lastDay)
        return;
    lastDay = day;
    GlobalDate::S_NEW_DATE.invoke(day);
}
}

QDateTime& GlobalDate::date()
{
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
    if (lastDay != 0)
        return;
    lastDay = Clock::localTime().date().day();
    static auto* timer = new Timer(minute, true);
    timer->setCallback(&look);
    timer->start();
}
