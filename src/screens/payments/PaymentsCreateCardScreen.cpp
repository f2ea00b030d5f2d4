/*
 * A form that orders a card of a chosen kind and currency, paid from a chosen wallet. A new kind
 * or currency asks for the commission again; the main button checks the choices, shows the terms
 * and, once they are confirmed, sends the order. The commission and the order have separate waits,
 * and both report to onWait, which writes the commission line and locks the form. On disposal the
 * choices go into the screen's data, from which initScreen can fill the form again.
 */
#include "screens/payments/PaymentsCreateCardScreen.h"

#include "Config.h"
#include "gui/button/DDAccountButton.h"
#include "gui/button/DDFieldButton.h"
#include "gui/list/renderers/PayRow.h"
#include "gui/tabs/FilterTabs.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "screens/payments/FormPicture.h"
#include "screens/payments/PayPicker.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayReadiness.h"
#include "sys/payments/PayWait.h"
#include "utils/Convert.h"
#include "vo/screen/PaymentsScreenData.h"

namespace {
// These name the tabs and also travel as autofillData->tabID. The cards screen sends its section
// ids there, so the words have to be the same in both.
constexpr const char* virtualTab = "virtual";
constexpr const char* plasticTab = "plastic";
// Stands in the commission line when a currency is chosen but no price has come.
constexpr const char* unknownCommission = "-";
constexpr Rgb addressGround = 0xEF4231;
constexpr double addressSize = 0.28;
constexpr double addressCorner = 20;
constexpr double addressPadding = 5;

// Makes three lines: the street with a comma, then the city and the ZIP code, then the country.
QString addressOf(const AccountInfoVO& account)
{
    return account.ADDRESS + ", \n" + account.CITY + " , " + account.ZIP + " \n" + account.COUNTRY;
}
}

// --- The form ---

void PaymentsCreateCardScreen::createView()
{
    PaymentsTitledFormScreen::createView();
    m_typeLabel = addLabel(Lang::TEXT_CARD_TYPE);
    m_type = make<FilterTabs>();
    m_type->scrollAlong();
    m_type->setBackgroundColor(PayRow::GROUND);
    // isPlastic goes by the index of the selected tab, so plastic has to stay second.
    m_type->add(Lang::TEXT_VIRTUAL_CARD, virtualTab, true, FilterTabs::LEFT);
    m_type->add(Lang::TEXT_PLASTIC_CARD, plasticTab, false, FilterTabs::RIGHT);
    m_type->S_ITEM_SELECTED.add(bind<&PaymentsCreateCardScreen::onType>(this));
    addField(m_type);
    m_currencyLabel = addLabel(Lang::textCurrency);
    m_currencyField = make<DDFieldButton>(bind<&PaymentsCreateCardScreen::pickCurrency>(this));
    addField(m_currencyField);
    m_walletLabel = addLabel(Lang::TEXT_PAY_WITH);
    m_walletField = make<DDAccountButton>(bind<&PaymentsCreateCardScreen::pickWallet>(this));
    addField(m_walletField);
    m_commissionLine = addLabel();

    m_addressLabel = addLabel(Lang::TEXT_HISTORY_VERIFY_ADDRESES);
    m_addressLabel->setFormat({.size = addressSize * Config::FINGER_SIZE(), .colour = AppTheme::GREY_MEDIUM});
    m_address = make<FormPicture>();
    addField(m_address);
    m_contact = make<BitmapButton>();
    m_contact->setDownScale(1);
    m_contact->setDownAlpha(0);
    m_contact->scrollAlong();
    m_contact->tapCallback = bind<&PaymentsCreateCardScreen::writeToSupport>(this);
    addField(m_contact);
    setMainButton(Lang::BTN_CONTINUE, bind<&PaymentsCreateCardScreen::onContinue>(this));

    for (auto* wait : {&m_commissionWait, &m_orderWait})
        *wait = make<PayWait>(bind<&PaymentsCreateCardScreen::onWait>(this));
    hear<PayManager::S_PPCARD_COMMISSION_RECEIVE>(bind<&PaymentsCreateCardScreen::onCommission>(this));
    hear<PayManager::S_PPCARD_ISSUE_RECEIVE>(bind<&PaymentsCreateCardScreen::onOrdered>(this));
}

QString PaymentsCreateCardScreen::title() const { return Lang::TEXT_CREATE_CARD; }

void PaymentsCreateCardScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsTitledFormScreen::initScreen(data);
    const auto order = dataAs<PaymentsScreenData>();
    // Without autofill data the form keeps its start: a virtual card, no currency and no wallet.
    // There is no commission to ask for then.
    if (!order || !order->autofillData)
        return;
    // The order of the two steps matters. What keepForm stores has no DESCRIPTION, which repeat
    // takes for a plastic card, so the tab ID has to come second to set the right kind.
    if (order->autofillData->operation)
        repeat(*order->autofillData->operation);
    if (const QString& kind = order->autofillData->tabID; !kind.isEmpty())
        m_type->setSelection(kind == plasticTab ? plasticTab : virtualTab);
    // Asked for last, because it takes both the kind and the currency.
    askCommission();
}

