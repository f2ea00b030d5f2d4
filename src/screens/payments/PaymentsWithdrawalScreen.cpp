/*
 * Runs the form that takes money out of a wallet, from the choice of type, wallet and card to the
 * request and what follows it. A new tab, wallet or card changes the state and redraws, and a new
 * wallet also clears the amount. Before money goes to a card, the commission must have been
 * answered for the same amount, wallet and tab, which question() joins into one string for
 * comparison. Answers come through PayManager's signals, and those for commission, cards and
 * withdrawal are matched by call ID to a PayWait of their own. A card withdrawal then leads to the
 * history, a bank transfer first to a page.
 */
#include "screens/payments/PaymentsWithdrawalScreen.h"

#include "Config.h"
#include "gui/button/DDAccountButton.h"
#include "gui/button/DDCardButton.h"
#include "gui/button/DDFieldButton.h"
#include "gui/tabs/TabsPay.h"
#include "langs/Lang.h"
#include "screens/payments/PayPicker.h"
#include "screens/payments/PaymentsPage.h"
#include "screens/payments/PaymentsScreen.h"
#include "screens/payments/card/renderCardButton.h"
#include "sys/auth/Auth.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "sys/signals/follow.h"
#include "sys/softKeyboard/Keyboard.h"
#include "type/TransferType.h"
#include "type/TypeCC.h"
#include "utils/Convert.h"
#include "vo/screen/PaymentsScreenData.h"

namespace {
constexpr double readOnlyAlpha = 0.6;
constexpr const char* noCard = "bank"; // what a bank transfer says in place of a card

// Descriptions of earlier withdrawals tell where the money went.
constexpr const char* toPrepaidCard = "card";
constexpr const char* toOwnCard = "[Card: ************";

// Shows the wallet's currency, which the user can't choose.
class PaySelector : public DDFieldButton {
public:
    using DDFieldButton::DDFieldButton;
    void activate() override {}
};
}

// One way to withdraw: the tab's ID, the text for both the tab and the card label, and the type
// that goes into the requests.
struct PaymentsWithdrawalScreen::TypeEntry {
    const char* tab;
    LangText label;
    const char* type;
};

// In the order of enum Type, whose values index it.
const PaymentsWithdrawalScreen::TypeEntry PaymentsWithdrawalScreen::types[3] = {
    {"bank", Lang::BTN_BANK_TRANSFER, TypeCC::WIRE},
    {"card", Lang::TEXT_PREPAID_CARD, "PPCARD"},
    {"my_cards", Lang::TEXT_MY_CARDS, "CARD"},
};

// --- The form ---

void PaymentsWithdrawalScreen::createView()
{
    PaymentsFormScreen::createView();
    // These two only change the busy state. The wait for cards has its own handler, because
    // cardArea depends on whether it runs and the form must be drawn again.
    for (auto* wait : {&m_commissionWait, &m_withdrawalWait})
        *wait = make<PayWait>(bind<&PaymentsWithdrawalScreen::onWait>(this));
    m_cardsWait = make<PayWait>(bind<&PaymentsWithdrawalScreen::onCardsWait>(this));
    m_typeLabel = addLabel(Lang::TEXT_WITHDRAWAL_TYPE);
    m_tabs = addTabs();
    fillTabs();
    m_tabs->select(types[Bank].tab, false);
    // Connected after the first choice, since onTab reaches m_cardField, which is made further
    // down.
    m_tabs->S_ITEM_SELECTED.add(bind<&PaymentsWithdrawalScreen::onTab>(this));
    m_walletLabel = addLabel(Lang::TEXT_DEBIT_ACCOUNT);
    m_walletField = make<DDAccountButton>(bind<&PaymentsWithdrawalScreen::pickWallet>(this));
    addField(m_walletField);
    m_cardLabel = addLabel();
    m_cardField = make<DDCardButton>(bind<&PaymentsWithdrawalScreen::pickCard>(this));
    addField(m_cardField);
    m_notice = make<CardNotice>();
    addField(m_notice);
    m_cardButton = make<BitmapButton>();
    m_cardButton->setStandartButtonParams();
    m_cardButton->scrollAlong();
    m_cardButton->tapCallback = bind<&PaymentsWithdrawalScreen::onCardButton>(this);
    addField(m_cardButton);

    m_currencyField = make<PaySelector>(Callback<QString>());
    m_currencyField->setAlpha(readOnlyAlpha);
    addAmountRow(m_currencyField);
    m_commissionLine = addLabel();
    TextFormat centred = m_commissionLine->format();
    centred.align = Align::Center;
    m_commissionLine->setFormat(centred);
    setMainButton(Lang::textProceed, bind<&PaymentsWithdrawalScreen::onProceed>(this));
    m_page = make<PaymentsPage>(bind<&PaymentsWithdrawalScreen::onPageClosed>(this));
    _view->addChild(m_page);

    // Last, because the handlers use the fields, the waits and the page made above.
    followNews(true);
}

