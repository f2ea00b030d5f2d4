/*
 * Asks one question in numbered rounds and remembers whether its answer belongs to the present
 * connection. A round starts when somebody wants an answer, and again by itself after a loss or a
 * reconnection. The caller's function gets a callback for its round and reports the end through
 * it.
 */
#include "sys/store/FreshRequest.h"

#include "platform/Delayed.h"
#include "sys/php/PHPRespond.h"
#include "sys/store/retryIfLost.h"
#include "sys/ws/WS.h"

class FreshRequest::Rounds : public Object {
public:
    explicit Rounds(std::function<void(const Answered&)> ask)
        : m_ask(std::move(ask))
    {
    }

    void start()
    {
        // Counted up before the former callback is spent: that one, of round 1 say, then finds
        // `m_round` at 2 and does not reach finish().
        const int round = ++m_round;
        // Spends the former one: nobody waits for it any more.
        std::exchange(m_answered, nullptr)(End::Lost);
        m_isAnswered = m_isLost = false;
        m_isOfConnection = WS::connected();
        // Stored before asking, since the answer may come within the call and finish() clears it.
        const Answered answered = m_answered = [=, this, weak = weak_from_this()](End end) {
            if (!weak.expired() && round == m_round)
                finish(end);
        };
        m_ask(answered);
    }
    void expire() { m_isOfConnection = false; }
    bool isFresh() const { return m_isAnswered && isOfConnection(); }
    // While the connection is down a question still counts as under way; the next connection makes
    // it outdated.
    bool isUnderWay() const { return m_answered && isOfConnection(); }

protected:
    void construct() override
    {
        WS::S_CONNECTED.add(bind<&Rounds::goOn>(this));
        WS::S_DISCONNECTED.add(bind<&Rounds::expire>(this));
    }

private:
    // Without a connection nothing newer is known.
    bool isOfConnection() const { return m_isOfConnection || !WS::connected(); }

    void finish(End end)
    {
        m_answered = nullptr;
        m_isAnswered = end == End::Answered;
        m_isLost = end == End::Lost;
        // Without a connection no timer is set, as the signal of the next connection calls goOn()
        // anyway.
        if (m_isLost && WS::connected())
            Delayed::seconds(secondsUntilNextTry(), bind<&Rounds::goOn>(this));
    }
    void goOn()
    {
        // Only a pending or lost question is asked again. One that was answered or refused waits
        // for the next want() or renew().
        if ((m_answered || m_isLost) && !isUnderWay())
            start();
    }

    std::function<void(const Answered&)> m_ask;
    Answered m_answered {}; // of the question that is on its way
    int m_round = 0;
    bool m_isAnswered = false;
    bool m_isLost = false;
    bool m_isOfConnection = false; // the question, and so its answer
};

FreshRequest::End FreshRequest::endOf(const PHPRespond& respond)
{
    // The network error is tested first, so a respond that has both counts as lost and is tried
    // again.
    return respond.isNetworkError() ? End::Lost : respond.error ? End::Refused : End::Answered;
}

FreshRequest::FreshRequest(std::function<void(const Answered&)> ask)
    : m_rounds(make<Rounds>(std::move(ask)))
{
}

void FreshRequest::want()
{
    if (!isFresh())
        renew();
}

void FreshRequest::renew()
{
    if (!isUnderWay())
        m_rounds->start();
}

void FreshRequest::expire() { m_rounds->expire(); }

bool FreshRequest::isFresh() const { return m_rounds->isFresh(); }

bool FreshRequest::isUnderWay() const { return m_rounds->isUnderWay(); }
