/*
 * Lets the user send money to a phone number, a wallet or a known user. What he picks goes into
 * m_transfer at once, and what he types is gathered there by problem() when he sends. onSend()
 * then copies it to m_asked and asks for the commission, onCommission() shows the costs for
 * confirmation, and send() starts the transfer only if he agrees. Two waits keep the requests
 * apart by their call IDs, and onWait() holds the form busy while either runs.
 */
#include "screens/payments/PaymentsSendMoneyScreen.h"

#include "Config.h"
#include "gui/button/DDAccountButton.h"
#include "gui/button/DDFieldButton.h"
#include "gui/components/PayMessageField.h"
#include "gui/input/InputWithPrompt.h"
#include "gui/lightbox/UI.h"
#include "gui/tabs/FilterTabs.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Application.h"
#include "screens/payments/PayPicker.h"
#include "screens/payments/PaymentsScreen.h"
#include "screens/payments/ReceiverPhone.h"
#include "screens/payments/SendMoneySecureCodeItem.h"
#include "screens/payments/offerPaste.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "sys/payments/summaryEntry.h"
#include "type/TransferType.h"
#include "utils/Convert.h"
#include "utils/digitsOf.h"
#include "utils/isolated.h"
#include "vo/screen/PaymentsScreenData.h"
#include "vo/users/UserVO.h"

namespace {
constexpr const char* phoneTab = "phone";
constexpr const char* walletTab = "wallet";
constexpr const char* ibanCountry = "CH";
constexpr double sendDownScale = 0.7;

int tabsHeight() { return Config::fingers(0.85); }

QString capitalised(const QString& text) { return LangManager::eachFirstCharToUpperCase(text); }
}

// --- The form ---

void PaymentsSendMoneyScreen::createView()
{
    PaymentsFormScreen::createView();
    // This object is the state of the form and also the body of the transfer request. "toType"
    // holds the number used within this screen; problem() adds "to_type", the same choice as a
    // word.
    m_transfer = {{"from", ""}, {"to", ""}, {"amount", ""}, {"currency", ""}, {"toType", DESTINATION_PHONE},
        {"message", ""}, {"code", ""}};
    m_commissionWait = make<PayWait>(bind<&PaymentsSendMoneyScreen::onWait>(this));
    m_transferWait = make<PayWait>(bind<&PaymentsSendMoneyScreen::onWait>(this));

    m_walletLabel = addLabel(Lang::TEXT_DEBIT_ACCOUNT);
    m_wallet = make<DDAccountButton>(bind<&PaymentsSendMoneyScreen::pickWallet>(this));
    addField(m_wallet);

    m_tabs = make<FilterTabs>();
    m_tabs->scrollAlong();
    m_tabs->setBackgroundVisible(false);
    m_tabs->add(capitalised(Lang::textPhone), phoneTab, true, FilterTabs::LEFT);
    m_tabs->add(capitalised(Lang::TEXT_WALLET), walletTab, false, FilterTabs::RIGHT);
    m_tabs->S_ITEM_SELECTED.add(bind<&PaymentsSendMoneyScreen::onTab>(this));
    addField(m_tabs);

    m_receiverLabel = addLabel();
    m_phone = make<ReceiverPhone>();
    addField(m_phone);
    m_receiverWallet = make<InputWithPrompt>();
    m_receiverWallet->setMode(Input::MODE_DIGIT);
    m_receiverWallet->setLabelText(Lang::TEXT_WALLET_NUMBER);
    m_receiverWallet->S_LONG_TAPPED.add(bind<&PaymentsSendMoneyScreen::onPasteWallet>(this));
    addField(m_receiverWallet);

    m_currency = make<DDFieldButton>(bind<&PaymentsSendMoneyScreen::pickCurrency>(this));
    addAmountRow(m_currency);
    // The message and the secure code both call drawView() back, so that the rows below them are
    // placed anew.
    m_message = make<PayMessageField>(bind<&PaymentsSendMoneyScreen::drawView>(this));
    m_message->setEmptyLabelText(Lang::addYourDescription);
    addField(m_message);
    m_secureCode = make<SendMoneySecureCodeItem>(bind<&PaymentsSendMoneyScreen::drawView>(this));
    addField(m_secureCode);
    setMainButton(Lang::textSend, bind<&PaymentsSendMoneyScreen::onSend>(this), true);
    mainButton()->setDownScale(sendDownScale);

    hear<PayManager::S_SEND_MONEY_COMMISSION_RECEIVED>(bind<&PaymentsSendMoneyScreen::onCommission>(this));
    hear<PayManager::S_GIVEN_UP>(bind<&PaymentsSendMoneyScreen::onGivenUp>(this));
    hear<PayManager::S_EXTERNAL_TRANSFER_COMPLETE>(bind<&PaymentsSendMoneyScreen::onComplete>(this));
}

void PaymentsSendMoneyScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsFormScreen::initScreen(data);
    // The operation to repeat fills the form first; a phone number or a user in the order comes
    // after it and wins.
    if (const auto operation = repeated())
        repeat(*operation);
    if (const auto order = dataAs<PaymentsScreenData>()) {
        if (!order->destinationPhone.isEmpty())
            m_transfer["to"] = order->destinationPhone;
        // Null when the order brings no user. The user then chooses between phone and wallet by
        // the tabs.
        m_user = std::dynamic_pointer_cast<UserVO>(order->destinationUserData);
    }
    fillIn();
}

// Money that came in goes back to its sender.
void PaymentsSendMoneyScreen::repeat(const PayRecord& operation)
{
    // An incoming transfer from A to B is filled in as one from B to A; any other type keeps its
    // direction.
    const bool isBack = operation.text("TYPE") == TransferType::INCOMING_TRANSFER;
    m_transfer["from"] = operation.text(isBack ? "TO" : "FROM");
    m_transfer["to"] = operation.text(isBack ? "FROM" : "TO");
    m_transfer["amount"] = amountOf(operation);
    m_transfer["currency"] = operation.text("CURRENCY");
    m_transfer["message"] = operation.message();
    m_transfer["type"] = operation.text("TYPE");
    // A phone number is told by its leading plus; anything else counts as a wallet.
    if (!m_transfer["to"].toString().startsWith(u'+'))
        m_destinationType = DESTINATION_WALLET;
}

void PaymentsSendMoneyScreen::fillIn()
{
    const QString to = m_transfer["to"].toString();
    // A known user goes before any number: neither the phone nor the wallet field is filled, and
    // no tab is selected.
    if (m_user)
        m_destinationType = DESTINATION_UID;
    else if (m_destinationType == DESTINATION_WALLET)
        m_receiverWallet->setValue(digitsOf(to));
    else if (!to.isEmpty())
        m_phone->setNumber(digitsOf(to));
    if (!m_user)
        m_tabs->setSelection(m_destinationType == DESTINATION_PHONE ? phoneTab : walletTab);

    const auto& account = PayManager::accountInfo();
    // The wallet is looked up in the account as it is now; without an account, or with a number it
    // does not know, the button is not set.
    if (const auto wallet = account ? account->wallet(m_transfer["from"].toString()) : nullptr)
        m_wallet->setValue(wallet->fields);
    if (const QString amount = m_transfer["amount"].toString(); !amount.isEmpty())
        amountField()->setValue(amount);
    m_currency->setValue(m_transfer["currency"].toString());
    m_message->setTextValue(m_transfer["message"].toString());
    // Comes last, as it writes the label and lays out the form for the type settled above.
    setDestinationType(m_destinationType);
}

