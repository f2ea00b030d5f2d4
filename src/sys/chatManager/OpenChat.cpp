/*
 * Holds the one chat that is open and tells the server when the user is in it. A known chat goes
 * to open at once, others through the reply that opening builds for a server call. open loads the
 * PIN, then onReady enters the chat, announces it and loads its messages through activateChat.
 * Wishes to open or close raise state().request, and late callbacks compare their number with it,
 * so an old answer can't replace a newer choice. entered is where the user is, seenIn what the
 * server was told, and tellPresence brings the second in line with the first.
 */
#include "sys/chatManager/OpenChat.h"

#include "MobileGui.h"
#include "platform/Application.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatHistory.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/ChatPins.h"
#include "sys/chatManager/ChatReading.h"
#include "sys/chatManager/ChatUsersCollection.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/LatestChats.h"
#include "sys/chatManager/OfflineChats.h"
#include "sys/chatManager/Strangers.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/php/PHP.h"
#include "sys/sqlite/SQLite.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ActionType.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/findFirst.h"
#include "vo/ChatVO.h"

#include <QJsonArray>
#include <QSet>

#include <algorithm>
#include <functional>

namespace {
using Chat = ChatManager::Chat;

constexpr int keptChannelMessages = 100;

struct State {
    Chat chat {};
    QString entered {}; // the chat in which the user is
    QString seenIn {}; // the chat in which the others see him
    int request = 0; // the latest wish to open or close something
};

constinit OfSession<State> state;

// For the others, and on the user's other phone, whoever is in a chat has read it.
bool readsIn(const QString& chatUID)
{
    // A local uid means nothing to the server, so nothing is told about it.
    return !ChatVO::isLocal(chatUID) && OpenChat::is(chatUID) && ChatReading::showsAll(state().chat);
}

// When the user leaves the chat on his other phone, the others take him for gone.
void onExit(const QJsonObject& packet)
{
    // Once seenIn is empty, tellPresence enters the chat again if he still reads it here.
    if (Convert::toText(packet["userUid"]) != Auth::uid() || Convert::toText(packet["chatUID"]) != state().seenIn)
        return;
    state().seenIn.clear();
    OpenChat::tellPresence();
}

void onReady(const Chat& chat)
{
    ChatManager::chatEnter(chat->uid());
    if (!chat->questionID().isEmpty())
        ChatNeighbours::questions.onOpened();
    if (const auto question = ChatNeighbours::questions.find(chat->questionID()))
        chat->setQuestion(question);
    // A receiver of S_CHAT_OPENED may open or close a chat, which raises the number. Then this
    // chat must not be activated.
    const int request = state().request;
    ChatManager::S_CHAT_OPENED.invoke();
    if (state().request == request)
        ChatManager::activateChat();
}

void open(const Chat& wanted)
{
    const Chat chat = KnownChats::remember(wanted);
    if (state().chat && state().chat != chat)
        ChatManager::closeChat();
    // Taken after closeChat, which raises the number as well: a number from before it would be
    // outdated at once and onReady would not run.
    const int request = ++state().request;
    state().chat = chat;
    ChatPins::load(chat, [=] {
        if (state().request == request)
            onReady(chat);
    });
}

void fail(const PHPRespond& respond, const QString& damaged = "")
{
    ChatManager::S_ERROR_CANT_OPEN_CHAT.invoke(respond.error ? respond.errorMsg : damaged);
}

struct Opening {
    std::function<void(const Chat&)> prepare {};
    std::function<void()> offline {}; // instead of an error, when the server can't be reached
    std::function<void(const QString&)> refused {}; // explains the error ("" = a damaged reply) before it is announced
};

// For calls that bring a chat. Only the latest wish opens something; the others just add to the lists.
PHP::Reply opening(const Opening& how = {})
{
    // The number is raised when the reply is built, before the call goes out. A late answer still
    // puts its chat into the lists and runs prepare, but opens nothing and reports no error.
    return [request = ++state().request, how, since = SinceAsked()](const PHPRespond& respond) {
        const Chat chat = KnownChats::take(respond, since);
        if (chat && how.prepare)
            how.prepare(chat);
        if (state().request != request)
            return;
        if (chat)
            open(chat);
        else if (how.offline && respond.isNetworkError())
            how.offline();
        else {
            if (how.refused)
                how.refused(respond.error ? respond.errorMsg : "");
            fail(respond, how.refused ? ActionType::CHAT_CLOSE_ON_ERROR : "");
        }
    };
}

bool hasExactly(const ChatVO& chat, const QStringList& uids)
{
    // One uid means a private chat, any other count a group. The user himself is left out and
    // order does not matter: B and C fit a group of him, B and C, but not one that also has D.
    if (chat.type() != (uids.size() == 1 ? ChatRoomType::PRIVATE : ChatRoomType::GROUP))
        return false;
    QSet<QString> others;
    for (const auto& user : chat.users())
        if (user->uid() != Auth::uid())
            others.insert(user->uid());
    return others == QSet<QString>(uids.begin(), uids.end());
}

Chat findListed(const std::function<bool(const ChatVO&)>& fits)
{
    return findFirst(ChatManager::allChats(), [&](const Chat& chat) { return fits(*chat); });
}

void announceOnly(const PHPRespond& respond, const SinceAsked& since)
{
    // This path does not raise the request number, so an opening under way goes on.
    if (const Chat chat = KnownChats::take(respond, since))
        ChatManager::S_CHAT_READY.invoke(chat);
    else if (!state().chat) // another chat's screen must not be left by it
        fail(respond);
}

void startWithOne(const QString& uid)
{
    // Runs at once without a network, or from opening when the call fails for the network, and
    // then only while this is still the latest wish.
    const auto startHere = [=] { open(OfflineChats::make(uid)); };
    if (NetworkManager::isConnected())
        PHP::chat_start(opening({.offline = startHere}), {uid});
    else
        startHere();
}

void startAbout(const QString& questionUID)
{
    const auto toAnswers = [](const Chat& chat) {
        // The chat of a public question is a channel, too.
        if (chat->type() == ChatRoomType::CHANNEL)
            ChatNeighbours::answers.add(chat);
    };
    const auto refused = [=](const QString& error) { ChatNeighbours::questions.onRefused(questionUID, error); };
    PHP::question_answer(opening({.prepare = toAnswers, .refused = refused}), questionUID);
}

void onConnected()
{
    state().seenIn.clear(); // the server knows nothing of this connection
    // activateChat tells the presence anew; with the old seenIn it would find no difference and
    // stay silent.
    ChatManager::activateChat();
}
}

