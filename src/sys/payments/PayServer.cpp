/*
 * Builds the requests of the payments API and hands them to PayLoader. Most public functions just
 * name a method, a path and fields for send(), which completes the address, lets SentPayments hold
 * the request back and notes titled changes before load() passes it on with the settings of the
 * current server. sendTo() is the shorter way to a server that the caller names. The result tells
 * whether the request was handed over; the outcome itself goes to the handler.
 */
#include "sys/payments/PayServer.h"

#include "langs/Lang.h"
#include "platform/Settings.h"
#include "sys/auth/Auth.h"
#include "sys/crypter/Crypter.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayLoader.h"
#include "sys/payments/PayState.h"
#include "sys/payments/SentPayments.h"
#include "sys/payments/payCallID.h"
#include "utils/Digest.h"
#include "utils/Urls.h"

namespace {
bool load(PayRequest request)
{
    // The request is a copy, so these counts can be overwritten freely. A repeated request gets
    // the counts of its latest sending, not those of its first.
    request.loginsBefore = PayState::get().logins;
    request.passwordsBefore = PayState::get().passwords;
    const PayServerConfig& server = PayConfig::current();
    // The loader takes the clock difference in milliseconds: a TIMESTAMP_DIFF of 5 is passed as
    // 5000.
    PayLoader::load(request, server, server.TIMESTAMP_DIFF * 1000);
    return true;
}

// Each with the path below the server's address.
struct Endpoint {
    const char* method;
    const char* path;
    QString item {}; // the id that ends the path
    QString title {}; // of a change
    bool isQuiet = false;
};

// The common way for requests below the API address of the current server. The checks come first
// and the bookkeeping after them, so a request that is turned down leaves no trace in
// PayState::changes.
bool send(const Endpoint& endpoint, PayHandler callBack, const QJsonObject& data = {}, const QString& callID = {})
{
    if (PayConfig::PAY_API_URL().isEmpty())
        return false;
    // The path "account/cards" with the item "42" ends in "account/cards/42". Without an item no
    // slash is added, so the address stays that of the whole collection.
    QString url = PayConfig::PAY_API_URL() + QLatin1String(endpoint.path);
    if (!endpoint.item.isEmpty())
        url += '/' + Urls::encode(endpoint.item);
    // The fields stay in data even for a GET. That keeps the path at the end of url, where
    // PayRespond::needs() looks for it.
    const PayRequest request {
        .url = url,
        .method = endpoint.method,
        .data = data,
        .callBack = callBack,
        .callID = callID,
        .item = endpoint.item,
        .title = endpoint.title,
        .mayFollowClock = true,
        .isQuiet = endpoint.isQuiet,
        .isFromPayments = PayManager::isInsidePaymentsScreenNow(),
    };
    // Must come before the call ID is noted and before load(): a request that is held back is not
    // sent, and the caller gets false.
    if (SentPayments::holdBack(request))
        return false;
    // Noted before load(), because without a connection the handler is called within that call. A
    // change needs both a title and a call ID to be noted; a login, for example, has neither.
    if (!endpoint.title.isEmpty() && !callID.isEmpty())
        PayState::get().changes.insert(callID);
    return load(request);
}

// Takes its address and settings from the given server and does not go through send(), so neither
// SentPayments nor the login and password counts are involved. An empty address, as of a server
// without a time service, ends here with false.
bool sendTo(const PayServerConfig& server, const PayRequest& request)
{
    if (request.url.isEmpty())
        return false;
    PayLoader::load(request, server, PayManager::getTimeDeltaMS());
    return true;
}

// All three steps of a registration post to the same address. The later ones repeat the person's
// fields and add the proof.
bool signUp(PayHandler callBack, const QJsonObject& person, const QJsonObject& proof = {})
{
    QJsonObject data = person;
    // Fields of the proof win over those of the person if a key occurs in both. In the first step
    // the proof is empty and the loop does nothing.
    for (auto field = proof.begin(); field != proof.end(); ++field)
        data[field.key()] = field.value();
    return send({"POST", "registration"}, callBack, data);
}

QJsonObject person(const QString& firstName, const QString& lastName, const QString& phone, const QString& country,
    const QString& email)
{
    return {{"firstname", firstName}, {"lastname", lastName}, {"phone", phone}, {"country", country}, {"email", email}};
}

// Blocking, unblocking and activating share one address and differ in the "action" field. The
// title passed here is what lets send() note the change.
bool changeCard(
    PayHandler callBack, const QString& cardId, const QString& title, const QJsonObject& action, const QString& callID)
{
    return send({"POST", "account/cards", cardId, title}, callBack, action, callID);
}
}

