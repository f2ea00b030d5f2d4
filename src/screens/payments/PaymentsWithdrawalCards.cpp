/*
 * Works out what the withdrawal form shows between the wallet and the amount, and loads, chooses
 * and verifies the cards that can take the money. prepareCards reuses the list kept for the
 * current tab or starts a load, whose answer onCards stores by type before chooseRemembered picks
 * a card. cardArea is worked out afresh from m_wallet, m_cards, m_card and m_cardsWait, for the
 * layout and again at a tap on the button. Verifying a card ends in reloadCards, which drops the
 * list so that it is read again.
 */
#include "MobileGui.h"
#include "gui/button/DDCardButton.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Delayed.h"
#include "screens/payments/PayPicker.h"
#include "screens/payments/PaymentsPage.h"
#include "screens/payments/PaymentsWithdrawalScreen.h"
#include "screens/payments/card/CardProof.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "type/Screens.h"
#include "vo/screen/PaymentsScreenData.h"

// The cards that a withdrawal may go to.

namespace {
// A number of 16 characters leaves its last four: mid(12) of ************1234 is 1234.
constexpr int firstShownDigit = 12; // on the button that verifies a card

QString withCurrency(const QString& text, const QString& currency)
{
    return LangManager::replace(Lang::regExtValue, text, {currency});
}
}

// --- What is shown ---

PaymentsWithdrawalScreen::CardArea PaymentsWithdrawalScreen::cardArea() const
{
    if (type() == Bank || !m_wallet)
        return {};
    return type() == Own ? ownArea() : prepaidArea();
}

PaymentsWithdrawalScreen::CardArea PaymentsWithdrawalScreen::prepaidArea() const
{
    CardArea area {.hasLabel = true};
    // This test comes before the one for a missing list: prepareCards loads nothing for such a
    // currency, so unreadArea would offer a selector for cards that nobody asked for.
    if (!PayManager::isAllowedCurrency(currency())) {
        const auto& options = PayManager::systemOptions();
        area.notice.text = options ? withCurrency(Lang::TEXT_PREPAID_CARD_CANNT_ISSUED_DINAMIC, currency())
                + options->ppcardsCurrencies.join(',')
                                   : QString(Lang::TEXT_PREPAID_CARD_CANNT_ISSUED);
        return area;
    }
    if (!m_cards[Prepaid])
        return unreadArea();
    const PayRecords cards = m_cards[Prepaid]->in(currency());
    area.hasSelector = std::ranges::any_of(cards, [](const auto& card) { return card->text("status") != "Closed"; });
    if (!area.hasSelector) {
        area.notice.text = withCurrency(Lang::TEXT_NO_ACTIVE_YOUR_CARDS, currency());
        area.button = Lang::TEXT_PREPAID_CARD_ISSUED_NEW.text().trimmed();
        area.onButton = &PaymentsWithdrawalScreen::orderCard;
    }
    return area;
}

// Nobody is told that he has no cards because they could not be read: the selector asks for them again.
PaymentsWithdrawalScreen::CardArea PaymentsWithdrawalScreen::unreadArea() const
{
    // A null list has two meanings. While the load runs, nothing is shown; once it has stopped
    // without a list, the label and the selector appear, and a tap on the selector makes pickCard
    // load again.
    const bool hasFailed = !m_cardsWait->isRunning();
    return {.hasLabel = hasFailed, .hasSelector = hasFailed};
}

