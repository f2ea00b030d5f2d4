/*
 * Adds to the general card screen what a payments card can do: activation, blocking, unblocking,
 * top-up and the way to its transactions. Requests go out with a call ID and the answers come back
 * as signals of PayManager, so each handler first checks that the ID is its own. Details and
 * changes are awaited apart, by m_detailsWait and sent(); a change that succeeds replaces the card
 * in the cache and in the opened data and makes older details void.
 */
#include "screens/payments/PaymentsCardDetailsScreenNew.h"

#include "MobileGui.h"
#include "gui/list/renderers/ListPayCardAdvanced.h"
#include "langs/Lang.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/CardStatic.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"

std::vector<CardDetailsScreen::Action> PaymentsCardDetailsScreenNew::actions()
{
    using Screen = PaymentsCardDetailsScreenNew;
    const QString active = CardStatic::STATUS_ACTIVE;
    const QString blocked = CardStatic::STATUS_SOFT_BLOCKED;
    // Each row names a label, the statuses it is meant for and what a tap does. A soft blocked
    // card is named in the rows for transactions and unblocking, a hard blocked one in that for
    // transactions alone.
    return {
        {Lang::activateButtonText, {CardStatic::STATUS_NEW}, bind<&Screen::askDigits>(this)},
        {Lang::transactionsButtonText, {active, blocked, CardStatic::STATUS_HARD_BLOCKED},
            bind<&Screen::showTransactions>(this)},
        {Lang::topUpCardButtonText, {active}, bind<&Screen::topUp>(this), true},
        {Lang::blockCardButtonText, {active}, bind<&Screen::block>(this), true},
        {Lang::unblockCardButtonText, {blocked}, bind<&Screen::unblock>(this)},
    };
}

std::shared_ptr<IListPayCardAdvanced> PaymentsCardDetailsScreenNew::makeFace() const
{
    return make<ListPayCardAdvanced>();
}

void PaymentsCardDetailsScreenNew::createView()
{
    CardDetailsScreen::createView();
    m_detailsWait = make<PayWait>();
    hear<PayManager::S_PPCARD_DETAILS_RECEIVE>(bind<&PaymentsCardDetailsScreenNew::onDetails>(this));
    // The three changes share one handler, as each answer is treated alike: it brings the card in
    // its new state.
    hear<PayManager::S_PPCARD_ACTIVATED>(bind<&PaymentsCardDetailsScreenNew::onChanged>(this));
    hear<PayManager::S_PPCARD_BLOCKED>(bind<&PaymentsCardDetailsScreenNew::onChanged>(this));
    hear<PayManager::S_PPCARD_UNBLOCKED>(bind<&PaymentsCardDetailsScreenNew::onChanged>(this));
}

void PaymentsCardDetailsScreenNew::initScreen(const std::shared_ptr<ScreenData>& data)
{
    CardDetailsScreen::initScreen(data);
    // A card that is still new has its activation ahead of it, so no details are asked for.
    if (card()->text("status") != CardStatic::STATUS_NEW)
        m_detailsWait->start(
            [this](const QString& callID) { return PayManager::callGetCardDetails(card()->text("id"), callID); });
}

// They bring the full number and the security code.
void PaymentsCardDetailsScreenNew::onDetails(const QJsonValue& details, const QString& callID)
{
    const auto record = PayRecord::of(details);
    // An answer to another call, or one that holds no record, is ignored.
    if (!_isDisposed && m_detailsWait->isFor(callID) && record)
        showDetails(record);
}

void PaymentsCardDetailsScreenNew::askDigits()
{
    DialogManager::showActivateCard(
        answerTo<&PaymentsCardDetailsScreenNew::onDigits>(this), card(), card()->text("masked"));
}

void PaymentsCardDetailsScreenNew::onDigits(int button, const QString& digits)
{
    // Any other button, or an empty entry, sends nothing and leaves the card as it is.
    if (button == 1 && !digits.isEmpty())
        send([this, &digits](
                 const QString& callID) { return PayManager::callActivateCard(card()->text("id"), digits, callID); });
}

void PaymentsCardDetailsScreenNew::block()
{
    sendIfSure(Lang::TEXT_CARD_DETAILS_BLOCK, Lang::blockCardButtonText,
        [this](const QString& callID) { return PayManager::callCardBlock(card()->text("id"), callID); });
}

void PaymentsCardDetailsScreenNew::unblock()
{
    sendIfSure(Lang::unblockCardDialogText, Lang::unblockButtonTextShort,
        [this](const QString& callID) { return PayManager::callCardUnblock(card()->text("id"), callID); });
}

void PaymentsCardDetailsScreenNew::onChanged(const QString& callID, const PayRespond& respond, bool isDone)
{
    if (_isDisposed || !sent()->isFor(callID))
        return;
    if (respond.hasNoAnswer)
        onBack(); // the list, read anew, tells
    // Even a call that is done changes nothing here unless it brings a record of the card.
    const auto changed = PayRecord::of(respond.data);
    if (!isDone || !changed)
        return;
    // The cached list and the opened data are both brought up to date: the list would otherwise
    // show the old status, and showTransactions() would pass the old card on.
    PayManager::updateCardDataInsideCachedCards(changed);
    opened()->card = changed;
    m_detailsWait->forget(); // they would tell of the card as it was
    showDetails(nullptr);
}

void PaymentsCardDetailsScreenNew::showTransactions()
{
    const auto data = make<CardScreenData>(card());
    data->backScreen = &Screens::PaymentsCardDetailsScreenNew;
    // The opened data goes along, so that the way back finds this same card.
    data->backScreenData = opened();
    MobileGui::changeMainScreen(Screens::PaymentsCardTransactionsScreen, data);
}

void PaymentsCardDetailsScreenNew::dispose()
{
    if (_isDisposing)
        return;
    CardDetailsScreen::dispose();
    // No answer is awaited any longer once the screen is gone.
    m_detailsWait->forget();
}
