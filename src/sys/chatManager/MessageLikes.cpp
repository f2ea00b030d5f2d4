#include "sys/chatManager/MessageLikes.h"

#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatHistory.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/php/PHP.h"
#include "sys/sqlite/SQLite.h"
#include "sys/store/FreshRequest.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ChatMessageReactionType.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"

#include <QHash>

#include <algorithm>
#include <optional>

namespace {
using Message = ChatManager::Message;

void settleLost(const FreshRequest::Answered& answered);

struct Wish {
    QString chatUID {};
    bool isWanted = false;
    bool isLiked = false; // by the server's last word
    int onTheirWay = 0; // 0: they were lost with the connection
};
struct State {
    QHash<qint64, Wish> wishes {}; // what the server has not confirmed, by message
    FreshRequest request {&settleLost};
};
constinit OfSession<State> state;

void tell(const Message& message)
{
    if (OpenChat::is(message->chatUID()))
        ChatManager::S_MESSAGE_UPDATED.invoke(message);
}

void show(const Message& message, bool isLiked)
{
    if (message->isLiked() == isLiked)
        return;
    message->setLiked(isLiked);
    tell(message);
}

bool send(const QString& chatUID, qint64 id, bool isLiked)
{
    const QJsonObject like {{"chatUID", chatUID}, {"id", id}, {"reaction", ChatMessageReactionType::LIKE}};
    return isLiked ? WSClient::call_addMessageReaction(like) : WSClient::call_removeMessageReaction(like);
}

void change(const Message& message, bool isLiked)
{
    const qint64 id = Convert::toInt64(message->id());
    const bool wasLiked = message->isLiked();
    const bool isNew = !state().wishes.contains(id);
    const bool isLost = !isNew && state().wishes[id].onTheirWay == 0;
    if (isLiked == wasLiked || !(isLost || send(message->chatUID(), id, isLiked)))
        return;
    Wish& wish = state().wishes[id];
    if (isNew)
        wish = {.chatUID = message->chatUID(), .isLiked = wasLiked};
    wish.isWanted = isLiked;
    wish.onTheirWay += !isLost;
    show(message, isLiked);
}

// Null as long as the user has changed his mind since.
std::optional<bool> settled(const QJsonObject& news, bool isRefused)
{
    const bool isLiked = Convert::truthy(news["reaction"]);
    const auto wish = state().wishes.find(Convert::toInt64(Convert::toNumber(news["id"])));
    const bool isAwaited = wish != state().wishes.end() && wish->onTheirWay > 0;
    if (!isAwaited && isRefused)
        return std::nullopt;
    if (isAwaited && !isRefused)
        wish->isLiked = isLiked;
    if (isAwaited && --wish->onTheirWay > 0)
        return std::nullopt;
    const bool last = isAwaited ? wish->isLiked : isLiked; // else his other phone's
    if (wish != state().wishes.end())
        state().wishes.erase(wish);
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

// --- Lost with the connection: the server may have taken them, so it is asked before they go again ---

Message messageIn(const PHPRespond& respond, qint64 id)
{
    for (const QJsonValue& row : Convert::toList(respond.data["messages"]))
        if (Convert::toInt64(Convert::toNumber(row["id"])) == id)
            return make<ChatMessageVO>(row.toObject());
    return nullptr;
}

// False while nothing can be sent.
bool settle(qint64 id, const Message& atServer)
{
    Wish& wish = state().wishes[id];
    const bool mustGoAgain = atServer && atServer->isLiked() != wish.isWanted;
    if (mustGoAgain && !send(wish.chatUID, id, wish.isWanted))
        return false;
    const bool isLiked = atServer ? wish.isWanted : wish.isLiked;
    const auto chat = KnownChats::find(wish.chatUID);
    if (const Message message = chat ? chat->getMessageById(double(id)) : nullptr)
        show(message, isLiked);
    if (atServer) {
        atServer->setLiked(isLiked);
        SQLite::updateReaction(atServer->rawObject());
    }
    if (mustGoAgain)
        wish = {.chatUID = wish.chatUID, .isWanted = isLiked, .isLiked = !isLiked, .onTheirWay = 1};
    else
        state().wishes.remove(id);
    return true;
}

void settleLost(const FreshRequest::Answered& answered)
{
    const auto& wishes = state().wishes;
    const auto lost = std::ranges::find(wishes, 0, &Wish::onTheirWay);
    if (lost == wishes.end())
        return answered(FreshRequest::End::Answered);
    const auto chat = KnownChats::find(lost->chatUID);
    PHP::chat_getMessages(
        [=, id = lost.key()](const PHPRespond& respond) {
            if (!answered)
                return;
            const bool isStillLost = state().wishes.contains(id) && state().wishes[id].onTheirWay == 0;
            if (respond.isNetworkError() || (isStillLost && !settle(id, messageIn(respond, id))))
                return answered(FreshRequest::End::Lost);
            settleLost(answered);
        },
        lost->chatUID, {}, lost.key() + 1, chat ? chat->type() : QString());
}

void onDisconnected()
{
    for (Wish& wish : state().wishes)
        wish.onTheirWay = 0;
}

void onConnected()
{
    if (!state().wishes.isEmpty())
        state().request.renew();
}
}

void MessageLikes::init()
{
    WSClient::S_MESSAGE_REACTION.add(&onReaction);
    WS::S_DISCONNECTED.add(&onDisconnected);
    WS::S_CONNECTED.add(&onConnected);
}

void ChatManager::addMessageReaction(const Message& message, const QString&, const QString&) { change(message, true); }

void ChatManager::removeMessageReaction(const Message& message, const QString&, const QString&)
{
    change(message, false);
}
