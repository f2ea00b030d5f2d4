#pragma once

#include "sys/payments/PayWait.h"

#include <QJsonValue>

// A payment was sent and no answer came. Whether the money has gone, the wallet's balance tells; the transaction is in the
// history, which may want the password first.
class LostPayment : public Object {
public:
    enum class Outcome {
        NotMade,
        Made,
        Unknown, // for now: it goes on looking, unless the user gave no password
    };
    // Make it before the payment leaves.
    LostPayment(QString wallet, QString description, Callback<Outcome> onOutcome)
        : m_wallet(std::move(wallet))
        , m_description(std::move(description))
        , m_onOutcome(std::move(onOutcome))
    {
    }

    void look();
    void dispose();
    const QString& transaction() const { return m_transaction; } // once it is Made

protected:
    void construct() override;

private:
    void ask();
    void onAccount();
    void onHistory(const QString& callID, const QJsonValue& page);
    bool isIt(const QJsonValue& operation) const;
    void onGivenUp(const QString& callID);
    void onMiss();
    void end(Outcome outcome);
    QString balance() const;

    const QString m_wallet;
    const QString m_description;
    const Callback<Outcome> m_onOutcome;
    double m_startedAt = 0; // on the bank's clock, seconds
    QString m_balanceBefore {};
    QString m_transaction {};
    std::shared_ptr<PayWait> m_history {};
    bool m_isCharged = false; // or something else was
    int m_questions = 0;
    int m_misses = 0;
};
