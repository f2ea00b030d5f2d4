/*
 * Sends the payments and follows each by its call id until its end is known.
 * sendPaymentToPayServer() enters a payment in `sent`; from there onTransfer() takes it out with
 * the reply, or onGivenUp() when it is cancelled. One without an answer may move to `unanswered`,
 * where onFound() can still complete it. Success leads through complete(), which marks the puzzle
 * or invoice as paid and then tells the listeners. When the task is stopped its transfers are only
 * flagged as abandoned, and the outcome is then told by a separate alert where needed.
 */
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/payments/InvoiceParts.h"
#include "sys/payments/PaymentKind.h"
#include "sys/payments/SentPayments.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/toastMessage/ToastMessage.h"
#include "type/InvoiceStatus.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"

// The payments of InvoiceManager from the moment they leave. Each goes on when its task has ended, and the user hears
// what became of it.
namespace {
using enum PaymentKind::Success;
using PayTask = std::shared_ptr<PayTaskVO>;

// callWhenSettled() counts this down in steps of `betweenLooks`: 600 / 20 = 30 waits before it
// calls in any case.
constexpr int longestSettling = 600; // frames
constexpr int betweenLooks = 20;

// Holds its own message, because InvoiceParts::message() moves on to the next task while this
// payment may still be under way.
struct SentTransfer {
    PayTask task {};
    PaidMessage message {};
    bool isAbandoned = false; // its task was stopped

