/*
 * Ends answers and questions with the server's consent, and keeps on the phone what the server
 * must still learn about paid ones. An accepted private answer goes on to AcceptedAnswers; another
 * verdict lowers the count at once and restores it on failure. Payments and winners of public
 * questions are written to a store before the server is called, and dropped once settled. Each new
 * connection sends again what is left there, and each login marks those questions as paid.
 */
#include "sys/questionsManager/QuestionClosings.h"

#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/errors/ErrorLocalizer.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/AcceptedAnswers.h"
#include "sys/questionsManager/AnswerInvoices.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/questionsManager/QuestionNews.h"
#include "sys/store/KeptRecords.h"
#include "sys/store/Store.h"
#include "sys/store/retryIfLost.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "type/WSMethodType.h"
#include "utils/Convert.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

#include <QHash>

namespace {
using Chat = std::shared_ptr<ChatVO>;
using Question = QuestionsManager::Question;

const QString accepted = QStringLiteral("accepted");
const QString rejected = QStringLiteral("rejected");
const QString removed = QStringLiteral("removed");

// While an answer is being closed, by question
constinit OfSession<QHash<QString, int>> answersLeft;

// What the server has not heard of the user's paid questions yet: that they are paid, and who has won a public one.
// Otherwise he would pay again.
KeptRecords& untold()
{
    // One record for each question, with up to two facts, such as {"isPaid": true, "winner": uid}.
    // They are settled apart from each other, in either order.
    static auto* records = new KeptRecords(Store::VAR_PAID_QUESTIONS, KeptRecords::End::WhenSettled);
    return *records;
}

constexpr QLatin1String isPaid("isPaid");
constexpr QLatin1String winner("winner");

bool isAboutQuestion(const ChatVO& chat)
{
    return chat.type() == ChatRoomType::QUESTION || !chat.questionID().isEmpty();
}

void alertRefusal(const QString& error)
{
    alertWhenFree({.title = Lang::textError, .text = QuestionClosings::reasonOf(error)});
}

// --- Paid tips ---

void keep(const QString& questionUID, QLatin1String fact, const QJsonValue& value)
{
    // Reads the record first, so that the other fact survives.
    QJsonObject record = untold().value(questionUID);
    record[fact] = value;
    untold().set(questionUID, record);
}

void forget(const QString& questionUID, QLatin1String fact)
{
    QJsonObject record = untold().value(questionUID);
    record.remove(fact);
    // Once isPaid is gone from {"isPaid": true, "winner": uid}, the winner remains; when that goes
    // too, the whole record does, and tellServer no longer meets the question.
    if (record.isEmpty())
        untold().remove(questionUID);
    else
        untold().set(questionUID, record);
}

void confirmPayment(const QString& questionUID)
{
    // Kept before the call, so that the payment is not forgotten if the app ends before the reply.
    keep(questionUID, isPaid, true);
    const auto tellAgain = [=] {
        // By the time of the retry another reply may have settled it.
        if (untold().value(questionUID)[isPaid].toBool())
            confirmPayment(questionUID);
    };
    PHP::question_isPaid(
        [=](const PHPRespond& respond) {
            // A refusal settles the matter as success does, since asking again would not change
            // it. After a network error the fact stays for the next connection.
            if (!retryIfLost(respond, tellAgain) && !respond.isNetworkError())
                forget(questionUID, isPaid);
        },
        questionUID);
}

void tellWinnerAgain(const QString& questionUID);

void onWinnerTold(const QString& questionUID, const PHPRespond& respond, bool isRetry)
{
    // A lost retry is only scheduled again: the record and the question stay as they are.
    if (isRetry && retryIfLost(respond, [=] { tellWinnerAgain(questionUID); }))
        return;
    const bool wasClosedBefore = respond.errorMsg.startsWith(QuestionClosings::CLOSED_BEFORE);
    const bool isDone = !respond.error || (isRetry && wasClosedBefore); // only the reply was lost
    // What the server refuses is tried once more, with the next connection.
    const bool isOver = isDone || (isRetry && !respond.isNetworkError());
    if (isOver)
        forget(questionUID, winner);
    const Question question = QuestionLists::find(questionUID);
    if (question)
        question->busy = false;
    if (isDone) {
        QuestionNews::tell(WSMethodType::QUESTION_CLOSED, questionUID, {}, false);
        return QuestionLists::setClosed(questionUID, "resolved");
    }
    if (question)
        QuestionsManager::S_QUESTION.invoke(question);
    // After a failure the phone can't know how the question stands, so the server's record is
    // fetched.
    QuestionLists::fetch(questionUID);
    if (!isRetry && !wasClosedBefore)
        alertRefusal(respond.errorMsg);
}

void tellWinner(const QString& questionUID, const QString& winnerUID, bool isRetry)
{
    PHP::question_closePublicAnswer([=](const PHPRespond& respond) { onWinnerTold(questionUID, respond, isRetry); },
        accepted, questionUID, winnerUID);
}

void tellWinnerAgain(const QString& questionUID)
{
    // Empty when the winner has been settled meanwhile, or when only the payment was kept.
    if (const QString uid = untold().value(questionUID)[winner].toString(); !uid.isEmpty())
        tellWinner(questionUID, uid, true);
}

void tellServer()
{
    // A copy of the keys, because confirmPayment writes to the records during the loop.
    const QStringList questions = untold().all().keys();
    for (const QString& uid : questions) {
        if (untold().value(uid)[isPaid].toBool())
            confirmPayment(uid);
        tellWinnerAgain(uid);
    }
}

void onConnected() { untold().whenLoaded(&tellServer); }

void onPaidLoaded()
{
    const QStringList questions = untold().all().keys();
    // The server's lists may still show these as unpaid, and the user would be asked for the tips
    // again.
    for (const QString& uid : questions)
        QuestionLists::setPaid(uid);
}

void loadPaid() { untold().whenLoaded(&onPaidLoaded); }

void sayNotSatisfied(const ChatVO& chat, const Question& question)
{
    const QJsonObject verdict {{"title", "Not satisfied"}, {"type", ChatSystemMsgVO::TYPE_RAVLO},
        {"method", ChatSystemMsgVO::METHOD_RAVLO_NOT_SATISFY}};
    ChatManager::sendMessageToOtherChat(
        ChatSystemMsgVO::write(verdict), chat.uid(), chat.chatSecurityKey(), question && question->incognito());
}
}