void PaymentsCreateCardScreen::repeat(const PayRecord& order)
{
    m_type->setSelection(order.text("DESCRIPTION").contains("Virtual") ? virtualTab : plasticTab);
    m_currency = order.text("CURRENCY");
    m_currencyField->setValue(m_currency);
    const auto& account = PayManager::accountInfo();
    // The wallet is looked up by its number among those of the account. If it is not found, the
    // field stays empty and the user has to pick one.
    if (const auto wallet = account ? account->wallet(order.text("FROM")) : nullptr)
        onWallet(wallet);
}

bool PaymentsCreateCardScreen::isPlastic() const { return m_type->indexSelected() == 1; }

void PaymentsCreateCardScreen::onType()
{
    // Besides having its own commission, a plastic card needs the address block, so the form is
    // laid out anew.
    askCommission();
    drawView();
}

void PaymentsCreateCardScreen::pickCurrency()
{
    // The check comes first, because the currencies are read from the system options right after
    // it.
    if (PayReadiness::checkOptions())
        PayPicker::currency(
            answerTo<&PaymentsCreateCardScreen::onCurrency>(this), PayManager::systemOptions()->ppcardsCurrencies);
}

void PaymentsCreateCardScreen::onCurrency(const QString& currency)
{
    // The picker may answer after the screen is gone.
    if (_isDisposed)
        return;
    m_currency = currency;
    m_currencyField->setValue(currency);
    askCommission();
}

void PaymentsCreateCardScreen::pickWallet() { PayPicker::wallet(answerTo<&PaymentsCreateCardScreen::onWallet>(this)); }

void PaymentsCreateCardScreen::onWallet(const std::shared_ptr<PayRecord>& wallet)
{
    if (_isDisposed)
        return;
    // The commission goes by kind and currency, so another wallet does not ask for it again.
    m_wallet = wallet;
    m_walletField->setValue(wallet->fields);
}

void PaymentsCreateCardScreen::writeToSupport() { Application::openUrl("mailto:" + PayConfig::SUPPORT_EMAIL()); }

// --- The commission ---

void PaymentsCreateCardScreen::askCommission()
{
    // The call for the former choice is given up, so that a late answer cannot put the price of a
    // virtual card beside a plastic one.
    m_commissionWait->forget();
    // Set before the call starts. If no price comes, this is what onWait shows: a dash, or nothing
    // while no currency is chosen.
    m_commission = m_currency.isEmpty() ? "" : unknownCommission;
    if (!m_currency.isEmpty())
        m_commissionWait->start([this](const QString& callID) {
            return PayManager::callGetCardCommission(m_currency, isPlastic() ? "PLASTIC" : "VIRTUAL", callID);
        });
}

// The first pair is the price in the bank's own currency.
void PaymentsCreateCardScreen::onCommission(const QJsonValue& pairs, const QString& callID)
{
    if (_isDisposed || !m_commissionWait->isFor(callID) || !pairs.isArray())
        return;
    // From [["5", "EUR"], ["6", "USD"]] this takes the second pair and makes "6 USD".
    const QJsonValue price = pairs[1];
    m_commission = Convert::toText(price[0]) + ' ' + Convert::toText(price[1]);
    onWait();
}

// --- The order ---

void PaymentsCreateCardScreen::onContinue()
{
    // One complaint at a time, in the order of the fields. A commission still on its way holds the
    // order back, so that the price can be seen before the terms are confirmed; one that did not
    // come does not, and the line keeps its dash.
    if (m_currency.isEmpty()) {
        complain(Lang::pleaseSelectCurrency);
    } else if (!m_wallet) {
        complain(Lang::ALERT_CREATE_CARD_SELECT_PAY);
    } else if (m_commissionWait->isRunning()) {
        complain(Lang::ALERT_CREATE_CARD_COMMISSION);
    } else {
        // Without terms to show the question is still asked, with a blank text.
        const auto& options = PayManager::systemOptions();
        DialogManager::alert({
            .title = Lang::TEXT_TERMS_CONDITIONS,
            .text = options && !options->terms.isEmpty() ? options->terms : " ",
            .buttons = {Lang::confirm, Lang::textCancel},
            .callback = answerTo<&PaymentsCreateCardScreen::onTerms>(this),
        });
    }
}

void PaymentsCreateCardScreen::onTerms(int button)
{
    // Button 1 is the first of the two, which confirms. A second confirmation while an order is
    // under way is dropped, or two cards would be ordered.
    if (_isDisposed || button != 1 || m_orderWait->isRunning())
        return;
    // onContinue let nobody through without a wallet, so there is one to read here.
    m_orderWait->start([this](const QString& callID) {
        return PayManager::callIssueNewCard(
            m_wallet->text("ACCOUNT_NUMBER"), isPlastic() ? "PLASTIC" : "VIRTUAL", m_currency, callID);
    });
}

