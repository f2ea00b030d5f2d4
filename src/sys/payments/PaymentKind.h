#pragma once

#include "sys/payments/PayManager.h"

class PayTaskVO;

// What differs between the payments that are made outside the payments screens.
struct PaymentKind {
    enum class Success {
        EndsWithNotice,
        IsSeen, // what was bought opens, or its popup says so
        ToldByBuyer, // as any other end of the purchase
    };
    const char* taskType;
    Success success;
    bool staysWithoutPassword; // its popup decides what follows
    bool isLookedForByBuyer; // when it got no answer; else SentPayments does so
    bool (*send)(const QJsonObject& request, const QString& callID);
    Signal<PayRespond>* answered;

    static const PaymentKind& of(const PayTaskVO& task);
};
