#pragma once

#include "sys/payments/PayRespond.h"
#include "sys/payments/vo/SentPayment.h"
#include "sys/signals/Signal.h"

// Payments that have left and are not over: the one book of what is being paid. Each stands in the store before it
// leaves, with what it is for and what is to follow it: one that got no answer, or whose app ended suddenly, is looked
// for in the account, the user is told what became of it, and what is to follow follows. One that was not made stays
// for a day: should the bank have made it all the same, a page of the history shows it.
class SentPayments {
public:
    static void init();

    struct Announcement {
        QString subject {}; // what it pays for: "message 120" (an invoice, a puzzle), "tips q35" (a question's reward)
        SentPayment::Sequel sequel {};
        bool isLookedForByBuyer = false; // when it gets no answer
    };
    // The next request with this call id is meant.
    static void announce(const QString& callID, const Announcement& payment);
    // It was not even sent.
    static void withdraw(const QString& callID);
    // Nothing is left to do for it.
    static void forget(const QString& callID);

    // Somebody is paying for this: the money may have left, or waits for login or password. Until the last run's
    // payments are known: yes.
    static bool isUnderWay(const QString& subject);
    // By the call id: the money may have left. What waits for its user has not.
    static bool hasLeft(const QString& callID);
    // For whoever wants to pay for it all the same, to refuse it or to take it back: he is told that it is under way,
    // and it is looked for again.
    static void tellUnderWay(const QString& subject);

    // It was made, and whoever paid does not know. He forgets it by its call id then. The sequel's message and question
    // are seen to already.
    static inline constinit Signal<QString, SentPayment> S_FOUND {"SentPayments.S_FOUND"};

    // For whoever looks for it himself.
    static SentPayment::Trace traceOf(const QString& callID);
    static void onTransaction(const QString& callID, const QString& transaction);
    static void onNotMade(const QString& callID);

    // Operations of the history that belong to a payment which has been answered.
    static void note(const QString& transaction);
    static bool isKnown(const QJsonValue& operation);

    // For the payments core.
    static bool concerns(const PayRequest& request);
    // The one door of all payments. What has no subject does not leave while the bank may still make another like it:
    // the user is told.
    static bool holdBack(const PayRequest& request);
    static void store(const PayRequest& request, const Answer<bool>& then); // error: it must not leave
    static void onAnswer(const PayRespond& respond);
    static void onHistory(const PayRespond& respond);
};
