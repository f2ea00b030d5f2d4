/*
 * Keeps every started timer in one shared list and fires the due ones when tick() runs. start()
 * enters a timer with its due time; stop() and the destructor take it out.
 */
#include "platform/Timer.h"

#include "platform/Application.h"
#include "platform/Clock.h"

#include <algorithm>
#include <vector>

namespace {
std::vector<Timer*>& running()
{
    static auto* list = new std::vector<Timer*>;
    return *list;
}
}

Timer::Timer(qint64 milliseconds, bool repeats)
    : m_milliseconds(milliseconds)
    , m_repeats(repeats)
{
}

Timer::~Timer() { stop(); }

void Timer::start()
{
    stop();
    m_running = true;
    m_due = Clock::now() + m_milliseconds;
    running().push_back(this);
}

void Timer::stop()
{
    m_running = false;
    std::erase(running(), this);
}

void Timer::tick()
{
    // A copy, since callbacks may start or stop timers and so change the list.
    const auto now = running();
    for (Timer* timer : now) {
        // An earlier callback may have stopped or freed it.
        if (std::find(running().begin(), running().end(), timer) == running().end() || timer->m_due > Clock::now())
            continue;
        // Counted from the due time, not from now: due at 100, every 50, seen at 120, next at 150.
        if (timer->m_repeats)
            timer->m_due += timer->m_milliseconds;
        else
            timer->stop();
        const Callback<> callback = timer->m_callback;
        Application::guarded([&callback] { callback(); });
    }
}