void OpenChat::init()
{
    WS::S_CONNECTED.add(&onConnected);
    WSClient::S_CHAT_USER_EXIT.add(&onExit);
}

const Chat& OpenChat::chat() { return state().chat; }

bool OpenChat::is(const QString& uid) { return state().chat && state().chat->uid() == uid; }

bool OpenChat::isOnScreen(const ChatVO& chat)
{
    // Compares the object, not the uid: a copy of the same chat does not count.
    return state().chat.get() == &chat && MobileGui::isActive && MobileGui::mainScreenClass() == &Screens::ChatScreen;
}

bool OpenChat::isBeingRead(const ChatVO& chat)
{
    // onExitChat leaves the chat open but clears entered, so both are asked.
    return isOnScreen(chat) && state().entered == chat.uid() && ChatReading::showsAll(state().chat);
}

void OpenChat::tellPresence()
{
    if (!WS::connected())
        return; // the next connection tells it
    // Sends only differences, so repeated calls do no harm. From A to B it tells the exit from A
    // first, then the entry into B; a second call finds both equal and sends nothing.
    const QString now = readsIn(state().entered) ? state().entered : QString();
    const QString before = std::exchange(state().seenIn, now);
    if (now == before)
        return;
    if (!before.isEmpty())
        WSClient::call_chatUserExit(before);
    if (now.isEmpty())
        return;
    WSClient::call_chatUserEnter(now);
    ChatUsersCollection::expect();
}

void OpenChat::follow(const QString& oldUID, const QString& newUID)
{
    // A local uid was never told to the server, so when one is replaced here an entry may go out,
    // but no exit.
    if (state().entered == oldUID)
        ChatManager::chatEnter(newUID);
}

