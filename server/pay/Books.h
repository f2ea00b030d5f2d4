#pragma once

#include "pay/PayRecords.h"
#include "world/Table.h"

struct User;
class World;

// What one payments server is like.
struct PayHouse {
    QString name {}; // begins its addresses: "swiss" or "europe"
    int paymentLimit = 0, dayLimit = 0; // the most that one-click payments may be set to, in euros
    QStringList wallets {}; // currencies of a full account
    bool iban = false;
    bool oneClick = false; // is on in a new account
};

// The accounts of one payments server, and all that happens in them.
class Books {
public:
    Books(World& world, Journal& journal, const PayHouse& house);

    const PayHouse& house;

    Account* account(const User& user); // made at the first look; nobody's for who has none
    Account* accountOfWallet(const QString& number); // or IBAN
    Operation* operation(const QString& uid) { return m_operations.known(uid); }
    std::vector<const Operation*> history(const Account& account) const; // newest first

    void save(const Account& account) { m_accounts.save(account); }
    void save(const Operation& operation) { m_operations.save(operation); }

    Wallet& openWallet(Account& account, const QString& currency, const QString& description);
    // Takes (below 0) or gives an amount, which may be in another currency than the wallet.
    Posting post(Wallet& wallet, const QString& type, qint64 amount, const QString& currency);
    // Writes down what happened, and the account with it.
    Operation& enter(Account& account, Operation operation);
    // Money for somebody who has an account here. A protected transfer waits for its code.
    void receive(Account& account, const Operation& sent, const QString& from);
    void complete(Operation& protectedTransfer);

private:
    World& m_world;
    Table<Account> m_accounts;
    Table<Operation> m_operations;

    void credit(Account& account, Operation& operation);
};
