#pragma once

#include <functional>

// The end of a session: first whoever has a last word says it, then what belonged to the user is emptied.
class SessionEnd {
public:
    static void come(); // raises Auth::S_NEED_AUTHORIZATION
    static int count(); // in this run

    // For OfSession
    static void then(std::function<void()> empty); // with the next end, once
    static void empty();
};
