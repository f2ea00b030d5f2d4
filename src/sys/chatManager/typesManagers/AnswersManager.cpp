/*
 * Keeps the chats about questions in one set per session, filled from the store, from the server's
 * replies and by the chat engine, which calls in through ChatNeighbours::answers. Looking at the
 * list makes FreshRequest run load: the first time it reads the store and then asks the server
 * with the stored hash. Changes are told by S_ANSWERS, on which the list is to be read again. Each
 * request takes a SinceAsked before it starts, so that its reply can tell older chats from those
 * that joined meanwhile. The answers to a single question share the set, but have a store entry
 * and signals of their own.
 */
#include "sys/chatManager/typesManagers/AnswersManager.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/SyncedChats.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/OpenAnswers.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/store/FreshRequest.h"
#include "sys/store/PublishedList.h"
#include "sys/store/Store.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "utils/Convert.h"
#include "utils/findFirst.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/screen/ChatScreenData.h"

#include <QSet>

#include <algorithm>

namespace {
using Chat = AnswersManager::Chat;
using Question = std::shared_ptr<QuestionVO>;

const QString notAnswers = QStringLiteral("private,group,public,company");

void load(const FreshRequest::Answered& answered);

struct AnswersState {
    SyncedChats chats {};
    FreshRequest request {&load};
    // Set by a reply without error, even one without data, so that hasList also says yes to an
    // empty list.
    bool isKnown = false; // the server has told it once
    // Set before the store has answered, so that a second load does not read it again.
    bool isRestored = false; // what this phone holds of it
    // Uids that getAllAnswers held back. A message in one of them makes onMessage tell the list,
    // as the chat may belong there now.
    QSet<QString> leftOut {}; // when the list was last looked at
};

constinit OfSession<AnswersState> state;

// The caller gets a vector of its own, so a loop over it stays valid when its body changes the
// set.
std::vector<Chat> all() { return state().chats.all(); }

// Who only looks at a question opens a chat, too. It may hold an answer that he has begun to write.
bool isSilent(const ChatVO& chat) { return !chat.hasAnswer() && !chat.messageVO(); }

// Only the user's own answers, and those that he got.
bool isListed(const Chat& chat)
{
    // Only a channel can be somebody else's here. While its question is not known the chat is not
    // taken for one, and stays listed unless it is silent.
    const Question question = chat->type() == ChatRoomType::CHANNEL ? KnownChats::questionOf(*chat) : nullptr;
    const bool isOthers = question && !question->isMine() && !question->isAnsweredByMe();
    return !isOthers && !isSilent(*chat);
}

// --- The list ---

// The chat of a public question is called after who asks, whom only the question names.
void findAskers()
{
    // Runs after each good reply, but chats that have their question already are passed over.
    for (const Chat& chat : all())
        if (chat->isPublicQuestion() && !chat->getQuestion())
            ChatNeighbours::questions.ask(chat->questionID(), inThisSession([chat](const Question& question) {
                // The question may come late, when the chat is already disposed; the list is told
                // only if setQuestion returns true.
                if (question && !chat->isDisposed() && chat->setQuestion(question))
                    AnswersManager::S_ANSWERS.invoke();
            }));
}

// Takes the server's page into the set, ends what the page lacks and stores the reply for the next
// start.
void merge(QJsonObject data, const SinceAsked& since)
{
    // If "latest" is present but not sound, its absent chats are not ended, and the stored reply
    // loses its hash, so that the next start does not ask on the strength of a broken list.
    const QJsonArray page = Convert::toList(data["latest"]);
    for (const QJsonValue& record : page)
        state().chats.take(record.toObject(), since);
    // Without a list there are none left.
    if (Convert::isPresent(data["latest"]) && !PublishedList::isSound(data["latest"]))
        data.remove("hash");
    else
        // Some servers do not name the chats of public questions, which are channels.
        state().chats.endMissing(page, since, [&](const ChatVO& chat) {
            // True spares a chat that the page lacks: a channel, a silent one, or one that
            // isBeyond places outside the page.
            return chat.type() == ChatRoomType::CHANNEL || isSilent(chat) || SyncedChats::isBeyond(page, chat);
        });
    state().chats.sort();
    // Removing the entry takes the hash with it, so the next start asks without one.
    if (page.isEmpty())
        Store::remove(Store::VAR_ANSWERS);
    else
        Store::save(Store::VAR_ANSWERS, data);
}

void onLatest(const PHPRespond& respond, const SinceAsked& since, const FreshRequest::Answered& answered)
{
    // When answered tests false the reply is dropped whole: nothing is merged, stored or told.
    if (!answered)
        return;
    // The request learns of its end first, also after an error, so that whoever reads the list on
    // S_ANSWERS does not find it still running.
    answered(FreshRequest::endOf(respond));
    if (respond.error)
        return;
    state().isKnown = true;
    // Without data nothing has changed.
    if (respond.data.isObject())
        merge(respond.data.toObject(), since);
    // Told even when nothing has changed, because getAnswers may have left its caller waiting for
    // this.
    AnswersManager::S_ANSWERS.invoke();
    findAskers();
}

void askServer(const FreshRequest::Answered& answered, const QString& hash = {})
{
    // The capture takes SinceAsked before the request goes out; taken in the reply, it would miss
    // the chats that joined while it ran.
    const auto onReply = [=, since = SinceAsked()](const PHPRespond& respond) { onLatest(respond, since, answered); };
    PHP::chat_getLatest(onReply, hash, notAnswers);
}

void takeStored(const QJsonValue& stored, const SinceAsked& since)
{
    // These records go through restore, not take, as they may be older than what the set already
    // holds.
    const QJsonArray latest = Convert::toList(stored["latest"]);
    for (const QJsonValue& record : latest)
        state().chats.restore(record.toObject(), since);
}

void onStored(const QJsonValue& stored, bool error, const SinceAsked& since, const FreshRequest::Answered& answered)
{
    // Without stored chats no hash is sent, so the reply cannot rest on data that this phone
    // lacks.
    if (error || Convert::toList(stored["latest"]).isEmpty())
        return askServer(answered);
    takeStored(stored, since);
    // The stored chats can be shown at once, while the server is still being asked.
    AnswersManager::S_ANSWERS.invoke();
    if (answered)
        askServer(answered, Convert::asText(stored["hash"]));
}

// The first call of a session asks the server with the stored hash, later ones without a hash.
void load(const FreshRequest::Answered& answered)
{
    // One of them may have been opened before the list.
    if (std::exchange(state().isRestored, true))
        return askServer(answered);
    Store::load(Store::VAR_ANSWERS, inThisSession([=, since = SinceAsked()](const QJsonValue& stored, bool error) {
        onStored(stored, error, since, answered);
    }));
}

void onConnected() { AnswersManager::S_ANSWERS.invoke(); } // who shows them asks again

void onNames()
{
    // Titles can depend on names; the list is told only when one of them has changed.
    if (state().chats.updateTitles())
        AnswersManager::S_ANSWERS.invoke();
}

// --- For the chat engine ---

void restore(const Answer<>& then)
{
    // Fills the set without telling S_ANSWERS or setting isRestored, so a later load still reads
    // the store. The caller goes on even when nothing was stored.
    Store::load(Store::VAR_ANSWERS, inThisSession([=, since = SinceAsked()](const QJsonValue& stored) {
        takeStored(stored, since);
        then();
    }));
}

void add(const Chat& chat)
{
    // Only a chat that add accepts moves up, but the list is told in both cases.
    if (state().chats.add(chat))
        state().chats.moveUp(chat->uid());
    AnswersManager::S_ANSWERS.invoke();
}

void onMessage(const Chat& chat, const QDateTime& before)
{
    state().chats.add(chat);
    // moveUp stands first, so the chat moves even if nobody is told. A further message that leaves
    // getDate as it was stays silent, unless the chat had been left out.
    const bool isOfNewDay = state().chats.moveUp(chat->uid()) && chat->getDate() != before;
    if (isOfNewDay || state().leftOut.contains(chat->uid()))
        AnswersManager::S_ANSWERS.invoke();
}

void forgetStored(const QString& chatUID)
{
    // Without this the next start would restore the removed chat. Only its record is taken out;
    // the other data stay, and after an error nothing is written.
    Store::load(Store::VAR_ANSWERS, inThisSession([=](const QJsonValue& stored, bool error) {
        if (error)
            return;
        QJsonObject data = stored.toObject();
        QJsonArray latest = Convert::toList(data["latest"]);
        const auto place = std::ranges::find_if(
            latest, [&](const QJsonValue& record) { return Convert::toText(record["uid"]) == chatUID; });
        if (place == latest.end())
            return;
        latest.erase(place);
        data["latest"] = latest;
        Store::save(Store::VAR_ANSWERS, data);
    }));
}

bool remove(const QString& uid)
{
    // Looked up before the removal, as the type is needed afterwards, when the set no longer has
    // the chat.
    const Chat chat = state().chats.find(uid);
    if (!state().chats.remove(uid))
        return false;
    forgetStored(uid);
    AnswersManager::S_ANSWERS.invoke();
    // False for a channel although it has been removed here.
    return chat->type() != ChatRoomType::CHANNEL; // which others keep, too
}

// --- The answers to one question ---

QString storeKey(const QString& questionUID) { return Store::ANSWERS_FOR_QUESTION + questionUID; }

void setCount(const Question& question, int count)
{
    // An unchanged count is not told, nor is one whose question is unknown.
    if (!question || question->answersCount() == count)
        return;
    question->setUpdatedAnswersCount(count);
    AnswersManager::S_QUESTION_ANSWERS.invoke(question);
}

// What the phone holds of an answer does not say that its author has left, or that it was thrown away.
void closeMissing(const QString& questionUID, const QJsonArray& answers, const SinceAsked& since)
{
    QSet<QString> open;
    for (const QJsonValue& record : answers)
        open.insert(Convert::toText(record["uid"]));
    // If the reply names a and b while the phone also holds c for this question, c is closed,
    // unless it joined after the request began.
    for (const Chat& chat : all())
        if (chat->questionID() == questionUID && !open.contains(chat->uid()) && !since.isNew(chat->uid()))
            chat->setQuestionStatus();
}

void onAnswers(const QString& questionUID, const PHPRespond& respond, const SinceAsked& since)
{
    // An error gives an empty list here, but the method returns before closeMissing, so a failed
    // request closes no chat.
    const QJsonArray answers = respond.error ? QJsonArray() : Convert::toList(respond.data["answers"]);
    for (const QJsonValue& record : answers)
        state().chats.take(record.toObject(), since);
    // Comes after the records are in the set, so that listeners can find them through chatsOf, and
    // also after an error.
    AnswersManager::S_ANSWERS_LOADED_FROM_PHP.invoke(respond);
    if (respond.error)
        return;
    const Question question = QuestionsManager::getQuestionByUID(questionUID, false);
    // A reply without data leaves the chats and the count alone, yet the signal goes out.
    if (!respond.data.isObject())
        return AnswersManager::S_QUESTION_ANSWERS.invoke(question);
    if (!answers.isEmpty())
        Store::save(storeKey(questionUID), respond.data);
    // Something other than a list says nothing about who answered, so no chat is closed and no
    // count set. Missing answers do count as none.
    if (Convert::isPresent(respond.data["answers"]) && !Convert::isList(respond.data["answers"]))
        return;
    closeMissing(questionUID, answers, since);
    setCount(question, int(answers.size()));
}

// The chat's screen is just being left, and takes along what lies above it.
void warn(const QString& text)
{
    Delayed::answer(1, inThisSession([=] { alertWhenFree({.title = Lang::textWarning, .text = text}); }));
}
}

