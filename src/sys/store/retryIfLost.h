#pragma once

#include "platform/Callback.h"

struct PHPRespond;

// True: the bank has said nothing although the connection stands, so that no new one would make anybody ask again.
// `ask` comes soon, unless the session ends before.
bool retryIfLost(const PHPRespond& respond, const Answer<>& ask);

// The longer the bank says nothing, the less often it is asked: everybody's phone waits for it.
double secondsUntilNextTry();
