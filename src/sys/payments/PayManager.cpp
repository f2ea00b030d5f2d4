/*
 * Runs the session with the payments server, from login to reset, and keeps its state in PayState.
 * callLogin() first waits for the app's configuration, then, after a short delay, either takes up
 * the stored session id or logs in with a token. Both ways pass through PayState::onLoginData(),
 * which sends the requests that waited for a login or gives them up. The check for an account uses
 * the same token login, but needs the server's time first and answers by its own signal.
 */
#include "sys/payments/PayManager.h"

#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayNews.h"
#include "sys/payments/PayPassPrompt.h"
#include "sys/payments/PayRefusals.h"
#include "sys/payments/PayServer.h"
#include "sys/payments/PayState.h"

#include <QUrl>

const ScreenClass* PayManager::currentScreen = PayManager::SCREEN_HOME;

namespace {
constexpr double loginDelay = 2; // seconds
constexpr double beforeNews = 0.5;
constexpr const char* sessionItem = "session_id";

template <class... Signals> void removeListeners(Signals&... signals) { (signals.removeAll(), ...); }

// --- Login ---

void onLoginEnded()
{
    PayState::get().dropCards();
    PayManager::S_LOGGED_IN.invoke();
}

void reuseSession()
{
    PayState::get().waitingForLogin = false;
    // Nothing is asked of the server here: the stored id alone counts as a login. It was stored
    // percent-encoded, so it must not be encoded again.
    PayState::onLoginData(Auth::getItem(sessionItem), true);
    onLoginEnded();
}

void keepSession(const PayRespond& respond)
{
    const QString session = PayState::sessionOf(respond);
    Auth::setItem(sessionItem, session);
    PayState::onLoginData(session, true);
}

void onTokenLogin(const PayRespond& respond)
{
    PayState& state = PayState::get();
    // Drops a reply that comes too late: endSession() clears waitingForLogin, and another server
    // may have been chosen since.
    if (!PayState::isOfCurrentServer(respond) || !state.waitingForLogin)
        return;
    state.waitingForLogin = false;
    if (!respond.error) {
        keepSession(respond);
        onLoginEnded();
        return;
    }
    const bool isHeldUp = respond.isClosedToUser() || respond.hasTrialVersionError();
    if (isHeldUp)
        PayState::settle(respond);
    else if (respond.errorCode == PayRespond::ERROR_NO_ACCOUNT)
        state.needRegistration = true;
    else
        PayManager::showAlert(Lang::textError, respond.errorMsg);
    // Comes before the return below, so that waiting requests are given up after every kind of
    // failure. A held-up login then ends without S_LOGGED_IN.
    PayState::onLoginData({}, false);
    if (isHeldUp)
        return;
    // Told of every failure that gets this far, whatever its code, and before the listeners of
    // S_LOGGED_IN.
    InvoiceManager::onNoAccount(respond.errorMsg);
    onLoginEnded();
}

void tokenLogin() { PayServer::call_loginWithToken(&onTokenLogin, PayServer::loginToken()); }

void cancelLogin()
{
    // Either login may be the one scheduled, so both are cancelled. They are found by their
    // function's address, which is why they are named functions and not lambdas.
    Delayed::cancel(&reuseSession);
    Delayed::cancel(&tokenLogin);
}

// --- Whether there is an account at all ---

void answerAccountExists(bool error, int exists)
{
    PayState::get().accountExists = exists;
    PayManager::S_ACCOUNT_EXISTS.invoke(error, exists);
}

void onTokenChecked(const PayRespond& respond)
{
    const bool meansNone = respond.errorCode == PayRespond::ERROR_NO_ACCOUNT || respond.hasTrialVersionError()
        || respond.errorCode == PayRespond::ERROR_CODE_ACCOUNT_IS_BLOCKED
        || respond.errorCode == PayRespond::ERROR_NOT_APPROVED_ACCOUNT;
    if (!PayState::isOfCurrentServer(respond)) {
        // accountExists is left alone, since the reply speaks of a server that is no longer
        // current.
        PayManager::S_ACCOUNT_EXISTS.invoke(true, -1);
    } else if (!respond.error && !PayState::sessionOf(respond).isEmpty()) {
        // The check doubles as a login: the session is kept and waiting requests go out, though
        // S_LOGGED_IN is not raised.
        keepSession(respond);
        answerAccountExists(false, 1);
    } else {
        // ERROR_NO_ACCOUNT gives (false, 0), which is remembered. Another failure, or a success
        // without a session id, gives (true, -1), so that the next checkUserStatus() asks again.
        answerAccountExists(!meansNone, meansNone ? 0 : -1);
    }
}

void checkToken(bool noTime)
{
    // Listens for one measurement only; otherwise each later one would start another token login.
    PayManager::S_SERVER_TIME_DELTA_RECEIVED.remove(&checkToken);
    if (noTime || !PayServer::call_loginWithToken(&onTokenChecked, PayServer::loginToken()))
        answerAccountExists(true, -1);
}

void checkAccountExists()
{
    if (PayManager::hasServerTime()) {
        checkToken(false);
        return;
    }
    PayManager::S_SERVER_TIME_DELTA_RECEIVED.add(&checkToken);
    // If nothing was sent, no signal will come, so the check is ended here with an error; that
    // also removes the listener.
    if (!PayManager::callGetServerTime())
        checkToken(true);
}

// --- The app's configuration ---

constinit OfSession<std::vector<Answer<>>> waitingForConfig;

void onConfigReady()
{
    PayAPIManager::S_CONFIG_READY.remove(&onConfigReady);
    // The list is emptied before the calls: a callback that calls getConfig() again must not
    // change the list being walked.
    for (const auto& ready : std::exchange(waitingForConfig(), {}))
        ready();
}
}

