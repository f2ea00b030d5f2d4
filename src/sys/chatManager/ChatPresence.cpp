/*
 * Turns the server's enter and exit packets into the list of visitors of the open chat, kept in
 * ChatUsersCollection. Packets about other chats are ignored, and ChatManager's questions about
 * who is online are answered from the same list.
 */
#include "sys/chatManager/ChatPresence.h"

#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatReading.h"
#include "sys/chatManager/ChatUsersCollection.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"

namespace {
std::shared_ptr<ChatUserVO> presentUser(const QJsonValue& data)
{
    // Null stands for nobody to show; both callers skip it.
    const QString uid = Convert::toText(data["userUid"]);
    // The user's other phone is no visitor.
    return uid.isEmpty() || uid == Auth::uid()
        ? nullptr
        : make<ChatUserVO>(QJsonObject {{"uid", uid}, {"name", data["name"]}, {"avatar", data["avatar"]}});
}

// An enter packet names one user, or holds a list of all that are there.
void takePresent(const QJsonObject& packet)
{
    // A single user is added to those present, while a list replaces them all.
    if (!Convert::isList(packet["users"])) {
        if (const auto user = presentUser(packet))
            ChatUsersCollection::add(user);
        return;
    }
    std::vector<std::shared_ptr<ChatUserVO>> users;
    const QJsonArray all = Convert::toList(packet["users"]);
    for (const QJsonValue& data : all)
        if (const auto user = presentUser(data))
            users.push_back(user);
    ChatUsersCollection::set(users);
}

void onEnter(const QJsonObject& packet)
{
    const auto chat = OpenChat::chat();
    if (!OpenChat::is(Convert::toText(packet["chatUID"])) || Convert::toText(packet["userUid"]) == Auth::uid())
        return;
    takePresent(packet);
    // Comes after the collection is filled, because ChatReading goes through it to mark the newest
    // received message as read by each visitor.
    ChatReading::onVisitors(chat);
}

void onExit(const QJsonObject& packet)
{
    if (OpenChat::is(Convert::toText(packet["chatUID"])))
        ChatUsersCollection::remove(Convert::toText(packet["userUid"]));
}
}

void ChatPresence::init()
{
    WSClient::S_CHAT_USER_ENTER.add(&onEnter);
    WSClient::S_CHAT_USER_EXIT.add(&onExit);
    // Without a connection no exit would be heard, so nobody may stay listed.
    WS::S_DISCONNECTED.add(&ChatUsersCollection::clear);
}

std::vector<std::shared_ptr<ChatUserVO>> ChatManager::getOnlineUsers(const QString& chatUID)
{
    return OpenChat::is(chatUID) ? ChatUsersCollection::users() : std::vector<std::shared_ptr<ChatUserVO>>();
}

// The user himself is never in the list and is counted by the 1: two visitors give 3, and a chat
// that isn't open gives 1.
int ChatManager::getOnlineUsersNum(const QString& chatUID) { return 1 + int(getOnlineUsers(chatUID).size()); }
