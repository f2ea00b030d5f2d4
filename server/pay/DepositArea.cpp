#include "Bank.h"
#include "pay/Money.h"
#include "pay/PayCall.h"

#include <QJsonObject>

namespace {
constexpr qint64 largestWithoutPage = 10'000;

void deposit(Books& books, Account& account, qint64 amount, const QString& currency, const QString& description)
{
    Wallet* wallet = account.walletIn(currency);
    if (!wallet)
        wallet = &books.openWallet(account, currency, {});
    const Posting posting = books.post(*wallet, "DEPOSIT", amount, currency);
    books.enter(account,
        {.type = "DEPOSIT",
            .amount = amount,
            .currency = currency,
            .to = wallet->number,
            .description = description,
            .postings = {posting}});
}

QString instructions(const PayCall& call, const QString& amount)
{
    const QStringList lines {"Please transfer " + amount + " to this account:", "Bank:\tMorvane & Sons, Zürich",
        "IBAN:\tCH5308888000123456789", "For:\tCustomer " + QString::number(call.account().customer),
        "The money arrives within two days."};
    return lines.join('\n');
}

QJsonValue putDeposit(PayCall& call)
{
    const qint64 amount = call.amount();
    const QString currency = call.currency();
    const QString type = call.text("type");
    const QString shown = Money::text(amount) + ' ' + currency;
    if (type == "WIRE")
        return QJsonObject {{"text", instructions(call, shown)}};
    if (type == "MCARD") {
        const OwnCard* card = call.account().ownCard(call.text("card_uid"));
        if (!card || card->status != OwnCard::verified)
            throw PayRefusal(PayRefusal::NoOwnCard);
        deposit(call.books(), call.account(), amount, currency, "Card " + card->number);
        return QJsonObject {{"text", shown + " came from your card " + card->number + "."}};
    }
    Books& books = call.books();
    const User& user = call.user();
    return QJsonObject {{"url",
        call.server.address({.kind = "deposit",
            .heading = "Deposit",
            .text = "Pay " + shown + " into your account?",
            .user = type == "CC" ? user.uid : QString(),
            .work = [&books, &user, amount, currency] {
                deposit(books, *books.account(user), amount, currency, "Card payment");
            }})}};
}

void withdraw(PayCall& call, const QString& to, const QString& description)
{
    const qint64 amount = call.amount();
    const qint64 fee = Money::commission(amount);
    Wallet& wallet = call.wallet("from");
    std::vector<Posting> postings = call.charge(wallet, "WITHDRAWAL", amount, fee);
    call.books().enter(call.account(),
        {.type = "WITHDRAWAL",
            .status = to.isEmpty() ? "PENDING" : "COMPLETED",
            .amount = -amount,
            .currency = call.currency(),
            .fee = fee,
            .from = wallet.number,
            .to = to,
            .description = description,
            .postings = std::move(postings)});
}

QJsonValue toBank(PayCall& call)
{
    if (call.amount() < largestWithoutPage) {
        withdraw(call, {}, "Bank transfer");
        return QJsonObject();
    }
    call.wallet("from");
    // The session may have ended when the page is answered.
    PayCall later = call;
    later.session = nullptr;
    const User& user = call.user();
    return QJsonObject {{"url",
        call.server.address({.kind = "withdrawal",
            .heading = "Withdrawal",
            .text = "Send " + Money::text(call.amount()) + ' ' + call.currency() + " to your bank account?",
            .user = user.uid,
            .work = [later, &user]() mutable {
                later.holder = later.books().account(user);
                withdraw(later, {}, "Bank transfer");
            }})}};
}

QJsonValue putWithdrawal(PayCall& call)
{
    const QString type = call.text("type");
    if (type == "WIRE")
        return toBank(call);
    if (type == "CARD") {
        const OwnCard* card = call.account().ownCard(call.text("card"));
        if (!card || card->status != OwnCard::verified)
            throw PayRefusal(PayRefusal::NoOwnCard);
        withdraw(call, card->number, "[Card: ************" + card->number.right(4) + "]");
        return QJsonObject {{"success", "The money is on its way to your card " + card->number + "."}};
    }
    PrepaidCard* card = call.account().card(call.text("card"));
    if (!card || card->status != PrepaidCard::active)
        throw PayRefusal(PayRefusal::NoCards);
    withdraw(call, card->masked(), "To the prepaid card " + card->number.right(4));
    card->balance += Money::convert(call.amount(), call.currency(), card->currency);
    call.books().save(call.account());
    return QJsonObject {{"success", "The money is on your card " + card->masked() + "."}};
}
}

PayMethods PayAreas::deposits()
{
    return {
        {"PUT money/deposit", {putDeposit, PayMethod::SPL}},
        {"PUT money/withdrawal", {putWithdrawal, PayMethod::SPL}},
    };
}