// --- Session ---

void PayManager::init() { PayState::get().initialized = true; }

bool PayManager::isInitialized() { return PayState::get().initialized; }
bool PayManager::hasSession() { return !PayConfig::PAY_SESSION_ID().isEmpty(); }
bool PayManager::isLoggedIn() { return PayState::get().loggedIn; }
bool PayManager::isWaitingForLoggedIn() { return PayState::get().waitingForLogin; }
bool PayManager::hasPaymentAccount() { return PayState::get().hasAccount; }
bool PayManager::needRegistration() { return PayState::get().needRegistration; }

void PayManager::callLogin()
{
    if (!PayAPIManager::configSeted()) {
        // Registers itself and is run again from the top once the configuration is there; it then
        // takes itself off the signal.
        PayAPIManager::S_CONFIG_READY.add(&callLogin);
        PayAPIManager::callLoadConfig();
        return;
    }
    PayAPIManager::S_CONFIG_READY.remove(&callLogin);
    PayState& state = PayState::get();
    // With a session id in memory the login ends at once. onLoginData() is passed by, so logins
    // does not rise and no waiting requests are sent from here.
    if (hasSession()) {
        state.loggedIn = true;
        onLoginEnded();
        return;
    }
    state.waitingForLogin = true;
    // A second call during the delay starts it anew, instead of leaving two logins scheduled.
    cancelLogin();
    Delayed::seconds(loginDelay, Auth::getItem(sessionItem).isEmpty() ? &tokenLogin : &reuseSession);
}

void PayManager::callLogout()
{
    // Without a connection nothing at all is changed, so the user stays logged in.
    if (!PayState::checkConnection())
        return;
    PayState& state = PayState::get();
    PayRefusals::giveUpAll();
    state.addCardPage.clear();
    PayAPIManager::keptAPI.clear();
    PayAPIManager::needSelectAPI = true;
    // The reply is not looked at: S_LOGOUT_RECEIVE comes after a failed logout too.
    PayServer::call_logout([](const PayRespond&) { S_LOGOUT_RECEIVE.invoke(); });
    state.account.info.reset();
    S_LOGOUT_CALL.invoke();
}

