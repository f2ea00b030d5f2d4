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

    // A bare list, or a record with "cards", "card_orders" and "show_activate".
    static std::shared_ptr<PayCards> of(const QJsonValue& data);
};
