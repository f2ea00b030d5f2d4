/*
 * Moves money: to another person, to the shop, or between two wallets of one account, and tells
 * beforehand the commission and the exchange rate. Payments to others go through pay(), which
 * checks the small-payment limits, charges the wallet and enters the operation; the caller then
 * credits the receiver or settles the order with the entry it gets back. Amounts are whole
 * hundredths of their currency throughout, and an exception thrown before the charge leaves the
 * books as they were.
 */
#include "Bank.h"
#include "pay/Money.h"
#include "pay/PayCall.h"

#include <QDate>
#include <QJsonArray>
#include <QJsonObject>

namespace {
constexpr qint64 euro = 100;
constexpr auto shop = "morvane";

QString today() { return QDate::currentDate().toString(Qt::ISODate); }

QJsonValue commission(PayCall& call)
{
    const QString currency = call.currency();
    const qint64 fee = Money::commission(call.amount());
    QJsonArray pairs;
    pairs.append(QJsonArray {Money::text(fee), currency}); // in braces, clang would take the one pair for the list
    // A second pair gives the fee in euros, unless the first is in euros already.
    if (currency != "EUR")
        pairs.append(QJsonArray {Money::text(Money::convertFee(fee, currency, "EUR")), "EUR"});
    return pairs;
}

// Small payments pass without the payment password, where the customer has allowed it. Gives what such payments
// then come to today.
qint64 spentWithoutPassword(const PayCall& call, qint64 amount)
{
    const Account& account = call.account();
    const PayHouse& house = call.books().house;
    // Limits are in whole euros, amounts in hundredths: a house limit of 30 becomes 3000. A
    // negative own limit means that the house's counts, while an own limit of 0 lets no payment
    // through without the password.
    const auto limit = [](qint64 own, int most) { return (own < 0 ? most : own) * euro; };
    const qint64 size = Money::convert(amount, call.currency(), "EUR");
    // A total from an earlier day counts as nothing, so no reset at midnight is needed. With a day
    // limit of 150, 140 euros spent today and 20 more make 16000, above 15000, and are refused; on
    // the next day the same 20 pass. The commission is not part of the sum.
    const qint64 all = size + (account.spentOn == today() ? account.spent : 0);
    if (!account.oneClick)
        throw PayRefusal(PayRefusal::NeedsPassword);
    if (size > limit(account.paymentLimit, house.paymentLimit))
        throw PayRefusal(PayRefusal::AbovePaymentLimit);
    if (all > limit(account.dayLimit, house.dayLimit))
        throw PayRefusal(PayRefusal::AboveDayLimit);
    return all;
}

// The amount and the commission leave the wallet that the request names.
const Operation& pay(PayCall& call, Operation operation)
{
    const qint64 amount = call.amount();
    Account& account = call.account();
    Wallet& wallet = call.wallet("from");
    // The limits are checked before the charge, but the new total is stored after it. If the
    // charge throws, the day's allowance is not used up.
    const qint64 spent = call.session->password ? 0 : spentWithoutPassword(call, amount);
    operation.amount = -amount;
    operation.currency = call.currency();
    operation.fee = Money::commission(amount);
    operation.from = wallet.number;
    operation.postings = call.charge(wallet, operation.type, amount, operation.fee);
    if (!call.session->password) {
        account.spentOn = today();
        account.spent = spent;
    }
    return call.books().enter(account, std::move(operation));
}

struct Receiver {
    QString name {}; // as the sender sees it
    Account* account = nullptr;
};

// Finds whom the request means by wallet number, user id or, for any other kind, phone number. An
// unknown user id is refused, while an unknown wallet or phone number gives a receiver without an
// account. Somebody found by id or phone is shown to the sender by phone number.
Receiver receiverOf(PayCall& call)
{
    const QString to = call.text("to");
    const QString kind = call.text("to_type");
    // Numbers may be typed in groups, so the spaces go before the look-up, while the name keeps
    // them.
    if (kind == "wallet" || kind == "iban")
        return {to, call.books().accountOfWallet(QString(to).remove(' '))};
    const User* user = kind == "bquid" ? call.bank.world.user(to)
                                       : call.bank.world.userByPhone(QString(to).remove('+').toLongLong());
    if (!user && kind == "bquid")
        throw PayRefusal(PayRefusal::NoWallet, "Unknown receiver");
    if (!user)
        return {to};
    return {"+" + QString::number(user->phone), call.books().account(*user)};
}

QJsonValue answerOf(const Operation& operation) { return QJsonArray {operation.uid, operation.status}; }

QJsonValue send(PayCall& call)
{
    // This stands before pay(), so that an unknown user id is refused before money has left the
    // wallet.
    const Receiver receiver = receiverOf(call);
    const QString code = call.text("code");
    // A code makes the transfer wait as PENDING, and the operation keeps its digest, not the code
    // itself.
    const Operation& sent = pay(call,
        {.type = "OUTGOING TRANSFER",
            .status = code.isEmpty() ? "COMPLETED" : "PENDING",
            .to = receiver.name,
            .message = call.text("message"),
            .code = code.isEmpty() ? QString() : World::digestOf(code)});
    // Without an account in these books, the operation stays on the sender's side alone.
    if (receiver.account)
        call.books().receive(*receiver.account, sent, "+" + QString::number(call.user().phone));
    return answerOf(sent);
}

QJsonValue buy(PayCall& call)
{
    if (call.text("to") != shop)
        throw PayRefusal(PayRefusal::NoWallet, "Unknown merchant");
    PaidBans& bans = call.bank.paidBans;
    // The order is looked up before the money leaves and marked as paid afterwards, because the
    // mark needs the uid of the entered operation. Without a matching order the payment is still
    // made and no ban is touched.
    PaidBan* ordered = bans.payable(call.text("order_details"), call.amount(), call.currency());
    const Operation& paid
        = pay(call, {.type = "MERCHANT TRANSFER", .to = shop, .description = call.text("description")});
    if (ordered)
        bans.pay(*ordered, paid.uid);
    return answerOf(paid);
}

struct Exchange {
    qint64 debit = 0, credit = 0;
};

// Works out both sides from the one amount in the request, whose currency may be that of either
// side: 10 USD asked for between a EUR and a USD wallet are converted to EUR for the debit and to
// USD for the credit.
Exchange exchange(const PayCall& call, const QString& from, const QString& to)
{
    const qint64 amount = call.amount();
    const QString currency = call.currency();
    return {Money::convert(amount, currency, from), Money::convert(amount, currency, to)};
}

QJsonValue rate(PayCall& call)
{
    const QString from = call.currency("from");
    const QString to = call.currency("to");
    const auto [debit, credit] = exchange(call, from, to);
    QJsonObject result {{"debit_amount", Money::text(debit)}, {"credit_amount", Money::text(credit)}};
    // The side whose amount was not asked for tells how it came about.
    const QString changed = call.currency() == from ? "credit" : "debit";
    for (const QString& side : {QString("debit"), QString("credit")}) {
        const bool tells = from != to && side == changed;
        const QString markup = Money::text(Money::commission(side == "credit" ? credit : debit) / 2);
        result[side + "_instrument"] = tells ? QJsonValue(from + '/' + to) : QJsonValue();
        result[side + "_rate"] = tells ? QJsonValue(Money::rate(from, to)) : QJsonValue();
        result[side + "_markup"] = tells ? QJsonValue(markup + ' ' + (side == "credit" ? to : from)) : QJsonValue();
    }
    return result;
}

QJsonValue transfer(PayCall& call)
{
    Wallet& from = call.wallet("from");
    Wallet& to = call.wallet("to");
    // wallet() gives references, so equal addresses mean that both names lead to the same wallet.
    if (&from == &to)
        throw PayRefusal(PayRefusal::NoWallet);
    const auto [debit, credit] = exchange(call, from.currency, to.currency);
    const QString type = "INTERNAL TRANSFER";
    // The fee is 0, and pay() is passed by, so the day's total for small payments stays as it is.
    std::vector<Posting> postings = call.charge(from, type, call.amount(), 0);
    postings.push_back(call.books().post(to, type, credit, to.currency));
    // back() is the credit just added, whatever number of postings the charge gave. It records how
    // much left the other wallet, and in which currency.
    if (from.currency != to.currency) {
        postings.back().originalCurrency = from.currency;
        postings.back().originalAmount = debit;
    }
    return answerOf(call.books().enter(call.account(),
        {.type = type,
            .amount = call.amount(),
            .currency = call.currency(),
            .from = from.number,
            .to = to.number,
            .postings = std::move(postings)}));
}
}

PayMethods PayAreas::transfers()
{
    return {
        {"GET money/send/commission", {commission, PayMethod::S}},
        {"GET money/deposit/commission", {commission, PayMethod::S}},
        {"GET money/withdrawal/commission", {commission, PayMethod::S}},
        {"PUT money/send", {send, PayMethod::SL}},
        {"PUT money/merchant", {buy, PayMethod::SL}},
        {"GET money/transfer/rate", {rate, PayMethod::S}},
        {"PUT money/transfer", {transfer, PayMethod::SPL}},
    };
}