void PayManager::reset()
{
    PayState& state = PayState::get();
    state.endSession();
    PayAPIManager::S_CONFIG_READY.remove(&callLogin);
    S_SERVER_TIME_DELTA_RECEIVED.remove(&checkToken);
    state.account.info.reset();
    PayConfig::current().PAY_SESSION_ID.clear();
    // The stored id has to go along with the one in memory, or the next callLogin() would take it
    // up again through reuseSession().
    Auth::setItem(sessionItem, {});
    // Raised when the state is already cleared, so listeners find no session, and before the other
    // signals lose their listeners.
    S_RESET.invoke();
    // Whoever uses the payments next listens anew. The signals left out may be heard before init(), or tell what became
    // of a payment that is still on its way.
    removeListeners(S_LOGGED_IN, S_LOGOUT_CALL, S_LOGOUT_RECEIVE, S_ACCOUNT_NOT_APPROVED, S_ACCOUNT_RESPOND, S_ACCOUNT,
        S_ON_EXIT_PAYMENTS, S_NEED_AUTHORIZATION, S_PASS_RESPONDED, S_PASS_AUTHORIZE_SUCESS, S_NEED_PASS_CHANGE,
        S_PASS_CHANGE_RESPOND, S_PASS_CHANGED, S_TRIAL_REACHED, S_TRIAL_RESETED, S_LIMIT_FOUND, S_CURRENCY_RATE_RECEIVE,
        S_CURRENCY_RATE_ERROR, S_SEND_MONEY_COMMISSION_RESPOND, S_SEND_MONEY_COMMISSION_RECEIVED,
        S_DEPOSITE_COMMISSION_RECEIVED, S_DEPOSITE_COMMISSION_RECEIVED_ERROR, S_WITHDRAWAL_COMMISSION_RECEIVED,
        S_WITHDRAWAL_COMMISSION_RECEIVED_ERROR, S_DEPOSIT_URL_RECEIVED, S_DEPOSIT_MY_CARD_URL_RECEIVED,
        S_INTERNAL_TRANSFER_CALL, S_MONEY_TRANSFERED_ERROR, S_EXTERNAL_TRANSFER_CALL, S_MONEY_TRANSFER_RESPOND,
        S_MONEY_TRANSFERED, S_EXTERNAL_TRANSFER_COMPLETE, S_PUT_WITHDRAWAL_RESPOND, S_HISTORY_CALL, S_HISTORY,
        S_WALLET_DETAILS_CALL, S_WALLET_DETAILS, S_TRANSACTION_DETAILS_CALL, S_TRANSACTION_DETAILS,
        S_WALLET_CREATE_CALL, S_WALLET_CREATE_RECEIVE, S_WALLET_CREATE_ERROR, S_ACCOUNT_SETTINGS_CHANGE_RESPOND,
        S_ACCOUNT_SETTINGS_POST, S_PPCARDS_RECEIVE, S_PPCARDS_ACTIVATE_RECEIVE, S_PPCARD_DETAILS_RECEIVE,
        S_PPCARD_COMMISSION_RECEIVE, S_PPCARD_ISSUE_RECEIVE, S_PPCARD_ACTIVATED, S_PPCARD_BLOCKED, S_PPCARD_UNBLOCKED,
        S_MONEY_CARDS_RECEIVE, S_MONEY_CARDS_URL, S_MYCARD_VERIFIED, S_MONEY_CARDS_POST, S_MONEY_CARDS_DELETE_RECEIVE);
}

void PayManager::giveUp(const QString& callID) { PayRefusals::giveUp(callID); }

void PayManager::checkUserStatus()
{
    const PayState& state = PayState::get();
    // Being logged in outweighs what was remembered: the answer is 1 even if accountExists says 0
    // or -1.
    if (state.loggedIn || state.accountExists >= 0)
        answerAccountExists(false, state.loggedIn ? 1 : state.accountExists);
    else
        getConfig(&checkAccountExists);
}

void PayManager::recheckUserStatus()
{
    // Makes the server be asked again, unless the user is logged in: then 1 still comes within the
    // call.
    PayState::get().accountExists = -1;
    checkUserStatus();
}

