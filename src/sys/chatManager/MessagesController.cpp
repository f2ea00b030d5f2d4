/*
 * Remembers texts that went out until they are settled, and repeats the oldest one while there is
 * a connection. newLocalMessage appends to the list; newRemoteMessage strikes out by mid and then
 * tells S_SETTLED. In between, a timer that renews itself and a refusal both lead to sendFirst. A
 * new connection drops the list, since the database then sends what is pending. init must come
 * first: both list methods throw before it.
 */
#include "sys/chatManager/MessagesController.h"

#include "platform/Delayed.h"
#include "sys/applicationError/ApplicationError.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/OutgoingMessages.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/sqlite/SQLite.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "utils/Convert.h"

#include <algorithm>
#include <vector>

namespace {
constexpr double secondsBetweenAttempts = 10;

struct Pending {
    QString chatUID {};
    QString text {};
    qint64 mid = 0;
};

bool isReady = false;
constinit OfSession<std::vector<Pending>> pending;

void checkReady()
{
    if (!isReady)
        throw ApplicationError(ApplicationError::MESSAGE_CONTROLLER_NOT_INITIALIZED);
}

void sendFirst()
{
    // One message at a time, the oldest first: another gets its turn when this one is settled.
    if (pending().empty() || !NetworkManager::isConnected() || !WS::connected())
        return;
    const Pending& first = pending().front();
    MessagesController::sendTextMessages(first.chatUID, {QJsonObject {{"text", first.text}, {"mid", first.mid}}});
}

void onTimer()
{
    Delayed::seconds(secondsBetweenAttempts, &onTimer);
    sendFirst();
}

// The database has them all, and more.
void onConnected()
{
    pending().clear();
    SQLite::sendPendingMessages();
}

void onRefused(const MessageData& message)
{
    MessagesController::newRemoteMessage(message.mid);
    sendFirst();
}

void onNoSlots(const MessageData& message)
{
    // The database keeps an unconfirmed message under its mid made negative: mid 57 is id -57.
    MessagesController::newRemoteMessage(message.mid);
    SQLite::call_removeMessage({}, -message.mid);
}
}

void MessagesController::init()
{
    // A second run would start a second chain of timers and add the handlers again.
    if (isReady)
        return;
    isReady = true;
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
    pending().push_back({chatUID, message["text"].toString(), message["mid"].toInteger()});
}

void MessagesController::newRemoteMessage(qint64 mid)
{
    checkReady();
    std::erase_if(pending(), [&](const Pending& message) { return message.mid == mid; });
    // Goes out even when nothing was struck, as after a reconnect has emptied the list.
    S_SETTLED.invoke(mid);
}

bool MessagesController::awaitsReceipt() { return !pending().empty() && WS::connected(); }

void MessagesController::sendTextMessages(const QString& chatUID, const QJsonArray& messages)
{
    // Until then they stay where they are kept.
    OutgoingMessages::whenReady(chatUID, [=] {
        // Only a message that travels alone can say that its author asks in secret.
        if (messages.size() > 1 && !ChatManager::isAnon(chatUID))
            return WSClient::call_sendTextMessages(chatUID, messages);
        for (const QJsonValue& message : messages)
            WSClient::call_sendTextMessage({.chatUID = chatUID,
                .text = message["text"].toString(),
                .existingMid = Convert::toInt64(Convert::toNumber(message["mid"]))});
    });
}
