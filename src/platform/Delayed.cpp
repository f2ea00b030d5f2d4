/*
 * Keeps a list of calls to come and makes those that are due at each tick(). An entry holds either
 * a callback or an answer, and is due once both its tick and its time are reached.
 */
#include "platform/Delayed.h"

#include "platform/Application.h"
#include "platform/Clock.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace {
struct Waiting {
    Callback<> callback {};
    Answer<> answer {};
    quint64 tick = 0; // not before
    qint64 time = 0; // not before
};

std::vector<Waiting>& all()
{
    static auto* list = new std::vector<Waiting>;
    return *list;
}

// 0 and negative counts become 1, so nothing is due in the tick that asked for it.
quint64 tickAfter(int frames) { return Clock::tick() + quint64(std::max(1, frames)); }
}

void Delayed::seconds(double seconds, const Callback<>& callback)
{
    all().push_back({.callback = callback, .tick = tickAfter(1), .time = Clock::now() + std::llround(seconds * 1000)});
}

void Delayed::frames(int frames, const Callback<>& callback)
{
    all().push_back({.callback = callback, .tick = tickAfter(frames)});
}

void Delayed::cancel(const Callback<>& callback)
{
    // Entries with an answer have an empty callback, which would equal another empty one; the
    // first test spares them.
    std::erase_if(
        all(), [&callback](const Waiting& waiting) { return waiting.callback && waiting.callback == callback; });
}

void Delayed::answer(int frames, Answer<> answer)
{
    all().push_back({.answer = std::move(answer), .tick = tickAfter(frames)});
}

void Delayed::tick()
{
    // One at a time, since each call may cancel others.
    const auto isDue
        = [](const Waiting& waiting) { return waiting.tick <= Clock::tick() && waiting.time <= Clock::now(); };
    for (;;) {
        // Searches from the start each time, as a call may change the list. Due calls come in the
        // order they were asked for.
        const auto due = std::find_if(all().begin(), all().end(), isDue);
        if (due == all().end())
            return;
        const Waiting now = std::move(*due);
        // Taken out before it is called, so that the call can add or cancel freely.
        all().erase(due);
        Application::guarded([&now] {
            // One of the two is empty and does nothing.
            now.callback();
            now.answer();
        });
    }
}
