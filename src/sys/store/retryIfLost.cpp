/*
 * Asks again for a request lost to a network error while the WS connection stands, after a pause
 * that grows with the bank's silence.
 */
#include "sys/store/retryIfLost.h"

#include "platform/Delayed.h"
#include "sys/auth/inThisSession.h"
#include "sys/php/BaseServerLoader.h"
#include "sys/ws/WS.h"

#include <algorithm>

namespace {
constexpr int framesPerSecond = 60;
constexpr double soonest = 2; // seconds
constexpr double latest = 30;
constexpr double partOfSilence = 0.25;
}

// A silence of 40 gives 10 seconds; below 8 it stays at 2, above 120 at 30.
double secondsUntilNextTry() { return std::clamp(partOfSilence * BaseServerLoader::silence(), soonest, latest); }

bool retryIfLost(const PHPRespond& respond, const Answer<>& ask)
{
    const bool isNeeded = respond.isNetworkError() && WS::connected();
    if (isNeeded)
        Delayed::answer(int(framesPerSecond * secondsUntilNextTry()), inThisSession([ask] { ask(); }));
    return isNeeded;
}
