#include "langs/Lang.h"
#include "sys/payments/PayServer.h"
#include "sys/payments/PayState.h"
#include "sys/payments/SentPayments.h"
#include "sys/payments/payCallID.h"
#include "utils/Convert.h"
#include "utils/FastUtils.h"

namespace {
void showMoneyTransfered(const PayRespond& respond)
{
    PayState::showOutcome(respond.savedRequestData, Lang::information, Lang::TEXT_MONEY_TRANSFERED);
}

void showWarning(const PayRespond& respond) { PayManager::showAlert(Lang::textWarning, respond.errorMsg); }

// --- Rates and commissions ---

void onRate(const PayRespond& respond)
{
    if (!PayState::settle(respond))
        return;
    if (!respond.error) {
        PayManager::S_CURRENCY_RATE_RECEIVE.invoke(respond.callID(), respond.data);
        return;
    }
    PayManager::S_CURRENCY_RATE_ERROR.invoke(respond.callID());
    PayState::showError(respond);
}

void onSendCommission(const PayRespond& respond)
{
    PayManager::S_SEND_MONEY_COMMISSION_RESPOND.invoke(respond);
    const bool isOfTask = !PayManager::isInsidePaymentsScreenNow();
    if (!PayState::settle(respond, isOfTask))
        return;
    PayManager::S_SEND_MONEY_COMMISSION_RECEIVED.invoke(respond.callID(), respond.error ? QJsonValue() : respond.data);
    if (respond.error)
        PayState::showError(respond);
}

void onCommission(const PayRespond& respond, Signal<QString, QJsonValue>& received, Signal<QString>& failed)
{
    if (!PayState::settle(respond))
        return;
    if (!respond.error) {
        received.invoke(respond.callID(), respond.data);
        return;
    }
    failed.invoke(respond.callID());
    showWarning(respond);
}

void onDepositCommission(const PayRespond& respond)
{
    onCommission(respond, PayManager::S_DEPOSITE_COMMISSION_RECEIVED, PayManager::S_DEPOSITE_COMMISSION_RECEIVED_ERROR);
}

void onWithdrawalCommission(const PayRespond& respond)
{
    onCommission(
        respond, PayManager::S_WITHDRAWAL_COMMISSION_RECEIVED, PayManager::S_WITHDRAWAL_COMMISSION_RECEIVED_ERROR);
}

// --- Deposits and withdrawals ---

// Whether there is something in it.
bool onDepositReply(const PayRespond& respond, Signal<QJsonValue, QString>& received)
{
    if (!PayState::settle(respond))
        return false;
    if (respond.error) {
        received.invoke({}, respond.callID());
        PayState::showError(respond);
        return false;
    }
    if (!Convert::isPresent(respond.data)) {
        PayState::showOutcome(respond.savedRequestData, Lang::textError, Lang::TEXT_EMPTY_RESPOND);
        return false;
    }
    received.invoke(respond.data, respond.callID());
    return true;
}

void onDeposit(const PayRespond& respond) { onDepositReply(respond, PayManager::S_DEPOSIT_URL_RECEIVED); }

void onCardDeposit(const PayRespond& respond)
{
    if (!onDepositReply(respond, PayManager::S_DEPOSIT_MY_CARD_URL_RECEIVED))
        return;
    const QString text = Convert::toText(respond.data["text"]);
    PayState::showOutcome(respond.savedRequestData, Lang::information,
        text.isNull() ? QString(Lang::TEXT_TRANSACTION_SUCCESSFULLY_COMPLETED) : text);
    PayManager::callGetAccountInfo();
}

void showWithdrawn(const PayRespond& respond)
{
    const PayRequest& request = respond.savedRequestData;
    if (request.data["type"] == QLatin1String(TypeCC::WIRE)) {
        PayState::showOutcome(request, Lang::dpWithdrawal, Lang::TEXT_TRANSACTION_SUCCESSFULLY_COMPLETED);
        return;
    }
    const QString success = Convert::toText(respond.data["success"]);
    PayState::showOutcome(
        request, Lang::information, success.isNull() ? QString(Lang::TEXT_MONEY_TRANSFERRED) : success);
}

// A large one the user confirms on a page. Without the screen that shows it, it is not made.
void onWithdrawal(const PayRespond& respond)
{
    const bool isToBank = respond.savedRequestData.data["type"] == QLatin1String(TypeCC::WIRE);
    const QString page = isToBank && !respond.error ? respond.data["url"].toString() : QString();
    PayState::get().isWithdrawalShown = false;
    PayManager::S_PUT_WITHDRAWAL_RESPOND.invoke(respond);
    if (!PayState::settle(respond))
        return;
    if (respond.error) {
        PayState::showError(respond);
    } else if (page.isEmpty()) {
        showWithdrawn(respond);
        PayManager::callGetAccountInfo();
    } else if (!PayState::get().isWithdrawalShown) {
        PayState::showCancelled(respond.savedRequestData);
    }
}

// --- Transfers ---

void onMoneySent(const QString& callID)
{
    if (PayManager::hasSession()) // who has logged out meanwhile stays so
        PayManager::callGetAccountInfo();
    PayManager::S_MONEY_TRANSFERED.invoke(callID);
    PayManager::S_EXTERNAL_TRANSFER_COMPLETE.invoke(callID);
}

void onInternalTransfer(const PayRespond& respond)
{
    if (!PayState::settle(respond))
        return;
    if (respond.error) {
        PayState::showError(respond);
        PayManager::S_MONEY_TRANSFERED_ERROR.invoke(respond);
        return;
    }
    showMoneyTransfered(respond);
    PayManager::callGetAccountInfo();
    PayManager::S_MONEY_TRANSFERED.invoke(respond.callID());
}

void onExternalTransfer(const PayRespond& respond)
{
    PayManager::S_MONEY_TRANSFER_RESPOND.invoke(respond);
    if (!PayState::settle(respond))
        return;
    if (respond.error) {
        PayState::showError(respond);
        return;
    }
    showMoneyTransfered(respond);
    onMoneySent(respond.callID());
}

void onInvoiceTransfer(const PayRespond& respond)
{
    PayManager::S_INVOICE_TRANSFER_RESPOND.invoke(respond);
    if (!PayState::settle(respond, true))
        return;
    if (respond.error)
        PayState::showError(respond);
    else
        onMoneySent(respond.callID());
}

void onMerchTransfer(const PayRespond& respond)
{
    PayManager::S_MERCH_TRANSFER_RESPOND.invoke(respond);
    if (PayState::settle(respond, true) && respond.error)
        PayState::showError(respond);
}

// --- Operations and statements ---

void onHistory(const PayRespond& respond)
{
    if (!PayState::settle(respond))
        return;
    if (!respond.error) {
        PayManager::S_HISTORY.invoke(respond.callID(), respond.data);
        SentPayments::onHistory(respond);
        return;
    }
    PayManager::S_HISTORY.invoke({}, {});
    PayState::showError(respond);
}

void onStatement(const PayRespond& respond)
{
    if (!PayState::settle(respond))
        return;
    const bool isWhole = !respond.error && respond.data.toObject().contains("balance");
    PayManager::S_WALLET_DETAILS.invoke(respond.callID(), isWhole ? respond.data : QJsonValue());
    if (respond.error)
        PayState::showError(respond);
    else if (!isWhole)
        PayManager::showAlert(Lang::textError, "Payment server corrupted data");
}

void onTransactionDetails(const PayRespond& respond)
{
    if (!PayState::settle(respond))
        return;
    const PayRequest& request = respond.savedRequestData;
    if (!respond.error) {
        PayManager::S_TRANSACTION_DETAILS.invoke(request.item, respond.data);
        if (request.changesSomething() && Convert::looseEquals1(respond.data)) {
            PayState::showOutcome(request, Lang::information, Lang::TEXT_TRANSACTION_SUCCESSFULLY_COMPLETED);
            PayManager::callGetAccountInfo();
        }
        return;
    }
    PayState::showError(respond);
    PayManager::S_TRANSACTION_DETAILS_CALL.invoke(false);
}
}

