#pragma once

#include "platform/Callback.h"

#include <QString>

#include <functional>

// Waits for one request to the payments core: from the moment it was really sent until nobody has to wait for it any
// more. That is its final reply, or that it was given up; a question for the password in between ends nothing. While it
// runs, the same thing must not be sent again.
//
//     m_transfer = make<PayWait>(bind<&SendForm::onWait>(this)); // shows and hides the spinner
//     m_transfer->start([&](const QString& callID) { return PayManager::callExternalTransfer(record, callID); });
//     if (m_history->isFor(callID)) show(data); // in the handler of the reply signal
class PayWait : public Object {
public:
    // Told at each begin and end.
    explicit PayWait(const Callback<>& onChange = {}, const char* suffix = "")
        : m_onChange(onChange)
        , m_suffix(suffix)
    {
    }

    // Sends under a new call id. False when nothing was sent. A request that only reads may replace the one before.
    bool start(const std::function<bool(const QString& callID)>& send);
    bool isRunning() const { return m_running; }
    // The reply is that of the latest request. Holds also after the wait has ended.
    bool isFor(const QString& callID) const { return !m_callID.isEmpty() && m_callID == callID; }
    const QString& callID() const { return m_callID; }

    // Nobody looks at it any more. Only for what reads: a payment goes on, whatever the screen does.
    void forget();

private:
    void onEnd(const QString& callID);
    void onSentAgain(const QString& callID);
    void setRunning(bool running);

    Callback<> m_onChange;
    const char* m_suffix;
    QString m_callID {};
    bool m_running = false;
};
