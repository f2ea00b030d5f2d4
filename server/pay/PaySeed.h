#pragma once

#include "pay/Books.h"
#include "world/Lot.h"

// The account that somebody finds at a payments server when he first comes.
class PaySeed {
public:
    PaySeed(const PayHouse& house, const User& user, int count); // so many operations in a full account

    bool hasAccount() const { return m_lot != Lot::Account::None; }
    const Account& account() const { return m_result; }
    std::vector<Operation>& operations() { return m_history; }

    static Wallet wallet(const PayHouse& house, const Account& account, const QString& currency); // the next one
    static constexpr auto password = "bank123";
    static constexpr auto code = "4321"; // of the protected transfer

private:
    const PayHouse& m_house;
    Lot::Account m_lot;
    Account m_result {};
    std::vector<Operation> m_history {};

    void fill(int count);
    void addCards();
    void addNews();
    Operation& add(Operation operation, int daysAgo);
    void post(Operation& operation, const QString& currency, const QString& type, qint64 amount);
    void addOne(int kind, int daysAgo);
    void settle();
};