// Goes straight to load(), since the saved request already has its full address and has passed the
// checks of send(). The saved address is used as it stands, while the counts and the clock
// difference are taken anew.
bool PayServer::callAgain(const PayRequest& request) { return load(request); }

QString PayServer::loginToken()
{
    return Crypter::crypt(Auth::key(), Digest::md5(Settings::text("PAY_TOKEN_WORD", "Vq7nK2xR9d")));
}

bool PayServer::call_loginWithToken(PayHandler callBack, const QString& token)
{
    return send({"POST", "login"}, callBack, {{"bqtoken", token}});
}

// Logs in on a server that need not be the current one, so the address is built from the given
// configuration instead of PayConfig.
bool PayServer::call_loginWithTokenAdvanced(PayHandler callBack, const QString& token, const PayServerConfig& server)
{
    return sendTo(server, {.url = server.PAY_API_URL + "login", .data = {{"bqtoken", token}}, .callBack = callBack});
}

bool PayServer::call_logout(PayHandler callBack) { return send({"POST", "logout"}, callBack); }

bool PayServer::call_loginStepOne(PayHandler callBack, const QString& phone, const QString& password)
{
    return send({"POST", "login"}, callBack, {{"phone", phone}, {"password", password}});
}

bool PayServer::call_loginStepTwo(
    PayHandler callBack, const QString& phone, const QString& password, const QString& code)
{
    // The second step sends phone and password again together with the code; nothing is remembered
    // here between the steps.
    return send({"POST", "login"}, callBack, {{"phone", phone}, {"password", password}, {"code", code}});
}

bool PayServer::call_forgotStepOne(PayHandler callBack, const QString& phone, const QString& email)
{
    return send({"POST", "forgot"}, callBack, {{"email", email}, {"phone", phone}});
}

bool PayServer::call_forgotStepTwo(
    PayHandler callBack, const QString& phone, const QString& email, const QString& token, const QString& emailCode)
{
    // Same address as the first step. The added token and code are what set this request apart.
    return send(
        {"POST", "forgot"}, callBack, {{"email", email}, {"phone", phone}, {"token", token}, {"code", emailCode}});
}

bool PayServer::call_registerStepOne(PayHandler callBack, const QString& firstName, const QString& lastName,
    const QString& phone, const QString& country, const QString& email)
{
    return signUp(callBack, person(firstName, lastName, phone, country, email));
}

bool PayServer::call_registerStepTwo(PayHandler callBack, const QString& firstName, const QString& lastName,
    const QString& phone, const QString& country, const QString& email, const QString& token, const QString& emailCode)
{
    // The code goes out as "email_code" here and as "sms_code" in the third step; the person's
    // fields must be supplied in full each time.
    return signUp(
        callBack, person(firstName, lastName, phone, country, email), {{"token", token}, {"email_code", emailCode}});
}

bool PayServer::call_registerStepThree(PayHandler callBack, const QString& firstName, const QString& lastName,
    const QString& phone, const QString& country, const QString& email, const QString& token, const QString& smsCode)
{
    return signUp(
        callBack, person(firstName, lastName, phone, country, email), {{"token", token}, {"sms_code", smsCode}});
}

bool PayServer::call_passCheck(PayHandler callBack, const QString& password, const QString& callID)
{
    // A POST, so changesSomething() is true for it, but without a title it is not noted among the
    // changes.
    return send({"POST", "session"}, callBack, {{"password", password}}, callID);
}

bool PayServer::call_passChange(PayHandler callBack, const QString& current, const QString& next, const QString& callID)
{
    // The empty braces stand for the item. Without them the title would land in that field and
    // become part of the address.
    return send({"POST", "account/password", {}, Lang::changePassword}, callBack, {{"current", current}, {"new", next}},
        callID);
}

bool PayServer::call_getServerTime(PayHandler callBack, const QString& callID)
{
    const QString& url = PayConfig::current().TIMESTAMP_API;
    // TIMESTAMP_API is a complete address, so send() with its API prefix cannot be used. This also
    // leaves mayFollowClock false: the request that asks for the time is not itself repeated after
    // a clock correction.
    return !url.isEmpty() && load({.url = url, .method = "GET", .callBack = callBack, .callID = callID});
}

