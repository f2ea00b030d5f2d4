/*
 * Leads a payment task from the tap to the point where it can be sent, and ends it. A task waits
 * in `checked` until the account is found, then becomes `current` while the server time and the
 * account are made ready; S_ACCOUNT_READY tells the screens to go on, and they can then ask for
 * the commission. The state lies in one InvoiceTasks per session, and the replies of the payments
 * core are held against it, so that late ones are dropped. stopProcessInvoice() is the common end,
 * and changes of the paid message lead there through endUnpaid().
 */
#include "sys/payments/InvoiceManager.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/overlays/Overlays.h"
#include "sys/payments/InvoiceParts.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayAuthManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayPassPrompt.h"
#include "sys/payments/PayReadiness.h"
#include "sys/payments/PaymentKind.h"
#include "sys/payments/SentPayments.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/payments/offerPayAccount.h"
#include "sys/payments/payCallID.h"
#include "sys/payments/summaryEntry.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/WSClient.h"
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
constexpr double untilTimeIsAskedAgain = 3; // seconds

// After a stop `current`, `message` and `summary` stay as they are, so `isProcessing` alone tells
// whether a task runs. forgetTasks() clears them all.
struct InvoiceTasks {
    bool isProcessing = false;
    PayTask checked {}; // waits until the account is found
    PayTask current {};
    std::shared_ptr<PayReadiness> readiness {}; // null while it was not needed
    bool isDelayTold = false; // it can't go on yet
    PaidMessage message {}; // of the task begun last
    QString commissionCall {}; // the latest one
    bool commissionLoaded = false;
    QString summary {};
    QString fromAccount {};
};

constinit OfSession<InvoiceTasks> tasks;

// A task without a message, or with one already disposed, gets an empty PaidMessage.
PaidMessage messageOf(const PayTaskVO& task)
{
    return task.messageVO && !task.messageVO->isDisposed() ? PaidMessage::of(*task.messageVO) : PaidMessage();
}