void AnswersManager::init()
{
    // Until this has run the chat engine has no way into the list, and neither a new connection
    // nor a new name reaches it.
    ChatNeighbours::answers = {
        .add = &add,
        .remove = &remove,
        .onMessage = &onMessage,
        .restore = &restore,
        .isFresh = [] { return state().request.isFresh(); },
    };
    WS::S_CONNECTED.add(&onConnected);
    UsersManager::S_USERS_FULL_DATA.add(&onNames);
}

void AnswersManager::getAnswers()
{
    // While the first request runs and the set is empty nothing is told yet, so an unfinished list
    // is not taken for an empty one.
    state().request.want();
    // Without a connection nothing else comes.
    if (!state().request.isUnderWay() || !state().chats.isEmpty())
        S_ANSWERS.invoke();
}

std::vector<Chat> AnswersManager::getAllAnswers()
{
    state().request.want();
    // Built anew at each look: every chat goes either into the result or into leftOut.
    state().leftOut.clear();
    std::vector<Chat> listed;
    for (const Chat& chat : all())
        if (isListed(chat))
            listed.push_back(chat);
        else
            state().leftOut.insert(chat->uid());
    return listed;
}

bool AnswersManager::hasList() { return state().isKnown || std::ranges::any_of(all(), &isListed); }

