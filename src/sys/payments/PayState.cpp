/*
 * Settles the replies of the payments servers and starts what follows from them. In settle() an
 * answered or unanswered request ends by onEnded(), while a refused one is sent again, kept in
 * PayRefusals or given up; react() then asks the user or arranges a login. They share the one
 * PayState that get() returns, so what one step changes there, such as loggedIn, the next one
 * sees.
 */
#include "sys/payments/PayState.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "sys/auth/OfSession.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayAuthManager.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayPassPrompt.h"
#include "sys/payments/PayRefusals.h"
#include "sys/toastMessage/ToastMessage.h"
#include "type/Screens.h"
#include "utils/Convert.h"

namespace {
// A new card has its price; the user's own ones cost nothing. A deposit only brings the way to pay, unless a card pays
// it.
bool movesMoney(const PayRequest& request)
{
    // Must come before the general test: a deposit url has "/money/" in it as well and would count
    // as a payment even without a card.
    const QString& url = request.url;
    if (url.endsWith("/money/deposit"))
        return request.data.contains("card_uid");
    return url.endsWith("/account/cards") || (url.contains("/money/") && !url.endsWith("/money/cards"));
}

// No answer came: the money may have gone all the same.
bool mayBePaid(const PayRespond& respond) { return respond.hasNoAnswer && movesMoney(respond.savedRequestData); }

// No answer came: the account tells whether it was changed.
bool mayHaveChangedAccount(const PayRespond& respond)
{
    const QString& url = respond.savedRequestData.url;
    return respond.hasNoAnswer && (url.contains("/account/") || url.contains("/money/"));
}

QString titleOf(const PayRespond& failure)
{
    const QString& title = failure.savedRequestData.title;
    return mayBePaid(failure) ? Lang::pendingPayment.text() : title.isEmpty() ? Lang::textError.text() : title;
}

// Some only name what is bought.
QString sumOf(const PayRequest& request)
{
    const double amount = Convert::toNumber(request.data["amount"]);
    return amount > 0 ? Convert::numberText(amount) + ' ' + request.data["currency"].toString()
                      : Lang::TEXT_CANCELLED.text();
}

// The row of a limit tells what has become of it, as long as it is in sight.
bool showsItself(const PayRequest& request)
{
    return request.url.endsWith("/account/settings") && !request.data.contains("PWP_ENABLED")
        && MobileGui::mainScreenClass() == &Screens::PaymentsSettingsOneClickScreen;
}

// What it wants was done while the request was on its way.
bool isOvertaken(const PayRespond& respond)
{
    // With loginsBefore 1 and logins 2 the missing login has been made since, so asking for it
    // again would be in vain.
    const PayRequest& request = respond.savedRequestData;
    return (respond.needs() == PayNeeds::Login && request.loginsBefore < PayState::get().logins)
        || (respond.needs() == PayNeeds::Password && request.passwordsBefore < PayState::get().passwords);
}

// Also over a chat in which something is being paid.
void showRefusal(const QString& text)
{
    if (PayManager::isInsidePaymentsScreenNow() || PayAuthManager::isActive())
        DialogManager::alert({.title = Lang::textError, .text = text});
    PayManager::S_ACCOUNT_NOT_APPROVED.invoke();
}

void askForPassword()
{
    PayState::get().dropCards();
    PayState::get().loggedIn = false;
    PayManager::S_NEED_AUTHORIZATION.invoke();
    // If no prompt opens, the requests kept for the password would go on waiting, so they are
    // given up and the invoice hears of it.
    if (PayPassPrompt::open())
        return;
    PayRefusals::giveUpAndTell(PayNeeds::Password);
    InvoiceManager::onNoAccount(Lang::pleaseEnterPassword);
}

void askForQuestionnaire()
{
    PayState& state = PayState::get();
    state.trialReached = true;
    // Whoever opens it leaves the payments screens by that.
    const bool wasInside = state.insidePayments;
    // This counts on the handlers running within invoke(): comparing insidePayments before and
    // after shows whether one has opened the questionnaire. If none has, the requests waiting for
    // it are given up.
    PayManager::S_TRIAL_REACHED.invoke();
    state.questionnaireOpen |= wasInside && !state.insidePayments;
    if (!state.questionnaireOpen)
        PayRefusals::giveUpAndTell(PayNeeds::Questionnaire);
}

void react(const PayRespond& respond, bool waits)
{
    switch (respond.errorCode) {
    case PayRespond::ERROR_CODE_SESSION_INVALID:
        PayState::dropSession();
        PayState::scheduleTokenLogin();
        break;
    case PayRespond::ERROR_TRIAL_LIMIT_REACHED:
        askForQuestionnaire();
        break;
    case PayRespond::ERROR_NEED_PASSWORD_CHANGE:
        PayManager::S_NEED_PASS_CHANGE.invoke();
        PayPassPrompt::openChange();
        break;
    case PayRespond::ERROR_CODE_ACCOUNT_IS_BLOCKED:
        PayState::get().loggedIn = false;
        showRefusal(Lang::TEXT_BLOCKED_ACCOUNT);
        break;
    case PayRespond::ERROR_NOT_APPROVED_ACCOUNT:
        showRefusal(Lang::TEXT_ACCOUNT_NOT_APPROVED);
        break;
    default:
        if (waits)
            askForPassword();
    }
}
}

