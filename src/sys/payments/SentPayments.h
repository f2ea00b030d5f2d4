#pragma once

#include "sys/payments/PayRespond.h"
#include "sys/signals/Signal.h"

// Payments that have left and are not over: the one book of what is being paid. Each stands in the store before it
// leaves, with what it is for and what is to follow it: one that got no answer, or whose app ended suddenly, is looked
// for in the account, the user is told what became of it, and what is to follow follows.
class SentPayments {
public:
    static void init();

    // What the payment is for, and what follows when it is made; see S_FOUND. The next request with this call id is
    // meant.
    static void announce(const QString& callID, const QString& subject, const QJsonObject& sequel);
    // It was not even sent.
    static void withdraw(const QString& callID);
    // Nothing is left to do for it.
    static void forget(const QString& callID);

    // Something was sent for this, and it is not over: "message 120" (an invoice, a puzzle), "tips q35" (a question's
    // reward). A refusal that waits for login or password is no end. Until the last run's payments are known: yes.
    static bool isUnderWay(const QString& subject);
    // For what has no subject: a payment like this one got no answer yet.
    static bool isMissing(const QJsonObject& request);
    // For whoever wants to pay for it all the same, to refuse it or to take it back: he is told that it is under way,
    // and it is looked for again.
    static void tellUnderWay(const QString& subject);
    static void tellMissing(const QJsonObject& request);

    // It was made, and whoever paid does not know: call id, sequel, transaction. He forgets it then. A sequel's
    // "message" {chatUID, id, text} and "question" are seen to already.
    static inline constinit Signal<QString, QJsonObject, QString> S_FOUND {"SentPayments.S_FOUND"};

    // Whoever paid has found it in the account himself.
    static void onTransaction(const QString& callID, const QString& transaction);

    // Transactions that belong to a payment which has been answered.
    static void note(const QString& transaction);
    static bool isKnown(const QString& transaction);

    // For the payments core.
    static bool concerns(const PayRequest& request);
    static void store(const PayRequest& request, const Answer<>& then);
    static void onAnswer(const PayRespond& respond);
};