void PaymentsSendMoneyScreen::layOut()
{
    const int margin = Config::MARGIN();
    const int gap = Config::DOUBLE_MARGIN();
    // put() gives back the lower edge of what it has placed, and each row starts from that of the
    // row before, so the order of these calls is the order on the screen.
    int y = put(m_walletLabel, wholeRow(), 2 * gap);
    y = put(m_wallet, wholeRow(), y + margin) + gap;
    if (!m_user) {
        m_tabs->setWidthAndHeight(_width - margin / 2, tabsHeight());
        put(m_tabs, {0, _width}, y);
    }
    // The height of the tabs is added even when they are not placed, so the label starts at the
    // same height for a known user.
    y = put(m_receiverLabel, wholeRow(), y + tabsHeight() + gap);
    if (m_destinationType == DESTINATION_WALLET)
        y = put(m_receiverWallet, wholeRow(), y + margin);
    if (m_destinationType == DESTINATION_PHONE) {
        m_phone->setWidth(wholeRow().width);
        y = put(m_phone, wholeRow(), y + margin);
    }
    y = putAmountRow(y + gap);
    m_message->setViewWidth(wholeRow().width);
    y = put(m_message, wholeRow(), y + gap);
    m_secureCode->drawView(wholeRow().width);
    y = put(m_secureCode, wholeRow(), y + gap);
    put(mainButton(), wholeRow(), y + gap);
}

void PaymentsSendMoneyScreen::drawViewLang()
{
    m_tabs->updateLabels({capitalised(Lang::textPhone), capitalised(Lang::TEXT_WALLET)});
    m_phone->drawViewLang();
    m_receiverWallet->setLabelText(Lang::TEXT_WALLET_NUMBER);
    m_message->setEmptyLabelText(Lang::addYourDescription);
    m_secureCode->drawViewLang();
    updateReceiverLabel();
    PaymentsFormScreen::drawViewLang();
}

// --- The destination ---

void PaymentsSendMoneyScreen::setDestinationType(int type)
{
    m_destinationType = type;
    // Kept in step with the member, because confirmation() takes the type from the copy in
    // m_asked: the form may show another tab by the time the commission arrives.
    m_transfer["toType"] = type;
    updateReceiverLabel();
    drawView();
}

void PaymentsSendMoneyScreen::updateReceiverLabel()
{
    // fillIn() sets this type only when m_user is there, so it is read here without a check. The
    // label is HTML, hence the name is escaped.
    if (m_destinationType == DESTINATION_UID)
        m_receiverLabel->setHtml(
            QStringLiteral("<font size=\"%1\"><font color=\"#999999\">To user :</font><br><b>%2</b></font>")
                .arg(Config::fingers(0.3))
                .arg(isolated(m_user->getDisplayName()).toHtmlEscaped()));
    else if (m_destinationType == DESTINATION_PHONE)
        m_receiverLabel->setText(Lang::TEXT_SELECT_CODE_ENTER_PHONE);
    else
        m_receiverLabel->setText(
            PayAPIManager::isCurrentlySwiss() ? Lang::TEXT_ENTER_WALLET_IBAN_NUMBER : Lang::TEXT_ENTER_WALLET_NUMBER);
}

void PaymentsSendMoneyScreen::onTab(const QString& id)
{
    setDestinationType(id == QLatin1String(phoneTab) ? DESTINATION_PHONE : DESTINATION_WALLET);
}

void PaymentsSendMoneyScreen::onPasteWallet()
{
    const QString text = Application::clipboardText();
    const QString number = digitsOf(text);
    if (text.isEmpty())
        return;
    // The answer may come after the form has been closed: the shared pointer keeps the object
    // alive until then, and the flag tells whether its field may still be set.
    offerPaste(!number.isEmpty(), [keep = shared(this), number] {
        if (!keep->_isDisposed)
            keep->m_receiverWallet->setValue(number);
    });
}

// --- The money ---

void PaymentsSendMoneyScreen::pickWallet() { PayPicker::wallet(answerTo<&PaymentsSendMoneyScreen::onWallet>(this)); }