void QuestionClosings::init()
{
    WS::S_CONNECTED.add(&onConnected);
    Auth::S_AUTHORIZED.add(&loadPaid);
    AcceptedAnswers::init();
}

QString QuestionClosings::reasonOf(const QString& error)
{
    return error == PHP::NETWORK_ERROR ? Lang::noInternetConnection.text() : ErrorLocalizer::serversWords(error);
}

void QuestionClosings::begin(const Question& question)
{
    if (!question)
        return;
    question->setUpdatedAnswersCount(question->answersCount() - 1);
    question->busy = true;
    // Read back after the change: with 3 answers, 2 is what giveUp will look for.
    answersLeft()[question->uid()] = question->answersCount();
}

void QuestionClosings::giveUp(const QString& questionUID, const QString& error)
{
    if (const Question question = QuestionLists::find(questionUID)) {
        // The server may have told the right number meanwhile.
        const int left = answersLeft().take(questionUID);
        // If the count is still the 2 that begin left, it goes back to 3. If it has changed
        // meanwhile, it came from elsewhere, and adding one would count the answer twice. Clearing
        // busy in the same step keeps a second call from adding again.
        if (std::exchange(question->busy, false) && question->answersCount() == left)
            question->setUpdatedAnswersCount(question->answersCount() + 1);
        QuestionsManager::S_QUESTION.invoke(question);
    }
    if (!error.startsWith(CLOSED_BEFORE))
        alertRefusal(error);
    // It may have been closed before, or by this very try.
    QuestionLists::fetch(questionUID);
}

void QuestionsManager::acceptQuestionAnswer(const Chat& chat)
{
    const Question question = chat && chat->type() == ChatRoomType::QUESTION ? KnownChats::questionOf(*chat) : nullptr;
    // While busy, another closing is under way, and a second tap must not start one more.
    if (!question || question->busy)
        return;
    // With tips the answer is accepted only after they were paid.
    if (!question->isPaid())
        onTipsPaid(question->uid());
    AcceptedAnswers::accept(chat, question);
}

void QuestionsManager::closeAnswer(const Chat& chat, const QString& status)
{
    if (!chat || !isAboutQuestion(*chat))
        return;
    const Question question = KnownChats::questionOf(*chat);
    if (status == accepted)
        return AnswerInvoices::accept(chat, question);
    QuestionClosings::begin(question);
    // The uid comes from the chat, since the question itself may be unknown here; begin and
    // sayNotSatisfied accept null as well.
    PHP::question_closeAnswer(
        [=, uid = chat->questionID()](const PHPRespond& respond) {
            if (respond.error)
                return QuestionClosings::giveUp(uid, respond.errorMsg);
            const QJsonObject record = respond.data["question"].toObject();
            if (status == rejected)
                sayNotSatisfied(*chat, question);
            // A rejected answer leaves room for another, and so does any other closing that has
            // not resolved the question.
            if (status == rejected || Convert::toText(record["status"]) != "resolved")
                QuestionNews::tellFreePlace(uid, chat->uid());
            if (const Question changed = QuestionLists::take(record))
                S_QUESTION.invoke(changed);
        },
        status, chat->uid());
}

void QuestionsManager::closePublicAnswer(const Chat& chat, const QString& winnerUID)
{
    const Question question = chat && chat->type() == ChatRoomType::CHANNEL ? KnownChats::questionOf(*chat) : nullptr;
    if (!question || question->busy)
        return;
    if (!question->isPaid())
        onTipsPaid(question->uid());
    question->busy = true;
    // Must be kept before the call: tellWinnerAgain takes the uid from this record if the reply is
    // lost.
    keep(question->uid(), winner, winnerUID);
    tellWinner(question->uid(), winnerUID, false);
}

void QuestionsManager::onTipsPaid(const QString& questionUID)
{
    QuestionLists::setPaid(questionUID);
    confirmPayment(questionUID);
    if (const Question question = QuestionLists::find(questionUID))
        S_QUESTION.invoke(question);
}

void QuestionsManager::close(const QString& uid)
{
    if (ChatNeighbours::tellReward(uid))
        return;
    const Question question = getQuestionByUID(uid);
    // The first call sets the flag and goes on, a second one stops here until a failure clears it.
    // A question not known here is closed by its uid all the same.
    if (question && std::exchange(question->isRemoving, true))
        return;
    PHP::question_close(
        [=](const PHPRespond& respond) {
            if (!respond.error) {
                QuestionLists::setClosed(uid, removed);
                return QuestionNews::tell(WSMethodType::QUESTION_CLOSED, uid, {{"status", removed}}, false);
            }
            if (respond.isUnreachable())
                alertWhenFree({.title = Lang::information, .text = Lang::noInternetConnection});
            else
                alertWhenFree({.title = Lang::textError, .text = ErrorLocalizer::withCode(respond.errorMsg)});
            // Looked up anew, as the lists may have changed while the server was asked.
            if (const Question known = QuestionLists::find(uid)) {
                known->isRemoving = false;
                S_QUESTION.invoke(known);
            }
        },
        uid);
}