bool PayServer::call_getServerTimeAdvanced(PayHandler callBack, const PayServerConfig& server, const QString& callID)
{
    // No check for an empty address is needed here, as sendTo() makes it.
    return sendTo(server, {.url = server.TIMESTAMP_API, .method = "GET", .callBack = callBack, .callID = callID});
}

bool PayServer::call_getSystemOptions(PayHandler callBack, const QString& callID)
{
    return send({"GET", "system/options"}, callBack, {}, callID);
}

bool PayServer::call_getAccount(PayHandler callBack, const QString& callID, bool isQuiet)
{
    // Named fields allow isQuiet to be set while item and title keep their empty defaults.
    return send({.method = "GET", .path = "account", .isQuiet = isQuiet}, callBack, {}, callID);
}

bool PayServer::call_getAccountStatement(PayHandler callBack, const QString& wallet, int page, const QString& callID)
{
    return send({"GET", "account/statement"}, callBack, {{"account", wallet}, {"page", page}}, callID);
}

bool PayServer::call_postAccountSettings(
    PayHandler callBack, int enabled, int limitAmount, int limitDaily, const QString& callID)
{
    // Only settings that are meant to change go into the object. With enabled 1, limitAmount -1
    // and limitDaily 50, it holds PWP_ENABLED and PWP_LIMIT_DAILY and says nothing of the amount.
    QJsonObject settings;
    // Any value other than 0 and 1 leaves the switch out, not just -1.
    if (enabled == 0 || enabled == 1)
        settings["PWP_ENABLED"] = enabled;
    // Zero is a real limit and is sent; -1 alone means unchanged.
    if (limitAmount != -1)
        settings["PWP_LIMIT_AMOUNT"] = limitAmount;
    if (limitDaily != -1)
        settings["PWP_LIMIT_DAILY"] = limitDaily;
    return send({"POST", "account/settings", {}, Lang::oneClickPayments}, callBack, settings, callID);
}

bool PayServer::call_putAccountWallet(
    PayHandler callBack, const QString& currency, const QString& description, const QString& callID)
{
    // PUT asks for a new wallet, while call_postAccountWallet() posts to the same path with the
    // wallet it is about. The method is therefore part of the meaning and must not be swapped.
    return send({"PUT", "account/wallet", {}, Lang::dpCreateWallet}, callBack,
        {{"currency", currency}, {"description", description}}, callID);
}

bool PayServer::call_postAccountWallet(
    PayHandler callBack, const QString& wallet, const QString& description, const QString& callID)
{
    return send({"POST", "account/wallet"}, callBack, {{"account", wallet}, {"description", description}}, callID);
}

bool PayServer::call_getAccountBalancecheck(
    PayHandler callBack, double amount, const QString& currency, const QString& callID)
{
    return send({"GET", "account/balancecheck"}, callBack, {{"amount", amount}, {"currency", currency}}, callID);
}

bool PayServer::call_removeTrial(PayHandler callBack, const Data& answers, const QString& callID)
{
    // The answers are sent under the keys that the caller chose; nothing is checked or renamed on
    // the way.
    return send({"PUT", "account/kyc"}, callBack, answers, callID);
}

bool PayServer::call_checkKYC(PayHandler callBack) { return send({"GET", "account/kyc"}, callBack); }

bool PayServer::call_getPendingTransfers(PayHandler callBack, const QString& phone, const QString& callID)
{
    return send({"GET", "account/pending-transfers"}, callBack, {{"phone", phone}}, callID);
}

bool PayServer::call_getAccountVerification(PayHandler callBack)
{
    return send({"GET", "account/verification"}, callBack);
}

bool PayServer::call_getNews(PayHandler callBack) { return send({"GET", "account/news"}, callBack); }

bool PayServer::call_postNews(PayHandler callBack, const QString& newsId)
{
    // The ID becomes the end of the address, so the body can stay empty.
    return send({"POST", "account/news", newsId}, callBack);
}

bool PayServer::call_getAccountCards(PayHandler callBack) { return send({"GET", "account/cards"}, callBack); }

bool PayServer::call_getAccountCardsSpecific(PayHandler callBack, const QString& cardId)
{
    // An empty cardId would give the address of the whole list, the same request as
    // call_getAccountCards().
    return send({"GET", "account/cards", cardId}, callBack);
}

