#pragma once

#include "platform/Callback.h"

struct PHPRespond;

// True: the bank has said nothing although the connection stands, so that no new one would make anybody ask again.
// `ask` comes in two seconds, unless the session ends before.
bool retryIfLost(const PHPRespond& respond, const Answer<>& ask);
