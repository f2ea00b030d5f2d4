#include "sys/payments/InvoiceManager.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/ChatMessageInvoiceData.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/overlays/Overlays.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayAuthManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayPassPrompt.h"
#include "sys/payments/SentPayments.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/payments/payCallID.h"
#include "sys/payments/summaryEntry.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/toastMessage/ToastMessage.h"
#include "type/InvoiceStatus.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/screen/QENLimitsScreenData.h"

namespace {
using PayTask = std::shared_ptr<PayTaskVO>;

constexpr const char* invoiceDependency = "dependencyInvoice";
constexpr int commissionRefused = 3002;
constexpr int longestSettling = 600; // frames
constexpr int betweenLooks = 20;
constexpr double untilTimeIsAskedAgain = 3; // seconds

// What is paid in a chat. The message itself may end while the money is on its way.
struct PaidMessage {
    double id = std::numeric_limits<double>::quiet_NaN();
    QString chatUID {};
    std::shared_ptr<ChatMessageInvoiceData> invoice {};
};

struct SentTransfer {
    PayTask task {};
    PaidMessage message {};
    bool isAbandoned = false; // its task was stopped
};

struct InvoiceTasks {
    bool isProcessing = false;
    bool isMakingTransaction = false;
    PayTask checked {}; // waits until the account is found
    PayTask current {};
    bool isDelayTold = false; // it can't go on yet
    PaidMessage message {}; // of the task begun last
    QHash<QString, SentTransfer> sent {}; // by call id, until its end
    QHash<QString, SentTransfer> unanswered {}; // they are looked for
    QString transferCall {}; // the latest ones
    QString commissionCall {};
    bool commissionLoaded = false;
    QString summary {};
    QString fromAccount {};
};

InvoiceTasks& tasks()
{
    static auto* one = new InvoiceTasks;
    return *one;
}

bool isInvoice(const PayTaskVO& task)
{
    return task.taskType == QLatin1String(PayTaskVO::TASK_TYPE_PAY_INVOICE_BY_UID)
        || task.taskType == QLatin1String(PayTaskVO::TASK_TYPE_PAY_INVOICE_BY_PHONE);
}

bool isForMerchant(const PayTaskVO& task) { return task.taskType == QLatin1String(PayTaskVO::TASK_TYPE_PAY_MERCH); }

// Their screens decide what follows when nobody gives the password.
bool isGiftOrPurchase(const PayTask& task)
{
    return task && (isForMerchant(*task) || task->taskType == QLatin1String(PayTaskVO::TASK_TYPE_PAY_GIFT_BY_UID));
}

PaidMessage messageOf(const PayTaskVO& task)
{
    const auto& message = task.messageVO;
    if (!message || message->isDisposed())
        return {};
    const auto& payload = message->systemMessageVO();
    return {message->id(), message->chatUID(), payload ? payload->invoiceVO() : nullptr};
}

void setMakingTransaction(bool making)
{
    if (std::exchange(tasks().isMakingTransaction, making) != making)
        InvoiceManager::S_TRANSACTION_STATE_CHANGED.invoke();
}

// A notice with which the task ends, ends it also when it can't be shown.
void tell(const QString& title, const QString& text, bool endsTask)
{
    if (!tasks().isProcessing)
        return;
    if (DialogManager::hasOpenedDialog) {
        if (endsTask)
            InvoiceManager::stopProcessInvoice();
        return;
    }
    Answer<> end;
    if (endsTask)
        end = &InvoiceManager::stopProcessInvoice;
    DialogManager::alert({.title = title, .text = text, .callback = [end] { end(); }});
}

QString errorTitle() { return Lang::textError + QStringLiteral(" "); }

// What became of the money, and why the task ends, is told in any case.
void tellOutcome(const QString& title, const QString& text, bool endsTask)
{
    const bool isInTheWay = DialogManager::hasOpenedDialog;
    if (tasks().isProcessing && isInTheWay)
        alertWhenFree({.title = title, .text = text});
    if (!isInTheWay || endsTask)
        tell(title, text, endsTask);
}

// The same when the panel or popup that showed the payment has closed. A purchase tells of its end itself.
bool mustTellLate(const SentTransfer& transfer) { return transfer.isAbandoned && !isForMerchant(*transfer.task); }

void tellLate(const QString& title, const QString& text) { alertWhenFree({.title = title, .text = text}); }

// --- The account ---

void onNoAccountAnswer(int button)
{
    InvoiceManager::S_ERROR_PROCESS_INVOICE.invoke();
    InvoiceManager::stopProcessInvoice();
    if (button == 1)
        PayAPIManager::openSwissQEN();
}

void onAccountChecked(bool error, int exists)
{
    PayManager::S_ACCOUNT_EXISTS.remove(&onAccountChecked);
    const PayTask task = std::exchange(tasks().checked, nullptr);
    InvoiceManager::S_STOP_PREPROCESS_INVOICE.invoke();
    if (!task)
        return;
    if (!error && exists == 1) {
        InvoiceManager::processInvoice(task);
        return;
    }
    InvoiceManager::S_ERROR_PROCESS_INVOICE.invoke();
    if (error)
        ToastMessage::display(Lang::textConnectionError);
    else
        DialogManager::alert({
            .title = Lang::information,
            .text = Lang::featureNoPaments,
            .buttons = {Lang::registrate, Lang::textCancel},
            .callback = &onNoAccountAnswer,
        });
}

void onAccount() { InvoiceManager::S_ACCOUNT_READY.invoke(); }

void onAccountRefused() { InvoiceManager::onNoAccount({}); } // the core tells why

void readyAccount();

// Popups take no input until they hear whether the account comes.
void tellUnready(const QString& why)
{
    ToastMessage::display(why);
    InvoiceManager::S_ERROR_PROCESS_INVOICE.invoke();
}

void goOnReadying()
{
    if (tasks().isProcessing)
        readyAccount();
}

void askTimeLater(const QString& why)
{
    if (tasks().isProcessing && !std::exchange(tasks().isDelayTold, true))
        tellUnready(why);
    Delayed::seconds(untilTimeIsAskedAgain, &goOnReadying);
}

void onServerTime(bool error)
{
    PayManager::S_SERVER_TIME_DELTA_RECEIVED.remove(&onServerTime);
    if (error)
        askTimeLater(Lang::textConnectionError);
    else
        goOnReadying();
}

// --- The password ---

void onPromptEnded(PayPassPrompt::End how)
{
    if (!tasks().isProcessing || how == PayPassPrompt::End::Accepted || how == PayPassPrompt::End::Barred)
        return;
    if (how == PayPassPrompt::End::Dismissed && isGiftOrPurchase(tasks().current))
        InvoiceManager::S_ERROR_PROCESS_INVOICE.invoke();
    else
        InvoiceManager::stopProcessInvoice();
}

// A reset of the payments core forgets its listeners, so they come back with each task.
void readyAccount()
{
    Delayed::cancel(&goOnReadying);
    if (!PayManager::isInitialized())
        PayManager::init();
    PayPassPrompt::S_ENDED.add(&onPromptEnded);
    PayManager::S_ACCOUNT.add(&onAccount);
    PayManager::S_ACCOUNT_NOT_APPROVED.add(&onAccountRefused);
    if (!PayManager::hasServerTime()) {
        PayManager::S_SERVER_TIME_DELTA_RECEIVED.add(&onServerTime);
        if (!PayManager::callGetServerTime())
            askTimeLater(Lang::noInternetConnection);
        return;
    }
    const auto& options = PayManager::systemOptions();
    if (options && !options->currencyList.isEmpty() && PayManager::accountInfo()) {
        onAccount();
        return;
    }
    PayManager::callGetSystemOptions();
    if (!PayManager::callGetAccountInfo())
        InvoiceManager::onNoAccount(Lang::noInternetConnection);
}

// --- An account that is not verified yet has met its limit ---

void openQuestionnaire()
{
    const PayTask& task = tasks().current;
    const auto data = make<QENLimitsScreenData>();
    MobileGui::setBackToMainScreen(*data);
    // The chat begins it again afterwards. It would leave a gift without its popup.
    if (task && task->handleInCustomScreenName.isEmpty()) {
        data->unfinishedTask = task;
        tasks().sent.remove(tasks().transferCall);
    }
    MobileGui::changeMainScreen(Screens::PaymentsQENLimitsScreen, data);
    InvoiceManager::stopProcessInvoice();
    // A popup or a puzzle would cover it.
    if (ServiceScreenManager::hasOpenedDialog)
        ServiceScreenManager::closeView();
    Overlays::closeAll();
}

// --- Commission ---

QString summaryOf(const PayTaskVO& task)
{
    QString summary = summaryEntry(Lang::TEXT_DEBIT_WALLET, tasks().fromAccount);
    if (task.taskType == QLatin1String(PayTaskVO::TASK_TYPE_PAY_INVOICE_BY_PHONE))
        summary += summaryEntry(Lang::enterDestinationPhone, task.to_phone);
    if (!task.destinationUserName.trimmed().isEmpty())
        summary += summaryEntry(Lang::enterDestinationUser, task.destinationUserName);
    summary += summaryEntry(Lang::textAmount, Convert::numberText(task.amount));
    summary += summaryEntry(Lang::textCurrency, task.currency);
    summary += summaryEntry(Lang::textCommission, task.commissionText);
    if (!task.messageText.trimmed().isEmpty())
        summary += summaryEntry(Lang::textMessage, task.messageText);
    return summary;
}

void onCommission(const PayRespond& respond)
{
    InvoiceTasks& now = tasks();
    if (now.commissionCall.isEmpty() || respond.callID() != now.commissionCall || !now.current)
        return;
    if (respond.hasTrialVersionError()) {
        openQuestionnaire();
    } else if (!respond.error) {
        now.commissionLoaded = true;
        if (!Convert::isPresent(respond.data))
            return;
        const QJsonValue commission = respond.data[0];
        now.current->commissionText
            = Convert::toText(commission[0]) + QLatin1Char(' ') + Convert::toText(commission[1]);
        now.summary = summaryOf(*now.current);
        InvoiceManager::S_RECEIVED_COMMISSION.invoke();
    } else if (respond.errorCode == commissionRefused) {
        InvoiceManager::S_RECEIVE_COMMISSION_ERROR.invoke();
        tellOutcome(errorTitle(), respond.errorMsg, true);
    } else if (!respond.isRefusal()) {
        tell(errorTitle(), respond.errorMsg, false);
    }
}

// --- Transfer ---

// As its text is to be when it is paid.
void addSequel(PayTaskVO& task, const PaidMessage& message)
{
    if (!message.invoice)
        return;
    const auto paid = ChatMessageInvoiceData::create(*message.invoice);
    paid->status = InvoiceStatus::ACCEPTED;
    task.sequel["message"]
        = QJsonObject {{"chatUID", message.chatUID}, {"id", message.id}, {"text", paid->toJsonString()}};
    const auto chat = ChatManager::getChatByUID(message.chatUID);
    if (chat && !message.invoice->showCancel)
        task.sequel["question"] = chat->questionID();
}

void markInvoicePaid(const SentTransfer& transfer)
{
    const PaidMessage& message = transfer.message;
    if (!message.invoice)
        return;
    message.invoice->status = InvoiceStatus::ACCEPTED;
    const auto chat = ChatManager::getChatByUID(message.chatUID);
    if (chat && !chat->questionID().isEmpty() && !message.invoice->showCancel)
        QuestionsManager::onTipsPaid(chat->questionID());
    ChatManager::updateInvoce(
        message.invoice->toJsonString(), {.messageId = message.id, .chatUID = message.chatUID, .untilItLeft = true});
    // Without a connection the new text comes late, and until then it must not be offered again.
    if (const auto& shown = transfer.task->messageVO; !shown->isDisposed())
        ChatManager::S_MESSAGE_UPDATED.invoke(shown);
}

void tellPaid(const SentTransfer& transfer)
{
    if (isInvoice(*transfer.task) && transfer.isAbandoned)
        tellLate(Lang::moneyTransferedTitle, Lang::invoicePaidText);
    else if (isInvoice(*transfer.task))
        tellOutcome(Lang::moneyTransferedTitle, Lang::invoicePaidText, true);
}

void complete(const SentTransfer& transfer)
{
    markInvoicePaid(transfer);
    InvoiceManager::S_PAY_TASK_COMPLETED.invoke(transfer.task);
    if (isForMerchant(*transfer.task)) // the core does it after all others
        PayManager::callGetAccountInfo();
}

// Its panel would offer it again.
void endPaidTask(const PayTask& task)
{
    if (tasks().isProcessing && tasks().current == task && !isGiftOrPurchase(task))
        InvoiceManager::stopProcessInvoice();
}

void onTransfer(const PayRespond& respond)
{
    const QString callID = respond.callID();
    const bool isLatest = !callID.isEmpty() && callID == tasks().transferCall;
    if (isLatest)
        setMakingTransaction(false);
    // Popups may end their task by that.
    InvoiceManager::S_TRANSFER_RESPOND.invoke(respond);
    if (respond.hasTrialVersionError()) {
        if (isLatest)
            openQuestionnaire();
        return;
    }
    if (respond.isRefusal() || !tasks().sent.contains(callID))
        return;
    const SentTransfer transfer = tasks().sent.take(callID);
    if (respond.mayBeDone && !isForMerchant(*transfer.task)) // a purchase looks for its payment itself
        tasks().unanswered.insert(callID, transfer);
    if (!respond.error) {
        tellPaid(transfer);
        complete(transfer);
        if (!isInvoice(*transfer.task)) // which ends with its notice
            endPaidTask(transfer.task);
    } else if (mustTellLate(transfer)) {
        tellLate(respond.mayBeDone ? Lang::pendingPayment : Lang::textError, respond.errorMsg);
    } else if (respond.mayBeDone && !isForMerchant(*transfer.task)) {
        tellOutcome(Lang::pendingPayment, respond.errorMsg, true); // another tap could pay twice
    } else if (!transfer.isAbandoned) {
        tellOutcome(errorTitle(), respond.errorMsg, false);
    }
}

void onTransferGivenUp(const QString& callID)
{
    const auto given = tasks().sent.constFind(callID);
    if (given == tasks().sent.constEnd())
        return;
    const bool tellsLate = mustTellLate(*given);
    tasks().sent.erase(given);
    if (tellsLate)
        tellLate(Lang::information, Lang::youCancelledPayment);
    if (callID != tasks().transferCall)
        return;
    setMakingTransaction(false);
    if (tasks().isProcessing && isGiftOrPurchase(tasks().current))
        InvoiceManager::S_ERROR_PROCESS_INVOICE.invoke();
}

void announceTransfer(const QString& callID)
{
    InvoiceManager::S_START_TRANSFER.invoke();
    tasks().transferCall = callID;
    setMakingTransaction(true);
}

void onTransferSentAgain(const QString& callID)
{
    if (tasks().sent.contains(callID))
        announceTransfer(callID);
}

// --- Life ---

// Replies of an ended session never come. Who has only left the payments hears what became of his money, and the
// invoice that it has paid is not offered again.
void forgetTasks()
{
    if (tasks().isProcessing)
        InvoiceManager::stopProcessInvoice();
    PayManager::S_ACCOUNT_EXISTS.remove(&onAccountChecked);
    PayManager::S_SERVER_TIME_DELTA_RECEIVED.remove(&onServerTime);
    const auto onTheirWay = Auth::hasSession() ? tasks().sent : QHash<QString, SentTransfer>();
    tasks() = {};
    tasks().sent = onTheirWay;
}

void callWhenSettled(const Answer<>& call, int framesLeft)
{
    const bool isSettled = tasks().sent.isEmpty() && !MessagesController::awaitsReceipt();
    if (isSettled || framesLeft <= 0)
        call();
    else
        Delayed::answer(betweenLooks, [call, framesLeft] { callWhenSettled(call, framesLeft - betweenLooks); });
}

// Who asked may take it back while it is being confirmed, and in a group another may have paid: the chat shows it.
void onMessagesChanged()
{
    const PaidMessage& paid = tasks().message;
    if (!tasks().isProcessing || !paid.invoice || InvoiceManager::hasTransactionWithChatMessageID(paid.id))
        return;
    const auto chat = ChatManager::getChatByUID(paid.chatUID);
    const auto message = chat ? chat->getMessageById(paid.id) : nullptr;
    if (!message)
        return;
    message->decrypt(chat->chatSecurityKey(), chat->pin());
    const auto& payload = message->systemMessageVO();
    if (const auto invoice = payload ? payload->invoiceVO() : nullptr;
        invoice && invoice->status != paid.invoice->status)
        InvoiceManager::stopProcessInvoice();
}

void beginTask()
{
    PayManager::S_RESET.add(&forgetTasks);
    ChatManager::S_MESSAGE_UPDATED.add(&onMessagesChanged);
    ChatManager::S_MESSAGES.add(&onMessagesChanged);
    Overlays::set(Overlays::Invoice,
        {.isOpen = &InvoiceManager::isProcessingInvoice, .close = &InvoiceManager::stopProcessInvoice});
}
}