Chat AnswersManager::getAnswer(const QString& chatUID) { return state().chats.find(chatUID); }

Chat AnswersManager::getChatByQuestionUID(const QString& questionUID)
{
    return findFirst(all(), [&](const Chat& chat) { return chat->questionID() == questionUID; });
}

Chat AnswersManager::getNextAnswer(const QString& questionUID, const QString& chatUID)
{
    // Goes by the order of the set, and passes over silent chats and those that OpenAnswers does
    // not count.
    return findFirst(all(), [&](const Chat& chat) {
        return chat->questionID() == questionUID && chat->uid() != chatUID && OpenAnswers::counts(*chat)
            && !isSilent(*chat);
    });
}

std::vector<Chat> AnswersManager::chatsOf(const QJsonArray& records)
{
    // Keeps the order of the records and skips those whose chat is not in the set.
    std::vector<Chat> chats;
    for (const QJsonValue& record : records)
        if (const Chat chat = getAnswer(Convert::toText(record["uid"])))
            chats.push_back(chat);
    return chats;
}

void AnswersManager::answer(const Question& question)
{
    const auto screen = make<ChatScreenData>();
    const Chat chat = getChatByQuestionUID(question->uid());
    // A chat that has no users yet is not opened itself; the screen then starts from the question.
    if (chat && !chat->users().empty()) {
        screen->chatVO = chat;
        screen->chatUID = chat->uid();
    } else {
        screen->type = ChatScreenType::Que;
        screen->question = question;
    }
    MobileGui::setBackToMainScreen(*screen);
    MobileGui::showChatScreen(screen);
}

