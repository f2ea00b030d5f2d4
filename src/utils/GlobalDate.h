#pragma once

#include "sys/signals/Signal.h"

// Tells when the calendar day changes, so that dates on the screen can be drawn anew.
class GlobalDate {
public:
    static void init();
    static inline constinit Signal<int> S_NEW_DATE {"GlobalDate.S_NEW_DATE"}; // the new day of the month
};