void InvoiceManager::preProcessInvoce(const std::shared_ptr<PayTaskVO>& task)
{
    // Its panel may be closed while the money is on its way, and the invoice tapped again.
    if (hasTransactionWithChatMessageID(messageOf(*task).id))
        return;
    beginTask();
    PayAPIManager::selectMainAPI();
    tasks().checked = task;
    tasks().message = messageOf(*task);
    S_START_PREPROCESS_INVOICE.invoke();
    PayManager::S_ACCOUNT_EXISTS.add(&onAccountChecked);
    PayManager::checkUserStatus();
}

bool InvoiceManager::isPreProcessing() { return tasks().checked != nullptr; }

void InvoiceManager::processInvoice(const std::shared_ptr<PayTaskVO>& task)
{
    setProcessingInvoice(true);
    PayAuthManager::activate(invoiceDependency);
    if (const PaidMessage message = messageOf(*task); !task->messageVO || !std::isnan(message.id))
        tasks().message = message;
    tasks().current = task;
    tasks().isDelayTold = false;
    S_START_PROCESS_INVOICE.invoke();
    readyAccount();
}

void InvoiceManager::stopProcessInvoice()
{
    InvoiceTasks& now = tasks();
    now.isProcessing = false;
    PayAuthManager::deactivate(invoiceDependency);
    // What waits for the password goes with its task. What is on its way goes on.
    PayManager::giveUp(std::exchange(now.commissionCall, {}));
    const QStringList transfers = now.sent.keys();
    for (const QString& callID : transfers)
        PayManager::giveUp(callID);
    for (SentTransfer& transfer : now.sent)
        transfer.isAbandoned = true;
    S_STOP_PROCESS_INVOICE.invoke();
    now.transferCall.clear();
    now.isMakingTransaction = false;
}

