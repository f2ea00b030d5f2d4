#pragma once

#include "sys/auth/SessionEnd.h"

#include <utility>

// What a manager keeps for the signed-in user. Empty again as soon as the session has ended.
//
//     constinit OfSession<State> state;
//     state().isLoading = true;
template <class State> class OfSession {
public:
    constexpr OfSession() = default;
    OfSession(const OfSession&) = delete;
    OfSession& operator=(const OfSession&) = delete;

    State& operator()()
    {
        if (!m_state) {
            m_state = new State();
            SessionEnd::then([this] { delete std::exchange(m_state, nullptr); });
        }
        return *m_state;
    }

private:
    State* m_state = nullptr; // outlives main, as its manager does
};
