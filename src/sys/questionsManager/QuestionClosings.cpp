#include "sys/questionsManager/QuestionClosings.h"

#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/AcceptedAnswers.h"
#include "sys/questionsManager/AnswerInvoices.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/questionsManager/QuestionNews.h"
#include "sys/store/Store.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "type/WSMethodType.h"
#include "utils/Convert.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

#include <QSet>

namespace {
using Chat = std::shared_ptr<ChatVO>;
using Question = QuestionsManager::Question;

const QString accepted = QStringLiteral("accepted");
const QString rejected = QStringLiteral("rejected");
const QString removed = QStringLiteral("removed");

struct ClosingsState {
    // Paid questions of which the server has not heard yet, also after a restart: nobody pays twice.
    QSet<QString> unconfirmed {};
    QHash<QString, QString> winners {}; // of public ones
    QHash<QString, int> answersLeft {}; // of a question whose answer is being closed
};

constinit OfSession<ClosingsState> state;

bool isAboutQuestion(const ChatVO& chat)
{
    return chat.type() == ChatRoomType::QUESTION || !chat.questionID().isEmpty();
}

void tellFailure(const QString& error)
{
    alertWhenFree({.title = Lang::textError, .text = QuestionClosings::reasonOf(error)});
}

// --- Paid tips ---

void savePaid()
{
    QJsonObject winners;
    for (auto each = state().winners.cbegin(); each != state().winners.cend(); ++each)
        winners[each.key()] = each.value();
    Store::save(Store::VAR_PAID_QUESTIONS,
        QJsonObject {{"unconfirmed", QJsonArray::fromStringList(state().unconfirmed.values())}, {"winners", winners}});
}

void confirmPayment(const QString& questionUID)
{
    state().unconfirmed.insert(questionUID);
    savePaid();
    PHP::question_isPaid(
        [=](const PHPRespond& respond) {
            if (respond.isNetworkError())
                return;
            state().unconfirmed.remove(questionUID);
            savePaid();
        },
        questionUID);
}

void onWinnerTold(const QString& questionUID, const PHPRespond& respond, bool isRetry)
{
    const bool wasClosedBefore = respond.errorMsg.startsWith(QuestionClosings::CLOSED_BEFORE);
    const bool isDone = !respond.error || (isRetry && wasClosedBefore); // only the reply was lost
    // What the server refuses is tried once more, with the next connection.
    const bool isOver = isDone || (isRetry && !respond.isNetworkError());
    if (isOver && state().winners.remove(questionUID) > 0)
        savePaid();
    const Question question = QuestionLists::find(questionUID);
    if (question)
        question->busy = false;
    if (isDone) {
        QuestionNews::tell(WSMethodType::QUESTION_CLOSED, questionUID, {}, false);
        return QuestionLists::setClosed(questionUID, "resolved");
    }
    if (question)
        QuestionsManager::S_QUESTION.invoke(question);
    QuestionLists::fetch(questionUID);
    if (!isRetry && !wasClosedBefore)
        tellFailure(respond.errorMsg);
}

void tellWinner(const QString& questionUID, const QString& winnerUID, bool isRetry)
{
    PHP::question_closePublicAnswer([=](const PHPRespond& respond) { onWinnerTold(questionUID, respond, isRetry); },
        accepted, questionUID, winnerUID);
}

void onConnected()
{
    const auto unconfirmed = state().unconfirmed;
    for (const QString& uid : unconfirmed)
        confirmPayment(uid);
    const auto winners = state().winners;
    for (auto each = winners.cbegin(); each != winners.cend(); ++each)
        tellWinner(each.key(), each.value(), true);
}

void loadPaid()
{
    Store::load(Store::VAR_PAID_QUESTIONS, inThisSession([](const QJsonValue& stored) {
        const QJsonArray uids = stored["unconfirmed"].toArray();
        for (const QJsonValue& uid : uids) {
            state().unconfirmed.insert(uid.toString());
            QuestionLists::setPaid(uid.toString());
        }
        const QJsonObject winners = stored["winners"].toObject();
        for (auto each = winners.begin(); each != winners.end(); ++each) {
            state().winners[each.key()] = each.value().toString();
            QuestionLists::setPaid(each.key());
        }
        if (WS::connected())
            onConnected();
    }));
}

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
    return error == PHP::NETWORK_ERROR ? Lang::noInternetConnection : error.mid(8);
}

void QuestionClosings::begin(const Question& question)
{
    if (!question)
        return;
    question->setUpdatedAnswersCount(question->answersCount() - 1);
    question->busy = true;
    state().answersLeft[question->uid()] = question->answersCount();
}

void QuestionClosings::giveUp(const QString& questionUID, const QString& error)
{
    if (const Question question = QuestionLists::find(questionUID)) {
        // The server may have told the right number meanwhile.
        const int left = state().answersLeft.take(questionUID);
        if (std::exchange(question->busy, false) && question->answersCount() == left)
            question->setUpdatedAnswersCount(question->answersCount() + 1);
        QuestionsManager::S_QUESTION.invoke(question);
    }
    if (!error.startsWith(CLOSED_BEFORE))
        tellFailure(error);
    // It may have been closed before, or by this very try.
    QuestionLists::fetch(questionUID);
}

void QuestionsManager::acceptQuestionAnswer(const Chat& chat)
{
    const Question question = chat && chat->type() == ChatRoomType::QUESTION ? KnownChats::questionOf(*chat) : nullptr;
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
    PHP::question_closeAnswer(
        [=, uid = chat->questionID()](const PHPRespond& respond) {
            if (respond.error)
                return QuestionClosings::giveUp(uid, respond.errorMsg);
            const QJsonObject record = respond.data["question"].toObject();
            if (status == rejected)
                sayNotSatisfied(*chat, question);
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
    state().winners[question->uid()] = winnerUID;
    savePaid();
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
    const Question question = getQuestionByUID(uid);
    if (question && std::exchange(question->isRemoving, true))
        return;
    PHP::question_close(
        [=](const PHPRespond& respond) {
            if (!respond.error) {
                QuestionLists::setClosed(uid, removed);
                return QuestionNews::tell(WSMethodType::QUESTION_CLOSED, uid, {{"status", removed}}, false);
            }
            if (respond.isNetworkError())
                DialogManager::alert({.title = Lang::information, .text = Lang::noInternetConnection});
            else
                DialogManager::alert({.title = Lang::textError, .text = Lang::serverError + respond.errorMsg});
            if (const Question known = QuestionLists::find(uid)) {
                known->isRemoving = false;
                S_QUESTION.invoke(known);
            }
        },
        uid);
}
