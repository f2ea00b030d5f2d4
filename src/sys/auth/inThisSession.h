#pragma once

#include "platform/Callback.h"

int endedSessions(); // in this run

// An answer that concerns nobody once the session in which it was asked for has ended.
template <class Function> auto inThisSession(Function function)
{
    return [session = endedSessions(), function](const auto&... arguments) {
        if (session == endedSessions())
            callback::call(function, arguments...);
    };
}
