#pragma once

#include "sys/payments/vo/PayRecord.h"

// A list of cards as the server sent it: the prepaid ones, or the user's own.
class PayCards : public Object {
public:
    PayRecords cards {};

    // Only a list asked for "with extra" tells more than the prepaid cards.
    bool hasExtra = false;
    PayRecords orders {};
    bool showActivate = false;

    PayRecords in(const QString& currency) const; // all without one
    static QString currencyOf(const PayRecord& card);
    static QString lastDigitsOf(const PayRecord& card); // four of them, as far as the server shows them

    // A bare list, or a record with "cards", "card_orders" and "show_activate".
    static std::shared_ptr<PayCards> of(const QJsonValue& data);
};