void PaymentsWithdrawalScreen::followNews(bool on)
{
    // One list for both directions, so what createView connects is what dispose lets go.
    follow(Keyboard::S_SOFTKEYBOARD, bind<&PaymentsWithdrawalScreen::onKeyboard>(this), on);
    follow(PayManager::S_WITHDRAWAL_COMMISSION_RECEIVED, bind<&PaymentsWithdrawalScreen::onCommission>(this), on);
    follow(PayManager::S_PUT_WITHDRAWAL_RESPOND, bind<&PaymentsWithdrawalScreen::onRespond>(this), on);
    follow(PayManager::S_PPCARD_ISSUE_RECEIVE, bind<&PaymentsWithdrawalScreen::onCardOrdered>(this), on);
    follow(PayManager::S_PPCARDS_RECEIVE, bind<&PaymentsWithdrawalScreen::onPrepaidCards>(this), on);
    follow(PayManager::S_MONEY_CARDS_RECEIVE, bind<&PaymentsWithdrawalScreen::onOwnCards>(this), on);
    follow(PayManager::S_MONEY_CARDS_POST, bind<&PaymentsWithdrawalScreen::onProofPosted>(this), on);
}

void PaymentsWithdrawalScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsFormScreen::initScreen(data);
    const auto order = dataAs<PaymentsScreenData>();
    if (order && order->autofillData && order->autofillData->card)
        topUp(*order->autofillData->card);
    else if (const auto operation = repeated())
        repeat(*operation);
}

void PaymentsWithdrawalScreen::repeat(const PayRecord& operation)
{
    const QString description = operation.text("DESCRIPTION");
    const QLatin1String ownMark(toOwnCard);
    Type type = Bank;
    // Case matters: "[Card: " has a capital C and doesn't match here, so an own card's text goes
    // on to the next test. What matches neither is a bank transfer.
    if (description.contains(QLatin1String(toPrepaidCard))) {
        type = Prepaid;
        m_choosesFirst = true;
    } else if (const auto at = description.indexOf(ownMark); at >= 0) {
        type = Own;
        // The mark has 19 characters, so for "[Card: ************1234]" found at 0 this reads 1234
        // from position 19.
        m_rememberedDigits = description.mid(at + ownMark.size(), 4);
    }
    fillAmount(operation);
    const auto& account = PayManager::accountInfo();
    if (const auto wallet = account ? account->wallet(operation.text("FROM")) : nullptr)
        beginWith(wallet);
    m_tabs->select(types[type].tab, false);
}

void PaymentsWithdrawalScreen::topUp(const PayRecord& card)
{
    m_rememberedDigits = PayCards::lastDigitsOf(card);
    const QString currency = PayCards::currencyOf(card);
    if (const auto& account = PayManager::accountInfo()) {
        // The first wallet in the card's currency. A card without a currency matches none, and no
        // wallet is chosen then.
        const auto wallet = std::ranges::find_if(account->accounts,
            [&currency](const auto& wallet) { return !currency.isEmpty() && wallet->text("CURRENCY") == currency; });
        if (wallet != account->accounts.end())
            beginWith(*wallet);
    }
    m_tabs->select(types[card.has("ccy") ? Own : Prepaid].tab, false);
}

void PaymentsWithdrawalScreen::fillTabs()
{
    const auto& account = PayManager::accountInfo();
    std::vector<TabsItemVO> tabs;
    // Comparing addresses works because entry refers into types itself. Without account data, or
    // without its flag, the tab for own cards is left out.
    for (const TypeEntry& entry : types)
        if (&entry != &types[Own] || (account && account->yourcard_withdrawal))
            tabs.push_back({.name = entry.label, .id = entry.tab});
    m_tabs->adds(tabs);
}

// Who comes with a wallet finds the amount that he last took from it.
void PaymentsWithdrawalScreen::beginWith(const std::shared_ptr<PayRecord>& wallet)
{
    // Must come first, as it clears the amount. The stored one was saved by onProceed under the
    // account number.
    onWallet(wallet);
    if (const QString last = Auth::getItem(wallet->text("ACCOUNT_NUMBER")); !last.isEmpty())
        amountField()->setValue(last);
}

PaymentsWithdrawalScreen::Type PaymentsWithdrawalScreen::type() const
{
    // The tab is the only record of the type; an ID that matches neither card tab counts as Bank.
    for (const Type type : {Prepaid, Own})
        if (m_tabs->currentID() == QLatin1String(types[type].tab))
            return type;
    return Bank;
}

