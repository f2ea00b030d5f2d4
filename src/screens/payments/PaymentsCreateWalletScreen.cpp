#include "screens/payments/PaymentsCreateWalletScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/DDFieldButton.h"
#include "gui/components/PayMessageField.h"
#include "langs/Lang.h"
#include "screens/payments/PayPicker.h"
#include "screens/payments/PaymentsTitleBar.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"

namespace {
void leaveForWallets()
{
    PayManager::callGetAccountInfo();
    MobileGui::changeMainScreen(Screens::PaymentsScreen, nullptr, 1);
}
}

void PaymentsCreateWalletScreen::createView()
{
    PaymentsFormScreen::createView();
    m_bar = make<PaymentsTitleBar>();
    _view->addChild(m_bar);
    m_label = addLabel(Lang::textCurrency);
    m_currency = make<DDFieldButton>(bind<&PaymentsCreateWalletScreen::pickCurrency>(this));
    addField(m_currency);
    m_description = make<PayMessageField>(bind<&PaymentsCreateWalletScreen::onComposing>(this));
    m_description->setEmptyLabelText(Lang::addYourDescription);
    addField(m_description);
    setMainButton(Lang::BTN_CREATE, bind<&PaymentsCreateWalletScreen::create>(this));

    m_wait = make<PayWait>(bind<&PaymentsCreateWalletScreen::onWait>(this));
    PayManager::S_WALLET_CREATE_RECEIVE.add(bind<&PaymentsCreateWalletScreen::onCreated>(this));
    PayManager::S_WALLET_CREATE_ERROR.add(bind<&PaymentsCreateWalletScreen::onError>(this));
}

void PaymentsCreateWalletScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsFormScreen::initScreen(data);
    m_bar->setData(Lang::dpCreateWallet);
}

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
    m_chosen = currency;
    m_currency->setValue(currency);
}

void PaymentsCreateWalletScreen::onComposing(bool composing)
{
    if (composing) {
        deactivateScreen();
    } else if (!_isDisposed) {
        drawView();
        activateScreen();
    }
}

void PaymentsCreateWalletScreen::create()
{
    if (m_chosen.isEmpty())
        complain(Lang::pleaseSelectCurrency);
    else if (!m_wait->isRunning())
        m_wait->start([this](const QString& callID) {
            return PayManager::callCreateWallet(m_chosen, m_description->textValue(), callID);
        });
}

// --- The answer ---

void PaymentsCreateWalletScreen::onWait() { setBusy(m_wait->isRunning()); }

void PaymentsCreateWalletScreen::onCreated(const QString& callID)
{
    if (m_wait->isFor(callID))
        report(Lang::textSuccess, Lang::TEXT_WALLET_CREATED);
}

void PaymentsCreateWalletScreen::onError(const QString& callID, const QString& message)
{
    if (m_wait->isFor(callID))
        report(Lang::textError, message);
}

void PaymentsCreateWalletScreen::report(const QString& title, const QString& text)
{
    if (_isDisposed)
        return;
    // An alert would be refused, and nobody would leave.
    if (DialogManager::hasOpenedDialog)
        leaveForWallets();
    else
        DialogManager::alert({.title = title, .text = text, .callback = [](int) { leaveForWallets(); }});
}

// --- Looks ---

int PaymentsCreateWalletScreen::formTop() const { return PaymentsTitleBar::trueHeight(); }

void PaymentsCreateWalletScreen::layOut()
{
    int y = put(m_label, wholeRow(), Config::DOUBLE_MARGIN());
    y = put(m_currency, wholeRow(), y) + 2 * Config::DOUBLE_MARGIN();
    m_description->setViewWidth(wholeRow().width);
    y = put(m_description, wholeRow(), y) + 2 * Config::DOUBLE_MARGIN();
    put(mainButton(), wholeRow(), y);
}

void PaymentsCreateWalletScreen::drawView()
{
    if (_isDisposing)
        return;
    m_bar->drawView(_width);
    PaymentsFormScreen::drawView();
}

void PaymentsCreateWalletScreen::drawViewLang()
{
    m_bar->updateTitle(Lang::dpCreateWallet);
    m_description->setEmptyLabelText(Lang::addYourDescription);
    m_currency->updateDefaultLabel();
    PaymentsFormScreen::drawViewLang();
}

// --- Life ---

void PaymentsCreateWalletScreen::activateScreen()
{
    if (_isDisposed || m_description->isComposing())
        return;
    PaymentsFormScreen::activateScreen();
    m_bar->activate();
}

void PaymentsCreateWalletScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    PaymentsFormScreen::deactivateScreen();
    m_bar->deactivate();
}

void PaymentsCreateWalletScreen::dispose()
{
    if (_isDisposing)
        return;
    PaymentsFormScreen::dispose();
    PayManager::S_WALLET_CREATE_RECEIVE.remove(bind<&PaymentsCreateWalletScreen::onCreated>(this));
    PayManager::S_WALLET_CREATE_ERROR.remove(bind<&PaymentsCreateWalletScreen::onError>(this));
    m_bar->dispose();
}