Chat ChatManager::getCurrentChat() { return state().chat; }

void ChatManager::openChatByVO(const Chat& chat)
{
    if (chat)
        open(chat);
}

void ChatManager::openChatByUID(const QString& uid)
{
    if (const Chat known = getChatByUID(uid))
        return open(known);
    // The wish counts from now, though the stored lists come later. The chat is searched again
    // after they are restored, and only then is the server asked.
    const auto openStored = [uid, request = ++state().request] {
        if (state().request != request)
            return;
        if (const Chat known = getChatByUID(uid))
            open(known);
        else
            PHP::chat_get(opening(), uid, true, false);
    };
    // A notification may have started the app, without a connection.
    LatestChats::whenRestored(
        [=] { ChatNeighbours::answers.restore([=] { ChatNeighbours::channels.restore(openStored); }); });
}

void ChatManager::openChatByUserUIDs(const QStringList& uids, bool createOnly)
{
    const Chat known = findListed([&](const ChatVO& chat) { return hasExactly(chat, uids); });
    // With createOnly a chat is just announced by S_CHAT_READY and the open one stays. Otherwise a
    // chat with a single partner can begin without a connection, while a group needs the server.
    if (createOnly && known)
        S_CHAT_READY.invoke(known);
    else if (createOnly)
        PHP::chat_start([since = SinceAsked()](const PHPRespond& respond) { announceOnly(respond, since); },
            QJsonArray::fromStringList(uids), true);
    else if (known)
        open(known);
    else if (uids.size() == 1)
        startWithOne(uids.first());
    else
        PHP::chat_start(opening(), QJsonArray::fromStringList(uids));
}

void ChatManager::openChatByPID(int entryPoint)
{
    const Chat known = findListed(
        [&](const ChatVO& chat) { return chat.type() == ChatRoomType::COMPANY && chat.pid() == entryPoint; });
    if (known)
        open(known);
    else
        PHP::company_startChat(opening({.prepare = [=](const Chat& chat) { chat->setEPID(entryPoint); }}), entryPoint);
}

void ChatManager::openChatByOrbifynID(quint32 id) { PHP::call_chatCreateOrbifyn(opening(), id); }

void ChatManager::openChatByQuestionUID(const QString& questionUID)
{
    if (questionUID.isEmpty())
        S_ERROR_CANT_OPEN_CHAT.invoke(ActionType::CHAT_CLOSE_ON_ERROR);
    else if (const Chat known = ChatNeighbours::questions.chatAbout(questionUID))
        open(known);
    else
        startAbout(questionUID);
}

void ChatManager::activateChat()
{
    if (!state().chat)
        return;
    const Chat chat = state().chat;
    // A chat that Strangers holds back gets no history and no presence, just the signal.
    if (Strangers::waits(chat))
        return S_MESSAGES.invoke();
    ChatHistory::load(chat);
    OpenChat::tellPresence();
}

void ChatManager::closeChat()
{
    // What is still to be opened is not wanted any more either.
    ++state().request;
    // This copy of the pointer keeps the chat alive for disposeMessages after state().chat is
    // emptied.
    const Chat chat = state().chat;
    if (!chat)
        return;
    if (state().entered == chat->uid())
        chatExit(chat->uid());
    if (chat->type() == ChatRoomType::CHANNEL)
        SQLite::call_limitMessagesInChat({}, chat->uid(), keptChannelMessages);
    state().chat = nullptr;
    ChatHistory::stop();
    chat->disposeMessages();
    ChatUsersCollection::clear();
}

void ChatManager::onExitChat()
{
    // A chat that comes only now would count as read, and the others would see the user in it.
    ++state().request;
    if (state().chat)
        chatExit(state().chat->uid());
}

void ChatManager::chatEnter(const QString& chatUID)
{
    state().entered = chatUID;
    OpenChat::tellPresence();
}

void ChatManager::chatExit(const QString& chatUID)
{
    // Leaving another chat than the one he is in does not touch entered: a late exit from A can't
    // undo the entry into B.
    if (state().entered == chatUID)
        state().entered.clear();
    OpenChat::tellPresence();
}

bool ChatManager::currentChatApproveStatus() { return Strangers::waits(state().chat); }