PaymentsWithdrawalScreen::CardArea PaymentsWithdrawalScreen::ownArea() const
{
    if (!m_cards[Own])
        return unreadArea();
    CardArea area {.hasLabel = true, .hasSelector = !m_cards[Own]->in(currency()).empty()};
    if (!area.hasSelector) {
        area.button = Lang::BTN_ADD_NEW_CARD;
        area.onButton = &PaymentsWithdrawalScreen::addCard;
        return area;
    }
    // Without a chosen card the status is empty, so the selector stands alone, as it does for a
    // verified card.
    const QString status = m_card ? m_card->text("status") : QString();
    if (status == "NOT VERIFIED") {
        area.notice = {IconId::AttentionIcon, Lang::TEXT_CARD_NOT_VERIFIED, Lang::TEXT_PLS_VERIFY_YOUR_CARD};
        area.button = Lang::BTN_VERIFY_CARD + m_card->text("number").mid(firstShownDigit);
        area.onButton = &PaymentsWithdrawalScreen::verifyCard;
    } else if (status == "PENDING") {
        area.notice
            = {IconId::StatusPendingIcon, Lang::TEXT_CARD_PENDING, Lang::TEXT_CARD_CURRENTLY_ADDITIONAL_VERIFICATION};
    } else if (status == "REJECTED") {
        area.notice = {IconId::AttentionIcon, Lang::TEXT_CARD_REJECTED, Lang::TEXT_YOUR_CARD_REJECTED};
    }
    return area;
}

bool PaymentsWithdrawalScreen::isVerified() const { return m_card && m_card->text("status") == "VERIFIED"; }

// --- Loading ---

void PaymentsWithdrawalScreen::prepareCards()
{
    // Cards are needed only with a wallet, because its currency filters them, and prepaid ones
    // only in a currency that is allowed for them.
    const bool isWanted
        = m_wallet && (type() == Own || (type() == Prepaid && PayManager::isAllowedCurrency(currency())));
    if (isWanted && m_cards[type()])
        chooseRemembered();
    else if (isWanted)
        loadCards();
    else
        m_cardsWait->forget();
}

void PaymentsWithdrawalScreen::loadCards()
{
    m_cardsWait->start([this](const QString& callID) {
        return type() == Own ? PayManager::callGetMoneyCards(callID) : PayManager::callGetCards(callID);
    });
}

void PaymentsWithdrawalScreen::onCards(Type type, const QString& callID, const std::shared_ptr<PayCards>& cards)
{
    if (_isDisposed || !m_cardsWait->isFor(callID))
        return;
    // A null answer falls back on the list that PayManager keeps. If that is null too, unreadArea
    // takes over at the redraw.
    m_cards[type] = cards ? cards : type == Own ? PayManager::cachedCardsDataMyCard() : PayManager::cachedCardsData();
    if (m_cards[type])
        chooseRemembered();
    drawView();
}

// On a screen of its own, which leads back here.
void PaymentsWithdrawalScreen::onCardOrdered()
{
    // Only noted here: activateScreen sees m_mustLoad and calls prepareCards, which loads because
    // the list is gone.
    m_cards[Prepaid] = nullptr;
    m_mustLoad = true;
}

void PaymentsWithdrawalScreen::reloadCards()
{
    if (_isDisposed)
        return;
    // Must be null before onTab, or prepareCards would reuse the old list.
    m_cards[type()] = nullptr;
    onTab();
}

bool PaymentsWithdrawalScreen::imidiateSync()
{
    if (type() == Bank)
        return false;
    // reloadCards clears m_card through onTab, so the digits are kept first for chooseRemembered
    // to find the same card in the new list.
    if (m_card)
        m_rememberedDigits = PayCards::lastDigitsOf(*m_card);
    reloadCards();
    return true;
}

// --- Choosing ---

PayRecords PaymentsWithdrawalScreen::offeredCards() const
{
    PayRecords cards = m_cards[type()] ? m_cards[type()]->in(currency()) : PayRecords();
    // Own cards are offered in any state, since an unverified one has to be chosen before it can
    // be verified.
    if (type() == Prepaid)
        std::erase_if(cards, [](const auto& card) { return card->text("status_name").toLower() != "active"; });
    return cards;
}

void PaymentsWithdrawalScreen::chooseRemembered()
{
    // Both wishes are used up at once, so a later load doesn't choose again. Digits come first:
    // 1234 takes the first offered card that ends so, or none. Without digits m_choosesFirst takes
    // the first card, and an empty list gives end() either way.
    const QString digits = std::exchange(m_rememberedDigits, QStringLiteral(""));
    const bool choosesFirst = std::exchange(m_choosesFirst, false);
    const PayRecords cards = offeredCards();
    const auto card = digits.isEmpty()
        ? (choosesFirst ? cards.begin() : cards.end())
        : std::ranges::find(cards, digits, [](const auto& card) { return PayCards::lastDigitsOf(*card); });
    if (card != cards.end())
        onCard(*card);
}

