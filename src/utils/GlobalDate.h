#pragma once

#include "sys/signals/Signal.h"

#include <QDateTime>

// Tells when the calendar day or the time zone changes, so that dates on the screen can be drawn anew, and lends dates
// for formatting.
class GlobalDate {
public:
    static void init();
    static inline constinit Signal<int> S_NEW_DATE {"GlobalDate.S_NEW_DATE"}; // the day of the month

    // Shared by all: callers set them to the time that they format.
    static QDateTime& date();
    static void update(); // the first: now
    static QDateTime& comparedDate();
};
