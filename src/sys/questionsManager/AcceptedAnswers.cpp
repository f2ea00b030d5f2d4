/*
 * Carries the acceptance of an answer through lost replies and restarts. accept() stores a record
 * and asks the server to close the answer; once that is done, finish() replaces the record by
 * notices for the chats, and each notice leaves it when its message is settled. So a record
 * without notices is still being accepted, and one with notices only has chats left to tell. On
 * every connection goOn() takes up all records at the point they have reached. The state of the
 * session merely guards against double requests and remembers notices that may be refused.
 */
#include "sys/questionsManager/AcceptedAnswers.h"

#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/OpenAnswers.h"
#include "sys/questionsManager/QuestionClosings.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/questionsManager/QuestionNews.h"
#include "sys/store/KeptRecords.h"
#include "sys/store/Store.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/WSMethodType.h"
#include "utils/Convert.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

#include <QHash>
#include <QRegularExpression>
#include <QSet>

namespace {
using Question = QuestionsManager::Question;

constexpr double secondsUntilNextTry = 10;

struct AcceptedState {
    QSet<QString> asked {}; // the server's reply is on its way
    QSet<QString> payers {};
    QHash<qint64, std::pair<bool, QJsonObject>> told {}; // in secret or not, by their mid
};

constinit OfSession<AcceptedState> state;

// By question: the answer's chat, until the server has accepted it; then the notices that the chats have not got yet.
KeptRecords& records()
{
    static auto* records = new KeptRecords("acceptedAnswers", KeptRecords::End::WhenSettled);
    return *records;
}

// --- Who pays himself ---

void loadPayers()
{
    // Adds to the set and doesn't replace it, so a payer noted before the store has answered is
    // kept.
    Store::load(Store::VAR_PAYING_UIDS, inThisSession([](const QJsonValue& stored) {
        const QJsonArray uids = stored.toArray();
        for (const QJsonValue& uid : uids)
            state().payers.insert(Convert::toText(uid));
    }));
}

void addPayer(const QString& uid)
{
    // Spares the store a write when nothing changes, as the whole list is saved each time.
    if (uid.isEmpty() || state().payers.contains(uid))
        return;
    state().payers.insert(uid);
    Store::save(Store::VAR_PAYING_UIDS, QJsonArray::fromStringList(state().payers.values()));
}

// --- What the chats are told ---

QJsonObject notice(const char* title, const char* method, const QJsonValue& chatUID, const QJsonValue& key)
{
    const QJsonObject verdict {{"title", title}, {"type", ChatSystemMsgVO::TYPE_RAVLO}, {"method", method}};
    // The mid is made once and stored with the notice. A repeat after a reconnection therefore
    // carries the same one, and onSettled() can find the notice by it.
    return {{"chatUID", Convert::toText(chatUID)}, {"securityKey", Convert::toText(key)},
        {"text", ChatSystemMsgVO::write(verdict)}, {"mid", WSClient::newMid()}};
}

// The mid is passed apart from the notice, since a refused notice is sent again with 0 instead of
// its own.
void send(const QJsonObject& notice, bool isSecret, qint64 mid)
{
    ChatManager::sendMessageToOtherChat(
        notice["text"].toString(), notice["chatUID"].toString(), notice["securityKey"].toString(), isSecret, mid);
}

void tellChats(const QString& questionUID)
{
    const QJsonObject record = records().value(questionUID);
    const bool isSecret = record["secret"].toBool();
    for (const QJsonValue& each : record["notices"].toArray()) {
        const qint64 mid = each["mid"].toInteger();
        // Noted before sending, so that a refusal finds the notice whenever it comes.
        state().told[mid] = {isSecret, each.toObject()};
        send(each.toObject(), isSecret, mid);
    }
}

// The question is closed by then. To some servers a mid marks a typed text, which comes too late.
void onRefused(const MessageData& message)
{
    // take() also removes the entry, so a notice is sent again once at most for each entry. A mid
    // of some other message gives an empty notice, and nothing happens.
    if (const auto notice = state().told.take(message.mid); !notice.second.isEmpty())
        send(notice.second, notice.first, 0);
}

void onSettled(qint64 mid)
{
    // The mid doesn't say which question it belongs to, so all records are searched. The loop runs
    // over a copy, as records are changed and removed on the way.
    const QJsonObject all = records().all();
    for (auto each = all.begin(); each != all.end(); ++each) {
        QJsonObject record = each.value().toObject();
        QJsonArray notices = record["notices"].toArray();
        const auto told
            = std::ranges::find_if(notices, [=](const QJsonValue& notice) { return notice["mid"].toInteger() == mid; });
        if (told == notices.end())
            continue;
        notices.erase(told);
        record["notices"] = notices;
        // With notices 5 and 6, settling 5 stores the record with 6 alone, and settling 6 removes
        // it, which ends the whole matter.
        if (notices.isEmpty())
            records().remove(each.key());
        else
            records().set(each.key(), record);
    }
}

// --- The server's part ---

// Any other error comes from the way to the server, which may have done it all the same.
bool isRefusal(const QString& error)
{
    // Five characters and two digits at the start make a server's code: "abcde12 words" is a
    // refusal, "abc" is not.
    static const QRegularExpression code("^.{5}\\d\\d");
    return code.match(error).hasMatch();
}

// Moves a record on from accepting to telling. The new one keeps the secrecy and the notices but
// not the chat, so isAccepting() turns false and goOn() won't ask the server again.
void finish(const QString& questionUID, const QJsonArray& answers, bool isBankPayer)
{
    const QJsonObject record = records().value(questionUID);
    const QString chatUID = record["chatUID"].toString();
    QJsonArray notices;
    // With chats A, B and C and B accepted, A and C are told that the question has got its answer,
    // and B, last, that its own was accepted.
    for (const QJsonValue& other : answers)
        if (Convert::toText(other["chatUID"]) != chatUID)
            notices.append(
                notice("Got answer", ChatSystemMsgVO::METHOD_RAVLO_GOT_ANSWER, other["chatUID"], other["securityKey"]));
    notices.append(notice("Satisfied",
        isBankPayer ? ChatSystemMsgVO::METHOD_RAVLO_SATISFY : ChatSystemMsgVO::METHOD_RAVLO_SATISFY_USER, chatUID,
        record["securityKey"]));
    addPayer(record["ownerUID"].toString());
    // Nobody is told before the store has it, or the next run would tell him again.
    records().set(questionUID, {{"secret", record["secret"]}, {"notices", notices}},
        inThisSession([=] { tellChats(questionUID); }));
    QuestionNews::tell(WSMethodType::QUESTION_CLOSED, questionUID, {}, false);
    QuestionLists::setPaid(questionUID);
}

void giveUp(const QString& questionUID, const QString& error)
{
    // Read before the removal, as the tips and the chat are needed afterwards. With the record
    // gone, accept() works for this question again.
    const QJsonObject record = records().value(questionUID);
    records().remove(questionUID);
    QuestionClosings::giveUp(questionUID, error);
    // He has got his reward, and the user would wonder why nothing has come of it.
    if (record["hasTips"].toBool() && error.startsWith(QuestionClosings::CLOSED_BEFORE))
        OpenAnswers::end(record["chatUID"].toString());
}

void goOn();

// Should the connection be down by then, goOn() does nothing and the next connection takes over.
void tryAgainSoon() { Delayed::seconds(secondsUntilNextTry, &goOn); }

// The reply that named the other chats was lost.
void findAnswers(const QString& questionUID)
{
    PHP::question_answers(
        [=](const PHPRespond& respond) {
            // Still marked as asked until now, because onReply() comes here before it clears the
            // mark; meanwhile nobody sends the request again.
            state().asked.remove(questionUID);
            if (respond.error)
                return tryAgainSoon();
            const QJsonObject record = records().value(questionUID);
            QJsonArray chats;
            bool isAmongThem = false; // who has left meanwhile was not accepted
            for (const QJsonValue& answer : Convert::toList(respond.data["answers"])) {
                // Renames uid to chatUID, so that finish() can read this list like the one in the
                // closing reply.
                chats.append(QJsonObject {{"chatUID", answer["uid"]}, {"securityKey", answer["securityKey"]}});
                isAmongThem = isAmongThem || Convert::toText(answer["uid"]) == record["chatUID"].toString();
            }
            if (!isAmongThem)
                return giveUp(questionUID, QuestionClosings::CLOSED_BEFORE);
            // This reply doesn't say who paid, so a question without tips is taken as paid by the
            // bank.
            finish(questionUID, chats, !record["hasTips"].toBool());
            QuestionLists::setClosed(questionUID, "resolved");
        },
        questionUID, "");
}

void onReply(const QString& questionUID, const PHPRespond& respond, bool isRetry, const Answer<bool>& then)
{
    QuestionsManager::S_QUESTION_CLOSED.invoke(questionUID);
    // On a first try the same error is a true refusal and falls through to giveUp(). On a repeat
    // it most likely comes from the user's own earlier request, whose reply was lost, and the list
    // of answers decides.
    if (respond.errorMsg.startsWith(QuestionClosings::CLOSED_BEFORE) && isRetry)
        return findAnswers(questionUID); // the first try had worked
    state().asked.remove(questionUID);
    // After a refusal the record goes. After any other error it stays, and the next try is marked
    // as a repeat, because the server may have done its part already.
    if (respond.error)
        return isRefusal(respond.errorMsg) ? giveUp(questionUID, respond.errorMsg) : tryAgainSoon();
    const bool isBankPayer = Convert::truthy(respond.data["isBankPayer"]);
    finish(questionUID, Convert::toList(respond.data["chats"]), isBankPayer);
    if (const Question question = QuestionLists::take(respond.data["question"].toObject()))
        QuestionsManager::S_QUESTION.invoke(question);
    then(isBankPayer);
}

// The timer and a new connection may both lead here, and the mark in asked lets one request
// through at a time. Repeats from goOn() bring no callback, so accept()'s caller hears of success
// on the first try alone.
void send(const QString& questionUID, bool isRetry, const Answer<bool>& then = {})
{
    if (state().asked.contains(questionUID))
        return;
    state().asked.insert(questionUID);
    PHP::question_closeAnswer([=](const PHPRespond& respond) { onReply(questionUID, respond, isRetry, then); },
        "accepted", records().value(questionUID)["chatUID"].toString());
}

void goOn()
{
    if (!WS::connected())
        return;
    // The keys are taken beforehand, since records may change while the loop runs.
    const QStringList questions = records().all().keys();
    for (const QString& uid : questions)
        if (QuestionsManager::isAccepting(uid))
            send(uid, true);
        else
            tellChats(uid);
}

// The connection may come before the store has been read, and goOn() would then find no records.
void onConnected() { records().whenLoaded(&goOn); }

void onAuthorized()
{
    loadPayers();
    records().whenLoaded({});
}
}

