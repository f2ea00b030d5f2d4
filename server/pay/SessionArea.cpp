/*
 * Answers the requests that open and close a payments session, give or change the payment
 * password, and ask for the server's settings. A login turns the token of a bank session into a
 * session of this server, and the later methods work on the account behind it. Refusals are thrown
 * as PayRefusal, so a handler that returns has done its work.
 */
#include "Bank.h"
#include "pay/Money.h"
#include "pay/PayCall.h"

#include <QCryptographicHash>
#include <QJsonArray>
#include <QJsonObject>
#include <QSet>
#include <algorithm>

namespace {
constexpr int shortestPassword = 6;
constexpr int differentSymbols = 4;

QJsonValue login(PayCall& call)
{
    const QByteArray word = call.bank.options.tokenWord.toUtf8();
    // The key is the digest written as 32 hex digits, not its 16 raw bytes.
    const QString key = QString::fromLatin1(QCryptographicHash::hash(word, QCryptographicHash::Md5).toHex());
    const User* user = call.bank.world.userBySession(call.bank.cipher.decrypt(call.text("bqtoken"), key));
    if (!user)
        throw PayRefusal(PayRefusal::UnknownKey);
    if (!call.books().account(*user))
        throw PayRefusal(PayRefusal::NoAccount);
    return QJsonObject {{"session_id", call.server.open(user->uid)}};
}

QJsonValue logout(PayCall& call)
{
    // An id that is not in the session map changes nothing, as erase() then finds no entry.
    call.server.close(QString::fromUtf8(QByteArray::fromPercentEncoding(call.text("session_id").toUtf8())));
    return true;
}

QJsonValue enterPassword(PayCall& call)
{
    call.server.checkPassword(call.account(), call.text("password"));
    // The flag belongs to this session, not to the account; pay() reads it to decide whether the
    // small-payment limits apply.
    call.session->password = true;
    return 1;
}

QJsonValue changePassword(PayCall& call)
{
    const QString fresh = call.text("new");
    call.server.checkPassword(call.account(), call.text("current"));
    // "aabbcc" fails with three different symbols and "123456" for being all digits, while
    // "abcd12" passes.
    if (fresh.size() < shortestPassword || QSet<QChar>(fresh.begin(), fresh.end()).size() < differentSymbols
        || std::ranges::all_of(fresh, [](QChar symbol) { return symbol.isDigit(); }))
        throw PayRefusal(PayRefusal::WeakPassword);
    call.account().password = World::digestOf(fresh);
    // Just this one refusal ends with a new password; another one stays in force.
    if (call.account().refusal == PayRefusal::OldPassword)
        call.account().refusal = 0;
    call.books().save(call.account());
    return true;
}

QJsonValue options(PayCall& call)
{
    const PayHouse& house = call.books().house;
    return QJsonObject {{"currency-list", QJsonArray::fromStringList(Money::currencies())},
        {"ppcards-currency", QJsonArray {"EUR", "USD"}},
        {"gtc-text", "The card belongs to the bank. Report its loss at once. The fee is not paid back."},
        {"max_pwp_limit_amount", house.paymentLimit}, {"max_pwp_limit_daily", house.dayLimit},
        {"ppcards-actions-disabled", false}, {"disable_plastic_ppcard_order", false}};
}
}

PayMethods PayAreas::session()
{
    return {
        {"POST login", {login}},
        {"POST logout", {logout, PayMethod::Session}},
        {"POST session", {enterPassword, PayMethod::S}},
        {"POST account/password", {changePassword, PayMethod::Session}},
        {"GET system/options", {options}},
    };
}