// Leaves when the order is done, and also when no answer came, because the bank may have taken it
// all the same. After a refusal the form stays as it was for another try.
void PaymentsCreateCardScreen::onOrdered(const QString& callID, const PayRespond& respond, bool isDone)
{
    // The filled form would invite to order a second one.
    if (!_isDisposed && m_orderWait->isFor(callID) && (isDone || respond.hasNoAnswer))
        leaveForPayments();
}

void PaymentsCreateCardScreen::onWait()
{
    if (_isDisposed)
        return;
    // Only the order locks the form. A running commission just changes the line below, so the
    // other fields can be filled meanwhile.
    setBusy(m_orderWait->isRunning());
    const QString amount = m_commissionWait->isRunning() ? Lang::loading + "..." : m_commission;
    m_commissionLine->setText(Lang::textCommission + ": " + amount);
}

// Whoever is interrupted comes back by the screen's data.
void PaymentsCreateCardScreen::keepForm() const
{
    const auto order = dataAs<PaymentsScreenData>();
    if (!order)
        return;
    // Replaces what the screen was opened with. The currency and the wallet's number go under the
    // names that repeat reads, and the kind goes as the tab ID.
    order->autofillData = make<PaymentsAutofill>();
    order->autofillData->tabID = isPlastic() ? plasticTab : virtualTab;
    if (!m_orderWait->isRunning()) // else it would invite to order a second one
        order->autofillData->operation = make<PayRecord>(
            QJsonObject {{"CURRENCY", m_currency}, {"FROM", m_wallet ? m_wallet->text("ACCOUNT_NUMBER") : QString()}});
}

// --- Looks ---

void PaymentsCreateCardScreen::layOut()
{
    const int gap = Config::DOUBLE_MARGIN();
    const int margin = Config::MARGIN();
    // Writes the commission line before it is placed, so that the layout goes by its present text.
    onWait();
    m_type->setWidthAndHeight(_width - margin / 2, Config::fingers(0.85));
    // put returns the y below what it placed, so the calls nest. A label placed at 20 and 30 high
    // ends at 50, and with a margin of 10 its field starts at 60.
    int y = put(m_type, {margin / 4, _width}, put(m_typeLabel, wholeRow(), gap) + margin) + gap;
    y = put(m_currencyField, wholeRow(), put(m_currencyLabel, wholeRow(), y) + margin) + gap;
    y = put(m_walletField, wholeRow(), put(m_walletLabel, wholeRow(), y) + margin) + 2 * gap;
    y = put(m_commissionLine, wholeRow(), y) + 2 * gap;
    // Only a plastic card is sent by post, so for a virtual one the main button moves up.
    if (isPlastic())
        y = putAddress(y) + 2 * gap;
    put(mainButton(), wholeRow(), y);
}

int PaymentsCreateCardScreen::putAddress(int y)
{
    // The pictures are rendered before they are placed, because their heights decide where the
    // next part goes.
    drawAddress();
    y = put(m_addressLabel, wholeRow(), y) + Config::DOUBLE_MARGIN();
    y = put(m_address, wholeRow(), y) + Config::DOUBLE_MARGIN();
    return put(m_contact, wholeRow(), y);
}

void PaymentsCreateCardScreen::drawAddress()
{
    // One look serves two pictures: first the address on its coloured ground, then, changed below,
    // the line about support.
    TextLook look {
        .width = double(wholeRow().width),
        .align = Align::Left,
        .fontSize = addressSize * Config::FINGER_SIZE(),
        .wordWrap = true,
        .textColor = AppTheme::WHITE,
        .backgroundColor = addressGround,
    };
    // Without account info the text stays empty, but the ground is still drawn.
    if (const auto& account = PayManager::accountInfo())
        look.text = addressOf(*account);
    m_address->show(UI::renderTextPlane(
        look, {.borderRadius = addressCorner, .paddingH = addressPadding, .paddingV = addressPadding}));

    // The address is escaped because this line is drawn as HTML. The line is a single picture on a
    // button, so a tap anywhere in it writes to support.
    look.text = Lang::TEXT_HISTORY_CONTACT + " <font color=\"#000000\"><u>" + PayConfig::SUPPORT_EMAIL().toHtmlEscaped()
        + "</u></font> for further guidelines";
    look.textColor = AppTheme::GREY_MEDIUM;
    look.isTransparent = true;
    look.isHtml = true;
    m_contact->setBitmapData(UI::renderText(look), true);
}

void PaymentsCreateCardScreen::drawViewLang()
{
    // In the order in which createView added the tabs.
    m_type->updateLabels({Lang::TEXT_VIRTUAL_CARD, Lang::TEXT_PLASTIC_CARD});
    PaymentsTitledFormScreen::drawViewLang();
}

void PaymentsCreateCardScreen::dispose()
{
    if (_isDisposing)
        return;
    // Comes before the base class takes the form apart, because it reads the tabs and asks whether
    // an order is still running.
    keepForm();
    PaymentsTitledFormScreen::dispose();
    m_commissionWait->forget();
}
