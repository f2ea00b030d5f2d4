/*
 * Keeps, per session, the uids of private chats in which somebody else wrote first in this run,
 * and works out whether such a chat must wait. onNewChat() enters them, and waits() judges the
 * partner anew at each call. admit() takes them out, also when a page of messages from the server
 * holds one of the user's own. On each connection the waiting ones are looked up again.
 */
#include "sys/chatManager/Strangers.h"

#include "Config.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/php/PHP.h"
#include "sys/store/retryIfLost.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"

#include <QJsonArray>
#include <QSet>

#include <algorithm>

namespace {
constinit OfSession<QSet<QString>> chats; // that strangers may have begun in this run
constinit OfSession<QSet<QString>> asked; // those of them about which the server is asked, until it answers

bool isOwn(const QJsonValue& message) { return Convert::toText(message["user_uid"]) == Auth::uid(); }

// Whom the user has answered, here in earlier years or just now on his other phone, is no stranger.
void lookForAnswer(const Strangers::Chat& chat)
{
    const QString uid = chat->uid();
    if (!Strangers::mayBeIn(chat) || asked().contains(uid))
        return;
    asked().insert(uid);
    // The uid must leave asked() first, or lookForAnswer() would return at once.
    const auto askAgain = [=] {
        asked().remove(uid);
        lookForAnswer(chat);
    };
    const auto onPage = [=](const PHPRespond& respond) {
        // After the next connection everybody is asked about.
        if (retryIfLost(respond, askAgain))
            return;
        asked().remove(uid);
        const QJsonArray messages = Convert::toList(respond.data["messages"]);
        if (std::any_of(messages.begin(), messages.end(), &isOwn))
            Strangers::admit(chat);
    };
    PHP::chat_getMessages(onPage, uid, {}, 0, chat->type());
}

void onConnected()
{
    // A copy, because an answer can lead to admit(), which removes from the set.
    const auto uids = chats();
    for (const QString& uid : uids)
        if (const auto chat = KnownChats::find(uid); Strangers::waits(chat))
            lookForAnswer(chat);
}
}

void Strangers::init() { WS::S_CONNECTED.add(&onConnected); }

void Strangers::onNewChat(const Chat& chat, const QJsonObject& message)
{
    if (chat->type() != ChatRoomType::PRIVATE || isOwn(message))
        return;
    chats().insert(chat->uid());
    // A message with num 1 has none before it, so there is no answer to look for.
    if (Convert::toInt32(message["num"]) > 1)
        lookForAnswer(chat);
}

bool Strangers::waits(const Chat& chat)
{
    // Also covers a null chat, which onConnected() passes when KnownChats has no such uid.
    if (!mayBeIn(chat))
        return false;
    const auto partner = chat->partner();
    const QStringList familiar {Config::NOTEBOOK_USER_UID(), Config::SERVICE_INFO_USER_UID(), Config::BOT_USER_UID()};
    return partner && partner->type() != UserVO::TYPE_BOT && !familiar.contains(partner->uid())
        && ChatNeighbours::isStranger(partner->uid());
}

bool Strangers::mayBeIn(const Chat& chat) { return chat && chats().contains(chat->uid()); }

void Strangers::admit(const Chat& chat)
{
    // Asked before the removal, since waits() is false for a uid that is not in chats().
    const bool waited = waits(chat);
    chats().remove(chat->uid());
    if (waited && chat == OpenChat::chat())
        ChatManager::activateChat();
}
