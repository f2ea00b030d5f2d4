#pragma once

#include "platform/Callback.h"

struct PHPRespond;

// A request that must succeed once after each connection. Asked when somebody wants the answer, and again when a
// connection came meanwhile or the network lost it.
class FreshRequest {
public:
    enum class End {
        Answered,
        Refused, // by the server: the next who wants it asks again
        Lost,
    };
    static End endOf(const PHPRespond& respond);
    // Empty once it has been asked anew: whatever comes for the former question is too old.
    using Answered = Answer<End>;

    explicit FreshRequest(std::function<void(const Answered& answered)> ask);
    void want(); // does nothing while it is fresh or on its way
    void renew(); // asks also for a fresh one
    void expire(); // what was answered, or will be, is too old for who wants it next
    bool isFresh() const; // answered since the last connection
    bool isUnderWay() const;

private:
    class Rounds;
    std::shared_ptr<Rounds> m_rounds;
};
