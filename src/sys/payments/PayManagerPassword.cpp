/*
 * Has the server check or change the payment password and passes the outcome on. callPass keeps
 * the ID of its call in PayState; onPassChecked takes the reply with that ID, updates the login
 * state, and hands the verdict to PayPassPrompt. A reply to a change goes to the listeners first,
 * then through PayState::settle, and on success the new password reaches TouchIDManager.
 */
#include "MobileGui.h"
#include "langs/Lang.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayNews.h"
#include "sys/payments/PayPassPrompt.h"
#include "sys/payments/PayRefusals.h"
#include "sys/payments/PayServer.h"
#include "sys/payments/PayState.h"
#include "sys/payments/payCallID.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/touchID/TouchIDManager.h"
#include "utils/Convert.h"

namespace {
// 0 in any form means that the server did not take the password.
bool isZero(const QJsonValue& data) { return Convert::isPresent(data) && Convert::toNumber(data) == 0; }

void onAccepted(const QString& password)
{
    PayState::get().loggedIn = true;
    ++PayState::get().passwords;
    PayManager::S_PASS_AUTHORIZE_SUCESS.invoke();
    if (const auto& finger = MobileGui::touchIDManager) {
        finger->changePassTouchID(password, PayAPIManager::getCurrentAPI());
        finger->saveTouchID(password);
    }
    PayRefusals::sendAgain(PayNeeds::Password);
    PayNews::poll();
}

void onPassChecked(const PayRespond& respond)
{
    PayState& state = PayState::get();
    // A newer check replaces the stored ID, so the late reply to an older one is dropped here and
    // can't change loggedIn.
    if (respond.callID() != state.passCall)
        return;
    PayManager::S_PASS_RESPONDED.invoke(respond);
    // A lost session is renewed, then the check goes out again.
    if (respond.needs() == PayNeeds::Login && respond.isRefusal()) {
        // passCall stays set, so isWaitingForPass still holds and the repeated check is recognised
        // by the same ID.
        PayState::settle(respond);
        return;
    }
    state.passCall.clear();
    // Data that is not present counts as accepted as long as there is no error; a zero is a no
    // even without an error.
    const bool accepted = !respond.error && !isZero(respond.data);
    if (accepted)
        onAccepted(respond.savedRequestData.data["password"].toString());
    else
        state.loggedIn = false;
    if (respond.isClosedToUser())
        PayState::settle(respond);
    // Comes last, so that whoever hears S_ENDED finds loggedIn already up to date.
    PayPassPrompt::onChecked(respond, accepted);
}

void onPassChanged(const PayRespond& respond)
{
    PayManager::S_PASS_CHANGE_RESPOND.invoke(respond);
    if (!PayState::settle(respond))
        return;
    if (respond.error) {
        // Whoever asked for the change and is still there has told it already.
        PayManager::showAlert(Lang::textAlert, respond.errorMsg);
        return;
    }
    const PayRequest& request = respond.savedRequestData;
    if (const auto& finger = MobileGui::touchIDManager) // the user may have gone on to the other bank
        finger->changePassTouchID(request.data["new"].toString(), PayAPIManager::nameOf(request.url));
    PayManager::S_PASS_CHANGED.invoke();
    ToastMessage::display(Lang::alertPasswordSuccessfully);
}
}

bool PayManager::callPass(const QString& password)
{
    PayState& state = PayState::get();
    // Stored before the call goes out, as a reply is matched against it.
    state.passCall = payCallID();
    const bool sent = PayServer::call_passCheck(&onPassChecked, password, state.passCall);
    // No reply will clear the ID, and while it is set PayPassPrompt::open refuses to open.
    if (!sent)
        state.passCall.clear();
    return sent;
}

bool PayManager::isWaitingForPass() { return !PayState::get().passCall.isEmpty(); }

bool PayManager::callChangePassword(const QString& current, const QString& next, const QString& callID)
{
    return PayServer::call_passChange(&onPassChanged, current, next, callID);
}
