/*
 * Holds plain records that describe themselves: a static fields() hands every member, with its
 * name, to a visitor. Self may be const or not, so one list serves a visitor that reads and one
 * that writes. An account owns its wallets, cards, orders and news by value, while operations
 * stand apart and name their account and wallets by text. A new member must be added to fields()
 * too, or visitors never meet it.
 */
#pragma once

#include <QStringList>
#include <vector>

// What the payments servers keep. Amounts are cents, times seconds.

struct Wallet {
    // The iban stays empty at a house that gives none.
    QString number {}, iban {}, currency {}, description {};
    qint64 balance = 0;

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("number", self.number);
        visit("iban", self.iban);
        visit("currency", self.currency);
        visit("description", self.description);
        visit("balance", self.balance);
    }
};

// One change of one wallet.
struct Posting {
    QString wallet {}, type {}, currency {};
    qint64 amount = 0; // below 0 for money that went out
    // Empty, with 0 below, when wallet and operation share a currency. When 1000 cents in EUR go
    // to a wallet in CHF, currency is CHF and these two hold EUR and 1000, with the sign of
    // amount.
    QString originalCurrency {}; // where money was changed
    qint64 originalAmount = 0;

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("wallet", self.wallet);
        visit("type", self.type);
        visit("currency", self.currency);
        visit("amount", self.amount);
        visit("originalCurrency", self.originalCurrency);
        visit("originalAmount", self.originalAmount);
    }
};

struct Operation {
    QString uid {}, account {}, type {};
    QString status = "COMPLETED";
    // PaySeed keeps it below 0 for money that leaves the account, and above 0 for money that comes
    // in or moves between its own wallets. The fee is apart and not below 0.
    qint64 amount = 0;
    QString currency {};
    qint64 fee = 0;
    QString from {}, to {}, description {}, message {};
    qint64 created = 0, updated = 0;
    QString code {}; // digest of the code that protects it
    QString twin {}; // the same transfer in the other one's account
    // What moved in the wallets, with the fee as a posting of its own. PaySeed leaves it empty for
    // pending and cancelled operations.
    std::vector<Posting> postings {};

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("uid", self.uid);
        visit("account", self.account);
        visit("type", self.type);
        visit("status", self.status);
        visit("amount", self.amount);
        visit("currency", self.currency);
        visit("fee", self.fee);
        visit("from", self.from);
        visit("to", self.to);
        visit("description", self.description);
        visit("message", self.message);
        visit("created", self.created);
        visit("updated", self.updated);
        visit("code", self.code);
        visit("twin", self.twin);
        visit("postings", self.postings);
    }
};

struct PrepaidCard {
    // Values of status, which is kept as text.
    static constexpr auto fresh = "N", active = "A", blocked = "S", barred = "H", closed = "Closed";

    qint64 id = 0;
    QString number {}, programme {}, status {}, currency {}, valid {}, code {};
    qint64 balance = 0;
    qint64 created = 0;

    // 5299001200011234 becomes 529900******1234. There are six stars whatever the length, so the
    // result is as long as the number only for 16 digits.
    QString masked() const { return number.left(6) + "******" + number.right(4); }

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("id", self.id);
        visit("number", self.number);
        visit("programme", self.programme);
        visit("status", self.status);
        visit("currency", self.currency);
        visit("valid", self.valid);
        visit("code", self.code);
        visit("balance", self.balance);
        visit("created", self.created);
    }
};

struct CardOrder {
    qint64 id = 0;
    QString programme {}, currency {};
    qint64 created = 0;
    qint64 ready = 0; // when it becomes a card; 0 for one that never does

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("id", self.id);
        visit("programme", self.programme);
        visit("currency", self.currency);
        visit("created", self.created);
        visit("ready", self.ready);
    }
};

// A card of another bank.
struct OwnCard {
    // Not the whole set: PaySeed also gives cards the status PENDING or REJECTED.
    static constexpr auto verified = "VERIFIED", unverified = "NOT VERIFIED";

    // PaySeed fills these by position, so their order counts. It gives the number with stars
    // already in it, unlike that of a PrepaidCard.
    QString uid {}, number {}, currency {}, status {}, type {}, valid {};

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("uid", self.uid);
        visit("number", self.number);
        visit("currency", self.currency);
        visit("status", self.status);
        visit("type", self.type);
        visit("valid", self.valid);
    }
};

struct News {
    qint64 id = 0;
    // PaySeed writes links into the body as HTML, and fills the record by position.
    QString header {}, body {}, type {};

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("id", self.id);
        visit("header", self.header);
        visit("body", self.body);
        visit("type", self.type);
    }
};

struct Account {
    QString uid {}; // the server's name and the user's uid
    QString user {};
    qint64 customer = 0;
    QString password {}; // its digest
    // 0 for none, else a PayRefusal::Code that PayServer::admit throws for methods that need
    // Standing.
    int refusal = 0; // the error that meets everything
    // When set, PayServer::admit refuses the methods that need Freedom.
    bool limited = false; // by the trial limit
    bool questioned = false; // has given the questionnaire
    bool bare = false; // no limits, no cards of other banks
    bool oneClick = false;
    // PaySeed starts them at 20 and -1: 20 euros for one payment, and the server's limit for the
    // day.
    qint64 paymentLimit = 0, dayLimit = 0; // of one-click payments, in whole euros; -1 for the server's
    QString spentOn {}; // day of the latest one-click payment
    qint64 spent = 0; // on that day, in euro cents
    // Id of the latest card. PaySeed counts it up before it gives one out, so its first card is
    // 31.
    qint64 lastCard = 30;
    std::vector<Wallet> wallets {};
    std::vector<PrepaidCard> cards {};
    std::vector<CardOrder> orders {};
    std::vector<OwnCard> ownCards {};
    std::vector<News> news {};

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("uid", self.uid);
        visit("user", self.user);
        visit("customer", self.customer);
        visit("password", self.password);
        visit("refusal", self.refusal);
        visit("limited", self.limited);
        visit("questioned", self.questioned);
        visit("bare", self.bare);
        visit("oneClick", self.oneClick);
        visit("paymentLimit", self.paymentLimit);
        visit("dayLimit", self.dayLimit);
        visit("spentOn", self.spentOn);
        visit("spent", self.spent);
        visit("lastCard", self.lastCard);
        visit("wallets", self.wallets);
        visit("cards", self.cards);
        visit("orders", self.orders);
        visit("ownCards", self.ownCards);
        visit("news", self.news);
    }

    Wallet* wallet(const QString& number);
    Wallet* walletIn(const QString& currency);
    PrepaidCard* card(const QString& id);
    OwnCard* ownCard(const QString& uid);
};
