#include "sys/store/retryIfLost.h"

#include "platform/Delayed.h"
#include "sys/auth/inThisSession.h"
#include "sys/php/PHPRespond.h"
#include "sys/ws/WS.h"

namespace {
constexpr int framesUntilNextTry = 120;
}

bool retryIfLost(const PHPRespond& respond, const Answer<>& ask)
{
    const bool isNeeded = respond.isNetworkError() && WS::connected();
    if (isNeeded)
        Delayed::answer(framesUntilNextTry, inThisSession([ask] { ask(); }));
    return isNeeded;
}
