/*
 * Gives the card details screen its actions and its face for a card of the user's own. Verifying
 * first collects a proof through CardProof and then sends it, while deleting asks for confirmation
 * before sending. Both answers come back as PayManager signals and end in leaveAfter, which closes
 * the screen if the answer belongs to the request sent from here.
 */
#include "screens/payments/PaymentsMyCardDetailsScreenNew.h"

#include "gui/list/renderers/ListPayMyCardAdvanced.h"
#include "langs/Lang.h"
#include "screens/payments/card/CardProof.h"
#include "sys/payments/CardStatic.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"

std::vector<CardDetailsScreen::Action> PaymentsMyCardDetailsScreenNew::actions()
{
    using Screen = PaymentsMyCardDetailsScreenNew;
    const QString unverified = CardStatic::STATUS_NOT_VERIFIED;
    const QString verified = CardStatic::STATUS_VERIFIED;
    return {
        {Lang::verifyButtonText, {unverified}, bind<&Screen::verify>(this)},
        {Lang::topUpCardButtonText, {verified}, bind<&Screen::topUp>(this)},
        {Lang::deleteCardButtonText, {unverified, verified, CardStatic::STATUS_PENDING},
            bind<&Screen::deleteCard>(this)},
    };
}

std::shared_ptr<IListPayCardAdvanced> PaymentsMyCardDetailsScreenNew::makeFace() const
{
    return make<ListPayMyCardAdvanced>();
}

void PaymentsMyCardDetailsScreenNew::createView()
{
    CardDetailsScreen::createView();
    hear<PayManager::S_MYCARD_VERIFIED>(bind<&PaymentsMyCardDetailsScreenNew::onVerified>(this));
    hear<PayManager::S_MONEY_CARDS_DELETE_RECEIVE>(bind<&PaymentsMyCardDetailsScreenNew::leaveAfter>(this));
}

void PaymentsMyCardDetailsScreenNew::verify()
{
    CardProof::explain(card(), answerTo<&PaymentsMyCardDetailsScreenNew::onProof>(this));
}

void PaymentsMyCardDetailsScreenNew::onProof(const QString& value, const QString& kind)
{
    // The lambda holds value and kind by reference, so send has to run it before onProof returns.
    // To run it later, capture copies.
    send([this, &value, &kind](const QString& callID) {
        return PayManager::callVerifyMyCardCards(callID, card()->text("uid"), value, kind);
    });
}

void PaymentsMyCardDetailsScreenNew::onVerified(const QString&, const PayRespond& respond, bool)
{
    leaveAfter(respond);
}

// Also without an answer: the list, read anew, tells.
void PaymentsMyCardDetailsScreenNew::leaveAfter(const PayRespond& respond)
{
    // An error that did come as an answer keeps the screen open, so the user can try again. An
    // answer to another call is ignored.
    if (!_isDisposed && sent()->isFor(respond.callID()) && (!respond.error || respond.hasNoAnswer))
        onBack();
}

void PaymentsMyCardDetailsScreenNew::deleteCard()
{
    // Without a uid there is nothing to name in the call, so not even the question is asked.
    if (card()->has("uid"))
        sendIfSure(Lang::ALERT_CONFIRM_DELETE_CARD, Lang::textOk,
            [this](const QString& callID) { return PayManager::callDeleteMoneyCards(card()->text("uid"), callID); });
}