    const PaymentKind& kind() const { return PaymentKind::of(*task); }
};

struct InvoiceTransfers {
    QHash<QString, SentTransfer> sent {}; // by call id, until its end
    QHash<QString, SentTransfer> unanswered {}; // they are looked for
    std::vector<PaidMessage> marked {}; // invoices
    QString latest {}; // its call id
    // Kept apart from `sent`: older transfers may still be listed there while this is false.
    bool isMakingTransaction = false; // the latest is on its way
};

constinit OfSession<InvoiceTransfers> transfers;

// The value is stored before the signal, and the signal is sent only when it differs, so repeated
// calls are harmless to listeners.
void setMakingTransaction(bool making)
{
    if (std::exchange(transfers().isMakingTransaction, making) != making)
        InvoiceManager::S_TRANSACTION_STATE_CHANGED.invoke();
}

// The panel or popup that showed the payment has closed.
bool mustTellLate(const SentTransfer& transfer)
{
    // A payment of the kind ToldByBuyer is left to whoever began it, even after its task was
    // stopped.
    return transfer.isAbandoned && transfer.kind().success != ToldByBuyer;
}

void tellLate(const QString& title, const QString& text) { alertWhenFree({.title = title, .text = text}); }

// --- Made ---

// As its text is to be when it is paid.
void addSequel(PayTaskVO& task, const PaidMessage& message)
{
    // Prepares what is to follow the payment and hands it on with the task. Without an invoice
    // there is nothing to prepare.
    if (!message.invoice)
        return;
    const auto paid = ChatMessageInvoiceData::create(*message.invoice);
    // Set on `paid`, not on the message's own invoice, which gets this status in markInvoicePaid()
    // once the payment was made.
    paid->status = InvoiceStatus::ACCEPTED;
    task.sequel.message = {message.chatUID, message.id, paid->toJsonString()};
    const auto chat = ChatManager::getChatByUID(message.chatUID);
    if (chat && !message.invoice->showCancel)
        task.sequel.question = chat->questionID();
}

void mark(const PaidMessage& message)
{
    ChatManager::updateInvoce(
        message.invoice->toJsonString(), {.messageId = message.id, .chatUID = message.chatUID, .untilItLeft = true});
}

// Their sender may have cancelled them before he knew.
void markAgain()
{
    // A message still being changed is left for a later signal, as its difference may be our own
    // update.
    const auto isOutdated
        = [](const PaidMessage& message) { return !ChatManager::isChanging(message.id) && message.hasChanged(); };
    auto& marked = transfers().marked;
    const auto outdated = std::ranges::find_if(marked, isOutdated);
    if (outdated == marked.end())
        return;
    const PaidMessage message = *outdated;
    // Removed before mark(), so that signals from the update can't find it again and loop. Each
    // invoice is therefore marked a second time at most once.
    marked.erase(outdated);
    mark(message);
}

// Does nothing for payments without an invoice, so complete() can call it for every kind.
void markInvoicePaid(const SentTransfer& transfer)
{
    const PaidMessage& message = transfer.message;
    if (!message.invoice)
        return;
    message.invoice->status = InvoiceStatus::ACCEPTED;
    const auto chat = ChatManager::getChatByUID(message.chatUID);
    if (chat && !chat->questionID().isEmpty() && !message.invoice->showCancel)
        QuestionsManager::onTipsPaid(chat->questionID());
    mark(message);
    // Remembered with the new status, so that markAgain() can notice when the chat shows something
    // else.
    transfers().marked.push_back(message);
    ChatManager::S_MESSAGE_UPDATED.add(&markAgain);
    ChatManager::S_MESSAGES.add(&markAgain);
    // Without a connection the new text comes late, and until then it must not be offered again.
    if (const auto& shown = transfer.task->messageVO; !shown->isDisposed())
        ChatManager::S_MESSAGE_UPDATED.invoke(shown);
}

// Shared by a direct reply and a payment found later. Puzzle and invoice are marked before
// S_PAY_TASK_COMPLETED, so its listeners already find them paid.
void complete(const SentTransfer& transfer)
{
    if (transfer.message.puzzle)
        transfer.message.puzzle->isPaid = true;
    markInvoicePaid(transfer);
    InvoiceManager::S_PAY_TASK_COMPLETED.invoke(transfer.task);
    if (transfer.kind().success == ToldByBuyer && PayManager::hasSession()) // the core does it after all others
        PayManager::callGetAccountInfo();
}

// Its panel would offer it again.
void endPaidTask(const PayTask& task)
{
    // The pointers are compared because another task may have begun meanwhile and must not be
    // stopped. Tasks that stay without a password keep their popup open.
    if (InvoiceManager::isProcessingInvoice() && InvoiceManager::getCurrentInvoiceData() == task
        && !InvoiceParts::staysWithoutPassword())
        InvoiceManager::stopProcessInvoice();
}

void onMade(const SentTransfer& transfer)
{
    // With EndsWithNotice the alert itself ends the task, so endPaidTask() is skipped below;
    // calling it would close the panel before the notice is read.
    const bool endsWithNotice = transfer.kind().success == EndsWithNotice;
    if (endsWithNotice && transfer.isAbandoned)
        tellLate(Lang::moneyTransferedTitle, Lang::invoicePaidText);
    else if (endsWithNotice)
        InvoiceParts::tellOutcome(Lang::moneyTransferedTitle, Lang::invoicePaidText, true);
    else if (mustTellLate(transfer) && transfer.kind().staysWithoutPassword) // a puzzle opens, and says it all
        tellLate(
            Lang::moneyTransferedTitle, Convert::numberText(transfer.task->amount) + ' ' + transfer.task->currency);
    complete(transfer);
    if (!endsWithNotice)
        endPaidTask(transfer.task);
}

// --- Replies ---

void onNotMade(const SentTransfer& transfer, const PayRespond& respond)
{
    // An abandoned transfer is told by its own alert. For a running task a missing answer ends it,
    // while a plain error leaves it open for another try.
    const bool isUnknown = respond.hasNoAnswer && !transfer.kind().isLookedForByBuyer;
    if (mustTellLate(transfer))
        tellLate(respond.hasNoAnswer ? Lang::pendingPayment : Lang::textError, respond.errorMsg);
    else if (isUnknown)
        InvoiceParts::tellOutcome(Lang::pendingPayment, respond.errorMsg, true); // another tap could pay twice
    else if (!transfer.isAbandoned)
        InvoiceParts::tellOutcome(InvoiceParts::errorTitle(), respond.errorMsg, false);
}

void onTransfer(const PayRespond& respond)
{
    const QString callID = respond.callID();
    // The empty id is excluded because `latest` is empty after a stop, and the two would otherwise
    // match.
    const bool isLatest = !callID.isEmpty() && callID == transfers().latest;
    if (isLatest)
        setMakingTransaction(false);
    // Popups may end their task by that.
    InvoiceManager::S_TRANSFER_RESPOND.invoke(respond);
    if (respond.hasTrialVersionError()) {
        if (isLatest)
            InvoiceParts::openQuestionnaire();
        return;
    }
    // A refused payment stays in `sent`, as it can leave again after the password; onSentAgain()
    // then announces it anew.
    if (respond.isRefusal() || !transfers().sent.contains(callID))
        return;
    // Taken out at once, so a second reply with the same id finds nothing and the payment is not
    // completed twice.
    const SentTransfer transfer = transfers().sent.take(callID);
    if (respond.hasNoAnswer && !transfer.kind().isLookedForByBuyer)
        transfers().unanswered.insert(callID, transfer);
    if (respond.error)
        onNotMade(transfer, respond);
    else
        onMade(transfer);
}

void onGivenUp(const QString& callID)
{
    const auto given = transfers().sent.constFind(callID);
    if (given == transfers().sent.constEnd())
        return;
    // Read before the erase, which makes the iterator invalid.
    const bool tellsLate = mustTellLate(*given);
    transfers().sent.erase(given);
    if (tellsLate)
        tellLate(Lang::information, Lang::youCancelledPayment);
    if (callID != transfers().latest)
        return;
    setMakingTransaction(false);
    // Only a popup that stays open needs to hear this. When the give-up comes from a stop, no task
    // is running any more and the signal is not sent.
    if (InvoiceManager::isProcessingInvoice() && InvoiceParts::staysWithoutPassword())
        InvoiceManager::S_ERROR_PROCESS_INVOICE.invoke();
}

// --- Sending ---

// True when it must not leave: the user is told, or sees it.
bool holdBack(PayTaskVO& task, const PaidMessage& message)
{
    // The checks go from the request itself to its message and then to other payments. The last
    // compares subjects, so one message can't be paid by two transfers at once.
    const QJsonObject& request = task.generateRequestObject();
    if (request["to"].toString().isEmpty())
        ToastMessage::display(Lang::somethingWentWrong);
    else if (message.hasChanged())
        InvoiceManager::stopProcessInvoice();
    else if (SentPayments::isUnderWay(task.subject))
        SentPayments::tellUnderWay(task.subject);
    else
        return false;
    return true;
}

void announceTransfer(const QString& callID)
{
    InvoiceManager::S_START_TRANSFER.invoke();
    transfers().latest = callID;
    setMakingTransaction(true);
}

void onSentAgain(const QString& callID)
{
    // Payments that did not come from here, or have ended, are ignored.
    if (transfers().sent.contains(callID))
        announceTransfer(callID);
}

void callWhenSettled(const Answer<>& call, int framesLeft)
{
    // Settled means that no transfer is listed and no message awaits its receipt. Otherwise it
    // looks again after 20 frames, until the count reaches zero.
    const bool isSettled = transfers().sent.isEmpty() && !MessagesController::awaitsReceipt();
    if (isSettled || framesLeft <= 0)
        call();
    else
        Delayed::answer(betweenLooks, [call, framesLeft] { callWhenSettled(call, framesLeft - betweenLooks); });
}
}

