/*
 * Adds users to chats, removes them, and follows the same changes when the server reports them. A
 * request goes out through PHP; its answer changes the chat that KnownChats holds, sends a notice
 * into the chat and tells the other members over WSClient. What was told stays in a shared list
 * until the server sends it back, and is repeated at the next connection if still true. Incoming
 * additions make the members be asked for anew, while incoming removals are applied directly.
 * ChatMembers::init must have run for the incoming news and the repetition to work.
 */
#include "sys/chatManager/ChatMembers.h"

#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/LatestChats.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/errors/ErrorLocalizer.h"
#include "sys/php/PHP.h"
#include "sys/sqlite/SQLite.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/usersManager/nameOfUser.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "utils/isolated.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/users/ChatUserVO.h"

#include <QSet>

#include <algorithm>
#include <vector>

namespace {
using Chat = ChatManager::Chat;

constexpr int mostMessages = 10'000;
// Start of the server's error message by which hadLeftBefore sees that a user was out of the chat
// already.
constexpr const char* notInChat = "chat.07";

// Who came into a chat or left it by what was done here. The server passes it on to all, this device included. What
// doesn't come back was lost with the connection, and is told once more.
struct Told {
    QString chatUID {};
    // An addition may name several users, but a removal must name exactly one, because send passes
    // on only the first.
    QStringList users {};
    bool areIn = false;
    // Takes the result of the repeated send. While it is false, the next connection tries once
    // more; once true, the next connection drops the entry.
    bool again = false;
};

constinit OfSession<std::vector<Told>> told;

bool send(const Told& news)
{
    return news.areIn ? WSClient::call_chatUserAdd(news.chatUID, news.users)
                      : WSClient::call_chatUserRemove(news.chatUID, news.users.first());
}

void tellOthers(const Told& news)
{
    // The result is not needed here: the entry is kept either way, until it comes back or a new
    // connection repeats it.
    send(news);
    told().push_back(news);
}

// Somebody may have come back meanwhile.
bool isStillSo(const Told& news)
{
    // News about the user himself hold only while the chat is unknown here. For others the chat
    // must be known and every named user must fit: if A and B were added and B has been removed
    // since, the whole entry is dropped.
    const Chat chat = KnownChats::find(news.chatUID);
    if (news.users.contains(Auth::uid()))
        return !chat;
    return chat && std::ranges::all_of(news.users, [&](const QString& uid) {
        return (chat->getUser(uid) != nullptr) == news.areIn;
    });
}

void tellAgain()
{
    // Erasing has to come before sending. The flag set in the loop is meant for the next
    // connection, and would otherwise drop the entry at once.
    std::erase_if(told(), [](const Told& news) { return news.again || !isStillSo(news); });
    for (Told& news : told())
        news.again = send(news);
}

// What comes back from the server. True when it was done here.
bool forgetTold(const QString& chatUID, const QString& userUID, bool isIn)
{
    // One matching uid erases the whole entry, since users added together were told together.
    return std::erase_if(told(), [&](const Told& news) {
        return news.chatUID == chatUID && news.areIn == isIn && news.users.contains(userUID);
    }) > 0;
}

void warn(const QString& text) { alertWhenFree({.title = Lang::textWarning, .text = text}); }

QSet<QString> uidsIn(const ChatVO& chat)
{
    QSet<QString> uids;
    for (const auto& user : chat.users())
        uids.insert(user->uid());
    return uids;
}

void announce(const Chat& chat)
{
    LatestChats::save();
    ChatManager::S_CHAT_USERS_CHANGED.invoke(chat->uid());
    ChatManager::S_CHAT_UPDATED.invoke(chat);
}

// Notices in the chat: who did what to whom

QString nameOf(const ChatVO& chat, const QString& uid)
{
    return chat.getUser(uid) ? chat.nameOf(uid) : nameOfUser(uid, uid);
}

void tell(const char* method, const Chat& chat, const QStringList& uids, const QStringList& names)
{
    // The names only make up the title; the uids travel beside them as JSON text. Names are handed
    // in ready, because after a removal the chat could no longer give them.
    const QJsonObject payload {{"type", ChatSystemMsgVO::TYPE_CHAT_SYSTEM}, {"method", method},
        {"title", ChatSystemMsgVO::membersText(method, Auth::username(), names)},
        {"additionalData", Json::write(QJsonArray::fromStringList(uids))}};
    ChatManager::sendMessage(ChatSystemMsgVO::write(payload), {.chatUID = chat->uid()});
}

QStringList namesOf(const ChatVO& chat, const QStringList& uids)
{
    QStringList names;
    for (const QString& uid : uids)
        names.append(nameOf(chat, uid));
    return names;
}

// Adding

void onAdded(const QString& chatUID, const QStringList& uids, const QString& requestId, const PHPRespond& respond,
    const SinceAsked& since)
{
    // The signal goes out on failure too, without success, so that whoever waits for this
    // requestId gets an answer.
    if (respond.error) {
        ChatManager::S_USER_ADDED_TO_CHAT.invoke({.requestId = requestId});
        warn(Lang::cantAddUsersToChat + '\n' + ErrorLocalizer::getText(respond.errorMsg));
        return;
    }
    // The answer has two forms. With a chatUID, the users have joined the chat that was asked
    // about; without one, it is taken in as a chat of its own and reported as new.
    const bool sameChat = !Convert::toText(respond.data["chatUID"]).isEmpty();
    const Chat chat = sameChat ? KnownChats::find(chatUID) : KnownChats::take(respond, since);
    // The server reported no error, so this counts as success, but without a chat there is nothing
    // to change and nowhere to put a notice.
    if (!chat) {
        ChatManager::S_USER_ADDED_TO_CHAT.invoke({.success = true, .requestId = requestId});
        return;
    }
    if (sameChat) {
        // Only the uids are known at this point. The fuller records come when the server sends the
        // addition back and onUsersAdded asks for the members.
        for (const QString& uid : uids)
            chat->addUser(make<ChatUserVO>(QJsonObject {{"uid", uid}}));
        chat->updateTitle();
        LatestChats::onChanged(*chat);
        ChatManager::S_USER_ADDED_TO_CHAT.invoke({.success = true, .requestId = requestId});
        tellOthers({.chatUID = chatUID, .users = uids, .areIn = true});
    } else {
        ChatManager::S_LATEST.invoke();
        ChatManager::S_USER_ADDED_TO_CHAT.invoke(
            {.success = true, .requestId = requestId, .newChat = true, .chatUID = chat->uid()});
    }
    // In the second case this is the new chat, not the one named by chatUID. The names are looked
    // up after the users were added, so that the chat itself can be asked for them.
    tell(ChatSystemMsgVO::METHOD_USER_ADD, chat, uids, namesOf(*chat, uids));
}

// Removing

// Somebody may have written into a private chat since the user left it: then the server has opened it again.
void endLeft(const Chat& chat, bool hasNews)
{
    const bool mayBeBack = hasNews && chat->type() == ChatRoomType::PRIVATE;
    // The chat is ended before the list is renewed, so that ending it can't undo what the list
    // brings back.
    KnownChats::end(chat->uid());
    if (mayBeBack)
        LatestChats::renew();
}

// On one of his other phones, or by the same removal on one of the owner's.
bool hadLeftBefore(const QString& userUID, const PHPRespond& respond)
{
    return userUID == Auth::uid() ? KnownChats::isGone(respond)
                                  : respond.error && respond.errorMsg.startsWith(QLatin1String(notInChat));
}

void onRemoved(const Chat& chat, const QString& chatUID, const QString& userUID, const PHPRespond& respond,
    const SinceAsked& since)
{
    // Having left before counts as success: the chat is brought up to date here, but neither the
    // notice nor the news is sent a second time.
    const bool hadLeft = hadLeftBefore(userUID, respond);
    if (respond.error && !hadLeft) {
        ChatManager::S_USER_REMOVED_FROM_CHAT.invoke({.chatUID = chatUID, .userUID = userUID});
        warn(Lang::alertErrorRemoveUserFromChat);
        return;
    }
    ToastMessage::display(Lang::userRemoved);
    if (userUID == Auth::uid()) {
        endLeft(chat, since.hasNews(chatUID));
    } else {
        // Taken before removeUser, after which nameOf would no longer find the user in the chat.
        const QStringList names = namesOf(*chat, {userUID});
        chat->removeUser(userUID);
        LatestChats::onChanged(*chat);
        if (!hadLeft)
            tell(ChatSystemMsgVO::METHOD_USER_REMOVE, chat, {userUID}, names);
    }
    if (!hadLeft)
        tellOthers({.chatUID = chatUID, .users = {userUID}});
    ChatManager::S_USER_REMOVED_FROM_CHAT.invoke({.success = true, .chatUID = chatUID, .userUID = userUID});
}

// A chat made here has only unsent messages, which nobody else deletes.
void endLocal(const QString& chatUID)
{
    KnownChats::end(chatUID);
    // The rows are deleted one by one by their own id when the query answers, at most mostMessages
    // of them.
    SQLite::call_getMessages(
        [](const SQLRespond& respond) {
            for (const QJsonValue& row : respond.data)
                SQLite::call_removeMessage({}, row["id"].toInteger());
        },
        chatUID, -1, mostMessages);
}

bool answersSomebody(const ChatVO& chat)
{
    // The question decides whose it is. If it isn't at hand, the owner of the chat is taken for
    // the one who asked.
    const auto question = chat.getQuestion();
    return chat.type() == ChatRoomType::QUESTION && !(question ? question->isMine() : chat.isOwner(Auth::uid()));
}

// News of the other members

void askForMembers(const QString& chatUID)
{
    KnownChats::ask(chatUID, [=](const PHPRespond& respond, const SinceAsked& since) {
        // Somebody else has come or gone meanwhile.
        if (since.isChanged(chatUID))
            return askForMembers(chatUID);
        const Chat known = KnownChats::find(chatUID);
        // Collected before take, which may fill the same chat object anew. An unknown chat counts
        // as having no members, so a first record with members is announced.
        const QSet<QString> before = known ? uidsIn(*known) : QSet<QString>();
        const Chat chat = KnownChats::take(respond, since);
        if (chat && uidsIn(*chat) != before)
            announce(chat);
    });
}

void onUsersAdded(const QJsonObject& news)
{
    const QString chatUID = Convert::toText(news["chatUID"]);
    if (chatUID.isEmpty())
        return;
    // Here userUid is a list, in a removal a single uid. The first one is enough, as forgetTold
    // looks for it among all the users of an entry.
    forgetTold(chatUID, Convert::toText(news["userUid"][0]), true);
    // Marks the change before asking, so that answers already on their way count as outdated, but
    // not the one asked for next.
    SinceAsked::onChanged(chatUID);
    askForMembers(chatUID);
}

void onUserRemoved(const QJsonObject& news)
{
    const QString chatUID = Convert::toText(news["chatUID"]);
    const QString userUID = Convert::toText(news["userUid"]);
    // Somebody may have written there anew since the user left.
    if (forgetTold(chatUID, userUID, false) && userUID == Auth::uid())
        return;
    const Chat chat = KnownChats::find(chatUID);
    if (!chat || userUID.isEmpty())
        return;
    // A removal made on this device ends here too when it comes back: the user is already out of
    // the chat, so nothing is announced twice.
    if (userUID != Auth::uid()) {
        // Who leaves a talk between two has only taken it off his own list.
        if (chat->isBetweenTwo() || !chat->getUser(userUID))
            return;
        chat->removeUser(userUID);
        SinceAsked::onChanged(chatUID);
        return announce(chat);
    }
    // By its owner, or by himself on another phone: the news don't tell.
    if (!chat->isBetweenTwo())
        ToastMessage::display(isolated(chat->title()) + QStringLiteral(": ") + Lang::userRemoved);
    // It can't be known here what was written since he left, so a private chat always has the list
    // renewed.
    endLeft(chat, true);
}
}