PayState& PayState::get()
{
    static constinit OfSession<PayState> state;
    return state();
}

bool PayState::settle(const PayRespond& respond, bool isOfTask)
{
    const PayRequest& request = respond.savedRequestData;
    if (!respond.isRefusal()) {
        // Told before onEnded(), whose S_ANSWERED makes SentPayments drop the announcement of this
        // call.
        if (mayBePaid(respond))
            PayManager::S_UNANSWERED.invoke(request.callID);
        get().onEnded(request.callID, false);
        if (mayHaveChangedAccount(respond))
            readAccountAgain();
        return true;
    }
    const bool isCurrent = isOfCurrentServer(respond);
    const bool taskWaits = InvoiceManager::mayWait(request.callID) && respond.needs() != PayNeeds::Questionnaire;
    // A refusal from a server that is no longer current does not wait. A task's request waits
    // while InvoiceManager allows it, but not for the questionnaire: there it is given up, though
    // react() still runs.
    const bool waits = isCurrent && !respond.isClosedToUser() && (!isOfTask || taskWaits);
    if (waits && isOvertaken(respond)) {
        PayRefusals::sendAgain(request);
        return false;
    }
    // Kept before react() runs: when no prompt or questionnaire opens, react() gives up what
    // waits, and this request has to be among it.
    if (waits)
        PayRefusals::keep(respond.needs(), request);
    else
        PayRefusals::tellGivenUp(request);
    if (isCurrent)
        react(respond, waits);
    else
        showCancelled(request);
    return false;
}

void PayState::onEnded(const QString& callID, bool givenUp)
{
    if (callID.isEmpty())
        return;
    // State is cleared before the signal, so a handler sees the transfer as over and can begin
    // another without having it wiped here.
    changes.remove(callID);
    if (externalTransfer == callID)
        externalTransfer.clear();
    (givenUp ? PayManager::S_GIVEN_UP : PayManager::S_ANSWERED).invoke(callID);
    if (!givenUp)
        return;
    // Taken out before it is called, so a callback stored from within it is not lost. The null
    // pointer stands for the missing reply.
    if (trialCall == callID)
        std::exchange(trialCallback, {})(nullptr);
    if (passCall == callID) {
        passCall.clear();
        PayPassPrompt::onGivenUp();
    }
}

void PayState::leaveServer(const QString& name)
{
    // The account moves out before endSession(), which thus finds an empty one.
    parked[name] = std::exchange(account, {});
    endSession();
}

// A name that was not parked yields an empty account. A parked entry stays in the table, and both
// share the same objects.
void PayState::enterServer(const QString& name) { account = parked.value(name); }

void PayState::dropCards()
{
    cards.reset();
    ownCards.reset();
}

bool PayState::checkConnection()
{
    if (NetworkManager::isConnected())
        return true;
    // The dialog by which the user has just agreed is still open, and an alert would be refused.
    if (PayManager::isInsidePaymentsScreenNow() && DialogManager::hasOpenedDialog)
        ToastMessage::display(Lang::noInternetConnection);
    else
        PayManager::showAlert(Lang::textError, Lang::noInternetConnection);
    return false;
}

bool PayState::isOfCurrentServer(const PayRespond& respond)
{
    const QString& address = PayConfig::PAY_API_URL();
    // Any text starts with an empty one, so without this test each reply would pass as the current
    // server's while no address is set.
    return !address.isEmpty() && respond.savedRequestData.url.startsWith(address);
}

bool PayState::isChoosingServer()
{
    return PayAPIManager::needSelectAPI && MobileGui::mainScreenClass() == &Screens::PaymentsScreen;
}

void PayState::showError(const PayRespond& respond)
{
    if (respond.savedRequestData.isQuiet)
        return;
    // Requests that change something go through showOutcome(), which stays silent for those not
    // ordered on a payments screen; the others get the plain alert.
    if (respond.savedRequestData.changesSomething())
        showOutcome(respond.savedRequestData, titleOf(respond), respond.errorMsg);
    else
        PayManager::showAlert(Lang::textError, respond.errorMsg);
}

void PayState::showOutcome(const PayRequest& request, const QString& title, const QString& text)
{
    if (request.isFromPayments && !showsItself(request))
        alertWhenFree({.title = title, .text = text});
}

void PayState::showCancelled(const PayRequest& request)
{
    if (!request.changesSomething())
        return;
    // Money comes first: such a request shows its sum even if it has a title. A change that moves
    // none and has no title ends without a word.
    if (movesMoney(request))
        showOutcome(request, Lang::textError, sumOf(request));
    else if (!request.title.isEmpty())
        showOutcome(request, request.title, Lang::TEXT_CANCELLED);
}
