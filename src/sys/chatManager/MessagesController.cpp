#include "sys/chatManager/MessagesController.h"

#include "platform/Delayed.h"
#include "sys/applicationError/ApplicationError.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/sqlite/SQLite.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"

#include <algorithm>
#include <vector>

namespace {
constexpr double secondsBetweenAttempts = 10;

struct Pending {
    QString chatUID {};
    QString text {};
    qint64 mid = 0;
};

struct State {
    bool ready = false;
    std::vector<Pending> pending {};
};

State& state()
{
    static auto* state = new State;
    return *state;
}

void checkReady()
{
    if (!state().ready)
        throw ApplicationError(ApplicationError::MESSAGE_CONTROLLER_NOT_INITIALIZED);
}

void sendFirst()
{
    if (state().pending.empty() || !NetworkManager::isConnected() || !WS::connected())
        return;
    const Pending first = state().pending.front();
    WSClient::call_sendTextMessage({.chatUID = first.chatUID, .text = first.text, .existingMid = first.mid});
}

void onTimer()
{
    Delayed::seconds(secondsBetweenAttempts, &onTimer);
    sendFirst();
}

void forgetAll() { state().pending.clear(); }

// The database has them all, and more.
void onConnected()
{
    forgetAll();
    SQLite::sendPendingMessages();
}

void onRefused(const MessageData& message)
{
    MessagesController::newRemoteMessage(message.mid);
    sendFirst();
}

void onNoSlots(const MessageData& message)
{
    MessagesController::newRemoteMessage(message.mid);
    SQLite::call_removeMessage({}, -message.mid);
}
}

void MessagesController::init()
{
    if (state().ready)
        return;
    state().ready = true;
    Auth::S_NEED_AUTHORIZATION.add(&forgetAll);
    WS::S_CONNECTED.add(&onConnected);
    WSClient::S_DUPLICATED_MESSAGE.add(&onRefused);
    WSClient::S_REMOVE_MESSAGE.add(&onRefused);
    WSClient::S_BLOCKED_NO_SLOTS_MESSAGE.add(&onNoSlots);
    Delayed::seconds(secondsBetweenAttempts, &onTimer);
}

void MessagesController::newLocalMessage(const QJsonObject& message)
{
    checkReady();
    const QString chatUID = Convert::toText(message["chat_uid"]);
    if (chatUID.isEmpty())
        return;
    if (ChatVO::isLocal(chatUID)) {
        if (const auto chat = ChatManager::getChatByUID(chatUID))
            chat->setAccessed(Convert::toNumber(message["created"]));
        return;
    }
    state().pending.push_back({chatUID, message["text"].toString(), message["mid"].toInteger()});
}

void MessagesController::newRemoteMessage(qint64 mid)
{
    checkReady();
    std::erase_if(state().pending, [&](const Pending& message) { return message.mid == mid; });
}