bool PayServer::call_getCards(PayHandler callBack, bool withExtra, const QString& callID)
{
    // The flag is sent even when it is false, unlike in call_getAccountCards(), which sends no
    // field at all.
    return send({"GET", "account/cards"}, callBack, {{"with_extra", withExtra}}, callID);
}

bool PayServer::call_putAccountCards(
    PayHandler callBack, const QString& wallet, const QString& type, const QString& currency, const QString& callID)
{
    // The wallet goes out under the key "from", and no card ID is given, since the address is that
    // of the collection.
    return send({"PUT", "account/cards"}, callBack, {{"from", wallet}, {"type", type}, {"currency", currency}}, callID);
}

bool PayServer::call_getCardCommission(
    PayHandler callBack, const QString& currency, const QString& type, const QString& callID)
{
    return send({"GET", "account/cards/commission"}, callBack, {{"currency", currency}, {"type", type}}, callID);
}

bool PayServer::call_getCardsActivate(PayHandler callBack, const QString& type, const QString& callID)
{
    return send({"GET", "account/cards/activate"}, callBack, {{"type", type}}, callID);
}

bool PayServer::call_getCardInfo(PayHandler callBack, const QString& cardId, const Data& filter, const QString& callID)
{
    // The card is named by the address, the filter by the fields, so the two cannot overwrite each
    // other.
    return send({"GET", "account/cards", cardId}, callBack, filter, callID);
}

bool PayServer::call_blockCard(PayHandler callBack, const QString& cardId, const QString& callID)
{
    return changeCard(callBack, cardId, Lang::blockCardButtonText, {{"action", "block"}}, callID);
}

bool PayServer::call_unblockCard(PayHandler callBack, const QString& cardId, const QString& callID)
{
    return changeCard(callBack, cardId, Lang::unblockCardButtonText, {{"action", "unblock"}}, callID);
}

bool PayServer::call_activateCard(
    PayHandler callBack, const QString& cardId, const QString& digits, const QString& callID)
{
    // The digits travel as text, so leading zeros survive: "0042" does not become 42.
    return changeCard(
        callBack, cardId, Lang::activateButtonText, {{"action", "activate"}, {"verification_value", digits}}, callID);
}

bool PayServer::call_getMoneyCards(PayHandler callBack, const QString& callID)
{
    // This address serves four functions that differ by method: GET, PUT, POST and DELETE. Of
    // these, GET alone counts as reading for PayRefusals and may wait in any number.
    return send({"GET", "money/cards"}, callBack, {}, callID);
}

bool PayServer::call_putMoneyCards(PayHandler callBack, const QString& callID)
{
    return send({"PUT", "money/cards"}, callBack, {}, callID);
}

bool PayServer::call_postMoneyCards(PayHandler callBack, const Data& verification, const QString& callID)
{
    return send({"POST", "money/cards"}, callBack, verification, callID);
}

bool PayServer::call_deleteMoneyCards(PayHandler callBack, const QString& cardUid, const QString& callID)
{
    // The card is named in the data rather than in the address, so the item stays empty and the
    // title takes the fourth place.
    return send({"DELETE", "money/cards", {}, Lang::deleteCardButtonText}, callBack, {{"card_uid", cardUid}}, callID);
}

bool PayServer::call_getMoneyTransferRate(PayHandler callBack, const QString& from, const QString& to, double amount,
    const QString& currency, const QString& callID)
{
    return send({"GET", "money/transfer/rate"}, callBack,
        {{"from", from}, {"to", to}, {"amount", amount}, {"currency", currency}}, callID);
}

bool PayServer::call_internalTransfer(PayHandler callBack, const Data& transfer, const QString& callID)
{
    return send({"PUT", "money/transfer"}, callBack, transfer, callID);
}

// Sends the same kind of request as call_internalTransfer(), with the fields spelled out. The
// caller does not learn the call ID that is made here.
bool PayServer::call_putMoneyTransfer(
    PayHandler callBack, const QString& fromWallet, const QString& toWallet, double amount, const QString& currency)
{
    // Each payment on its way is remembered under an id of its own.
    return send({"PUT", "money/transfer"}, callBack,
        {{"from", fromWallet}, {"to", toWallet}, {"amount", amount}, {"currency", currency}}, payCallID());
}

