#pragma once

#include "platform/Clock.h"

// Now by the server's clock, in Unix seconds, or another moment of the device's; by the device's clock until the server
// has answered once.
double serverTime(qint64 milliseconds = Clock::unixMilliseconds());
