/*
 * Sets up two payment servers over one bank, each with its own limits, wallets and keys, and hands
 * a request to the one whose name leads its path. An invoice between two residents is settled in
 * the books of the europe server alone, out of the payer's first wallet.
 */
#include "pay/Payments.h"

#include "Bank.h"

#include <QJsonObject>
#include <cmath>

namespace {
const PayHouse swissHouse {
    .name = "swiss", .paymentLimit = 100, .dayLimit = 500, .wallets = {"EUR", "CHF"}, .iban = true, .oneClick = false};
const PayHouse europeHouse {
    .name = "europe", .paymentLimit = 30, .dayLimit = 150, .wallets = {"EUR", "USD", "GBP"}, .oneClick = true};
}

Payments::Payments(Bank& bank)
    : swiss(bank, swissHouse, bank.options.swissKeys)
    , europe(bank, europeHouse, bank.options.europeKeys)
{
}

std::optional<HttpReply> Payments::answer(const HttpRequest& request)
{
    // For "/swiss/login" the swiss server is asked for "login"; a path that fits neither name
    // gives an empty optional.
    for (PayServer* server : {&swiss, &europe})
        if (const QString path = '/' + server->books.house.name + '/'; request.path.startsWith(path))
            return server->answer(request, request.path.mid(path.size()));
    return {};
}

bool Payments::give(const User& from, const User& to, const QJsonObject& invoice)
{
    Account* payer = europe.books.account(from);
    Account* payee = europe.books.account(to);
    // The books count in hundredths, so 12.34 becomes 1234. A missing amount reads as 0 and is
    // refused below.
    const qint64 amount = std::llround(invoice["amount"].toDouble() * 100);
    if (!payer || !payee || payer->wallets.empty() || amount <= 0)
        return false;
    const QString currency = invoice["currency"].toString();
    Wallet& wallet = payer->wallets.front();
    const Posting posting = europe.books.post(wallet, "OUTGOING TRANSFER", -amount, currency);
    const Operation& sent = europe.books.enter(*payer,
        {.type = "OUTGOING TRANSFER",
            .amount = -amount,
            .currency = currency,
            .from = wallet.number,
            .to = "+" + QString::number(to.phone),
            .message = invoice["message"].toString(),
            .postings = {posting}});
    // The payee's side is made from the entered operation, so it has to come after enter().
    europe.books.receive(*payee, sent, "+" + QString::number(from.phone));
    return true;
}