// --- Rates and commissions ---

bool PayManager::callGetCurrencyTransferRate(
    const QString& from, const QString& to, double amount, const QString& currency, const QString& callID)
{
    return PayState::checkConnection()
        && PayServer::call_getMoneyTransferRate(&onRate, from, to, amount, currency, callID);
}

bool PayManager::callGetSendMoneyCommission(double amount, const QString& currency, const QString& callID)
{
    return PayState::checkConnection()
        && PayServer::call_getMoneySendCommision(&onSendCommission, amount, currency, callID);
}

bool PayManager::callGetDepositCommission(
    double amount, const QString& currency, const QString& type, const QString& callID)
{
    return PayState::checkConnection()
        && PayServer::call_getMoneyDepositCommission(&onDepositCommission, amount, currency, type, callID);
}

bool PayManager::callGetWithdrawalCommission(
    double amount, const QString& currency, const QString& type, const QString& callID)
{
    return PayState::checkConnection()
        && PayServer::call_getMoneyWithdrawalCommission(&onWithdrawalCommission, amount, currency, type, callID);
}

// --- Deposits and withdrawals ---

bool PayManager::callPutDeposit(
    double amount, const QString& currency, const QString& type, const QString& callID, bool byEmail)
{
    return PayState::checkConnection()
        && PayServer::call_putMoneyDeposit(
            &onDeposit, {{"amount", amount}, {"currency", currency}, {"type", type}, {"email", byEmail}}, callID);
}

