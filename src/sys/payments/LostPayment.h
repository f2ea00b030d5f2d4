#pragma once

#include "sys/payments/PayWait.h"
#include "sys/payments/vo/SentPayment.h"

struct PayRequest;

// A payment was sent and no answer came. Once the wallet's balance has changed, the history tells; it may want the
// password first. An unchanged balance says that the payment was not made, but only in the answer to a question that
// was asked when nobody could send it any more: a phone's system may do so long after the app has given it up.
class LostPayment : public Object {
public:
    using Trace = SentPayment::Trace;
    enum class Outcome {
        NotMade,
        Made,
        Unknown, // for now: it goes on looking, unless the user gave no password
    };
    // Take it before the payment leaves.
    static Trace traceOf(const PayRequest& request);
    // The payment's transaction; "" when it is none of these operations.
    static QString findIn(const QJsonArray& operations, const Trace& trace);
    static double bankTime(); // in seconds

    LostPayment(Trace trace, Callback<Outcome> onOutcome)
        : m_trace(std::move(trace))
        , m_onOutcome(std::move(onOutcome))
    {
    }

    void look();
    void dispose();
    bool isLooking() const { return m_isLooking; }
    const QString& transaction() const { return m_transaction; } // once it is Made

protected:
    void construct() override;

private:
    void ask();
    void onAccount(const QString& callID);
    void onHistory(const QString& callID, const QJsonValue& page);
    void onGivenUp(const QString& callID);
    void onMiss();
    void end(Outcome outcome);

    const Trace m_trace;
    const Callback<Outcome> m_onOutcome;
    QString m_transaction {};
    std::shared_ptr<PayWait> m_question {};
    bool m_isLooking = false;
    bool m_isCharged = false; // or something else was
    bool m_isDecisive = false; // the question, for a miss
    int m_questions = 0;
    int m_page = 1; // of the history
};
