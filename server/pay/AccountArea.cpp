/*
 * Answers the payments calls about a customer's account. The table at the end ties verb and path
 * to a function, which reads the fields of the PayCall, works on the account and gives back JSON.
 * Refusals are thrown as PayRefusal before the function has changed anything. Functions that
 * change the account save it before they answer.
 */
#include "Bank.h"
#include "pay/Money.h"
#include "pay/PayCall.h"

#include <QJsonArray>
#include <QJsonObject>
#include <algorithm>

namespace {
// The fields of the questionnaire. One filled field is enough for takeAnswers.
const QStringList questions {"make_transfers_number", "make_transfers_amount", "make_payments_number",
    "make_payments_amount", "receive_payments_number", "receive_payments_amount", "form_html"};

QJsonObject show(const Wallet& wallet)
{
    // A wallet without an IBAN shows null and not an empty text.
    return {{"ACCOUNT_NUMBER", wallet.number}, {"IBAN", wallet.iban.isEmpty() ? QJsonValue() : wallet.iban},
        {"CURRENCY", wallet.currency}, {"BALANCE", Money::text(wallet.balance)}, {"DESCRIPTION", wallet.description}};
}

QJsonObject settingsOf(const Account& account)
{
    // The switch is the text 1 or 0, the same form in which changeSettings reads it.
    return {{"PWP_ENABLED", account.oneClick ? "1" : "0"}, {"PWP_LIMIT_AMOUNT", account.paymentLimit},
        {"PWP_LIMIT_DAILY", account.dayLimit}};
}

QJsonArray limitsOf(const Account& account)
{
    if (account.bare)
        return {};
    // Fixed figures but for the last row: in a limited account its first number reaches the
    // second, 150 and 150, otherwise it is 40.
    return {QJsonArray {"IDENTIFICATION_LIMIT_DEPOSITS", 400, 2500, "EUR"},
        QJsonArray {"IDENTIFICATION_LIMIT_WITHDRAWALS", 2150, 2500, "EUR"},
        QJsonArray {"INCOMING_LIMIT_AMOUNT_1M", 120, 1000, "EUR"}, QJsonArray {"OUTGOING_LIMIT_AMOUNT_1M", 0, 0, "EUR"},
        QJsonArray {"TOTAL_EQUITY_USD", 3400, 5000, "USD"},
        QJsonArray {"SELVORIN_INCOMING_LIMIT_AMOUNT_Q", 800, 10000, "EUR"},
        QJsonArray {"TURNOVER_NOKYC_EUR", account.limited ? 150 : 40, 150, "EUR"}};
}

QJsonValue getAccount(PayCall& call)
{
    const Account& account = call.account();
    // Either is enough: a session opened with the password, or an account with one-click payment
    // switched on.
    if (!call.session->password && !account.oneClick)
        throw PayRefusal(PayRefusal::NeedsPassword);
    const User& user = call.user();
    QJsonArray wallets;
    for (const Wallet& wallet : account.wallets)
        wallets.append(show(wallet));
    // A user without a first name is shown with his name in its place.
    return QJsonObject {{"CUSTOMER_NUMBER", account.customer},
        {"FIRST_NAME", user.firstName.isEmpty() ? user.name : user.firstName}, {"LAST_NAME", user.lastName},
        {"PHONE", "+" + QString::number(user.phone)}, {"EMAIL", user.login + "@example.org"},
        {"ADDRESS", "Lindenweg 1"}, {"ZIP", "8001"}, {"CITY", "Zürich"}, {"COUNTRY", "Switzerland"},
        {"accounts", wallets}, {"limits", limitsOf(account)}, {"settings", settingsOf(account)},
        {"yourcard-withdrawal", !account.bare}, {"disable_prepaid_cards", false}};
}

QJsonValue changeSettings(PayCall& call)
{
    Account& account = call.account();
    const PayHouse& house = call.books().house;
    // A missing field leaves its value alone, so a call may change just one setting. Others are
    // forced between -1 and the house's limit: -5 becomes -1, and with a limit of 1000 a wish for
    // 5000 becomes 1000. A text that is no number counts as 0.
    const auto limit = [&](const char* name, qint64& value, int most) {
        if (call.fields.contains(name))
            value = std::clamp<qint64>(call.text(name).toLongLong(), -1, most);
    };
    // Any text other than 1 switches it off.
    if (call.fields.contains("PWP_ENABLED"))
        account.oneClick = call.text("PWP_ENABLED") == "1";
    limit("PWP_LIMIT_AMOUNT", account.paymentLimit, house.paymentLimit);
    limit("PWP_LIMIT_DAILY", account.dayLimit, house.dayLimit);
    call.books().save(account);
    // Gives the values as they were kept, so the app sees where a limit was cut down.
    return settingsOf(account);
}

QJsonValue createWallet(PayCall& call)
{
    const QString currency = call.currency();
    // An account has at most one wallet in each currency, so this is asked before a new one is
    // opened.
    if (call.account().walletIn(currency))
        throw PayRefusal(PayRefusal::HasWallet);
    const Wallet& wallet = call.books().openWallet(call.account(), currency, call.text("description"));
    call.books().save(call.account());
    return show(wallet);
}

QJsonValue describeWallet(PayCall& call)
{
    call.wallet("account").description = call.text("description");
    call.books().save(call.account());
    return true;
}

QJsonValue hasBalance(PayCall& call)
{
    // An amount that cannot be read counts as 0.
    const qint64 amount = Money::cents(call.text("amount")).value_or(0);
    const QString currency = call.currency();
    // One wallet must cover the amount alone, after conversion to its currency; balances are not
    // added up. Two wallets of 6000 cents do not cover 10000. Without wallets the answer is false.
    return std::ranges::any_of(call.account().wallets,
        [&](const Wallet& wallet) { return Money::convert(amount, currency, wallet.currency) <= wallet.balance; });
}

QJsonValue isFree(PayCall&) { return QJsonObject(); }

QJsonValue takeAnswers(PayCall& call)
{
    Account& account = call.account();
    // Comes before the look at earlier answers, so an empty form is refused as NoAnswers even when
    // the account was questioned before.
    if (std::ranges::none_of(questions, [&](const QString& name) { return !call.fields[name].isEmpty(); }))
        throw PayRefusal(PayRefusal::NoAnswers);
    if (account.questioned)
        throw PayRefusal(PayRefusal::AnsweredBefore);
    // The answers themselves are not kept, just that they came. Lifting the limit also brings the
    // last row of limitsOf from 150 down to 40.
    account.questioned = true;
    account.limited = false;
    call.books().save(account);
    return true;
}

// Reading removes nothing, and an item is always shown as unread. It comes again with each call
// until confirmNews takes it away.
QJsonValue getNews(PayCall& call)
{
    QJsonArray list;
    for (const News& news : call.account().news)
        list.append(QJsonObject {
            {"id", news.id}, {"header", news.header}, {"body", news.body}, {"type", news.type}, {"read", false}});
    return list;
}

QJsonValue confirmNews(PayCall& call)
{
    // The id is compared as text, so 07 does not match 7. An unknown id removes nothing and is
    // still answered with true, so confirming twice does no harm.
    std::erase_if(call.account().news, [&](const News& news) { return QString::number(news.id) == call.id; });
    call.books().save(call.account());
    return true;
}
}

PayMethods PayAreas::account()
{
    // The same path may stand here with several verbs, each with its own function. The last key
    // ends in a slash because an id follows it, which confirmNews reads as call.id.
    return {
        {"GET account", {getAccount, PayMethod::S}},
        {"POST account/settings", {changeSettings, PayMethod::SP}},
        {"PUT account/wallet", {createWallet, PayMethod::SPL}},
        {"POST account/wallet", {describeWallet, PayMethod::SP}},
        {"GET account/balancecheck", {hasBalance, PayMethod::S}},
        {"GET account/kyc", {isFree, PayMethod::SL}},
        {"PUT account/kyc", {takeAnswers, PayMethod::S}},
        {"GET account/news", {getNews, PayMethod::S}},
        {"POST account/news/", {confirmNews, PayMethod::S}},
    };
}