bool PayServer::call_getMoneySendCommision(
    PayHandler callBack, double amount, const QString& currency, const QString& callID)
{
    return send({"GET", "money/send/commission"}, callBack, {{"amount", amount}, {"currency", currency}}, callID);
}

bool PayServer::call_putMoneySendAdvanced(PayHandler callBack, const Data& payment, const QString& callID)
{
    // Because the address ends in "money/send", a refusal over the one-click limits makes needs()
    // return Password, and the payment can be repeated after the password was given.
    return send({"PUT", "money/send"}, callBack, payment, callID);
}

bool PayServer::call_putMoneySend(PayHandler callBack, const QString& fromWallet, const QString& to,
    const QString& toType, double amount, const QString& currency, const QString& code, const QString& message,
    const QString& callID)
{
    QJsonObject payment {{"from", fromWallet}, {"to", to}, {"to_type", toType}, {"amount", amount},
        {"currency", currency}, {"message", message}};
    // Without a code the key is left out altogether, so the payment does not carry an empty one.
    if (!code.isEmpty())
        payment["code"] = code;
    return send({"PUT", "money/send"}, callBack, payment, callID);
}

bool PayServer::call_putMoneySendFromUIDToUID(PayHandler callBack, const QString& fromWallet, const QString& fromUID,
    const QString& toUID, double amount, const QString& currency, const QString& message, const QString& callID)
{
    // The recipient type is fixed to "bquid" here, and the sender's own UID goes along in
    // "from_uid" beside the wallet.
    return send({"PUT", "money/send"}, callBack,
        {{"to_type", "bquid"}, {"from", fromWallet}, {"from_uid", fromUID}, {"to", toUID}, {"amount", amount},
            {"currency", currency}, {"message", message}},
        callID);
}

bool PayServer::call_putMoneyMerchant(PayHandler callBack, const Data& payment, const QString& callID)
{
    // Like "money/send", this ending lets a one-click limit lead to the password instead of a
    // plain error.
    return send({"PUT", "money/merchant"}, callBack, payment, callID);
}

bool PayServer::call_getMoneyDepositCommission(
    PayHandler callBack, double amount, const QString& currency, const QString& type, const QString& callID)
{
    return send({"GET", "money/deposit/commission"}, callBack,
        {{"amount", amount}, {"currency", currency}, {"type", type}}, callID);
}

bool PayServer::call_putMoneyDeposit(PayHandler callBack, const Data& deposit, const QString& callID)
{
    // One-click limit codes on this address give PayNeeds::Nothing, as needs() ties them to
    // sending and merchant payments. The same holds for withdrawals.
    return send({"PUT", "money/deposit"}, callBack, deposit, callID);
}

bool PayServer::call_getMoneyWithdrawalCommission(
    PayHandler callBack, double amount, const QString& currency, const QString& type, const QString& callID)
{
    return send({"GET", "money/withdrawal/commission"}, callBack,
        {{"amount", amount}, {"currency", currency}, {"type", type}}, callID);
}

bool PayServer::call_putMoneyWithdrawal(PayHandler callBack, const Data& withdrawal, const QString& callID)
{
    return send({"PUT", "money/withdrawal"}, callBack, withdrawal, callID);
}

bool PayServer::call_getMoneyHistory(PayHandler callBack, const Data& filter, const QString& callID, bool isQuiet)
{
    // A quiet call differs just in the flag saved with the request; address, filter and call ID
    // are the same.
    return send({.method = "GET", .path = "money/history", .isQuiet = isQuiet}, callBack, filter, callID);
}

bool PayServer::call_postMoneyHistory(PayHandler callBack, const QString& uid)
{
    // Posts to the address of one entry with no fields and no call ID, so the handler has to go by
    // the rest of the saved request.
    return send({"POST", "money/history", uid}, callBack);
}

bool PayServer::call_getMoneySpecific(
    PayHandler callBack, const QString& uid, const QString& code, const QString& callID)
{
    // Without a code this merely reads the entry, and as a GET it may wait beside other reading
    // requests when it is refused.
    if (code.isEmpty())
        return send({"GET", "money/history", uid}, callBack, {}, callID);
    // With a code the entry is asked for by POST, which changesSomething() counts as a change. If
    // it is refused and kept, it therefore takes the place of an earlier change waiting for the
    // same need.
    return send({"POST", "money/history", uid}, callBack, {{"code", code}}, callID);
}