void PaymentsWithdrawalScreen::layOut()
{
    const int gap = Config::DOUBLE_MARGIN();
    const int margin = Config::MARGIN();
    // Read from the inside out: the label at gap, the tabs a margin below it, then another gap. y
    // is where the next row begins.
    int y = putTabs(m_tabs, put(m_typeLabel, wholeRow(), gap) + margin) + gap;
    y = put(m_walletField, wholeRow(), put(m_walletLabel, wholeRow(), y) + margin) + gap;

    const CardArea area = cardArea();
    if (area.hasLabel) {
        m_cardLabel->setText(types[type()].label);
        y = put(m_cardLabel, wholeRow(), y) + margin;
    }
    if (area.hasSelector)
        y = put(m_cardField, wholeRow(), y) + gap;
    if (!area.notice.text.isEmpty()) {
        m_notice->draw(area.notice, wholeRow().width);
        y = put(m_notice, wholeRow(), y) + gap;
    }
    if (!area.button.isEmpty()) {
        m_cardButton->setBitmapData(renderCardButton(area.button, wholeRow().width), true);
        y = put(m_cardButton, wholeRow(), y) + gap;
    }

    // An own card that isn't verified leaves no amount or commission, only the main button, which
    // drawView disables. With no card chosen yet the amount is shown.
    if (type() != Own || !m_card || isVerified()) {
        y = putAmountRow(y) + gap;
        if (type() != Bank) {
            m_commissionLine->setText(Lang::textCommission + ": " + m_commission);
            y = put(m_commissionLine, wholeRow(), y) + gap;
        }
    }
    put(mainButton(), wholeRow(), y);
}

void PaymentsWithdrawalScreen::drawView()
{
    setMainButtonEnabled(type() != Own || isVerified());
    PaymentsFormScreen::drawView();
    m_page->setSize(_width, _height);
}

void PaymentsWithdrawalScreen::drawViewLang()
{
    fillTabs();
    PaymentsFormScreen::drawViewLang();
}

void PaymentsWithdrawalScreen::onTab()
{
    // The card goes first: prepareCards may choose a remembered one from a kept list at once, and
    // clearing later would undo that.
    setCard(nullptr);
    prepareCards();
    askCommission();
    drawView();
}

void PaymentsWithdrawalScreen::pickWallet() { PayPicker::wallet(answerTo<&PaymentsWithdrawalScreen::onWallet>(this)); }

void PaymentsWithdrawalScreen::onWallet(const std::shared_ptr<PayRecord>& wallet)
{
    if (_isDisposed)
        return;
    m_wallet = wallet;
    m_walletField->setValue(wallet->fields);
    m_currencyField->setValue(currency());
    // An own card is dropped with each new wallet, a prepaid one only if the currency differs: a
    // EUR card stays between two EUR wallets.
    if (m_card && (type() == Own || PayCards::currencyOf(*m_card) != currency()))
        setCard(nullptr);
    clearAmount();
    prepareCards();
    drawView();
}

QString PaymentsWithdrawalScreen::currency() const
{
    return m_wallet ? m_wallet->text("CURRENCY") : QStringLiteral("");
}

void PaymentsWithdrawalScreen::clearAmount()
{
    amountField()->resetValue();
    // With m_asked and m_answered empty, an earlier commission can't pass for one that belongs to
    // the next amount.
    for (QString* text : {&m_commission, &m_asked, &m_answered})
        text->clear();
}

// --- The commission ---

// Not at each key.
void PaymentsWithdrawalScreen::onKeyboard()
{
    if (!_isDisposed && _isActivated && !Keyboard::isOpen() && m_asked != question())
        askCommission();
}

QString PaymentsWithdrawalScreen::question() const
{
    const QString wallet = m_wallet ? m_wallet->text("ACCOUNT_NUMBER") : QString();
    // Amount 50, wallet 1001 and the prepaid tab give "50 1001 card". The currency is left out, as
    // it comes from the wallet.
    return QStringList {typedAmount(), wallet, types[type()].tab}.join(u' ');
}

void PaymentsWithdrawalScreen::askCommission()
{
    if (m_withdrawalWait->isRunning() || Keyboard::isOpen() || typedAmount().isEmpty() || !m_wallet)
        return;
    // The same question is left to run; a changed one starts a new call.
    if (m_commissionWait->isRunning() && m_asked == question())
        return;
    m_commission.clear();
    m_asked = question();
    m_answered.clear();
    m_commissionWait->start([this](const QString& callID) {
        return PayManager::callGetWithdrawalCommission(
            Convert::parseNumber(amountField()->value()), currency(), QString::fromLatin1(types[type()].type), callID);
    });
}

