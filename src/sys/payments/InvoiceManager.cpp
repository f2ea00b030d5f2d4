#include "sys/payments/InvoiceManager.h"

#include "sys/echo/notYet.h"

void InvoiceManager::preProcessInvoce(const std::shared_ptr<PayTaskVO>&)
{
    notYet("payments from chats");
    S_ERROR_PROCESS_INVOICE.invoke();
}

bool InvoiceManager::isPreProcessing() { return false; }

void InvoiceManager::processInvoice(const std::shared_ptr<PayTaskVO>& task) { preProcessInvoce(task); }

void InvoiceManager::stopProcessInvoice() { S_STOP_PROCESS_INVOICE.invoke(); }

bool InvoiceManager::isProcessingInvoice() { return false; }

void InvoiceManager::setProcessingInvoice(bool) {}

bool InvoiceManager::isMakingTransaction() { return false; }

const std::shared_ptr<PayTaskVO>& InvoiceManager::getCurrentInvoiceData()
{
    static const std::shared_ptr<PayTaskVO> none;
    return none;
}

bool InvoiceManager::hasTransactionWithChatMessageID(double) { return false; }

void InvoiceManager::sendPaymentToPayServer(const std::shared_ptr<PayTaskVO>&, const QString&)
{
    notYet("payments from chats");
}

void InvoiceManager::getCommission() {}

bool InvoiceManager::commissionLoaded() { return false; }

QString InvoiceManager::getCommisiionObject() { return {}; }

void InvoiceManager::setFromAccount(const QString&) {}

void InvoiceManager::onPWPDialog(int) {}