void PaymentsWithdrawalScreen::pickCard()
{
    if (!m_cards[type()]) {
        prepareCards();
        return;
    }
    const auto chosen = answerTo<&PaymentsWithdrawalScreen::onCard>(this);
    if (type() == Own)
        PayPicker::ownCard(offeredCards(), chosen);
    else
        PayPicker::card(offeredCards(), chosen);
}

void PaymentsWithdrawalScreen::onCard(const std::shared_ptr<PayRecord>& card)
{
    if (_isDisposed)
        return;
    if (card->text("type") == QLatin1String(PayPicker::ADD_NEW_CARD)) {
        addCard();
        return;
    }
    setCard(card);
    // Relies on setCard having run, as isVerified reads m_card. layOut hides the amount for such a
    // card, and with the amount empty askCommission asks nothing.
    if (type() == Own && !isVerified())
        clearAmount();
    askCommission();
    drawView();
}

void PaymentsWithdrawalScreen::setCard(const std::shared_ptr<PayRecord>& card)
{
    m_card = card;
    m_cardField->setValue(card ? QJsonValue(card->fields) : QJsonValue());
}

// --- New cards ---

void PaymentsWithdrawalScreen::onCardButton()
{
    if (const auto action = cardArea().onButton)
        (this->*action)();
}

// m_wallet is set here: the button that leads here comes from prepaidArea, which cardArea calls
// only with a wallet.
void PaymentsWithdrawalScreen::orderCard()
{
    const auto data = make<PaymentsScreenData>();
    data->autofillData = make<PaymentsAutofill>();
    data->autofillData->tabID = "card";
    data->autofillData->operation = make<PayRecord>(QJsonObject {
        {"CURRENCY", currency()}, {"DESCRIPTION", " Virtual ..."}, {"FROM", m_wallet->text("ACCOUNT_NUMBER")}});
    data->backScreen = &Screens::PaymentsScreen;
    MobileGui::changeMainScreen(Screens::PaymentsCreateCardScreen, data);
}

void PaymentsWithdrawalScreen::addCard() { m_page->openAddCard(); }

void PaymentsWithdrawalScreen::onPageClosed(const QString& address)
{
    if (_isDisposed || address.isEmpty())
        return;
    PayManager::callGetAccountInfo();
    PaymentsPage::showCardOutcome(address, answerTo<&PaymentsWithdrawalScreen::reloadCards>(this));
}

// --- Proving that a card is the user's ---

void PaymentsWithdrawalScreen::verifyCard()
{
    CardProof::explain(m_card, answerTo<&PaymentsWithdrawalScreen::onProof>(this));
}

void PaymentsWithdrawalScreen::askForProof()
{
    if (!_isDisposed && m_card)
        CardProof::ask(m_card, answerTo<&PaymentsWithdrawalScreen::onProof>(this));
}

void PaymentsWithdrawalScreen::onProof(const QString& value, const QString& kind)
{
    // Remembers that a post is under way, since the signal that answers it carries no call ID.
    if (!_isDisposed && m_card)
        m_isProving = PayManager::callPostMoneyCards(m_cardsWait->callID(), m_card->text("uid"), value, kind);
}

void PaymentsWithdrawalScreen::onProofPosted(bool error)
{
    if (_isDisposed || !std::exchange(m_isProving, false))
        return;
    // An error asks for the proof again, without the explanation; success reads the cards anew to
    // show the status they have now.
    Delayed::frames(1,
        error ? Callback<>(bind<&PaymentsWithdrawalScreen::askForProof>(this))
              : Callback<>(bind<&PaymentsWithdrawalScreen::reloadCards>(this)));
}
