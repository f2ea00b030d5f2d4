/*
 * Gives running time, wall time and a tick count, either from the system or from numbers that
 * setManual() puts in their place.
 */
#include "platform/Clock.h"

#include <QElapsedTimer>

namespace {
bool manual = false;
qint64 manualNow = 0;
qint64 manualUnix = 0;
quint64 ticks = 0;

QElapsedTimer& started()
{
    // Counts from the first call that needs it.
    static QElapsedTimer timer = [] {
        QElapsedTimer now;
        now.start();
        return now;
    }();
    return timer;
}
}

qint64 Clock::now() { return manual ? manualNow : started().elapsed(); }

qint64 Clock::unixMilliseconds() { return manual ? manualUnix : QDateTime::currentMSecsSinceEpoch(); }

QDateTime Clock::localTime() { return QDateTime::fromMSecsSinceEpoch(unixMilliseconds()); }

quint64 Clock::tick() { return ticks; }

void Clock::setManual(qint64 unixMilliseconds)
{
    // Must be read before the switch, so that now() goes on from where it stood.
    manualNow = now();
    manual = true;
    manualUnix = unixMilliseconds;
}

void Clock::advance(qint64 milliseconds)
{
    manualNow += milliseconds;
    manualUnix += milliseconds;
}

void Clock::sleep(qint64 milliseconds) { manualUnix += milliseconds; }

void Clock::countTick() { ++ticks; }