void PaymentsWithdrawalScreen::onCommission(const QString& callID, const QJsonValue& pairs)
{
    if (_isDisposed || !m_commissionWait->isFor(callID))
        return;
    // Each pair is an amount and a currency: [1.5, "EUR"] gives "1.5 EUR" for a EUR wallet. With
    // no match the commission stays empty, yet counts as answered.
    for (const QJsonValue pair : pairs.toArray())
        if (Convert::toText(pair[1]) == currency())
            m_commission = Convert::toText(pair[0]) + ' ' + currency();
    // Not question(): the amount may have changed since, and onProceed must then see the
    // difference and ask again.
    m_answered = m_asked;
    drawView();
}

// --- The withdrawal ---

void PaymentsWithdrawalScreen::onProceed()
{
    if (m_withdrawalWait->isRunning())
        return;
    const QString amount = typedAmount();
    if (amount.isEmpty() || !m_wallet) {
        complain(m_wallet ? missingAmount() : Lang::TEXT_CHOOSE_FILL_FIELDS);
        return;
    }
    if (type() != Bank && !m_card) {
        complain(Lang::TEXT_PREPAID_CARD_SELECT);
        return;
    }
    // The first tap may only fetch the commission; a second one sends the withdrawal if amount,
    // wallet and tab are still the same.
    if (type() != Bank && m_answered != question()) {
        // Nobody has seen it yet. Below the keypad there is no room for it.
        Keyboard::close();
        // After close, because askCommission does nothing while the keypad is open.
        askCommission();
        return;
    }
    const QString card = type() == Bank ? QString::fromLatin1(noCard) : m_card->text(type() == Own ? "uid" : "id");
    const QString wallet = m_wallet->text("ACCOUNT_NUMBER");
    const QJsonObject withdrawal {{"from", wallet}, {"type", types[type()].type},
        {"amount", Convert::parseNumber(amount)}, {"currency", currency()}, {"card", card}};
    // Kept for beginWith, whatever becomes of the withdrawal.
    Auth::setItem(wallet, amount);
    m_withdrawalWait->start(
        [&withdrawal](const QString& callID) { return PayManager::callPutWithdrwal(withdrawal, callID); });
}

void PaymentsWithdrawalScreen::onRespond(const PayRespond& respond)
{
    if (_isDisposed || respond.error || !m_withdrawalWait->isFor(respond.callID()))
        return;
    // Judged by the request that was sent, since the tab may have changed meanwhile.
    if (respond.savedRequestData.data["type"] != QLatin1String(types[Bank].type)) {
        PaymentsScreen::S_SHOW_HISTORY.invoke();
        return;
    }
    if (!_view->stage())
        return; // the core says that nobody confirms it
    const QString page = respond.data["url"].toString();
    if (page.isEmpty())
        return;
    PayManager::withdrawalPageOpened();
    const QJsonObject& request = respond.savedRequestData.data;
    m_page->open({
        .url = page,
        .withSession = true,
        .operation = PageOperation({
            .type = TransferType::WITHDRAWAL,
            .from = request["from"].toString(),
            .amount = Convert::toNumber(request["amount"]),
            .currency = request["currency"].toString(),
        }),
        .onOperation = answerTo<&PaymentsWithdrawalScreen::onSettled>(this),
    });
}

void PaymentsWithdrawalScreen::onSettled(const QString&)
{
    if (!_isDisposed)
        PaymentsScreen::S_SHOW_HISTORY.invoke();
}

void PaymentsWithdrawalScreen::onWait()
{
    setBusy(m_withdrawalWait->isRunning() || m_commissionWait->isRunning() || m_cardsWait->isRunning());
}

// Without the password the cards don't come.
void PaymentsWithdrawalScreen::onCardsWait()
{
    onWait();
    drawView();
}

// --- Life ---

void PaymentsWithdrawalScreen::activateScreen()
{
    PaymentsFormScreen::activateScreen();
    // exchange clears the wish, so one return to the screen loads once.
    if (!_isDisposed && std::exchange(m_mustLoad, false))
        prepareCards();
}

void PaymentsWithdrawalScreen::onHide()
{
    // Must be read before forget drops the load. activateScreen loads the cards again; a dropped
    // commission leaves m_answered empty, so onProceed asks again. A running withdrawal is left
    // alone.
    m_mustLoad = m_mustLoad || m_cardsWait->isRunning();
    m_cardsWait->forget();
    m_commissionWait->forget();
    m_page->close();
}

void PaymentsWithdrawalScreen::dispose()
{
    if (_isDisposed)
        return;
    // First, so that no signal reaches a form that is being taken down.
    followNews(false);
    onHide();
    m_page->dispose();
    PaymentsFormScreen::dispose();
}
