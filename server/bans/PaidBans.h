#pragma once

#include "world/Table.h"

#include <QTimer>

struct Bank;
struct User;

// A purchase: of a ban, of its end, or of protection. It counts from the moment its payment is registered.
struct PaidBan {
    static constexpr auto ban = "set_ban", buyout = "bun_buyout", protection = "bun_protection"; // kinds
    static constexpr auto ordered = "new", paid = "paid", bought = "buyout"; // statuses

    QString uid {}; // a number
    QString kind = ban, status = ordered;
    QString user {}, payer {};
    int days = 0;
    QString reason {};
    bool incognito = false;
    qint64 created = 0, canceled = 0;
    QString hash {}; // by which a payment names it
    QString operation {}; // that paid for it
    QString target {}; // the ban that it ends

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("uid", self.uid);
        visit("kind", self.kind);
        visit("status", self.status);
        visit("user", self.user);
        visit("payer", self.payer);
        visit("days", self.days);
        visit("reason", self.reason);
        visit("incognito", self.incognito);
        visit("created", self.created);
        visit("canceled", self.canceled);
        visit("hash", self.hash);
        visit("operation", self.operation);
        visit("target", self.target);
    }
};

// Who is in jail, who is protected, and who has paid for it.
class PaidBans {
public:
    PaidBans(Bank& bank, Journal& journal);

    void found(); // those that a new world begins with

    PaidBan& order(PaidBan purchase); // gives number, hash and times
    PaidBan* find(const QString& uid) { return m_purchases.known(uid); }
    const PaidBan* inForce(const QString& user, const char* kind) const;
    std::vector<const PaidBan*> all() const;
    std::vector<const PaidBan*> bans() const; // paid ones, newest first

    // A payment for the purchase that these details name; refuses wrong ones.
    PaidBan* payable(const QString& details, qint64 cents, const QString& currency);
    void pay(PaidBan& purchase, const QString& operation);

    void start(PaidBan& purchase); // and tells everybody
    void end(PaidBan& ban);
    void watch(); // from now on people ban each other now and then, while somebody looks

    QJsonObject show(const PaidBan& ban) const;
    static QJsonObject prices();

private:
    Bank& m_bank;
    Table<PaidBan> m_purchases;
    QTimer m_feuds {};

    void quarrel();
};
