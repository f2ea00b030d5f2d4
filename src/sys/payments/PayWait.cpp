/*
 * Follows one request by its call id: start() sets the id and the running state before it sends,
 * PayManager's signals end the wait or begin it again, and m_onChange hears of real changes only.
 */
#include "sys/payments/PayWait.h"

#include "sys/payments/PayManager.h"
#include "sys/payments/payCallID.h"

bool PayWait::start(const std::function<bool(const QString&)>& send)
{
    const QString previous = m_callID;
    const QString callID = payCallID(m_suffix);
    m_callID = callID;
    PayManager::S_ANSWERED.add(bind<&PayWait::onEnd>(this));
    PayManager::S_GIVEN_UP.add(bind<&PayWait::onEnd>(this));
    PayManager::S_SENT_AGAIN.add(bind<&PayWait::onSentAgain>(this));
    // Without a connection the reply comes within the call.
    setRunning(true);
    const bool sent = send(callID);
    // The earlier id comes back, so isFor() still fits its reply. If send() itself led to another
    // start(), m_callID differs by now and that newer wait is left alone.
    if (!sent && m_callID == callID) {
        m_callID = previous;
        setRunning(false);
    }
    return sent;
}

void PayWait::forget()
{
    m_callID.clear();
    setRunning(false);
}

void PayWait::onEnd(const QString& callID)
{
    if (isFor(callID))
        setRunning(false);
}

void PayWait::onSentAgain(const QString& callID)
{
    if (isFor(callID))
        setRunning(true);
}

void PayWait::setRunning(bool running)
{
    if (m_running == running)
        return;
    m_running = running;
    m_onChange();
}
