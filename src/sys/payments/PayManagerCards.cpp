#include "langs/Lang.h"
#include "sys/payments/PayServer.h"
#include "sys/payments/PayState.h"
#include "utils/Convert.h"

namespace {
// On the tabs that wait for the cards.
void showCardsError(const PayRespond& respond)
{
    const ScreenClass* tab = PayManager::currentScreen;
    if (tab == PayManager::SCREEN_CARDS || tab == PayManager::SCREEN_WITHDRAWAL || tab == PayManager::SCREEN_DEPOSITE)
        PayState::showError(respond);
}

// --- Prepaid cards ---

// Having none is an answer, too. After an error the known ones stay: nobody is told that he has no cards.
std::shared_ptr<PayCards> takeCards(const PayRespond& respond, std::shared_ptr<PayCards>& known)
{
    const bool hasNone = respond.errorCode == PayRespond::ERROR_NO_CARDS;
    if (respond.error && !hasNone)
        return nullptr;
    const auto cards = PayCards::of(hasNone ? QJsonObject() : respond.data);
    if (PayState::isOfCurrentServer(respond))
        known = cards;
    return cards;
}

void onCards(const PayRespond& respond)
{
    if (!PayState::settle(respond))
        return;
    const auto cards = takeCards(respond, PayState::get().cards);
    PayManager::S_PPCARDS_RECEIVE.invoke(respond.callID(), cards);
    if (!cards)
        showCardsError(respond);
}

void onActivationPage(const PayRespond& respond)
{
    if (!PayState::settle(respond))
        return;
    PayManager::S_PPCARDS_ACTIVATE_RECEIVE.invoke(respond.callID(), respond.error ? QJsonValue() : respond.data);
    if (respond.error && respond.errorCode != PayRespond::ERROR_NO_CARDS)
        showCardsError(respond);
}

void onCardReply(const PayRespond& respond, Signal<QJsonValue, QString>& received)
{
    if (!PayState::settle(respond))
        return;
    if (respond.error)
        PayState::showError(respond);
    received.invoke(respond.error ? QJsonValue() : respond.data, respond.callID());
}

void onCardDetails(const PayRespond& respond) { onCardReply(respond, PayManager::S_PPCARD_DETAILS_RECEIVE); }

void onCardCommission(const PayRespond& respond) { onCardReply(respond, PayManager::S_PPCARD_COMMISSION_RECEIVE); }

void onCardChanged(const PayRespond& respond, Signal<QString, PayRespond, bool>& changed)
{
    if (!PayState::settle(respond))
        return;
    changed.invoke(respond.callID(), respond, !respond.error);
    if (respond.error)
        PayState::showError(respond);
}

// It was paid for, so who has left the form is told, too.
void onCardOrdered(const PayRespond& respond)
{
    onCardChanged(respond, PayManager::S_PPCARD_ISSUE_RECEIVE);
    if (!respond.error)
        PayState::showOutcome(respond.savedRequestData, Lang::textSuccess, Lang::cardHasBeenIssued);
}

void onActivated(const PayRespond& respond) { onCardChanged(respond, PayManager::S_PPCARD_ACTIVATED); }

void onBlocked(const PayRespond& respond) { onCardChanged(respond, PayManager::S_PPCARD_BLOCKED); }

void onUnblocked(const PayRespond& respond) { onCardChanged(respond, PayManager::S_PPCARD_UNBLOCKED); }

// --- The user's own bank cards ---

void onOwnCards(const PayRespond& respond)
{
    if (!PayState::settle(respond))
        return;
    std::shared_ptr<PayCards>& known = PayState::get().ownCards;
    const auto cards = takeCards(respond, known);
    PayManager::S_MONEY_CARDS_RECEIVE.invoke(respond.callID(), cards);
    if (!cards && !known)
        showCardsError(respond);
}

void onAddCardPage(const PayRespond& respond)
{
    if (!PayState::settle(respond))
        return;
    const bool hasPage = !respond.error && respond.data.toObject().contains("url");
    if (hasPage && PayState::isOfCurrentServer(respond))
        PayState::get().addCardPage = Convert::toText(respond.data["url"]);
    PayManager::S_MONEY_CARDS_URL.invoke(hasPage ? respond.data : QJsonValue());
    if (respond.error)
        showCardsError(respond);
}

void onOwnCardVerified(const PayRespond& respond) { onCardChanged(respond, PayManager::S_MYCARD_VERIFIED); }

void onVerificationPosted(const PayRespond& respond)
{
    if (!PayState::settle(respond))
        return;
    if (!respond.error)
        PayManager::S_MONEY_CARDS_POST.invoke(false);
    else
        PayManager::showAlert(
            Lang::textError, respond.errorMsg, [] { PayManager::S_MONEY_CARDS_POST.invoke(true); }, {}, true);
}

void onOwnCardDeleted(const PayRespond& respond)
{
    if (!PayState::settle(respond))
        return;
    PayManager::S_MONEY_CARDS_DELETE_RECEIVE.invoke(respond);
    if (respond.error)
        PayState::showError(respond);
}

QJsonObject verification(const QString& cardUid, const QString& value, const QString& kind)
{
    return {{"card_uid", cardUid}, {kind == "code" ? "code" : "amount", value}};
}
}