void ChatMembers::init()
{
    WSClient::S_CHAT_USERS_ADD.add(&onUsersAdded);
    WSClient::S_CHAT_USER_REMOVE.add(&onUserRemoved);
    WS::S_CONNECTED.add(&tellAgain);
}

void ChatManager::addUsersToChat(const QString& chatUID, const QStringList& uids, const QString& requestId)
{
    if (chatUID.isEmpty() || uids.isEmpty())
        return;
    // SinceAsked is made as the request leaves, not when the answer comes, so it covers what
    // changes in between.
    PHP::addUsersToChat(
        chatUID, QJsonArray::fromStringList(uids),
        [=, since = SinceAsked()](const PHPRespond& respond) { onAdded(chatUID, uids, requestId, respond, since); },
        requestId);
}

void ChatManager::removeUser(const QString& chatUID, const QString& userUID)
{
    const Chat chat = getChatByUID(chatUID);
    if (!chat)
        return;
    // An empty userUID means that the user himself leaves.
    const QString uid = userUID.isEmpty() ? Auth::uid() : userUID;
    const bool isMe = uid == Auth::uid();
    // Only the owner may remove others. The refusal is signalled like a failed request, without
    // asking the server.
    if (!isMe && !chat->isOwner(Auth::uid())) {
        S_USER_REMOVED_FROM_CHAT.invoke({.chatUID = chatUID, .userUID = uid});
        return warn(Lang::cantRemoveUsersFromGroupChat);
    }
    // Must come before the chat is ended, by either of the two ways below.
    if (isMe && answersSomebody(*chat))
        ChatNeighbours::questions.closeAnswer(chat, "removed");
    if (chat->isLocal()) {
        endLocal(chatUID);
        S_USER_REMOVED_FROM_CHAT.invoke({.success = true, .chatUID = chatUID, .userUID = uid});
        return;
    }
    // The callback holds the chat itself, so onRemoved can still work on it if KnownChats has
    // dropped it meanwhile.
    PHP::call_chatRemove(chatUID, uid,
        [=, since = SinceAsked()](const PHPRespond& respond) { onRemoved(chat, chatUID, uid, respond, since); });
}
