#pragma once

#include "sys/payments/vo/SentPayment.h"
#include "sys/php/PHP.h"
#include "sys/usersManager/paidBan/PaidBan.h"

// A purchase counts only once the server was told of its payment. Until then it stands in the store, and each
// connection tells it again.
class PaidBanRegistrations {
public:
    struct Order {
        PaidBan::Purchase purchase = PaidBan::BUY_BAN;
        int id = 0;
        double end = 0; // of what is bought, Unix seconds

        QJsonObject toJson() const;
    };
    static void send(const QString& transaction, const Order& order, PHP::Reply reply);
    static void onRegistered(const QString& transaction);
    static bool isOpen(const QString& transaction);
    static void load();
    static void resume();
    // The last run had not heard of the payment.
    static void onFound(const QString& callID, const SentPayment& payment);
};
