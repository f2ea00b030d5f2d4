/*
 * Makes up an account with a past, as the user's lot at this house says. The constructor sets the
 * account's marks and gives it no wallet, one empty wallet, or a full set with history, cards and
 * news. In a full account the entries are invented first, with their postings, and the balances
 * are made to fit afterwards by an opening deposit for each wallet. Wallet numbers, ibans and
 * customer numbers follow from the digits of the user's uid, so they come out the same each time;
 * operation ids are random.
 */
#include "pay/PaySeed.h"

#include "pay/Money.h"
#include "pay/PayRefusal.h"
#include "world/World.h"

#include <QDateTime>

namespace {
constexpr qint64 day = 24 * 3600;
// How many days back the opening deposits lie; the other entries are spread over the time since.
constexpr int year = 360;

// One for each wallet, by its place in the house's list. settle() reads them by index, so a house
// may have three wallets at most.
const std::vector<qint64> balances {123'456, 84'000, 31'275};
const QString partnerPhone = "+41790002000";

// Numbers of demo's wallets, cards and customers begin here; others follow by their uid. No number stands for two
// wallets, or a payment to the wrong bank would pass.
constexpr qint64 firstWallets = 200'300'399'500;
constexpr qint64 firstSwissWallets = 300'400'399'500;
constexpr qint64 firstIban = 123'456'789;
constexpr qint64 firstCustomer = 99'234;

// Strings all digits together: u1001 gives 1001, a1b2 gives 12, and text without digits gives 0.
// Users whose digits agree would share their wallet numbers.
qint64 numberOf(const QString& user)
{
    qint64 number = 0;
    for (const QChar symbol : user)
        if (symbol.isDigit())
            number = number * 10 + symbol.digitValue();
    return number;
}

// Appends a Luhn check digit. Doubling starts with the last digit, as the check digit will stand
// behind it. For 18: 8 doubled is 16, less 9 is 7, plus 1 is 8, so 2 follows and the result is
// 182. The outer % 10 turns a 10 into 0.
QString withCheckDigit(const QString& digits)
{
    int sum = 0;
    for (qsizetype i = 0; i < digits.size(); ++i) {
        const int doubled = digits[digits.size() - 1 - i].digitValue() * (i % 2 ? 1 : 2);
        sum += doubled > 9 ? doubled - 9 : doubled;
    }
    return digits + QString::number((10 - sum % 10) % 10);
}

// Follows the IBAN rule: the country's letters and two zeros go to the end as numbers, and the
// check is 98 less the remainder by 97. That lies between 2 and 98, so it is padded to two digits.
QString ibanOf(qint64 account)
{
    const QString bank = "08888" + QString::number(account).rightJustified(12, '0');
    int rest = 0;
    // Goes digit by digit, as a number of 23 digits does not fit into 64 bits; the value before
    // each % is 969 at most.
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
    // Limited, Bare and Fresh end here too; the constructor deals with them by other means.
    default:
        return 0;
    }
}

// What somebody does in a year, again and again. The own wallet and the amount come with each.
const std::vector<Operation>& examples()
{
    // Never deleted, so it stays whole up to the very end of the program.
    static const auto* all = new std::vector<Operation> {
        {.type = "DEPOSIT", .description = "Bank transfer"},
        {.type = "OUTGOING TRANSFER", .to = partnerPhone, .message = "Thank you"},
        {.type = "INCOMING TRANSFER", .from = partnerPhone, .message = "Happy birthday! 🎂🎉"},
        {.type = "INTERNAL TRANSFER"},
        {.type = "WITHDRAWAL", .to = "411111******1111", .description = "[Card: ************1111]"},
        {.type = "WITHDRAWAL", .to = "529900******1234", .description = "To the prepaid card 1234"},
        {.type = "ORDER OF PREPAID CARD", .to = "morvane", .description = "Virtual"},
        {.type = "MERCHANT TRANSFER", .to = "morvane", .description = "Ban for 3 days"},
        {.type = "OUTGOING TRANSFER",
            .to = "2003004015000019",
            .message = "The rent of the flat for this month, together with our part of the heating and of the new "
                       "washing machine in the cellar. Please tell the others."},
        {.type = "INCOMING TRANSFER", .from = "2003004015000019", .message = "<b>1 EUR</b> & more: 100 % of it"},
        {.type = "OUTGOING TRANSFER", .status = "CANCELLED", .to = "+41790002005"},
        {.type = "WITHDRAWAL", .status = "PENDING", .description = "Bank transfer"},
    };
    return *all;
}
}

