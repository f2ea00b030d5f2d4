#pragma once

#include "platform/Callback.h"

// A plain timer in milliseconds, looked at once a tick.
class Timer {
public:
    explicit Timer(qint64 milliseconds, bool repeats = false);
    ~Timer();
    Timer(const Timer&) = delete;
    Timer& operator=(const Timer&) = delete;

    void setCallback(const Callback<>& callback) { m_callback = callback; }
    void start(); // again from the beginning
    void stop();
    bool isRunning() const { return m_running; }

    static void tick();

private:
    qint64 m_milliseconds;
    bool m_repeats;
    bool m_running = false;
    qint64 m_due = 0;
    Callback<> m_callback {};
};
