#pragma once

#include <QJsonObject>
#include <QString>

#include <optional>

// A payment that has left, as the store keeps it.
struct SentPayment {
    // By this the account's history knows it.
    struct Trace {
        // As far as the two can be compared. The times are not.
        bool fits(const QJsonValue& operation) const;
        // The same would be paid twice, whichever wallet pays.
        bool isLike(const Trace& other) const;
        bool hasSum() const { return amount > 0; } // else the bank sets the price: a new card

        QString server {}; // its address
        QString type {}; // of the operation; "" = any
        QString from {}; // "" = a card pays
        QString to {};
        double amount = 0;
        QString currency {};
        QString description {}; // "" = the bank writes its own
        QString balance {}; // before, of the wallet that pays, or of those that may get it
        double time = 0; // when it left, in seconds on the bank's clock
    };

    struct Message {
        QString chatUID {};
        double id = 0;
        QString text {}; // once it is paid
    };

    // What is done when it is made.
    struct Sequel {
        std::optional<Message> message {}; // gets its new text
        QString question {}; // its reward is paid
        QJsonObject gift {}; // of which the chats are told
        QJsonObject ban {}; // an order that the server does not know to be paid yet
        bool isKept = false; // until whoever paid forgets it, else for a moment
    };

    static SentPayment read(const QJsonObject& stored);
    QJsonObject write() const;

    Trace trace {};
    QString subject {}; // what it pays for; see SentPayments
    Sequel sequel {};
    QString transaction {}; // "" while nobody knows whether it was made
};
