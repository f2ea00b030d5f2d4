#include "pay/Books.h"

#include "pay/Money.h"
#include "pay/PaySeed.h"
#include "world/World.h"

#include <algorithm>

namespace {
const QString pending = "PENDING";
const QString incoming = "INCOMING TRANSFER";
}

Books::Books(World& world, Journal& journal, const PayHouse& house)
    : house(house)
    , m_world(world)
    , m_accounts(journal, house.name + " account")
    , m_operations(journal, house.name + " operation")
{
}

Account* Books::account(const User& user)
{
    if (Account* known = m_accounts.known(user.uid))
        return known;
    PaySeed seed(house, user, m_world.options.operations);
    if (!seed.hasAccount())
        return nullptr;
    for (Operation& operation : seed.operations())
        m_operations.keep(std::move(operation));
    return &m_accounts.keep(seed.account());
}

Account* Books::accountOfWallet(const QString& number)
{
    const auto owns = [&](const Wallet& wallet) { return wallet.number == number || wallet.iban == number; };
    for (auto& [uid, account] : m_accounts)
        if (!number.isEmpty() && std::ranges::any_of(account.wallets, owns))
            return &account;
    return nullptr;
}

std::vector<const Operation*> Books::history(const Account& account) const
{
    std::vector<const Operation*> result;
    for (const auto& [uid, operation] : m_operations)
        if (operation.account == account.uid)
            result.push_back(&operation);
    std::ranges::sort(result, [](const Operation* one, const Operation* other) {
        return std::tie(one->created, one->uid) > std::tie(other->created, other->uid);
    });
    return result;
}

Wallet& Books::openWallet(Account& account, const QString& currency, const QString& description)
{
    account.wallets.push_back(PaySeed::wallet(house, account, currency));
    account.wallets.back().description = description;
    return account.wallets.back();
}

Posting Books::post(Wallet& wallet, const QString& type, qint64 amount, const QString& currency)
{
    const qint64 size = Money::convert(std::abs(amount), currency, wallet.currency);
    Posting posting {
        .wallet = wallet.number, .type = type, .currency = wallet.currency, .amount = amount < 0 ? -size : size};
    if (currency != wallet.currency) {
        posting.originalCurrency = currency;
        posting.originalAmount = amount;
    }
    wallet.balance += posting.amount;
    return posting;
}

Operation& Books::enter(Account& account, Operation operation)
{
    do
        operation.uid = World::random(8).toUpper();
    while (m_operations.contains(operation.uid));
    operation.account = account.uid;
    operation.created = operation.updated = World::now();
    m_accounts.save(account);
    return m_operations.keep(std::move(operation));
}

void Books::credit(Account& account, Operation& operation)
{
    Wallet* wallet = account.walletIn(operation.currency);
    if (!wallet)
        wallet = account.wallets.empty() ? &openWallet(account, operation.currency, {}) : &account.wallets.front();
    operation.to = wallet->number;
    operation.postings = {post(*wallet, incoming, operation.amount, operation.currency)};
}

void Books::receive(Account& account, const Operation& sent, const QString& from)
{
    Operation arrived {.type = incoming,
        .status = sent.status,
        .amount = std::abs(sent.amount),
        .currency = sent.currency,
        .from = from,
        .to = sent.to,
        .message = sent.message,
        .code = sent.code,
        .twin = sent.uid};
    if (arrived.status != pending)
        credit(account, arrived);
    enter(account, std::move(arrived));
}

void Books::complete(Operation& operation)
{
    Account& account = m_accounts.at(operation.account);
    credit(account, operation);
    m_accounts.save(account);
    for (Operation* side : {&operation, m_operations.known(operation.twin)}) {
        if (!side)
            continue;
        side->status = "COMPLETED";
        side->updated = World::now();
        m_operations.save(*side);
    }
}
