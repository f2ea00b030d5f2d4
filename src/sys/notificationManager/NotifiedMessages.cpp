#include "sys/notificationManager/NotifiedMessages.h"

#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/notificationManager/LaunchTarget.h"
#include "sys/sqlite/SQLite.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/Json.h"

#include <QSet>

namespace {
constexpr int numUntilTheServersCopy = 10000; // above the chat's other messages

struct WaitingMessages {
    QJsonArray records {};
    bool saving = false;
    bool saved = false; // they only tell which chat to open, and go with the next ones
    bool opensChat = false; // theirs, once they are saved
    QString awaitedChat {}; // until the chats have come
};

constinit OfSession<WaitingMessages> waiting;

QJsonObject recordOf(const QJsonObject& message)
{
    QJsonObject record {
        {"status", "created"},
        {"id", message["id"]},
        {"chat_uid", message["chatUID"]},
        {"num", numUntilTheServersCopy},
        {"created", message["created"]},
        {"text", message["text"]},
        {"user_uid", message["userUid"]},
        {"user_name", message["messageFrom"]},
    };
    if (message.contains("avatar"))
        record["user_avatar"] = message["avatar"];
    return record;
}

// Nothing when any part of the text is not what the phone keeps.
QJsonArray recordsOf(const QString& stored)
{
    QJsonArray records;
    for (const QJsonValue& text : Json::parse(stored).toArray()) {
        const QJsonValue message = Json::parse(text.toString());
        if (!message.isObject())
            return {};
        records.append(recordOf(message.toObject()));
    }
    return records;
}

// A chat that the server has not listed yet may still come.
bool isReachable(const QString& chatUID)
{
    return ChatManager::getChatByUID(chatUID) || ChatManager::latestsResponded();
}

void save();

void onChatList()
{
    if (waiting().awaitedChat.isEmpty() || !isReachable(waiting().awaitedChat))
        return;
    ChatManager::S_LATEST.remove(&onChatList);
    waiting().awaitedChat.clear();
    save();
}

void showChatsOfMessages()
{
    QSet<QString> chats;
    for (const QJsonValue& record : std::as_const(waiting().records))
        chats.insert(Convert::toText(record["chat_uid"]));
    QString chatUID = LaunchTarget::chatUID();
    if (chatUID.isEmpty() && chats.size() == 1)
        chatUID = *chats.begin();

    if (chatUID.isEmpty()) {
        MobileGui::uncoverMainScreen();
        MobileGui::changeMainScreen(Screens::RootScreen);
    } else if (!isReachable(chatUID)) {
        waiting().awaitedChat = chatUID;
        ChatManager::S_LATEST.add(&onChatList);
        ChatManager::getChats();
        return;
    } else if (MobileGui::mainScreenClass() == &Screens::ChatScreen && OpenChat::is(chatUID)) {
        ChatManager::activateChat();
    } else {
        const auto data = make<ChatScreenData>();
        data->chatUID = chatUID;
        MobileGui::showChatScreen(data);
    }
    LaunchTarget::forget();
}

void onSaved()
{
    // A long list is written in several statements, each with an answer.
    if (!std::exchange(waiting().saving, false))
        return;
    waiting().saved = true;
    if (waiting().opensChat && LaunchTarget::makeWay())
        showChatsOfMessages();
}

void save()
{
    SQLite::S_READY.remove(&save);
    if (waiting().records.isEmpty())
        return;
    if (!SQLite::isReady()) {
        SQLite::S_READY.add(&save);
        return;
    }
    waiting().saving = true;
    SQLite::call_makeMessages(&onSaved, waiting().records);
}

QJsonArray takeStoredMessages()
{
    if (!MobileGui::mte)
        return {};
    const QString stored = MobileGui::mte->messagesFromNotifications();
    MobileGui::mte->removeMessagesFromNotifications();
    // While nobody is signed in: the next user's database is no place for them.
    return Auth::isExpired() ? QJsonArray() : recordsOf(stored);
}
}

bool NotifiedMessages::take(bool opensChat)
{
    waiting().opensChat = opensChat;
    const QJsonArray messages = takeStoredMessages();
    if (messages.isEmpty())
        return false;
    // Earlier ones may still wait for the database: the phone no longer has them.
    if (std::exchange(waiting().saved, false))
        waiting().records = {};
    for (const QJsonValue& message : messages)
        waiting().records.append(message);
    save();
    return true;
}

void NotifiedMessages::openNoChat() { waiting().opensChat = false; }
