/*
 * Collects two wallets, an amount and a currency, asks PayManager for the rate and sends the
 * transfer after consent. A change of wallet or currency, or the amount field losing the focus,
 * leads to validateInputsAndGetRates, which stores a snapshot of the form in m_transfer and starts
 * m_rateWait. The answer fills m_rate, and onWait then updates the button and the result lines.
 * onProceed shows the terms, onAgreed sends the snapshot, and onTransactionComplete clears the
 * form. Answers are matched by call ID, so one that belongs to another request changes nothing.
 */
#include "screens/payments/PaymentsInternalTransferScreen.h"

#include "Config.h"
#include "gui/button/DDAccountButton.h"
#include "gui/button/DDFieldButton.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "screens/payments/PayPicker.h"
#include "screens/payments/PaymentsScreen.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "sys/softKeyboard/Keyboard.h"
#include "utils/Convert.h"

#include <cmath>

namespace {
constexpr int decimals = 10;

// Sums of decimal texts are off by a hair.
QString fixNumber(double sum)
{
    // A fixed count of decimals guarantees a point in the text, so the trimming stops there and
    // spares the zeros of whole numbers: 100 becomes "100.0000000000", then "100.", then "100".
    // The sum 0.1 + 0.2 comes out as "0.3".
    QString text = QString::number(sum, 'f', decimals);
    while (text.endsWith(u'0'))
        text.chop(1);
    if (text.endsWith(u'.'))
        text.chop(1);
    // A tiny negative rest such as -0.00000000001 rounds to "-0.0000000000" and is trimmed to
    // "-0".
    return text == "-0" ? QStringLiteral("0") : text;
}
}

// --- The form ---

void PaymentsInternalTransferScreen::createView()
{
    PaymentsFormScreen::createView();
    // Both waits must exist before a wallet or currency is set, because onWait asks each of them
    // whether it is running.
    m_rateWait = make<PayWait>(bind<&PaymentsInternalTransferScreen::onWait>(this));
    m_transferWait = make<PayWait>(bind<&PaymentsInternalTransferScreen::onWait>(this));
    const auto addSide = [this](Side& side, LangText label, const Callback<QString>& onTap) {
        side.label = addLabel(label);
        side.field = make<DDAccountButton>(onTap);
        addField(side.field);
        side.result = addLabel();
    };
    addSide(m_sides[Debit], Lang::TEXT_DEBIT_ACCOUNT, bind<&PaymentsInternalTransferScreen::pickDebitWallet>(this));
    addSide(m_sides[Credit], Lang::TEXT_CREDIT_ACCOUNT, bind<&PaymentsInternalTransferScreen::pickCreditWallet>(this));

    m_currencyField = make<DDFieldButton>(bind<&PaymentsInternalTransferScreen::pickCurrency>(this));
    addAmountRow(m_currencyField);
    amountField()->S_FOCUS_OUT.add(bind<&PaymentsInternalTransferScreen::onFocusOut>(this));
    setMainButton(Lang::textProceed, bind<&PaymentsInternalTransferScreen::onProceed>(this));
    setMainButtonEnabled(false);

    hear<PayManager::S_CURRENCY_RATE_RECEIVE>(bind<&PaymentsInternalTransferScreen::onCurrencyRateReceive>(this));
    hear<PayManager::S_MONEY_TRANSFERED>(bind<&PaymentsInternalTransferScreen::onTransactionComplete>(this));
}

void PaymentsInternalTransferScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsFormScreen::initScreen(data);
    const auto operation = repeated();
    const auto& account = PayManager::accountInfo();
    if (!operation || !account)
        return;
    // The operation may name a wallet by either number, so FROM and TO are compared with both.
    for (const auto& wallet : account->accounts)
        for (const char* name : {"ACCOUNT_NUMBER", "IBAN"}) {
            const QString number = wallet->text(name);
            if (number.isEmpty())
                continue;
            if (number == operation->text("FROM"))
                setWallet(Debit, wallet);
            if (number == operation->text("TO"))
                setWallet(Credit, wallet);
        }
    fillAmount(*operation);
    // Comes after the wallets, since updateAllowedCurrencies keeps a currency only if it is that
    // of a chosen wallet. Set earlier, it would be replaced.
    setCurrency(operation->text("CURRENCY"));
}

