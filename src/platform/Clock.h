#pragma once

#include <QDateTime>

// All time comes from here, so that tests can let it pass.
class Clock {
public:
    // Milliseconds since the start; never goes back.
    static qint64 now();
    // The device's wall clock.
    static qint64 unixMilliseconds();
    static QDateTime localTime();
    // The number of the running tick.
    static quint64 tick();

    // A test's clock: stands still but for advance().
    static void setManual(qint64 unixMilliseconds);
    static void advance(qint64 milliseconds);
    // A device that sleeps: its wall clock alone goes on.
    static void sleep(qint64 milliseconds);
    static void countTick();
};