bool InvoiceManager::isProcessingInvoice() { return tasks().isProcessing; }

void InvoiceManager::setProcessingInvoice(bool processing)
{
    beginTask();
    tasks().isProcessing = processing;
}

bool InvoiceManager::isMakingTransaction() { return tasks().isMakingTransaction; }

const std::shared_ptr<PayTaskVO>& InvoiceManager::getCurrentInvoiceData() { return tasks().current; }

bool InvoiceManager::hasTransactionWithChatMessageID(double messageId)
{
    const InvoiceTasks& now = tasks();
    return (now.checked && now.message.id == messageId) || ChatManager::isChanging(messageId)
        || std::ranges::any_of(now.sent, [&](const SentTransfer& each) { return each.message.id == messageId; });
}

bool InvoiceManager::sendPaymentToPayServer(const std::shared_ptr<PayTaskVO>& task, const QString& callID)
{
    if (!task || SentPayments::isMissing(task->generateRequestObject()))
        return false;
    PayManager::S_GIVEN_UP.add(&onTransferGivenUp);
    PayManager::S_SENT_AGAIN.add(&onTransferSentAgain);
    announceTransfer(callID);
    const PaidMessage message = task->messageVO ? tasks().message : PaidMessage();
    tasks().sent.insert(callID, {task, message});
    addSequel(*task, message);
    task->sequel["isPaidOutside"] = true;
    task->callID = callID;
    SentPayments::announce(callID, task->sequel);
    const bool isPurchase = isForMerchant(*task);
    (isPurchase ? PayManager::S_MERCH_TRANSFER_RESPOND : PayManager::S_INVOICE_TRANSFER_RESPOND).add(&onTransfer);
    const auto send = isPurchase ? &PayManager::callMerchTransfer : &PayManager::callInvoiceTransfer;
    if (send(task->generateRequestObject(), callID))
        return true;
    tasks().sent.remove(callID);
    setMakingTransaction(false);
    return false;
}

