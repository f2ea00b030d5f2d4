#include "pay/PaySeed.h"

#include "pay/Money.h"
#include "pay/PayRefusal.h"
#include "world/World.h"

#include <QDateTime>

namespace {
constexpr qint64 day = 24 * 3600;
constexpr int year = 360;

const std::vector<qint64> balances {123'456, 84'000, 31'275};
const QString partnerPhone = "+41790002000";

// Numbers of demo's wallets, cards and customers begin here; others follow by their uid.
constexpr qint64 firstWallets = 200'300'399'500;
constexpr qint64 firstIban = 123'456'789;
constexpr qint64 firstCustomer = 99'234;

qint64 numberOf(const QString& user)
{
    qint64 number = 0;
    for (const QChar symbol : user)
        if (symbol.isDigit())
            number = number * 10 + symbol.digitValue();
    return number;
}

QString withCheckDigit(const QString& digits)
{
    int sum = 0;
    for (qsizetype i = 0; i < digits.size(); ++i) {
        const int doubled = digits[digits.size() - 1 - i].digitValue() * (i % 2 ? 1 : 2);
        sum += doubled > 9 ? doubled - 9 : doubled;
    }
    return digits + QString::number((10 - sum % 10) % 10);
}

QString ibanOf(qint64 account)
{
    const QString bank = "08888" + QString::number(account).rightJustified(12, '0');
    int rest = 0;
    for (const QChar digit : bank + "121700") // "CH00" as numbers
        rest = (rest * 10 + digit.digitValue()) % 97;
    return "CH" + QString::number(98 - rest).rightJustified(2, '0') + bank;
}

int refusalOf(Lot::Account lot)
{
    switch (lot) {
    case Lot::Account::OldPassword:
        return PayRefusal::OldPassword;
    case Lot::Account::Blocked:
        return PayRefusal::Blocked;
    case Lot::Account::NotApproved:
        return PayRefusal::NotApproved;
    default:
        return 0;
    }
}
}

PaySeed::PaySeed(const PayHouse& house, const User& user, int count)
    : house(house)
    , lot(house.name == "swiss" ? Lot::of(user.phone).swiss : Lot::of(user.phone).europe)
{
    if (!hasAccount())
        return;
    result = {.uid = user.uid,
        .user = user.uid,
        .customer = firstCustomer + numberOf(user.uid),
        .password = World::digestOf(password),
        .refusal = refusalOf(lot),
        .limited = lot == Lot::Account::Limited,
        .bare = lot == Lot::Account::Bare,
        .oneClick = house.oneClick,
        .paymentLimit = 20,
        .dayLimit = -1};
    if (lot == Lot::Account::Fresh)
        result.wallets.push_back(wallet(house, result, "EUR"));
    else if (lot != Lot::Account::Bare)
        fill(count);
}

Wallet PaySeed::wallet(const PayHouse& house, const Account& account, const QString& currency)
{
    const auto index = qint64(account.wallets.size());
    const qint64 owner = numberOf(account.user);
    return {.number
        = withCheckDigit(QString::number(firstWallets + owner) + QString::number(index + 1).rightJustified(3, '0')),
        .iban = house.iban ? ibanOf(firstIban + (owner - 1000) * 10 + index) : QString(),
        .currency = currency};
}

void PaySeed::fill(int count)
{
    for (const QString& currency : house.wallets)
        result.wallets.push_back(wallet(house, result, currency));
    result.wallets.front().description = "Every day";

    // The oldest entry brings what the wallets hold beyond all others.
    const int others = count - 1 - int(result.wallets.size());
    for (int i = 1; i <= others; ++i)
        addOne(i, year - year * i / (others + 1));
    settle(balances);
    add({.type = "INCOMING TRANSFER",
            .status = "PENDING",
            .amount = 2500,
            .currency = "EUR",
            .from = "+41790002001",
            .to = result.wallets.front().number,
            .message = "For the tickets. The code is in my letter.",
            .code = World::digestOf(code)},
        0);
    addCards();
    addNews();
}

Operation& PaySeed::add(Operation operation, int daysAgo)
{
    operation.uid = World::random(8).toUpper();
    operation.account = result.uid;
    operation.created = World::now() - 600 - daysAgo * day;
    operation.updated = operation.created + (daysAgo > 0 ? 300 : 0);
    return history.emplace_back(std::move(operation));
}

void PaySeed::post(Operation& operation, const QString& currency, const QString& type, qint64 amount)
{
    const Wallet* wallet = result.walletIn(currency);
    Posting posting {.wallet = wallet->number, .type = type, .currency = currency, .amount = amount};
    if (currency != operation.currency) {
        posting.originalCurrency = operation.currency;
        posting.originalAmount = amount < 0 ? -std::abs(operation.amount) : std::abs(operation.amount);
    }
    operation.postings.push_back(posting);
}

void PaySeed::addOne(int kind, int daysAgo)
{
    const QString& own = result.wallets.front().number;
    const QString& other = house.wallets[1];
    const qint64 amount = 500 + kind * 137 % 3000;
    const qint64 fee = Money::commission(amount);
    const auto paid = [&](Operation operation) {
        operation.amount = -amount, operation.currency = "EUR", operation.fee = fee, operation.from = own;
        const QString type = operation.type;
        Operation& done = add(std::move(operation), daysAgo);
        post(done, "EUR", type, -amount);
        post(done, "EUR", type == "WITHDRAWAL" ? "WITHDRAWAL FEE" : "TRANSFER FEE", -fee);
    };
    const auto received = [&](const QString& from, const QString& message) {
        Operation& done = add({.type = "INCOMING TRANSFER",
                                  .amount = amount,
                                  .currency = "EUR",
                                  .from = from,
                                  .to = own,
                                  .message = message},
            daysAgo);
        post(done, "EUR", "INCOMING TRANSFER", amount);
    };

    switch (kind % 12) {
    case 0: {
        Operation& done
            = add({.type = "DEPOSIT", .amount = amount, .currency = "EUR", .to = own, .description = "Bank transfer"},
                daysAgo);
        return post(done, "EUR", "DEPOSIT", amount);
    }
    case 1:
        return paid({.type = "OUTGOING TRANSFER", .to = partnerPhone, .message = "Thank you"});
    case 2:
        return received(partnerPhone, "Happy birthday! 🎂🎉");
    case 3: {
        Operation& done = add({.type = "INTERNAL TRANSFER",
                                  .amount = amount,
                                  .currency = "EUR",
                                  .from = own,
                                  .to = result.wallets[1].number},
            daysAgo);
        post(done, "EUR", "INTERNAL TRANSFER", -amount);
        return post(done, other, "INTERNAL TRANSFER", Money::convert(amount, "EUR", other));
    }
    case 4:
        return paid({.type = "WITHDRAWAL", .to = "411111******1111", .description = "[Card: ************1111]"});
    case 5:
        return paid({.type = "WITHDRAWAL", .to = "529900******1234", .description = "To the prepaid card 1234"});
    case 6:
        return paid({.type = "ORDER OF PREPAID CARD", .to = "morvane", .description = "Virtual"});
    case 7:
        return paid({.type = "MERCHANT TRANSFER", .to = "morvane", .description = "Ban for 3 days"});
    case 8:
        return paid({.type = "OUTGOING TRANSFER",
            .to = "2003004015000019",
            .message = "The rent of the flat for this month, together with our part of the heating and of the new "
                       "washing machine in the cellar. Please tell the others."});
    case 9:
        return received("2003004015000019", "<b>1 EUR</b> & more: 100 % of it");
    case 10:
        add({.type = "OUTGOING TRANSFER",
                .status = "CANCELLED",
                .amount = -amount,
                .currency = "EUR",
                .from = own,
                .to = "+41790002005"},
            daysAgo);
        return;
    default:
        add({.type = "WITHDRAWAL",
                .status = "PENDING",
                .amount = -amount,
                .currency = "EUR",
                .from = own,
                .description = "Bank transfer"},
            daysAgo);
    }
}

void PaySeed::settle(const std::vector<qint64>& balances)
{
    for (size_t i = 0; i < result.wallets.size(); ++i) {
        Wallet& wallet = result.wallets[i];
        wallet.balance = balances[i];
        qint64 missing = wallet.balance;
        for (const Operation& operation : history)
            for (const Posting& posting : operation.postings)
                missing -= posting.wallet == wallet.number ? posting.amount : 0;
        Operation& first = add({.type = "DEPOSIT",
                                   .amount = missing,
                                   .currency = wallet.currency,
                                   .to = wallet.number,
                                   .description = "Bank transfer"},
            year);
        post(first, wallet.currency, "DEPOSIT", missing);
    }
}

void PaySeed::addCards()
{
    struct Card {
        const char *number, *programme, *status;
        qint64 balance;
    };
    const Card cards[] {
        {"5299001200011234", "virtual", PrepaidCard::active, 8500},
        {"5299001222335678", "plastic", PrepaidCard::fresh, 0},
        {"5299001200029012", "plastic", PrepaidCard::blocked, 1250},
        {"5299001200033456", "plastic", PrepaidCard::barred, 0},
        {"5299001200047890", "virtual", PrepaidCard::closed, 0},
    };
    const qint64 now = World::now();
    for (const Card& card : cards)
        result.cards.push_back({.id = ++result.lastCard,
            .number = card.number,
            .programme = card.programme,
            .status = card.status,
            .currency = "EUR",
            .valid = QDate::currentDate().addYears(2).toString("MM/yy"),
            .code = "737",
            .balance = card.balance,
            .created = now - result.lastCard * 10 * day});
    result.orders = {{.id = 9, .programme = "virtual", .currency = "EUR", .created = now - 3 * day}};
    result.ownCards = {
        {"k1", "411111******1111", "EUR", OwnCard::verified, "Debit", "09/29"},
        {"k2", "555555******4444", "EUR", OwnCard::unverified, "Credit", "01/30"},
        {"k3", "400000******0002", "USD", "PENDING", "Debit", "04/28"},
        {"k4", "510510******5100", "EUR", "REJECTED", "Credit", "11/27"},
    };
}

void PaySeed::addNews()
{
    result.news = {
        {7, "New rates", "From next month on the <a href=\"https://example.org/rates\">new rates</a> hold.", "News"},
        {8, "New terms", "Please read the <a href=\"https://example.org/terms\">new terms</a> and accept them.",
            "Confirmation required"},
    };
}
