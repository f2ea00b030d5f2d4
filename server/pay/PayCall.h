#pragma once

#include "HttpRequest.h"
#include "pay/PayRefusal.h"
#include "pay/PayServer.h"

// One signed request of an app.
struct PayCall {
    Bank& bank;
    PayServer& server;
    HttpRequest::Fields fields {};
    QString id {}; // of the thing that ends the path, as in account/cards/31
    PaySession* session = nullptr;
    Account* holder = nullptr; // whose session it is

    QString text(const char* name) const { return fields[QLatin1String(name)]; }
    qint64 amount(const char* name = "amount") const; // one that can be paid
    QString currency(const char* name = "currency") const;
    Wallet& wallet(const char* name) const;

    Account& account() const { return *holder; }
    Books& books() const { return server.books; }
    User& user() const;

    // What a payment takes from a wallet, its commission included; refuses when there is less in it.
    std::vector<Posting> charge(Wallet& wallet, const QString& type, qint64 amount, qint64 fee) const;
};

struct PayMethod {
    enum Needs { Nothing = 0, Session = 1, Standing = 2, Password = 4, Freedom = 8 };
    static constexpr int S = Session | Standing, SP = S | Password, SL = S | Freedom, SPL = SP | SL;

    QJsonValue (*work)(PayCall&) = nullptr;
    int needs = Nothing;
};
using PayMethods = QMap<QString, PayMethod>; // by verb and path; a path that ends in "/" goes on with an id

// The requests of each area, every area in a file of its own.
struct PayAreas {
    static PayMethods session();
    static PayMethods account();
    static PayMethods transfers();
    static PayMethods deposits();
    static PayMethods history();
    static PayMethods cards();
    static PayMethods ownCards();
};