// --- Prepaid cards ---

const std::shared_ptr<PayCards>& PayManager::cachedCardsData() { return PayState::get().cards; }

void PayManager::updateCardDataInsideCachedCards(const std::shared_ptr<PayRecord>& card)
{
    if (!cachedCardsData() || !card)
        return;
    for (auto& known : cachedCardsData()->cards)
        if (known->text("id") == card->text("id"))
            known = card;
}

bool PayManager::callGetCards(const QString& callID, bool withExtra)
{
    return PayState::checkConnection() && PayServer::call_getCards(&onCards, withExtra, callID);
}

bool PayManager::callGetCardsActivate(const QString& type, const QString& callID)
{
    return PayState::checkConnection() && PayServer::call_getCardsActivate(&onActivationPage, type, callID);
}

bool PayManager::callGetCardDetails(const QString& cardId, const QString& callID)
{
    return callGetCardInfo(cardId, {{"load", "details"}}, callID);
}

bool PayManager::callGetCardInfo(const QString& cardId, const QJsonObject& filter, const QString& callID)
{
    return PayState::checkConnection() && !cardId.isEmpty()
        && PayServer::call_getCardInfo(&onCardDetails, cardId, filter, callID);
}

bool PayManager::callGetCardCommission(const QString& currency, const QString& type, const QString& callID)
{
    return PayState::checkConnection() && !currency.isEmpty() && !type.isEmpty()
        && PayServer::call_getCardCommission(&onCardCommission, currency, type, callID);
}

bool PayManager::callIssueNewCard(
    const QString& wallet, const QString& type, const QString& currency, const QString& callID)
{
    return PayState::checkConnection()
        && PayServer::call_putAccountCards(&onCardOrdered, wallet, type, currency, callID);
}

bool PayManager::callActivateCard(const QString& cardId, const QString& digits, const QString& callID)
{
    return PayState::checkConnection() && PayServer::call_activateCard(&onActivated, cardId, digits, callID);
}

bool PayManager::callCardBlock(const QString& cardId, const QString& callID)
{
    return PayState::checkConnection() && PayServer::call_blockCard(&onBlocked, cardId, callID);
}

bool PayManager::callCardUnblock(const QString& cardId, const QString& callID)
{
    return PayState::checkConnection() && PayServer::call_unblockCard(&onUnblocked, cardId, callID);
}

// --- The user's own bank cards ---

const std::shared_ptr<PayCards>& PayManager::cachedCardsDataMyCard() { return PayState::get().ownCards; }

bool PayManager::callGetMoneyCards(const QString& callID)
{
    return PayState::checkConnection() && PayServer::call_getMoneyCards(&onOwnCards, callID);
}

const QString& PayManager::path_add_new_card() { return PayState::get().addCardPage; }

bool PayManager::callPutMoneyCards(const QString& callID)
{
    return PayState::checkConnection() && PayServer::call_putMoneyCards(&onAddCardPage, callID);
}

bool PayManager::callVerifyMyCardCards(
    const QString& callID, const QString& cardUid, const QString& value, const QString& kind)
{
    return PayState::checkConnection()
        && PayServer::call_postMoneyCards(&onOwnCardVerified, verification(cardUid, value, kind), callID);
}

bool PayManager::callPostMoneyCards(
    const QString& callID, const QString& cardUid, const QString& value, const QString& kind)
{
    return PayState::checkConnection()
        && PayServer::call_postMoneyCards(&onVerificationPosted, verification(cardUid, value, kind), callID);
}

bool PayManager::callDeleteMoneyCards(const QString& cardUid, const QString& callID)
{
    if (!PayState::checkConnection())
        return false;
    if (const auto& own = PayState::get().ownCards) {
        const auto card = std::find_if(
            own->cards.begin(), own->cards.end(), [&cardUid](const auto& one) { return one->text("uid") == cardUid; });
        if (card != own->cards.end())
            own->cards.erase(card);
    }
    return PayServer::call_deleteMoneyCards(&onOwnCardDeleted, cardUid, callID);
}