void PaymentsSendMoneyScreen::onWallet(const std::shared_ptr<PayRecord>& wallet)
{
    // The number goes into the request and the fields onto the button; both must change together,
    // or the user would see another wallet than the one that pays.
    m_transfer["from"] = wallet->text("ACCOUNT_NUMBER");
    m_wallet->setValue(wallet->fields);
}

void PaymentsSendMoneyScreen::pickCurrency()
{
    PayPicker::currency(answerTo<&PaymentsSendMoneyScreen::onCurrency>(this));
}

void PaymentsSendMoneyScreen::onCurrency(const QString& currency)
{
    m_transfer["currency"] = currency;
    m_currency->setValue(currency);
}

// --- Sending ---

QString PaymentsSendMoneyScreen::problem()
{
    // Returns the text to complain with, or an empty one when the form can be sent, and writes the
    // typed values into m_transfer on the way. A call that ends with a problem may have changed
    // some of them already, so onSend() takes its copy only after an empty answer.
    const QString amount = typedAmount();
    if (amount.isEmpty())
        return missingAmount();
    m_transfer["amount"] = amount;
    m_transfer["message"] = m_message->textValue();
    const QString wallet = digitsOf(m_receiverWallet->value());
    switch (m_destinationType) {
    case DESTINATION_PHONE:
        if (m_phone->number().isEmpty())
            return Lang::TEXT_DESTINATION_PHONE_NUMBER;
        m_transfer["to_type"] = "phone";
        m_transfer["to"] = m_phone->number();
        break;
    case DESTINATION_WALLET:
        if (PayAPIManager::isCurrentlySwiss()) {
            m_transfer["to_type"] = "iban";
            // The country is put before the digits: 123 typed becomes "CH123". Letters that the
            // user types are not needed.
            m_transfer["to"] = ibanCountry + wallet;
        } else {
            // The Luhn check finds a mistyped digit before the server is asked: 18 gives 8 + 2 =
            // 10, a multiple of ten, and passes, while 19 gives 11 and does not.
            if (!PayManager::checkLuhn(wallet))
                return Lang::TEXT_INVALID_DESTINATION_WALLET_NUMBER;
            m_transfer["to_type"] = "wallet";
            m_transfer["to"] = wallet;
        }
        // Needed for the IBAN: with no digits "to" would still be "CH", which the check for empty
        // fields below takes as filled in.
        if (wallet.isEmpty())
            return Lang::TEXT_CHOOSE_FILL_FIELDS;
        break;
    default:
        m_transfer["to_type"] = "bquid";
        m_transfer["to"] = m_user->uid();
        m_transfer["from_uid"] = Auth::uid();
    }
    const bool isWhole = !m_transfer["from"].toString().isEmpty() && !m_transfer["currency"].toString().isEmpty()
        && !m_transfer["to"].toString().isEmpty();
    return isWhole ? QString() : QString(Lang::TEXT_CHOOSE_FILL_FIELDS);
}

void PaymentsSendMoneyScreen::onSend()
{
    // A busy form starts no second request, and any text from the comparison of the secure codes
    // stops the sending here.
    if (isBusy() || !m_secureCode->compareEnterAndRepeatSC().isEmpty())
        return;
    if (const QString missing = problem(); !missing.isEmpty()) {
        complain(missing);
        return;
    }
    m_transfer["code"] = m_secureCode->code();
    m_asked = m_transfer;
    // The request is made from the copy and not from the fields. The commission is asked for with
    // the amount as a number, while the transfer later carries it as text.
    m_commissionWait->start([this](const QString& callID) {
        return PayManager::callGetSendMoneyCommission(
            Convert::parseNumber(m_asked["amount"].toString()), m_asked["currency"].toString(), callID);
    });
}

// It may be asked again with the next password, when the form is another one.
void PaymentsSendMoneyScreen::onGivenUp(const QString& callID)
{
    if (m_commissionWait->isFor(callID))
        m_commissionWait->forget();
}