void AnswersManager::onRefused(const QString& questionUID, const QString& error)
{
    // Codes are searched for anywhere in the text, in either case. An unknown one does nothing;
    // only 07 and 09 take the question away from the others.
    const auto says = [&error](const char* code) { return error.contains(QLatin1String(code), Qt::CaseInsensitive); };
    if (error.isEmpty()) // its reply was of no use
        return warn(Lang::serverError + "Wrong data format");
    if (says("chat.03"))
        return Auth::clearAuthorization(error);
    if (says("que..06"))
        return warn(Lang::questionNotFound);
    const bool isFull = says("que..09");
    if (!isFull && !says("que..07"))
        return;
    QuestionsManager::removeQuestionFromOthers(questionUID);
    ToastMessage::display(isFull ? Lang::questionToManyAnswers : Lang::questionResolved);
}

void AnswersManager::getAnswersByQuestionUID(const QString& questionUID)
{
    if (questionUID.isEmpty())
        return;
    Store::load(storeKey(questionUID), inThisSession([=, since = SinceAsked()](const QJsonValue& stored) {
        // The stored answers enter the set before the dialog opens, since chatsOf finds nothing
        // outside it. The dialog opens even with none, and before the server is asked.
        const QJsonArray answers = Convert::toList(stored["answers"]);
        for (const QJsonValue& record : answers)
            state().chats.restore(record.toObject(), since);
        DialogManager::showQuestionsDialog(Lang::latestAnswer, questionUID, answers);
        const QString hash = Convert::asText(stored["hash"]);
        loadAnswersFromPHP(questionUID, hash.isNull() ? "" : hash);
    }));
}

void AnswersManager::loadAnswersFromPHP(const QString& questionUID, const QString& hash)
{
    const auto onReply
        = [=, since = SinceAsked()](const PHPRespond& respond) { onAnswers(questionUID, respond, since); };
    PHP::question_answers(onReply, questionUID, hash);
}