PaySeed::PaySeed(const PayHouse& house, const User& user, int count)
    : m_house(house)
    , m_lot(house.name == "swiss" ? Lot::of(user.phone).swiss : Lot::of(user.phone).europe)
{
    // The account then stays empty, so hasAccount() must be asked before account() is used.
    if (!hasAccount())
        return;
    m_result = {.uid = user.uid,
        .user = user.uid,
        .customer = firstCustomer + numberOf(user.uid),
        .password = World::digestOf(password),
        .refusal = refusalOf(m_lot),
        .limited = m_lot == Lot::Account::Limited,
        .bare = m_lot == Lot::Account::Bare,
        .oneClick = house.oneClick,
        .paymentLimit = 20,
        .dayLimit = -1};
    // Fresh gets one empty wallet and Bare none at all. Accounts that carry a refusal are filled
    // like the rest.
    if (m_lot == Lot::Account::Fresh)
        m_result.wallets.push_back(wallet(house, m_result, "EUR"));
    else if (m_lot != Lot::Account::Bare)
        fill(count);
}

// Makes the next wallet but does not add it. Its place comes from the number of wallets in the
// account, so each must be added before the next is made. For user number 1001 without wallets,
// the number is 200300400501, then 001, then the check digit 7.
Wallet PaySeed::wallet(const PayHouse& house, const Account& account, const QString& currency)
{
    const auto index = qint64(account.wallets.size());
    const qint64 owner = numberOf(account.user);
    const qint64 first = house.iban ? firstSwissWallets : firstWallets;
    // Ibans leave ten places for each owner: 1001 begins at 123456799 and 1002 at 123456809. An
    // eleventh wallet would run into the next owner's.
    return {
        .number = withCheckDigit(QString::number(first + owner) + QString::number(index + 1).rightJustified(3, '0')),
        .iban = house.iban ? ibanOf(firstIban + (owner - 1000) * 10 + index) : QString(),
        .currency = currency};
}

// The wallets come first, since the entries name them, and settle() comes after the entries, whose
// sums it needs. The house's list must hold EUR and a second currency, as addOne() posts to both.
void PaySeed::fill(int count)
{
    for (const QString& currency : m_house.wallets)
        m_result.wallets.push_back(wallet(m_house, m_result, currency));
    m_result.wallets.front().description = "Every day";

    // The oldest entry brings what the wallets hold beyond all others.
    const int others = count - 1 - int(m_result.wallets.size());
    // With a count of 30 and three wallets, others is 26: three places go to the opening deposits
    // and one to the pending transfer. Entry 1 is then 360 - 13 = 347 days old, and entry 26 is
    // 360 - 346 = 14.
    for (int i = 1; i <= others; ++i)
        addOne(i, year - year * i / (others + 1));
    settle();
    // Has no postings, so the balances that settle() has just fixed still hold. The operation
    // keeps a digest of the code, not the code.
    add({.type = "INCOMING TRANSFER",
            .status = "PENDING",
            .amount = 2500,
            .currency = "EUR",
            .from = "+41790002001",
            .to = m_result.wallets.front().number,
            .message = "For the tickets. The code is in my letter.",
            .code = World::digestOf(code)},
        0);
    addCards();
    addNews();
}

// The reference leads into m_history and may dangle after the next add(). An entry of today is ten
// minutes old and has no later update; older ones were updated five minutes after they were made.
Operation& PaySeed::add(Operation operation, int daysAgo)
{
    operation.uid = World::random(8).toUpper();
    operation.account = m_result.uid;
    operation.created = World::now() - 600 - daysAgo * day;
    operation.updated = operation.created + (daysAgo > 0 ? 300 : 0);
    return m_history.emplace_back(std::move(operation));
}