void PaymentsInternalTransferScreen::layOut()
{
    const int gap = Config::DOUBLE_MARGIN();
    int y = 2 * gap;
    for (const Side& side : m_sides) {
        y = put(side.label, wholeRow(), y) + Config::MARGIN();
        y = put(side.field, wholeRow(), y);
        // An empty result line takes no room, which is why onWait draws the view again when these
        // texts change.
        if (!side.result->text().isEmpty())
            y = put(side.result, wholeRow(), y);
        y += gap;
    }
    put(mainButton(), wholeRow(), putAmountRow(y + gap) + 2 * gap);
}

// --- Wallets and currency ---

void PaymentsInternalTransferScreen::pickDebitWallet()
{
    // The callback holds the screen alive until the picker is done with it. The screen may be
    // disposed by then, so setWallet checks for that first.
    PayPicker::wallet(
        [keep = shared(this)](const std::shared_ptr<PayRecord>& wallet) { keep->setWallet(Debit, wallet); });
}

void PaymentsInternalTransferScreen::pickCreditWallet()
{
    PayPicker::wallet(
        [keep = shared(this)](const std::shared_ptr<PayRecord>& wallet) { keep->setWallet(Credit, wallet); });
}

void PaymentsInternalTransferScreen::setWallet(Direction direction, const std::shared_ptr<PayRecord>& wallet)
{
    if (_isDisposed)
        return;
    // A wallet cannot stand on both sides: choosing the debit wallet as credit empties the debit
    // side, and the other way round.
    Side& other = m_sides[direction == Debit ? Credit : Debit];
    if (other.wallet == wallet) {
        other.wallet = nullptr;
        other.field->setValue();
    }
    m_sides[direction].wallet = wallet;
    m_sides[direction].field->setValue(wallet->fields);
    updateAllowedCurrencies();
    validateInputsAndGetRates();
}

QString PaymentsInternalTransferScreen::currencyOf(Direction direction) const
{
    const auto& wallet = m_sides[direction].wallet;
    return wallet ? wallet->text("CURRENCY") : QStringLiteral("");
}

void PaymentsInternalTransferScreen::pickCurrency()
{
    const QString debit = currencyOf(Debit);
    const QString credit = currencyOf(Credit);
    // There is a choice only between two different currencies. With one wallet, or two in the same
    // currency, the tap does nothing.
    if (debit.isEmpty() && credit.isEmpty())
        complain(Lang::TEXT_SELECT_WALLETS_BEFORE_CURRENCY);
    else if (!debit.isEmpty() && !credit.isEmpty() && debit != credit)
        PayPicker::currency(answerTo<&PaymentsInternalTransferScreen::setCurrency>(this), QStringList {debit, credit});
}

void PaymentsInternalTransferScreen::setCurrency(const QString& currency)
{
    if (_isDisposed)
        return;
    m_currency = currency;
    updateAllowedCurrencies();
    validateInputsAndGetRates();
}

// The amount is in the currency of one of the wallets.
void PaymentsInternalTransferScreen::updateAllowedCurrencies()
{
    // With a debit wallet in EUR and a credit wallet in USD, a chosen EUR or USD stays and
    // anything else becomes USD. With one wallet its currency is taken, and with none the currency
    // becomes empty.
    const QString debit = currencyOf(Debit);
    const QString credit = currencyOf(Credit);
    if (credit.isEmpty())
        m_currency = debit;
    else if (debit.isEmpty() || (m_currency != debit && m_currency != credit))
        m_currency = credit;
    m_currencyField->setValue(m_currency);
}

// --- The rate ---