void AcceptedAnswers::init()
{
    WS::S_CONNECTED.add(&onConnected);
    MessagesController::S_SETTLED.add(&onSettled);
    WSClient::S_REMOVE_MESSAGE.add(&onRefused);
    Auth::S_AUTHORIZED.add(&onAuthorized);
}

void AcceptedAnswers::accept(const std::shared_ptr<ChatVO>& chat, const Question& question, const Answer<bool>& then)
{
    const QString uid = chat->questionID();
    // All that later steps need is copied now, as a later run has neither the chat nor the
    // question at hand. Without a question, secrecy and tips count as false.
    const QJsonObject record {{"chatUID", chat->uid()}, {"securityKey", chat->chatSecurityKey()},
        {"ownerUID", chat->ownerUID()}, {"secret", question && question->incognito()},
        {"hasTips", question && question->hasTips()}};
    records().whenLoaded(inThisSession([=] {
        // Checked once the records are loaded, so an acceptance left over from an earlier run also
        // blocks a second one.
        if (records().contains(uid))
            return;
        QuestionClosings::begin(question);
        // The request waits for the store. Sent earlier, it could succeed just before the app
        // ends, and the next run would not know that the chats are still to be told.
        records().set(uid, record, inThisSession([=] { send(uid, false, then); }));
        if (question)
            QuestionsManager::S_QUESTION.invoke(question);
    }));
}

bool QuestionsManager::isAccepting(const QString& questionUID)
{
    // Both parts are needed: a record with notices is past the server's part, and a missing one
    // was never begun, given up or finished.
    return records().contains(questionUID) && !records().value(questionUID).contains("notices");
}

bool QuestionsManager::isPaying(const QString& userUID) { return state().payers.contains(userUID); }
