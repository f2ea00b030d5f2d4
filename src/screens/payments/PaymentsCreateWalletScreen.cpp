#include "screens/payments/PaymentsCreateWalletScreen.h"

#include "Config.h"
#include "gui/button/DDFieldButton.h"
#include "gui/components/PayMessageField.h"
#include "langs/Lang.h"
#include "screens/payments/PayPicker.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"

void PaymentsCreateWalletScreen::createView()
{
    PaymentsTitledFormScreen::createView();
    m_label = addLabel(Lang::textCurrency);
    m_currency = make<DDFieldButton>(bind<&PaymentsCreateWalletScreen::pickCurrency>(this));
    addField(m_currency);
    m_description = make<PayMessageField>(bind<&PaymentsCreateWalletScreen::drawView>(this));
    m_description->setEmptyLabelText(Lang::addYourDescription);
    m_description->composerTitle = Lang::TEXT_ADD_DESCRIPTION;
    addField(m_description);
    setMainButton(Lang::BTN_CREATE, bind<&PaymentsCreateWalletScreen::create>(this));

    m_wait = make<PayWait>(bind<&PaymentsCreateWalletScreen::onWait>(this));
    hear<PayManager::S_WALLET_CREATE_RECEIVE>(bind<&PaymentsCreateWalletScreen::onAnswer>(this));
    hear<PayManager::S_WALLET_CREATE_ERROR>(bind<&PaymentsCreateWalletScreen::onAnswer>(this));
}

void PaymentsCreateWalletScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsTitledFormScreen::initScreen(data);
    m_form = data ? std::dynamic_pointer_cast<Form>(data->additionalData) : nullptr;
    if (!m_form)
        m_form = make<Form>();
    if (data)
        data->additionalData = m_form;
    if (!m_form->currency.isEmpty())
        m_currency->setValue(m_form->currency);
    m_description->setTextValue(m_form->description);
}

QString PaymentsCreateWalletScreen::title() const { return Lang::dpCreateWallet; }

// --- The form ---

void PaymentsCreateWalletScreen::pickCurrency()
{
    const auto& options = PayManager::systemOptions();
    const auto& account = PayManager::accountInfo();
    if (!options || !account)
        return;
    QStringList currencies = options->currencyList;
    for (const auto& wallet : account->accounts)
        currencies.removeOne(wallet->text("CURRENCY"));
    PayPicker::currency(answerTo<&PaymentsCreateWalletScreen::onCurrency>(this), currencies);
}

void PaymentsCreateWalletScreen::onCurrency(const QString& currency)
{
    if (_isDisposed)
        return;
    m_form->currency = currency;
    m_currency->setValue(currency);
}

void PaymentsCreateWalletScreen::create()
{
    if (m_form->currency.isEmpty())
        complain(Lang::pleaseSelectCurrency);
    else if (!m_wait->isRunning())
        m_wait->start([this](const QString& callID) {
            return PayManager::callCreateWallet(m_form->currency, m_description->textValue(), callID);
        });
}

// --- The answer ---

void PaymentsCreateWalletScreen::onWait() { setBusy(m_wait->isRunning()); }

// Which the core tells.
void PaymentsCreateWalletScreen::onAnswer(const QString& callID)
{
    if (!_isDisposed && m_wait->isFor(callID))
        leaveForPayments();
}

// --- Looks ---

void PaymentsCreateWalletScreen::layOut()
{
    int y = put(m_label, wholeRow(), Config::DOUBLE_MARGIN());
    y = put(m_currency, wholeRow(), y) + 2 * Config::DOUBLE_MARGIN();
    m_description->setViewWidth(wholeRow().width);
    y = put(m_description, wholeRow(), y) + 2 * Config::DOUBLE_MARGIN();
    put(mainButton(), wholeRow(), y);
}

void PaymentsCreateWalletScreen::drawViewLang()
{
    m_description->setEmptyLabelText(Lang::addYourDescription);
    PaymentsTitledFormScreen::drawViewLang();
}

// --- Life ---

void PaymentsCreateWalletScreen::dispose()
{
    if (_isDisposing)
        return;
    m_form->description = m_description->textValue();
    PaymentsTitledFormScreen::dispose();
}