QJsonObject PaymentsInternalTransferScreen::transfer() const
{
    // The binding relies on Debit being the first element of m_sides and Credit the second.
    const auto& [from, to] = m_sides;
    const QString amount = typedAmount();
    // An empty object stands for an incomplete form, and validateInputsAndGetRates then asks for
    // no rate.
    if (!from.wallet || !to.wallet || amount.isEmpty())
        return {};
    const auto value = [](const Side& side, const char* name) { return side.wallet->text(name); };
    // The balances are part of the snapshot, so a balance that changes on its own also makes
    // transfer() differ from m_transfer and the rate is renewed.
    return {
        {"from", value(from, "ACCOUNT_NUMBER")},
        {"fromCurrency", value(from, "CURRENCY")},
        {"fromAmount", value(from, "BALANCE")},
        {"to", value(to, "ACCOUNT_NUMBER")},
        {"toCurrency", value(to, "CURRENCY")},
        {"toAmount", value(to, "BALANCE")},
        {"amount", amount},
        {"currency", m_currency},
    };
}

void PaymentsInternalTransferScreen::validateInputsAndGetRates()
{
    // The old rate goes first. Until a new one arrives m_rate stays empty, which keeps the main
    // button disabled and stops onProceed.
    m_rate = {};
    m_transfer = transfer();
    if (m_transfer.isEmpty())
        m_rateWait->forget();
    else
        m_rateWait->start([this](const QString& callID) {
            return PayManager::callGetCurrencyTransferRate(currencyOf(Debit), currencyOf(Credit),
                Convert::parseNumber(m_transfer["amount"].toString()), m_currency, callID);
        });
    onWait();
}

// A dialog takes the focus, too, and so does the wait for a rate.
void PaymentsInternalTransferScreen::onFocusOut()
{
    // Unlike renewRate, this asks again even if the form is unchanged.
    if (_isActivated && !isBusy())
        validateInputsAndGetRates();
}

// Unless it is still that of the form and its balances.
void PaymentsInternalTransferScreen::renewRate()
{
    if (_isActivated && !isBusy() && transfer() != m_transfer)
        validateInputsAndGetRates();
}

void PaymentsInternalTransferScreen::onAccount()
{
    // New balances show up in transfer(), so renewRate sees a difference although the user has
    // touched nothing.
    PaymentsFormScreen::onAccount();
    if (!Keyboard::isOpen()) // the amount may be half typed
        renewRate();
}

void PaymentsInternalTransferScreen::onCurrencyRateReceive(const QString& callID, const QJsonValue& data)
{
    if (_isDisposed || !m_rateWait->isFor(callID))
        return;
    // Data that is not a JSON object turns into an empty one, which counts as having no rate.
    m_rate = data.toObject();
    onWait();
}

QString PaymentsInternalTransferScreen::resultOf(Direction direction) const
{
    if (m_rateWait->isRunning())
        return QStringLiteral("calculating rate ...");
    if (m_rate.isEmpty())
        return {};
    const bool isDebit = direction == Debit;
    const QJsonValue amount = m_rate[isDebit ? "debit_amount" : "credit_amount"];
    // Balance and currency come from the snapshot and not from the wallets, so they belong to the
    // same request as the rate. With a debit balance of 100 EUR and a debit_amount of 25.5, the
    // line ends in "= 74.5 EUR".
    const double balance = Convert::toNumber(m_transfer[isDebit ? "fromAmount" : "toAmount"]);
    const double change = isDebit ? -Convert::toNumber(amount) : Convert::toNumber(amount);
    const QString currency = m_transfer[isDebit ? "fromCurrency" : "toCurrency"].toString();
    return (isDebit ? '-' : '+') + Convert::toText(amount) + ' ' + currency + " = " + fixNumber(balance + change) + ' '
        + currency;
}

// --- The transfer ---

