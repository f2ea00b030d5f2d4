#include "screens/payments/PaymentsDepositeScreen.h"

#include "Config.h"
#include "gui/button/DDFieldButton.h"
#include "gui/tabs/TabsPay.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Application.h"
#include "screens/payments/DepositeMyCardsSubView.h"
#include "screens/payments/PayPicker.h"
#include "screens/payments/PaymentsPage.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "sys/softKeyboard/Keyboard.h"
#include "type/Screens.h"
#include "type/TransferType.h"
#include "type/TypeCC.h"
#include "utils/Convert.h"

#include <QUrl>

namespace {
constexpr const char* cardTab = "credit_card";
constexpr const char* bankTab = "bank_transfer";
constexpr const char* ownCardTab = "My_card";

QString encoded(const QString& text, const QByteArray& plain = {})
{
    return QString::fromLatin1(QUrl::toPercentEncoding(text, plain));
}
}

// --- The form ---

void PaymentsDepositeScreen::createView()
{
    PaymentsFormScreen::createView();
    m_wait = make<PayWait>(bind<&PaymentsDepositeScreen::onWait>(this));
    m_title = addLabel(Lang::TEXT_DEPOSIT);
    m_tabs = addTabs();
    fillTabs();
    m_tabs->select(cardTab, false);
    m_tabs->S_ITEM_SELECTED.add(bind<&PaymentsDepositeScreen::onTab>(this));
    m_currencyField = make<DDFieldButton>(bind<&PaymentsDepositeScreen::pickCurrency>(this));
    addAmountRow(m_currencyField);
    m_myCards = make<DepositeMyCardsSubView>(
        bind<&PaymentsDepositeScreen::openAddCard>(this), bind<&PaymentsDepositeScreen::drawView>(this));
    addField(m_myCards);
    setMainButton(Lang::textProceed, bind<&PaymentsDepositeScreen::onProceed>(this));
    m_page = make<PaymentsPage>();
    _view->addChild(m_page);

    hear<PayManager::S_DEPOSIT_URL_RECEIVED>(bind<&PaymentsDepositeScreen::onReply>(this));
    hear<PayManager::S_DEPOSIT_MY_CARD_URL_RECEIVED>(bind<&PaymentsDepositeScreen::onCardReply>(this));
    hear<PayManager::S_TRIAL_REACHED>(bind<&PaymentsDepositeScreen::onLimitReached>(this));
}

void PaymentsDepositeScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsFormScreen::initScreen(data);
    const auto operation = repeated();
    if (!operation)
        return;
    fillAmount(*operation);
    const auto& account = PayManager::accountInfo();
    const QString type = operation->text("TYPE");
    const bool isByCard = account && account->yourcard_withdrawal && type == TransferType::DEPOSIT;
    if (!type.isEmpty())
        m_tabs->select(isByCard ? cardTab : bankTab, false);
    onCurrency(operation->text("CURRENCY"));
}

void PaymentsDepositeScreen::fillTabs()
{
    std::vector<TabsItemVO> tabs {
        {.name = LangManager::eachFirstCharToUpperCase(Lang::credit_card), .id = cardTab},
        {.name = LangManager::eachFirstCharToUpperCase(Lang::bank_transfer), .id = bankTab},
    };
    const auto& account = PayManager::accountInfo();
    if (account && account->yourcard_withdrawal && !account->DISABLE_PREPAID_CARDS)
        tabs.push_back({.name = Lang::TEXT_MY_CARDS, .id = ownCardTab});
    m_tabs->adds(tabs);
}

void PaymentsDepositeScreen::layOut()
{
    const int gap = Config::DOUBLE_MARGIN();
    int y = putTabs(m_tabs, put(m_title, wholeRow(), gap) + gap) + gap;
    y = putAmountRow(y) + gap;
    if (isOwnCard()) {
        m_myCards->drawView(wholeRow().width);
        y = put(m_myCards, wholeRow(), y) + gap;
    }
    put(mainButton(), wholeRow(), y);
}

void PaymentsDepositeScreen::drawView()
{
    setMainButtonEnabled(!isOwnCard() || m_myCards->card());
    PaymentsFormScreen::drawView();
    m_page->setSize(_width, _height);
}

void PaymentsDepositeScreen::drawViewLang()
{
    fillTabs();
    m_tabs->select(cardTab, false);
    m_myCards->drawViewLang();
    PaymentsFormScreen::drawViewLang();
}

bool PaymentsDepositeScreen::isOwnCard() const { return m_tabs->currentID() == QLatin1String(ownCardTab); }

void PaymentsDepositeScreen::onTab()
{
    updateCards();
    drawView();
}

void PaymentsDepositeScreen::updateCards()
{
    if (isOwnCard())
        m_myCards->show(m_currency);
    else
        m_myCards->hide();
}

void PaymentsDepositeScreen::pickCurrency()
{
    PayPicker::currency(answerTo<&PaymentsDepositeScreen::onCurrency>(this));
}

void PaymentsDepositeScreen::onCurrency(const QString& currency)
{
    if (_isDisposed)
        return;
    m_currency = currency;
    m_currencyField->setValue(currency);
    onTab();
}