// Registers the payment completely before sending it, since the reply may come within the call. If
// nothing could be sent, the entries are taken back.
bool InvoiceManager::sendPaymentToPayServer(const std::shared_ptr<PayTaskVO>& task, const QString& callID)
{
    if (!task)
        return false;
    const PaidMessage message = task->messageVO ? InvoiceParts::message() : PaidMessage();
    // A subject that the task brings along is kept; otherwise it is made from the message, such as
    // "message 77" for id 77.
    if (task->subject.isEmpty())
        task->subject = InvoiceParts::subjectOf(message.id);
    if (holdBack(*task, message))
        return false;
    PayManager::S_GIVEN_UP.add(&onGivenUp);
    PayManager::S_SENT_AGAIN.add(&onSentAgain);
    announceTransfer(callID);
    transfers().sent.insert(callID, {task, message});
    // Must come before announce(), which is given the sequel.
    addSequel(*task, message);
    task->callID = callID;
    const PaymentKind& kind = PaymentKind::of(*task);
    SentPayments::announce(callID, {task->subject, task->sequel, kind.isLookedForByBuyer});
    kind.answered->add(&onTransfer);
    if (kind.send(task->generateRequestObject(), callID))
        return true;
    SentPayments::withdraw(callID);
    transfers().sent.remove(callID);
    setMakingTransaction(false);
    return false;
}

