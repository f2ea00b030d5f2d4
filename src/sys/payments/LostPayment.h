#pragma once

#include "sys/payments/PayWait.h"

#include <QJsonObject>

// A payment was sent and no answer came. Whether the money has gone, the wallet's balance tells; the transaction is in
// the history, which may want the password first.
class LostPayment : public Object {
public:
    enum class Outcome {
        NotMade,
        Made,
        Unknown, // for now: it goes on looking, unless the user gave no password
    };
    // What it will be known by. Take it before the payment leaves.
    static QJsonObject traceOf(const QJsonObject& request);

    LostPayment(QJsonObject trace, Callback<Outcome> onOutcome)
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
    void onAccount();
    void onHistory(const QString& callID, const QJsonValue& page);
    bool isIt(const QJsonValue& operation) const;
    bool isSince(const QJsonValue& operation) const; // it left
    void onGivenUp(const QString& callID);
    void onMiss();
    void end(Outcome outcome);

    const QJsonObject m_trace;
    const Callback<Outcome> m_onOutcome;
    QString m_transaction {};
    std::shared_ptr<PayWait> m_question {};
    bool m_isLooking = false;
    bool m_isCharged = false; // or something else was
    int m_questions = 0;
    int m_misses = 0;
    int m_page = 1; // of the history
};
