#pragma once

#include "platform/Callback.h"
#include "sys/auth/SessionEnd.h"

// An answer that concerns nobody once the session in which it was asked for has ended.
template <class Function> auto inThisSession(Function function)
{
    return [session = SessionEnd::count(), function](const auto&... arguments) {
        if (session == SessionEnd::count())
            callback::call(function, arguments...);
    };
}