void PaymentsInternalTransferScreen::onProceed()
{
    // A tap that comes while the amount is being typed is faster than the loss of the focus.
    if (transfer() != m_transfer) {
        // This tap only fetches the rate for the new values. It takes another tap to reach the
        // confirmation, so nobody agrees to figures that were not shown.
        validateInputsAndGetRates();
        return;
    }
    if (isBusy() || m_rate.isEmpty())
        return;
    // The call ID is taken now, so that onAgreed can tell whether the rate was asked for anew
    // while the dialog was open.
    const auto agreed = ifAgreed([keep = shared(this), callID = m_rateWait->callID()] { keep->onAgreed(callID); });
    // Keys are built from the side, as in "credit_instrument". The first side that has an
    // instrument, credit before debit, gets an alert with its rate and markup in place of the
    // plain confirmation below.
    for (const QString& side : {QStringLiteral("credit"), QStringLiteral("debit")}) {
        const auto value = [&](const char* name) { return Convert::toText(m_rate[side + QLatin1String(name)]); };
        if (value("_instrument").isEmpty())
            continue;
        DialogManager::alert({
            .title = Lang::textAttention,
            .text = LangManager::replace(Lang::regExtValue, Lang::ALERT_INTERNAL_TRANSFER_INSTRUMENT,
                {value("_instrument"), value("_rate"), value("_markup")}),
            .buttons = {Lang::iAgree, Lang::textCancel},
            .callback = agreed,
        });
        return;
    }
    DialogManager::alert({
        .title = Lang::confirmMoneyTransfer,
        .text = resultOf(Debit) + '\n' + resultOf(Credit),
        .buttons = {Lang::iAgree, Lang::textCancel},
        .callback = agreed,
    });
}

// Only to the rate that he has seen.
void PaymentsInternalTransferScreen::onAgreed(const QString& rateCallID)
{
    // A second consent is dropped while a transfer is running, so one form is not sent twice at
    // the same time.
    if (_isDisposed || m_transferWait->isRunning() || !m_rateWait->isFor(rateCallID))
        return;
    m_transferWait->start(
        [this](const QString& callID) { return PayManager::callInternalTransfer(m_transfer, callID); });
}

void PaymentsInternalTransferScreen::onTransactionComplete(const QString& callID)
{
    if (_isDisposed || !m_transferWait->isFor(callID))
        return;
    // The wallets are cleared directly, because setWallet would look for a rate after each step.
    // The setCurrency call below then finds no wallets, so currency, snapshot and rate are all
    // emptied in one go. History is shown last, over a clean form.
    for (Side& side : m_sides) {
        side.wallet = nullptr;
        side.field->setValue();
    }
    amountField()->resetValue();
    setCurrency({});
    PaymentsScreen::S_SHOW_HISTORY.invoke();
}

void PaymentsInternalTransferScreen::onWait()
{
    setBusy(m_rateWait->isRunning() || m_transferWait->isRunning());
    // Depends on the rate alone. While a request runs the button may look enabled, but onProceed
    // still checks isBusy().
    setMainButtonEnabled(!m_rate.isEmpty());
    bool isChanged = false;
    for (const Direction direction : {Debit, Credit}) {
        TextField& line = *m_sides[direction].result;
        const QString result = resultOf(direction);
        // Compared before the text is set, and gathered over both sides, so the view is drawn at
        // most once.
        isChanged = isChanged || line.text() != result;
        line.setText(result);
    }
    if (isChanged && !_isDisposed)
        drawView();
}

// --- Life ---

void PaymentsInternalTransferScreen::activateScreen()
{
    // The base goes first, because renewRate does nothing while _isActivated is false.
    PaymentsFormScreen::activateScreen();
    // A dialog may have opened right after the amount was typed.
    renewRate();
}

void PaymentsInternalTransferScreen::onHide()
{
    if (!m_rateWait->isRunning())
        return;
    // An empty snapshot differs from a complete form, and that difference makes renewRate ask
    // again on activation. A rate that has already arrived is kept.
    m_transfer = {}; // asked for again once the tab is back
    m_rateWait->forget();
}

void PaymentsInternalTransferScreen::dispose()
{
    if (_isDisposed)
        return;
    onHide();
    PaymentsFormScreen::dispose();
}
