/*
 * Counts ends of sessions, listening from the first request for the count.
 */
#include "sys/auth/inThisSession.h"

#include "sys/auth/Auth.h"

namespace {
int ended = 0;

void onSessionEnd() { ++ended; }
}

int endedSessions()
{
    Auth::S_NEED_AUTHORIZATION.add(&onSessionEnd);
    return ended;
}