// A notice with which the task ends, ends it also when it can't be shown.
void tell(const QString& title, const QString& text, bool endsTask)
{
    if (!tasks().isProcessing)
        return;
    // An open dialog is not covered by a second one: the text is dropped here, and only the end of
    // the task is carried out. tellOutcome() queues the text for those that must not be lost.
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

// --- The account ---

void onAccountOffered()
{
    InvoiceManager::S_ERROR_PROCESS_INVOICE.invoke();
    InvoiceManager::stopProcessInvoice();
}

// Answers checkUserStatus(), asked by preProcessInvoce(). Only `exists` equal to 1 without an
// error lets the task run.
void onAccountChecked(bool error, int exists)
{
    PayManager::S_ACCOUNT_EXISTS.remove(&onAccountChecked);
    // Emptied before the signal, so that its listeners already see isPreProcessing() as false. It
    // is null here when the message was removed during the check.
    const PayTask task = std::exchange(tasks().checked, nullptr);
    InvoiceManager::S_STOP_PREPROCESS_INVOICE.invoke();
    if (!task || tasks().message.hasChanged())
        return;
    if (!error && exists == 1) {
        InvoiceManager::processInvoice(task);
        return;
    }
    InvoiceManager::S_ERROR_PROCESS_INVOICE.invoke();
    if (error)
        ToastMessage::display(Lang::textConnectionError);
    else
        offerPayAccount(&onAccountOffered);
}

// When `messageId` is NaN this is false, since NaN equals nothing.
bool isChecked(double messageId) { return tasks().checked && tasks().message.id == messageId; }

void onAccount() { InvoiceManager::S_ACCOUNT_READY.invoke(); }

void readyAccount();

// Popups take no input until they hear whether the account comes.
void tellUnready(const QString& why)
{
    ToastMessage::display(why);
    InvoiceManager::S_ERROR_PROCESS_INVOICE.invoke();
}

// Loading and Ready need no word here. In the other states the popups must be told that no account
// comes, and without a connection the user as well.
void onReadiness(PayReadiness::State state)
{
    using enum PayReadiness::State;
    if (state == Loading || state == Ready || !tasks().isProcessing)
        return;
    if (NetworkManager::isConnected())
        InvoiceManager::S_ERROR_PROCESS_INVOICE.invoke(); // the core has told why
    else
        tellUnready(Lang::noInternetConnection);
}

void goOnReadying()
{
    if (tasks().isProcessing)
        readyAccount();
}

// Tries again every few seconds while the time is missing, but tells the user once per task;
// processInvoice() resets the flag. The retry ends by itself when goOnReadying() finds no running
// task.
void askTimeLater(const QString& why)
{
    // The task is tested first, so that the flag is not used up while nothing is being paid.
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
    // Accepted and Barred change nothing here. After a dismissal a task that can stay without a
    // password remains open and its popup hears of the error; otherwise the task ends.
    if (!tasks().isProcessing || how == PayPassPrompt::End::Accepted || how == PayPassPrompt::End::Barred)
        return;
    if (how == PayPassPrompt::End::Dismissed && InvoiceParts::staysWithoutPassword())
        InvoiceManager::S_ERROR_PROCESS_INVOICE.invoke();
    else
        InvoiceManager::stopProcessInvoice();
}

// A reset of the payments core forgets its listeners, so they come back with each task.
void readyAccount()
{
    // A retry may still be pending from askTimeLater(); without this it would run the whole
    // sequence a second time.
    Delayed::cancel(&goOnReadying);
    if (!PayManager::isInitialized())
        PayManager::init();
    PayPassPrompt::S_ENDED.add(&onPromptEnded);
    PayManager::S_ACCOUNT.add(&onAccount);
    // The account is not asked for before the server time is there. onServerTime() comes back to
    // this method through goOnReadying(), which then gets past this step.
    if (!PayManager::hasServerTime()) {
        PayManager::S_SERVER_TIME_DELTA_RECEIVED.add(&onServerTime);
        if (!PayManager::callGetServerTime())
            askTimeLater(Lang::noInternetConnection);
        return;
    }
    if (PayReadiness::isReady()) {
        onAccount();
        return;
    }
    // Made once and used again by later tasks; stopProcessInvoice() stops it but keeps it.
    auto& readiness = tasks().readiness;
    if (!readiness)
        readiness = make<PayReadiness>(&onReadiness);
    readiness->begin();
}

// --- Commission ---

QString summaryOf(const PayTaskVO& task)
{
    // The entries follow the order in which the user reads them. Phone, payee and message are left
    // out when they don't apply or are blank.
    QString summary = summaryEntry(Lang::TEXT_DEBIT_WALLET, tasks().fromAccount);
    if (task.taskType == QLatin1String(PayTaskVO::TASK_TYPE_PAY_INVOICE_BY_PHONE))
        summary += summaryEntry(Lang::enterDestinationPhone, task.to_phone);
    if (!task.destinationUserName.trimmed().isEmpty())
        summary += payeeEntry(task.destinationUserName);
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
    // Each getCommission() has its own call id, so a reply to an earlier amount or a stopped task
    // fails this test and can't overwrite the summary.
    if (now.commissionCall.isEmpty() || respond.callID() != now.commissionCall || !now.current)
        return;
    if (respond.hasTrialVersionError()) {
        InvoiceParts::openQuestionnaire();
    } else if (!respond.error) {
        // Set even if the reply holds no data. The summary then stays empty and no signal follows,
        // but onPWPDialog() won't ask again.
        now.commissionLoaded = true;
        if (!Convert::isPresent(respond.data))
            return;
        // The first element is a pair, joined by a blank: "0.5" and "EUR" become "0.5 EUR".
        const QJsonValue commission = respond.data[0];
        now.current->commissionText
            = Convert::toText(commission[0]) + QLatin1Char(' ') + Convert::toText(commission[1]);
        now.summary = summaryOf(*now.current);
        InvoiceManager::S_RECEIVED_COMMISSION.invoke();
    } else if (respond.errorCode == commissionRefused) {
        // The popups hear of it before the task ends, since tellOutcome() is called with
        // `endsTask` true.
        InvoiceManager::S_RECEIVE_COMMISSION_ERROR.invoke();
        InvoiceParts::tellOutcome(InvoiceParts::errorTitle(), respond.errorMsg, true);
    } else if (!respond.isRefusal()) {
        // A plain failure leaves the task running. A refusal is passed over in silence.
        tell(InvoiceParts::errorTitle(), respond.errorMsg, false);
    }
}

// --- Life ---

void forgetTasks()
{
    // The stop comes before the state is cleared, because it needs the call id of the commission,
    // and listeners of S_STOP_PROCESS_INVOICE may still read the current task.
    if (tasks().isProcessing)
        InvoiceManager::stopProcessInvoice();
    PayManager::S_ACCOUNT_EXISTS.remove(&onAccountChecked);
    PayManager::S_SERVER_TIME_DELTA_RECEIVED.remove(&onServerTime);
    InvoiceParts::forgetTransfers();
    tasks() = {};
}

// The chat shows why.
void onMessagesChanged()
{
    // While the chat is itself changing this message, as when the invoice is being marked as paid,
    // a difference is no reason to end the task.
    if (tasks().isProcessing && !ChatManager::isChanging(tasks().message.id) && tasks().message.hasChanged())
        InvoiceManager::endUnpaid();
}

void onMessageRemoved(const QJsonObject& removal)
{
    const double id = Convert::toNumber(removal["id"]);
    if (id != tasks().message.id)
        return;
    // A task still in its account check is dropped without a word: onAccountChecked() then finds
    // nothing to run. The toast is for a running task that could still be ended.
    tasks().checked.reset();
    if (InvoiceManager::endUnpaid())
        ToastMessage::display(Lang::deletedMessage);
}

// Called for each task, from both preProcessInvoce() and setProcessingInvoice(), because screens
// can begin one without the account check.
void beginTask()
{
    PayManager::S_RESET.add(&forgetTasks);
    ChatManager::S_MESSAGE_UPDATED.add(&onMessagesChanged);
    ChatManager::S_MESSAGES.add(&onMessagesChanged);
    WSClient::S_CHAT_MSG_REMOVED.add(&onMessageRemoved);
    Overlays::set(Overlays::Invoice,
        {.isOpen = &InvoiceManager::isProcessingInvoice, .close = &InvoiceManager::stopProcessInvoice});
}
}