bool PayManager::callPutMyCardDeposit(double amount, const QString& currency, const QString& type,
    const QString& cardUid, const QString& callID, bool byEmail)
{
    return PayState::checkConnection()
        && PayServer::call_putMoneyDeposit(&onCardDeposit,
            {{"amount", amount}, {"currency", currency}, {"type", type}, {"card_uid", cardUid}, {"email", byEmail}},
            callID);
}

bool PayManager::callPutWithdrwal(const QJsonObject& record, const QString& callID)
{
    QJsonObject withdrawal;
    for (const char* name : {"from", "type", "amount", "currency", "card"})
        withdrawal[QLatin1String(name)] = record[QLatin1String(name)];
    return PayState::checkConnection() && PayServer::call_putMoneyWithdrawal(&onWithdrawal, withdrawal, callID);
}

void PayManager::withdrawalPageOpened() { PayState::get().isWithdrawalShown = true; }

// --- Transfers ---

bool PayManager::callInternalTransfer(const QJsonObject& record, const QString& callID)
{
    if (!PayState::checkConnection())
        return false;
    S_INTERNAL_TRANSFER_CALL.invoke();
    return PayServer::call_internalTransfer(&onInternalTransfer, record, callID);
}

bool PayManager::callExternalTransfer(const QJsonObject& record, const QString& callID)
{
    if (!PayState::checkConnection())
        return false;
    QString& running = PayState::get().externalTransfer;
    const QString earlier = std::exchange(running, callID.isEmpty() ? payCallID() : callID);
    S_EXTERNAL_TRANSFER_CALL.invoke();
    const bool sent = PayServer::call_putMoneySendAdvanced(&onExternalTransfer, record, running);
    if (!sent)
        running = earlier;
    return sent;
}

bool PayManager::externalTransferBusy() { return !PayState::get().externalTransfer.isEmpty(); }

bool PayManager::callInvoiceTransfer(const QJsonObject& record, const QString& callID)
{
    return PayServer::call_putMoneySendAdvanced(&onInvoiceTransfer, record, callID);
}

bool PayManager::callMerchTransfer(const QJsonObject& record, const QString& callID)
{
    return PayServer::call_putMoneyMerchant(&onMerchTransfer, record, callID);
}

bool PayManager::checkLuhn(const QString& digits) { return FastUtils::checkLuhn(digits); }

// --- Operations and statements ---

bool PayManager::callHistory(const QString& callID, int page, int pageSize, const PayHistoryFilter& filter)
{
    if (!PayState::checkConnection())
        return false;
    S_HISTORY_CALL.invoke();
    // Without a month there are no dates, not empty ones.
    const auto date = [](const QString& day) { return day.isEmpty() ? QJsonValue() : QJsonValue(day); };
    return PayServer::call_getMoneyHistory(&onHistory,
        {
            {"page", page},
            {"page_size", pageSize},
            {"status", filter.status},
            {"type", filter.type},
            {"date_from", date(filter.dateFrom)},
            {"date_to", date(filter.dateTo)},
            {"destination", filter.destination},
        },
        callID, filter.isQuiet);
}

bool PayManager::getWaletDetails(const QString& wallet, int page, const QString& callID)
{
    if (!PayState::checkConnection())
        return false;
    S_WALLET_DETAILS_CALL.invoke();
    return PayServer::call_getAccountStatement(&onStatement, wallet, page, callID);
}

bool PayManager::getTransactionDetails(const QString& uid, const QString& code, const QString& callID)
{
    if (!PayState::checkConnection())
        return false;
    S_TRANSACTION_DETAILS_CALL.invoke(true);
    return PayServer::call_getMoneySpecific(&onTransactionDetails, uid, code, callID);
}