void PaymentsSendMoneyScreen::onCommission(const QString& callID, const QJsonValue& data)
{
    // The call ID tells whether the answer is for the request of this form; others are passed
    // over.
    if (_isDisposed || !m_commissionWait->isFor(callID) || !Convert::isPresent(data))
        return;
    // The answer is an array whose first entry is a pair: [["1.50", "CHF"]] is shown as "1.50
    // CHF". Qt gives an undefined value for an index that is not there, so a shorter array does
    // not fail here.
    const QJsonValue pair = data[0];
    const QString commission = Convert::toText(pair[0]) + ' ' + Convert::toText(pair[1]);
    const QString costs = confirmation(commission);
    const QString message = m_asked["message"].toString();
    // The dialog may outlast the form. The callback therefore holds the form by a shared pointer,
    // sends nothing once it is disposed, and carries its own copy of the transfer, so that what is
    // sent is what the dialog has shown.
    DialogManager::alert({
        .title = Lang::confirmMoneyTransfer,
        .text = UI::isEmpty(message) ? costs : costs + summaryEntry(Lang::textMessage, message),
        .buttons = {Lang::textConfirm, Lang::textCancel},
        .callback = ifAgreed([keep = shared(this), transfer = m_asked] {
            if (!keep->_isDisposed)
                keep->send(transfer);
        }),
        .textCentred = true,
        .htmlText = true,
        .opacity = 0.3,
        .showFullTitle = true,
        .inSight = costs,
    });
}

QString PaymentsSendMoneyScreen::confirmation(const QString& commission) const
{
    const auto value = [this](const char* name) { return m_asked[QLatin1String(name)].toString(); };
    QString text = summaryEntry(Lang::TEXT_DEBIT_WALLET, value("from"));
    const int type = m_asked["toType"].toInt();
    if (type == DESTINATION_UID) {
        text += payeeEntry(m_user->getDisplayName());
    } else {
        // For a wallet on a Swiss server the entries read: debit wallet, type IBAN, the
        // destination with its CH, amount, currency and commission.
        const bool isPhone = type == DESTINATION_PHONE;
        const QString account = PayAPIManager::isCurrentlySwiss() ? QStringLiteral("IBAN") : Lang::TEXT_WALLET.text();
        text += summaryEntry(Lang::destinationType, isPhone ? Lang::textPhone.text() : account);
        text += summaryEntry(isPhone ? Lang::enterDestinationPhone : Lang::TEXT_DESTINATION_WALLET, value("to"));
    }
    return text + summaryEntry(Lang::textAmount, value("amount")) + summaryEntry(Lang::textCurrency, value("currency"))
        + summaryEntry(Lang::textCommission, commission);
}

void PaymentsSendMoneyScreen::send(const QJsonObject& transfer)
{
    // While a transfer runs, another confirmation is ignored, so that the money is not sent twice.
    if (!m_transferWait->isRunning())
        m_transferWait->start(
            [&transfer](const QString& callID) { return PayManager::callExternalTransfer(transfer, callID); });
}

// Both waits report here, so the end of one does not free the form while the other still runs.
void PaymentsSendMoneyScreen::onWait() { setBusy(m_commissionWait->isRunning() || m_transferWait->isRunning()); }

void PaymentsSendMoneyScreen::onComplete(const QString& callID)
{
    // Only the form's own transfer brings up the history; the signal may also tell of others.
    if (!_isDisposed && m_transferWait->isFor(callID))
        PaymentsScreen::S_SHOW_HISTORY.invoke();
}

// --- Life ---

void PaymentsSendMoneyScreen::onHide() { m_commissionWait->forget(); }

void PaymentsSendMoneyScreen::dispose()
{
    if (_isDisposed)
        return;
    // Only the question for the commission is dropped, as in onHide(), since its dialog would have
    // no form behind it. A transfer under way is not forgotten here; onComplete() passes over its
    // answer once the form is disposed.
    m_commissionWait->forget();
    PaymentsFormScreen::dispose();
}