void PayManager::getConfig(Answer<> ready)
{
    if (PayAPIManager::configSeted()) {
        ready();
        return;
    }
    // Queued before the load is started, so that a configuration that arrives early finds the
    // callback.
    waitingForConfig().push_back(ready);
    PayAPIManager::S_CONFIG_READY.add(&onConfigReady);
    PayAPIManager::callLoadConfig();
}

// --- The payments area ---

bool PayManager::isInsidePaymentsScreenNow() { return PayState::get().insidePayments; }

void PayManager::setInsidePaymentsScreenNow(bool inside)
{
    bool& now = PayState::get().insidePayments;
    // Setting the same value again does nothing, so polling and S_ON_EXIT_PAYMENTS follow real
    // changes only.
    if (std::exchange(now, inside) == inside)
        return;
    if (inside) {
        // The screen that opens first says whether the server is still to be chosen.
        Delayed::seconds(beforeNews, &PayNews::poll);
        return;
    }
    // Has to be read before needSelectAPI is set below; after that it would come out empty
    // whenever no server is kept.
    PayAPIManager::accountAPI = PayAPIManager::needSelectAPI ? QString() : PayAPIManager::getCurrentAPI();
    if (PayAPIManager::keptAPI.isEmpty())
        PayAPIManager::needSelectAPI = true;
    else
        PayAPIManager::selectedAPI = PayAPIManager::keptAPI; // this visit may have named the other one
    PayNews::stop();
    S_ON_EXIT_PAYMENTS.invoke();
}

void PayManager::showAlert(
    const QString& title, const QString& text, Answer<int> callback, const QStringList& buttons, bool htmlText)
{
    // Outside the payments screens the alert is dropped and its callback is not called, so nothing
    // may depend on it.
    if (isInsidePaymentsScreenNow())
        DialogManager::alert(
            {.title = title, .text = text, .buttons = buttons, .callback = callback, .htmlText = htmlText});
}

// --- What other replies change of the session ---

void PayState::endSession()
{
    // A login still scheduled would otherwise run after the reset and set loggedIn again.
    cancelLogin();
    NetworkManager::S_CONNECTION_CHANGED.remove(&readAccountAgain);
    PayRefusals::giveUpAll();
    PayPassPrompt::cancel();
    PayNews::stop();
    dropCards();
    initialized = false;
    loggedIn = false;
    waitingForLogin = false;
    hasAccount = false;
    needRegistration = false;
    accountExists = -1;
    passCall.clear();
    trialReached = false;
    questionnaireOpen = false;
    trialAskedAt = 0;
    limitFound.reset();
}

QString PayState::sessionOf(const PayRespond& login)
{
    // Letters, digits, "-._~" and the listed marks stay as they are: "a+b=" becomes "a%2Bb%3D". A
    // missing field gives an empty string, which onTokenChecked() treats as no session.
    return QString::fromLatin1(QUrl::toPercentEncoding(login.data["session_id"].toString(), "!*'()"));
}

void PayState::dropSession()
{
    // Cleared in memory and in storage, so that neither callLogin() nor reuseSession() finds the
    // old id. hasAccount stays, for the account itself is not in doubt.
    PayConfig::current().PAY_SESSION_ID.clear();
    Auth::removeItem(sessionItem);
    get().loggedIn = false;
}

void PayState::forgetMissingAccount()
{
    // Forgets only a "none"; a known account, 1, stays known.
    if (get().accountExists == 0)
        get().accountExists = -1;
}

void PayState::scheduleTokenLogin()
{
    get().waitingForLogin = true;
    // Also stops a pending reuseSession(), which would end the wait with the stored id instead of
    // a new login.
    cancelLogin();
    Delayed::seconds(loginDelay, &tokenLogin);
}

void PayState::onLoginData(const QString& session, bool success)
{
    get().loggedIn = success;
    get().hasAccount = success;
    if (!success) {
        PayRefusals::giveUpAndTell(PayNeeds::Login);
        return;
    }
    ++get().logins;
    // An empty id leaves the current one in place instead of erasing it.
    if (!session.isEmpty())
        PayConfig::current().PAY_SESSION_ID = session;
    // Must come last: what goes out again needs the new session id and loggedIn already set.
    PayRefusals::sendAgain(PayNeeds::Login);
}
