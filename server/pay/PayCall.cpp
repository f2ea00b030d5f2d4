/*
 * Turns the text fields of a request into values that are fit to use, and throws a PayRefusal for
 * one that is not. Looking up a wallet needs the holder that PayServer::admit sets, so it works
 * only for methods that ask for a session; charge reads the payment's currency from the request by
 * itself.
 */
#include "pay/PayCall.h"

#include "Bank.h"
#include "pay/Money.h"

namespace {
constexpr qint64 largestPayment = 1'000'000;
}

qint64 PayCall::amount(const char* name) const
{
    const auto cents = Money::cents(text(name));
    if (!cents || *cents <= 0 || *cents > largestPayment)
        throw PayRefusal(PayRefusal::WrongAmount);
    return *cents;
}

QString PayCall::currency(const char* name) const
{
    const QString code = text(name).toUpper();
    if (!Money::currencies().contains(code))
        throw PayRefusal(PayRefusal::WrongAmount, "Unknown currency");
    return code;
}

Wallet& PayCall::wallet(const char* name) const
{
    Wallet* found = account().wallet(text(name));
    if (!found)
        throw PayRefusal(PayRefusal::NoWallet);
    return *found;
}

User& PayCall::user() const { return *bank.world.user(session->user); }

std::vector<Posting> PayCall::charge(Wallet& wallet, const QString& type, qint64 amount, qint64 fee) const
{
    const QString code = currency();
    const qint64 charged = Money::convertFee(fee, code, wallet.currency);
    // Both parts are in the wallet's currency here. The test stands before the first posting, so a
    // refusal leaves none behind.
    if (Money::convert(amount, code, wallet.currency) + charged > wallet.balance)
        throw PayRefusal(PayRefusal::NotEnough);
    std::vector<Posting> result {books().post(wallet, type, -amount, code)};
    if (charged > 0)
        result.push_back(
            books().post(wallet, type == "WITHDRAWAL" ? "WITHDRAWAL FEE" : "TRANSFER FEE", -charged, wallet.currency));
    return result;
}