// --- The deposit ---

void PaymentsDepositeScreen::onProceed()
{
    if (m_wait->isRunning())
        return;
    const QString tab = m_tabs->currentID();
    if (typedAmount().isEmpty())
        complain(Lang::pleaseEnterAmount);
    else if (m_currency.trimmed().isEmpty())
        complain(Lang::pleaseSelectCurrency);
    else if (tab == QLatin1String(bankTab))
        send(TypeCC::WIRE);
    else if (isOwnCard() && !m_myCards->card())
        complain(Lang::fillAllFields);
    else
        DialogManager::alert({
            .title = Lang::textAttention,
            .text = Lang::cardDepositInfoText,
            .buttons = {Lang::iAgree, Lang::textCancel},
            .callback = ifAgreed([keep = shared(this), tab] { keep->onAgreed(tab); }),
        });
}

void PaymentsDepositeScreen::onAgreed(const QString& tab)
{
    if (!_isDisposed && !m_wait->isRunning() && tab == m_tabs->currentID())
        send(isOwnCard() ? TypeCC::MCARD : TypeCC::CC);
}

void PaymentsDepositeScreen::send(const char* type)
{
    const QString kind = QString::fromLatin1(type);
    m_isQuiet = kind != QLatin1String(TypeCC::WIRE) && PayManager::trialReached();
    m_isForgotten = false;
    m_wait->start([&](const QString& callID) {
        const double amount = Convert::parseNumber(amountField()->value());
        return kind == QLatin1String(TypeCC::MCARD)
            ? PayManager::callPutMyCardDeposit(amount, m_currency, kind, m_myCards->card()->text("uid"), callID)
            : PayManager::callPutDeposit(amount, m_currency, kind, callID);
    });
}

void PaymentsDepositeScreen::onWait() { setBusy(m_wait->isRunning() && !m_isQuiet); }

// The questionnaire comes; when it is answered, the user is somewhere else with his thoughts.
void PaymentsDepositeScreen::onLimitReached() { m_isForgotten = m_wait->isRunning(); }

void PaymentsDepositeScreen::onReply(const QJsonValue& data, const QString& callID)
{
    if (_isDisposed || m_isForgotten || !m_wait->isFor(callID) || !Convert::isPresent(data) || !_view->stage())
        return;
    Keyboard::close();
    const QString page = data["url"].toString();
    if (const QString text = Convert::toText(data["text"]); !text.isNull())
        showInstructions(text);
    else if (page.isEmpty())
        DialogManager::alert({.title = Lang::textError, .text = Lang::TEXT_EMPTY_RESPOND});
    else
        m_page->open({
            .url = page,
            .withSession = m_tabs->currentID() == QLatin1String(cardTab),
            .operation = PageOperation({
                .type = TransferType::DEPOSIT,
                .amount = Convert::parseNumber(amountField()->value()),
                .currency = m_currency,
            }),
            .onOperation = answerTo<&PaymentsDepositeScreen::onSettled>(this),
        });
}

// The same form would invite to pay twice.
void PaymentsDepositeScreen::onSettled(const QString& status)
{
    if (_isDisposed || status.isEmpty() || status == "CANCELLED")
        return;
    amountField()->resetValue();
    onCurrency({});
}

void PaymentsDepositeScreen::onCardReply(const QJsonValue&, const QString& callID)
{
    if (_isDisposed || m_isForgotten || !m_wait->isFor(callID))
        return;
    m_myCards->forgetCard();
    Keyboard::close();
    onTab(); // the cards may have to be loaded anew
}

// --- The page ---

void PaymentsDepositeScreen::openAddCard() { m_page->openAddCard(); }

void PaymentsDepositeScreen::showInstructions(const QString& text)
{
    m_instructions = text;
    m_page->open({
        .text = text,
        .button = Lang::new_deposit,
        .actions = {{IconId::CopyClipboardIcon, bind<&PaymentsDepositeScreen::copyInstructions>(this)},
            {IconId::SendToMailIcon, bind<&PaymentsDepositeScreen::mailInstructions>(this)}},
    });
}

void PaymentsDepositeScreen::copyInstructions() { Application::copyToClipboard(m_instructions); }

void PaymentsDepositeScreen::mailInstructions()
{
    m_page->close();
    const auto dialog = make<DialogData>();
    dialog->title = Lang::instructionsToEmail;
    dialog->buttons = {Lang::textSend};
    dialog->callback = [text = m_instructions](int button, const QString& address) {
        if (button == 1)
            Application::openUrl("mailto:" + encoded(address.trimmed(), "@") + "?subject=" + encoded(Lang::textPayments)
                + "&body=" + encoded(QString(text).replace("\n", "\r\n")));
    };
    DialogManager::showDialog(Screens::SendEmailDialog, dialog);
}

// --- Life ---

void PaymentsDepositeScreen::onHide() { m_page->close(); }

void PaymentsDepositeScreen::dispose()
{
    if (_isDisposed)
        return;
    m_page->dispose();
    PaymentsFormScreen::dispose();
}