bool InvoiceManager::isPaying(const PayTaskVO& task) { return tasks().sent.contains(task.callID); }

bool InvoiceManager::onFound(const QString& callID)
{
    if (!tasks().unanswered.contains(callID))
        return false;
    const SentTransfer transfer = tasks().unanswered.take(callID);
    complete(transfer);
    endPaidTask(transfer.task);
    return true;
}

void InvoiceManager::whenSettled(const Answer<>& call)
{
    callWhenSettled(inThisSession([call] { call(); }), longestSettling);
}

void InvoiceManager::onNoAccount(const QString& why)
{
    if (tasks().isProcessing && !PayManager::accountInfo())
        tellUnready(why);
}

bool InvoiceManager::mayWait(const QString& callID)
{
    return tasks().isProcessing && !tasks().sent.value(callID).isAbandoned;
}

void InvoiceManager::getCommission()
{
    InvoiceTasks& now = tasks();
    now.commissionLoaded = false;
    now.summary.clear();
    now.commissionCall = payCallID("_comm");
    S_CALL_GET_COMMISSION.invoke();
    if (!now.current)
        return;
    PayManager::S_SEND_MONEY_COMMISSION_RESPOND.add(&onCommission);
    PayManager::callGetSendMoneyCommission(now.current->amount, now.current->currency, now.commissionCall);
}

bool InvoiceManager::commissionLoaded() { return tasks().commissionLoaded; }

QString InvoiceManager::getCommisiionObject() { return tasks().summary; }

void InvoiceManager::setFromAccount(const QString& wallet) { tasks().fromAccount = wallet; }

void InvoiceManager::onPWPDialog(int button)
{
    if (button == 1)
        PayManager::callPostAccountSettings(payCallID("_setting"), 1);
    // Its alert may have been in the way of the password.
    if (tasks().isProcessing && !tasks().commissionLoaded && !tasks().commissionCall.isEmpty())
        getCommission();
}
