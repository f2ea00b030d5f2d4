#pragma once

#include "platform/Callback.h"

#include <algorithm>
#include <vector>

// The platform's own events: callbacks run in the order of adding, one added twice counts once, one removed
// during a call is not called any more.
template <class... Args> class Listeners {
public:
    using Handler = Callback<Args...>;

    void add(const Handler& callback)
    {
        if (callback && std::find(m_list.begin(), m_list.end(), callback) == m_list.end())
            m_list.push_back(callback);
    }

    void remove(const Handler& callback)
    {
        m_list.erase(std::remove(m_list.begin(), m_list.end(), callback), m_list.end());
    }

    bool isEmpty() const { return m_list.empty(); }

    void call(const Args&... args)
    {
        callWhile([] { return true; }, args...);
    }

    // Goes on while `wanted()` holds: an event can be stopped by a listener.
    template <class Wanted> void callWhile(Wanted wanted, const Args&... args)
    {
        if (m_list.empty())
            return;
        const auto now = m_list;
        for (const Handler& callback : now) {
            if (!wanted())
                return;
            if (callback && std::find(m_list.begin(), m_list.end(), callback) != m_list.end())
                callback(args...);
        }
        m_list.erase(std::remove_if(m_list.begin(), m_list.end(), [](const Handler& h) { return !h; }), m_list.end());
    }

private:
    std::vector<Handler> m_list {};
};