// Writes into the operation alone; the wallet's balance is left to settle(). The account must have
// a wallet in this currency.
void PaySeed::post(Operation& operation, const QString& currency, const QString& type, qint64 amount)
{
    const Wallet* wallet = m_result.walletIn(currency);
    Posting posting {.wallet = wallet->number, .type = type, .currency = currency, .amount = amount};
    if (currency != operation.currency) {
        posting.originalCurrency = operation.currency;
        // The sign follows the posting, not the operation: an internal transfer has an amount
        // above 0, though one of its postings takes money out.
        posting.originalAmount = amount < 0 ? -std::abs(operation.amount) : std::abs(operation.amount);
    }
    operation.postings.push_back(posting);
}

void PaySeed::addOne(int kind, int daysAgo)
{
    Operation operation = examples()[kind % examples().size()];
    const QString type = operation.type;
    const bool comesIn = type == "DEPOSIT" || type == "INCOMING TRANSFER";
    const bool isInternal = type == "INTERNAL TRANSFER";
    const bool isDone = operation.status == "COMPLETED";
    // The % binds before the +, so amounts run from 500 to 3499 cents: kind 1 gives 637, and kind
    // 22 gives 3014 % 3000 + 500 = 514.
    const qint64 amount = 500 + kind * 137 % 3000;
    // A commission falls only on completed payments that leave the account.
    const qint64 fee = isDone && !comesIn && !isInternal ? Money::commission(amount) : 0;
    (comesIn ? operation.to : operation.from) = m_result.wallets.front().number;
    if (isInternal)
        operation.to = m_result.wallets[1].number;
    operation.amount = comesIn || isInternal ? amount : -amount;
    operation.currency = "EUR";
    operation.fee = fee;
    // The operation is moved away here, which is why type was copied above. Later steps must use
    // added.
    Operation& added = add(std::move(operation), daysAgo);
    if (!isDone)
        return;
    // Pending and cancelled entries have returned by now, so only completed ones move money.
    post(added, "EUR", type, comesIn ? amount : -amount);
    if (isInternal)
        post(added, m_house.wallets[1], type, Money::convert(amount, "EUR", m_house.wallets[1]));
    if (fee > 0)
        post(added, "EUR", type == "WITHDRAWAL" ? "WITHDRAWAL FEE" : "TRANSFER FEE", -fee);
}

// Sets each balance and adds an opening deposit that makes the wallet's postings sum up to it.
// With 84000 to reach and postings that sum up to -1500, missing is 85500.
void PaySeed::settle()
{
    for (size_t i = 0; i < m_result.wallets.size(); ++i) {
        Wallet& wallet = m_result.wallets[i];
        wallet.balance = balances[i];
        qint64 missing = wallet.balance;
        for (const Operation& operation : m_history)
            for (const Posting& posting : operation.postings)
                missing -= posting.wallet == wallet.number ? posting.amount : 0;
        // The oldest entry is added after newer ones, so m_history is not in order of time.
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
    // Braced values are worked out from first to last, so created sees the id that was just
    // counted up: cards 31 to 35 are 310 to 350 days old.
    for (const Card& card : cards)
        m_result.cards.push_back({.id = ++m_result.lastCard,
            .number = card.number,
            .programme = card.programme,
            .status = card.status,
            .currency = "EUR",
            .valid = QDate::currentDate().addYears(2).toString("MM/yy"),
            .code = "737",
            .balance = card.balance,
            .created = now - m_result.lastCard * 10 * day});
    // With ready left at 0, this order never turns into a card.
    m_result.orders = {{.id = 9, .programme = "virtual", .currency = "EUR", .created = now - 3 * day}};
    m_result.ownCards = {
        {"k1", "411111******1111", "EUR", OwnCard::verified, "Debit", "09/29"},
        {"k2", "555555******4444", "EUR", OwnCard::unverified, "Credit", "01/30"},
        {"k3", "400000******0002", "USD", "PENDING", "Debit", "04/28"},
        {"k4", "510510******5100", "EUR", "REJECTED", "Credit", "11/27"},
    };
}

void PaySeed::addNews()
{
    m_result.news = {
        {7, "New rates", "From next month on the <a href=\"https://example.org/rates\">new rates</a> hold.", "News"},
        {8, "New terms", "Please read the <a href=\"https://example.org/terms\">new terms</a> and accept them.",
            "Confirmation required"},
    };
}