bool InvoiceManager::isMakingTransaction() { return transfers().isMakingTransaction; }

bool InvoiceManager::mayWait(const QString& callID)
{
    // An id that is not listed yields a default entry, which is not abandoned, so the running task
    // alone decides.
    return isProcessingInvoice() && !transfers().sent.value(callID).isAbandoned;
}

void InvoiceManager::lookOnceMore(const QString& callID, const Answer<bool>& isWanted)
{
    const auto transfer = transfers().sent.constFind(callID);
    // Nothing is known here that could have changed, so the payment is still wanted.
    if (transfer == transfers().sent.constEnd())
        return isWanted(true);
    // Its panel may be closed meanwhile.
    const Answer<bool> onLook = inThisSession([=](bool wanted) { isWanted(wanted && mayWait(callID)); });
    // A task with its own check uses that instead of the message.
    if (transfer->task->lastLook)
        return transfer->task->lastLook(onLook);
    transfer->message.askWhetherChanged(inThisSession([=](std::optional<bool> hasChanged) {
        // Noted before onLook(), whose answer may make the caller give the payment up and so
        // change what mayWait() says.
        const bool isStopped = !mayWait(callID);
        // There are three results: false means unchanged, true changed, and an empty one that no
        // answer came. An empty optional does not equal false, so without an answer the payment is
        // not wanted.
        onLook(hasChanged == false);
        if (hasChanged == false || isStopped)
            return;
        stopProcessInvoice(); // of what has changed, the chat shows why
        if (!hasChanged)
            alertWhenFree({.title = Lang::textError, .text = Lang::TEXT_SERVER_CANNT_RESPOND});
    }));
}

// Taking it out makes a second find return false, so nothing is completed twice.
bool InvoiceManager::onFound(const QString& callID)
{
    if (!transfers().unanswered.contains(callID))
        return false;
    const SentTransfer transfer = transfers().unanswered.take(callID);
    complete(transfer);
    endPaidTask(transfer.task);
    return true;
}

void InvoiceManager::whenSettled(const Answer<>& call)
{
    callWhenSettled(inThisSession([call] { call(); }), longestSettling);
}

// --- For InvoiceManager.cpp ---

void InvoiceParts::forgetLatestTransfer() { transfers().sent.remove(transfers().latest); }

void InvoiceParts::abandonTransfers()
{
    // What waits for the password goes with its task. What is on its way goes on.
    const QStringList callIDs = transfers().sent.keys();
    // Goes over a copy of the keys, because giving up a call can lead to onGivenUp(), which erases
    // from `sent`. The flag is set only afterwards, so what is given up here brings no late alert.
    for (const QString& callID : callIDs)
        PayManager::giveUp(callID);
    for (SentTransfer& transfer : transfers().sent)
        transfer.isAbandoned = true;
    // With no latest id, a later reply neither opens the questionnaire nor touches the state of a
    // newer payment.
    transfers().latest.clear();
    // Set without S_TRANSACTION_STATE_CHANGED; stopProcessInvoice() sends S_STOP_PROCESS_INVOICE
    // right after this.
    transfers().isMakingTransaction = false;
}

// Who has left the payments still hears what became of his money, and the invoice that it has paid is not offered
// again.
void InvoiceParts::forgetTransfers() { transfers() = {.sent = std::exchange(transfers().sent, {})}; }