// Turns the task away if its chat is gone or its message is already being paid for; otherwise
// remembers it and asks for the account. The rest happens in onAccountChecked().
void InvoiceManager::preProcessInvoce(const std::shared_ptr<PayTaskVO>& task)
{
    // Its chat was closed since the tap: nobody could mark the invoice as paid, and it would be offered again. A puzzle
    // remembers its message itself.
    const bool isPuzzle = task->taskType == QLatin1String(PayTaskVO::TASK_TYPE_PAY_PUZZLE_BY_UID);
    if (!isPuzzle && task->messageVO && task->messageVO->isDisposed())
        return;
    // Its panel may be closed while the money is on its way, and the invoice tapped again.
    if (const double paid = messageOf(*task).id; hasTransactionWithChatMessageID(paid))
        return tellTransaction(paid);
    beginTask();
    PayAPIManager::selectMainAPI();
    // Task and message are stored before the signal, so its listeners find isPreProcessing() true.
    tasks().checked = task;
    tasks().message = messageOf(*task);
    S_START_PREPROCESS_INVOICE.invoke();
    // Added before the request, so that the answer can't be missed even if it comes within the
    // call.
    PayManager::S_ACCOUNT_EXISTS.add(&onAccountChecked);
    PayManager::checkUserStatus();
}

bool InvoiceManager::isPreProcessing() { return tasks().checked != nullptr; }

// The account may be known already, in which case S_ACCOUNT_READY is sent before this returns.
// Listeners must therefore be in place beforehand.
void InvoiceManager::processInvoice(const std::shared_ptr<PayTaskVO>& task)
{
    setProcessingInvoice(true);
    PayAuthManager::activate(invoiceDependency);
    // Otherwise the message of an earlier task would count as the one being paid for, and its
    // change or removal would end this task.
    if (!task->messageVO)
        tasks().message = {};
    tasks().current = task;
    tasks().isDelayTold = false;
    // Comes before readyAccount(), so that popups see the start before the account or an error.
    S_START_PROCESS_INVOICE.invoke();
    readyAccount();
}

// Ends the task but not a payment that is on its way: abandonTransfers() lets that go on.
// `current` is kept for those who read it afterwards.
void InvoiceManager::stopProcessInvoice()
{
    InvoiceTasks& now = tasks();
    // Cleared first, because the calls below can lead back to handlers such as onPromptEnded() and
    // onGivenUp(), which must find no running task.
    now.isProcessing = false;
    if (now.readiness)
        now.readiness->stop();
    PayAuthManager::deactivate(invoiceDependency);
    // The id is emptied along with giving up the call, so a reply that still comes is ignored by
    // onCommission().
    PayManager::giveUp(std::exchange(now.commissionCall, {}));
    InvoiceParts::abandonTransfers();
    S_STOP_PROCESS_INVOICE.invoke();
    PayPassPrompt::endUnwanted();
}

