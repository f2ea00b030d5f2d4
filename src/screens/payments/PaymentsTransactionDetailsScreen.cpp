#include "screens/payments/PaymentsTransactionDetailsScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/list/ExpandedList.h"
#include "gui/list/renderers/ListPayTransactionDetail.h"
#include "langs/Lang.h"
#include "screens/payments/PaymentsScreen.h"
#include "screens/payments/PaymentsTitleBar.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "type/TransferType.h"
#include "utils/Convert.h"
#include "vo/screen/PaymentsScreenData.h"

#include <QDateTime>
#include <QJsonArray>

namespace {
constexpr const char* pendingStatus = "PENDING";
constexpr const char* completedStatus = "COMPLETED";

QString capitalized(const QString& text) { return text.left(1).toUpper() + text.mid(1).toLower(); }

// "INCOMING TRANSFER" reads "Incoming Transfer".
QString displayTypeOf(const PayRecord& operation)
{
    const QString type = operation.text("TYPE");
    QStringList words
        = (type.toUpper() == TransferType::ORDER_OF_PREPAID_CARD ? TransferType::PREPAID_CARD_ORDER : type).split(' ');
    for (QString& word : words)
        word = capitalized(word);
    return words.join(' ');
}

QString momentOf(const PayRecord& operation, const char* name)
{
    const auto seconds = qint64(operation.number(name));
    return seconds ? QDateTime::fromSecsSinceEpoch(seconds).toString("hh:mm:ss dd.MM.yyyy") : QString();
}

QString moneyOf(const PayRecord& operation, const char* amount, const char* currency)
{
    return operation.text(amount) + (operation.has(currency) ? ' ' + operation.text(currency) : QString());
}

QJsonObject pairOf(const QString& key, const QString& value) { return {{"key", key + ":"}, {"description", value}}; }

std::shared_ptr<PayRecord> rowOf(const QJsonArray& pairs)
{
    return make<PayRecord>(QJsonObject {{"itype", "description"}, {"data", pairs}, {"isLast", false}});
}

PayRecords rowsAbout(const PayRecord& operation)
{
    PayRecords rows {rowOf({
        pairOf(Lang::textStatus, capitalized(operation.text("STATUS"))),
        pairOf(Lang::textReference, operation.text("UID")),
    })};
    if (operation.text("AMOUNT") != "0.00" || operation.text("FEE_AMOUNT") != "0.00")
        rows.push_back(rowOf({
            pairOf(Lang::textAmount, moneyOf(operation, "AMOUNT", "CURRENCY")),
            pairOf(Lang::textFee, moneyOf(operation, "FEE_AMOUNT", "FEE_CURRENCY")),
        }));
    rows.push_back(rowOf({
        pairOf(Lang::textFrom, operation.text("FROM")),
        pairOf(Lang::textTo, operation.text("TO")),
    }));
    rows.push_back(rowOf({
        pairOf(Lang::textCreated, momentOf(operation, "CREATED_TS")),
        pairOf(Lang::textUpdated, momentOf(operation, "UPDATED_TS")),
    }));
    if (operation.has("DESCRIPTION"))
        rows.push_back(rowOf({pairOf(Lang::textDescription, operation.text("DESCRIPTION"))}));
    if (operation.has("MESSAGE"))
        rows.push_back(rowOf({pairOf(Lang::textMessage, operation.message())}));
    return rows;
}

// The tab in which such an operation is made.
const char* tabFor(const QString& type)
{
    if (type == TransferType::DEPOSIT)
        return PaymentsScreen::TAB_DEPOSIT;
    if (type == TransferType::INTERNAL_TRANSFER)
        return PaymentsScreen::TAB_INTERNALTRANSFER;
    if (type == TransferType::WITHDRAWAL)
        return PaymentsScreen::TAB_WITHDRAWAL;
    if (type == TransferType::OUTGOING_TRANSFER || type == TransferType::INCOMING_TRANSFER)
        return PaymentsScreen::TAB_SENDMONEY;
    return nullptr;
}
}

void PaymentsTransactionDetailsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsRowsScreen::initScreen(data);
    m_bar->setData(" ");
    m_list->setStartVerticalSpace(Config::MARGIN());
    hear<PayManager::S_TRANSACTION_DETAILS>(bind<&PaymentsTransactionDetailsScreen::onDetails>(this));
    hear<PayManager::S_UNANSWERED>(bind<&PaymentsTransactionDetailsScreen::onUnanswered>(this));
    request();
}

void PaymentsTransactionDetailsScreen::request(const QString& code)
{
    if (const auto operation = dataAs<PayRecord>())
        m_wait->start([&](const QString& callID) {
            return PayManager::getTransactionDetails(operation->text("UID"), code, callID);
        });
}

void PaymentsTransactionDetailsScreen::onDetails(const QString& uid, const QJsonValue& details)
{
    const auto asked = dataAs<PayRecord>();
    if (_isDisposed || !asked || asked->text("UID") != uid)
        return;
    if (details.isObject()) {
        const auto operation = PayRecord::of(details["data"]);
        if (!operation)
            return;
        m_operation = operation;
        m_mayBeAccepted = false;
        m_transactions = PayRecord::list(details["transactions"]);
        for (const auto& transaction : m_transactions)
            transaction->set("itype", "transaction");
        showOperation();
    } else if (Convert::looseEquals1(details) && m_operation) {
        onCodeAccepted();
    }
}

void PaymentsTransactionDetailsScreen::onCodeAccepted()
{
    m_operation->set("STATUS", completedStatus);
    showOperation();
    request(); // only now there are transactions
}

// An accepted code would be called wrong the second time.
void PaymentsTransactionDetailsScreen::onUnanswered(const QString& callID)
{
    if (_isDisposed || !m_wait->isFor(callID))
        return;
    m_mayBeAccepted = true;
    request();
}

bool PaymentsTransactionDetailsScreen::needsCode() const
{
    return Convert::truthy(m_operation->value("CODE_SECURED")) && m_operation->text("STATUS") == pendingStatus
        && m_operation->text("TYPE").toUpper() == TransferType::INCOMING_TRANSFER;
}

void PaymentsTransactionDetailsScreen::showOperation()
{
    const QString type = displayTypeOf(*m_operation);
    PayRecords rows = rowsAbout(*m_operation);
    rows.push_back(make<PayRecord>(
        QJsonObject {{"itype", "description"}, {"isLast", true}, {"btnType", type}, {"code", needsCode()}}));
    const QString title = m_transactions.empty() ? Lang::TEXT_NO_TRANSACTIONS : Lang::TEXT_TRANSACTIONS;
    rows.push_back(make<PayRecord>(QJsonObject {{"itype", "title"}, {"data", title}}));
    rows.insert(rows.end(), m_transactions.begin(), m_transactions.end());
    m_list->setData(rows, rendererOf<ListPayTransactionDetail>);
    m_bar->updateTitle(TransferType::getTextByType(type));
}

// --- The button ---

void PaymentsTransactionDetailsScreen::onRowTap(const std::shared_ptr<PayRecord>& row, int)
{
    if (!Convert::truthy(row->value("isLast")) || m_wait->isRunning())
        return;
    if (m_mayBeAccepted)
        request();
    else if (needsCode())
        DialogManager::showSecureCode(answerTo<&PaymentsTransactionDetailsScreen::onCodeEntered>(this), true);
    else
        repeat();
}

void PaymentsTransactionDetailsScreen::onCodeEntered(int button, const QString& code)
{
    if (button == 1 && !code.isEmpty() && !_isDisposed)
        request(code);
}

void PaymentsTransactionDetailsScreen::repeat() const
{
    const QString type = m_operation->text("TYPE").toUpper();
    const auto data = make<PaymentsScreenData>();
    data->autofillData = make<PaymentsAutofill>();
    data->autofillData->operation = m_operation;
    if (const char* tab = tabFor(type)) {
        data->autofillData->tabID = tab;
        PaymentsScreen::showInnerScreen(tab, data);
    } else if (type == TransferType::ORDER_OF_PREPAID_CARD) {
        MobileGui::changeMainScreen(Screens::PaymentsCreateCardScreen, data);
    }
}

// --- Life ---

void PaymentsTransactionDetailsScreen::drawViewLang()
{
    if (m_operation)
        showOperation();
    PaymentsRowsScreen::drawViewLang();
}
