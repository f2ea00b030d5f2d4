#pragma once

#include "platform/Callback.h"

#include <QString>
#include <algorithm>
#include <vector>

// The event type of the whole app: a named list of callbacks, called one by one within invoke().
// The last one added is called first, and every remove() outside a call reverses the order of the rest.
template <class... Args> class Signal {
public:
    using Handler = Callback<Args...>;

    constexpr explicit Signal(const char* name = "")
        : m_name(name)
    {
    }
    ~Signal()
    {
        // A callback may free this signal: its call then frees the state.
        if (m_state && m_state->depth > 0)
            m_state.release()->orphaned = true;
    }
    Signal(const Signal&) = delete;
    Signal& operator=(const Signal&) = delete;

    // A callback already registered stays registered once.
    void add(const Handler& callback);
    void remove(const Handler& callback);
    void invoke(const Args&... args);
    // Gives each callback to `call`, which may catch its errors.
    template <class Call> void invokeBy(Call call);

    void disable(bool disabled) { m_disabled = disabled; }
    void removeAll();
    void dispose();

    QString getName() const { return QString::fromUtf8(m_name); }
    int callBacksCount() const { return m_state ? m_state->count : 0; }

private:
    struct State {
        std::vector<Handler> list {};
        std::vector<Handler> added {};
        std::vector<Handler> removed {};
        int count = 0;
        int depth = 0;
        int generation = 0;
        quint64 endsSeen = 0;
        bool disposed = false;
        bool orphaned = false;

        void addNow(const Handler& callback);
        void removeNow(const Handler& callback);
        void settle();
    };

    // Ends the call also when a callback throws: the app runs on after it.
    struct Dispatch {
        explicit Dispatch(State& state)
            : state(state)
        {
            ++state.depth;
        }
        ~Dispatch()
        {
            if (--state.depth > 0)
                return;
            if (state.orphaned)
                delete &state;
            else
                state.settle();
        }
        State& state;
    };

    State& state()
    {
        if (!m_state)
            m_state = std::make_unique<State>();
        return *m_state;
    }

    const char* m_name;
    bool m_disabled = false;
    std::unique_ptr<State> m_state {};
};

template <class... Args> void Signal<Args...>::State::addNow(const Handler& callback)
{
    if (std::find(list.begin(), list.end(), callback) == list.end())
        list.push_back(callback);
    count = int(list.size());
}

template <class... Args> void Signal<Args...>::State::removeNow(const Handler& callback)
{
    std::vector<Handler> kept;
    for (auto it = list.rbegin(); it != list.rend(); ++it)
        if (*it && !(*it == callback))
            kept.push_back(*it);
    list.swap(kept);
    count = int(list.size());
}

template <class... Args> void Signal<Args...>::State::settle()
{
    if (disposed)
        return;
    if (!added.empty() || !removed.empty()) {
        const auto adds = std::exchange(added, {});
        const auto removes = std::exchange(removed, {});
        for (const auto& callback : adds)
            addNow(callback);
        for (const auto& callback : removes)
            removeNow(callback);
    }
    // Owners that ended without a remove() leave quietly, without touching the order of the rest.
    if (endsSeen != Object::endCount()) {
        endsSeen = Object::endCount();
        std::erase_if(list, [](const Handler& callback) { return !callback; });
        count = int(list.size());
    }
}

template <class... Args> void Signal<Args...>::add(const Handler& callback)
{
    if (!callback)
        return;
    State& now = state();
    if (now.disposed)
        return;
    if (now.depth == 0)
        now.addNow(callback);
    else if (std::find(now.list.begin(), now.list.end(), callback) == now.list.end())
        now.added.push_back(callback);
}

template <class... Args> void Signal<Args...>::remove(const Handler& callback)
{
    if (!m_state || m_state->disposed)
        return;
    if (m_state->depth == 0) {
        m_state->removeNow(callback);
        return;
    }
    auto& list = m_state->list;
    const auto found = std::find(list.rbegin(), list.rend(), callback);
    if (found == list.rend())
        return;
    m_state->removed.push_back(callback);
    *found = nullptr;
}

template <class... Args> void Signal<Args...>::invoke(const Args&... args)
{
    invokeBy([&](const Handler& callback) { callback(args...); });
}

template <class... Args> template <class Call> void Signal<Args...>::invokeBy(Call call)
{
    if (m_disabled || !m_state || m_state->disposed || m_state->list.empty())
        return;
    // A callback may clear, dispose or free this signal.
    State& now = *m_state;
    const int generation = now.generation;
    const Dispatch dispatch(now);
    for (auto i = now.list.size(); i-- > 0;) {
        if (now.generation != generation)
            return;
        call(now.list[i]);
    }
}

template <class... Args> void Signal<Args...>::removeAll()
{
    if (!m_state || m_state->disposed)
        return;
    ++m_state->generation;
    m_state->list.clear();
    m_state->count = 0;
}

template <class... Args> void Signal<Args...>::dispose()
{
    State& now = state();
    ++now.generation;
    now.disposed = true;
    now.list.clear();
    now.added.clear();
    now.removed.clear();
    now.count = 0;
}
