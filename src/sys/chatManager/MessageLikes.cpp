#include "sys/chatManager/MessageLikes.h"

#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatHistory.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/sqlite/SQLite.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"

#include <QHash>

#include <optional>
#include <utility>

namespace {
using Message = ChatManager::Message;

struct OnItsWay {
    QString chatUID {};
    int count = 0;
    bool isLiked = false; // by the server's last word
};
constinit OfSession<QHash<qint64, OnItsWay>> onTheirWay; // by message

void tell(const Message& message)
{
    if (OpenChat::is(message->chatUID()))
        ChatManager::S_MESSAGE_UPDATED.invoke(message);
}

void change(const Message& message, bool isLiked, bool (*send)(const QJsonObject&), const QString& reaction)
{
    const bool wasLiked = message->isLiked();
    if (isLiked == wasLiked || !send({{"chatUID", message->chatUID()}, {"id", message->id()}, {"reaction", reaction}}))
        return;
    OnItsWay& mine = onTheirWay()[Convert::toInt64(message->id())];
    if (mine.count++ == 0) {
        mine.chatUID = message->chatUID();
        mine.isLiked = wasLiked;
    }
    message->setLiked(isLiked);
    tell(message);
}

// Null as long as the user has changed his mind since.
std::optional<bool> settled(const QJsonObject& news, bool isRefused)
{
    const bool isLiked = Convert::truthy(news["reaction"]);
    const auto mine = onTheirWay().find(Convert::toInt64(Convert::toNumber(news["id"])));
    if (mine == onTheirWay().end()) // his other phone's
        return isRefused ? std::nullopt : std::optional(isLiked);
    if (!isRefused)
        mine->isLiked = isLiked;
    if (--mine->count > 0)
        return std::nullopt;
    const bool last = mine->isLiked;
    onTheirWay().erase(mine);
    return last;
}

void onReaction(const QJsonObject& news)
{
    const bool isRefused = news["error"] == true;
    const bool isMine = isRefused || Convert::toText(news["userUID"]) == Auth::uid();
    const std::optional<bool> isLiked = isMine ? settled(news, isRefused) : std::nullopt;
    const auto chat = KnownChats::find(Convert::toText(news["chatUID"]));
    const Message message = chat ? chat->getMessageById(Convert::toNumber(news["id"])) : nullptr;
    if (!message || (isMine && !isLiked))
        return;
    if (isMine)
        message->setLiked(*isLiked);
    else if (Convert::truthy(news["reaction"]))
        message->addReaction(ChatMessageReaction(news));
    else
        message->removeReaction(ChatMessageReaction(news));
    SQLite::updateReaction(message->rawObject());
    ChatHistory::onChange(chat->uid());
    tell(message);
}

// The next page of the chat says what has arrived, even if it is the same as the last.
void onDisconnected()
{
    for (const OnItsWay& each : std::exchange(onTheirWay(), {}))
        if (const auto chat = KnownChats::find(each.chatUID))
            chat->lastMessagesHash = QString();
}
}

void MessageLikes::init()
{
    WSClient::S_MESSAGE_REACTION.add(&onReaction);
    WS::S_DISCONNECTED.add(&onDisconnected);
}

void ChatManager::addMessageReaction(const Message& message, const QString&, const QString& reaction)
{
    change(message, true, &WSClient::call_addMessageReaction, reaction);
}

void ChatManager::removeMessageReaction(const Message& message, const QString&, const QString& reaction)
{
    change(message, false, &WSClient::call_removeMessageReaction, reaction);
}