// False also when no task runs. Once the payment has left or the message is paid, the task is
// kept, since ending it would suggest that nothing was paid.
bool InvoiceManager::endUnpaid()
{
    const PayTask& task = tasks().current;
    if (!tasks().isProcessing || !task || SentPayments::hasLeft(task->callID) || tasks().message.isPaid())
        return false;
    stopProcessInvoice();
    return true;
}

bool InvoiceManager::isProcessingInvoice() { return tasks().isProcessing; }

void InvoiceManager::setProcessingInvoice(bool processing)
{
    beginTask();
    tasks().isProcessing = processing;
}

const std::shared_ptr<PayTaskVO>& InvoiceManager::getCurrentInvoiceData() { return tasks().current; }

// Three stages count: the account check, the chat's own change of the message, and a payment under
// way for the same subject.
bool InvoiceManager::hasTransactionWithChatMessageID(double messageId)
{
    return isChecked(messageId) || ChatManager::isChanging(messageId)
        || SentPayments::isUnderWay(InvoiceParts::subjectOf(messageId));
}

void InvoiceManager::tellTransaction(double messageId)
{
    if (!isChecked(messageId)) // nothing has left yet
        SentPayments::tellUnderWay(InvoiceParts::subjectOf(messageId));
}

// Once account data is there, a later failed reading does not disturb the task.
void InvoiceManager::onNoAccount(const QString& why)
{
    if (tasks().isProcessing && !PayManager::accountInfo())
        tellUnready(why);
}

// Whatever was loaded before is discarded first, so that no old summary can be confirmed for a new
// amount. The call id is set before the request, as onCommission() compares with it.
void InvoiceManager::getCommission()
{
    InvoiceTasks& now = tasks();
    now.commissionLoaded = false;
    now.summary.clear();
    now.commissionCall = payCallID("_comm");
    // Sent even without a current task, in which case no request follows.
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
    // Button 1 is the consent, and turns the setting on. Any other answer leaves it alone.
    if (button == 1)
        PayManager::callPostAccountSettings(payCallID("_setting"), 1);
    // Its alert may have been in the way of the password.
    if (tasks().isProcessing && !tasks().commissionLoaded && !tasks().commissionCall.isEmpty())
        getCommission();
}

// --- For InvoiceTransfers.cpp ---

const PaidMessage& InvoiceParts::message() { return tasks().message; }

// An id of 1234567 gives "message 1234567". Without the conversion to an integer,
// QString::number() would write it with six digits as "1.23457e+06", and different messages would
// share one subject. NaN gives an empty text.
QString InvoiceParts::subjectOf(double messageId)
{
    return std::isnan(messageId) ? QString() : "message " + QString::number(Convert::toInt64(messageId));
}

bool InvoiceParts::staysWithoutPassword()
{
    return tasks().current && PaymentKind::of(*tasks().current).staysWithoutPassword;
}

QString InvoiceParts::errorTitle() { return Lang::textError + QStringLiteral(" "); }

// What became of the money, and why the task ends, is told in any case.
void InvoiceParts::tellOutcome(const QString& title, const QString& text, bool endsTask)
{
    // With a dialog in the way the text is queued, and tell() is called only if the task has to
    // end, which it then does at once. With none in the way tell() shows the text, and the task
    // ends when the alert is closed.
    const bool isInTheWay = DialogManager::hasOpenedDialog;
    if (tasks().isProcessing && isInTheWay)
        alertWhenFree({.title = title, .text = text});
    if (!isInTheWay || endsTask)
        tell(title, text, endsTask);
}

// An account that is not verified yet has met its limit.
void InvoiceParts::openQuestionnaire()
{
    // A reference to `current`, which stopProcessInvoice() below does not clear.
    const PayTask& task = tasks().current;
    const auto data = make<QENLimitsScreenData>();
    MobileGui::setBackToMainScreen(*data);
    // The chat begins it again afterwards. A gift waits in its popup.
    if (task && task->handleInCustomScreenName.isEmpty())
        data->unfinishedTask = task;
    data->composition = ServiceScreenManager::openComposition();
    // Must come before the stop: a transfer still listed would be marked as abandoned and kept,
    // though the task is to be begun anew.
    forgetLatestTransfer();
    MobileGui::changeMainScreen(Screens::PaymentsQENLimitsScreen, data);
    InvoiceManager::stopProcessInvoice();
    // A popup or a puzzle would cover it.
    if (ServiceScreenManager::hasOpenedDialog)
        ServiceScreenManager::closeView();
    // By now the task is stopped, so the Invoice overlay already counts as closed and is not
    // stopped a second time.
    Overlays::closeAll();
}
