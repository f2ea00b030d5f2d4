#pragma once

#include "sys/payments/PayRespond.h"
#include "sys/signals/Signal.h"

#include <memory>

class PayTaskVO;

// Pays what is paid outside the payments screens, one task at a time: invoices, puzzles, gifts, and what the app's
// maker sells. What has left goes on in InvoiceTransfers.cpp.
class InvoiceManager {
public:
    // Checks that the user has an account, then runs the task.
    static void preProcessInvoce(const std::shared_ptr<PayTaskVO>& task);
    static bool isPreProcessing(); // the check is under way
    // Runs a task whose account is known.
    static void processInvoice(const std::shared_ptr<PayTaskVO>& task);
    static void stopProcessInvoice();
    // What the task pays for has changed or is gone. The task ends, with what waits for the password; false: the money
    // may have left.
    static bool endUnpaid();

    static bool isProcessingInvoice();
    static void setProcessingInvoice(bool processing); // by screens that show a task themselves
    static bool isMakingTransaction();
    // Readable also after its end, until the next one begins.
    static const std::shared_ptr<PayTaskVO>& getCurrentInvoiceData();
    // The chat message is being paid for, or was and the server does not know yet.
    static bool hasTransactionWithChatMessageID(double messageId);
    // For the buttons that would pay, refuse or take back all the same: the user is told what has left.
    static void tellTransaction(double messageId);

    // Whether anything was sent: a PayWait can call it. What becomes of it, the signals below tell.
    static bool sendPaymentToPayServer(const std::shared_ptr<PayTaskVO>& task, const QString& callID);
    // For the payments core: a payment without an answer was made. False = it is none of this run.
    static bool onFound(const QString& callID);
    // Calls once neither money nor a message is on its way, or after a while. What was paid for in a chat is only
    // marked or sent after the reply, so nobody may leave the app's session before.
    static void whenSettled(const Answer<>& call);
    // For the payments core: the account could not be read.
    static void onNoAccount(const QString& why);
    // For the payments core: a refused request of a task that was stopped meanwhile is given up.
    static bool mayWait(const QString& callID);
    // For the payments core: the password has come, perhaps late. Asks the server whether the message or question is
    // still to be paid; else the task ends, and the user is told.
    static void lookOnceMore(const QString& callID, const Answer<bool>& isWanted);

    // The commission of the current task, and the summary that the user confirms.
    static void getCommission();
    static bool commissionLoaded();
    static QString getCommisiionObject(); // HTML; "" until it is there
    static void setFromAccount(const QString& wallet);
    static void onPWPDialog(int button); // answer to the terms of one-click payments

    static inline constinit Signal<> S_START_PREPROCESS_INVOICE {"InvoiceManager.S_START_PREPROCESS_INVOICE"};
    static inline constinit Signal<> S_STOP_PREPROCESS_INVOICE {"InvoiceManager.S_STOP_PREPROCESS_INVOICE"};
    static inline constinit Signal<> S_START_PROCESS_INVOICE {"InvoiceManager.S_START_PROCESS_INVOICE"};
    static inline constinit Signal<> S_STOP_PROCESS_INVOICE {"InvoiceManager.S_STOP_PROCESS_INVOICE"};
    static inline constinit Signal<> S_ERROR_PROCESS_INVOICE {
        "InvoiceManager.S_ERROR_PROCESS_INVOICE"}; // no account, or no password
    static inline constinit Signal<> S_ACCOUNT_READY {"InvoiceManager.S_ACCOUNT_READY"}; // perhaps within the call
    static inline constinit Signal<> S_CALL_GET_COMMISSION {"InvoiceManager.S_CALL_GET_COMMISSION"};
    static inline constinit Signal<> S_RECEIVED_COMMISSION {"InvoiceManager.S_RECEIVED_COMMISSION"};
    static inline constinit Signal<> S_RECEIVE_COMMISSION_ERROR {"InvoiceManager.S_RECEIVE_COMMISSION_ERROR"};
    static inline constinit Signal<> S_START_TRANSFER {"InvoiceManager.S_START_TRANSFER"};
    static inline constinit Signal<PayRespond> S_TRANSFER_RESPOND {"InvoiceManager.S_TRANSFER_RESPOND"}; // refusals too
    static inline constinit Signal<> S_TRANSACTION_STATE_CHANGED {"InvoiceManager.S_TRANSACTION_STATE_CHANGED"};
    static inline constinit Signal<std::shared_ptr<PayTaskVO>> S_PAY_TASK_COMPLETED {
        "InvoiceManager.S_PAY_TASK_COMPLETED"};
};
