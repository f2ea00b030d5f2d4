/*
 * Turns calls of the app into packets for the server. A sender builds a JSON object and hands it
 * to the local send, which passes it to WS::send; a refusal there comes back as false. Packets for
 * other users get one more wrapper in relay, which puts the payload under "data" beside a "mode"
 * that names the receivers. Own text messages take a longer way: they get a mid, and a local copy
 * goes out through S_CHAT_MSG before the server has confirmed anything. What must be known of the
 * chats is asked through the function pointers in chats.
 */
#include "sys/ws/WSClient.h"

#include "Config.h"
#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/connectionManager/serverTime.h"
#include "sys/crypter/Crypter.h"
#include "sys/echo/echo.h"
#include "sys/ws/WS.h"
#include "type/TextMark.h"
#include "type/WSMethodType.h"
#include "utils/Convert.h"
#include "utils/Json.h"

#include <cmath>

// Starts with the defaults of the header, so a call made before the chat engine has filled it
// meets a function and not a null pointer.
WSClient::Chats WSClient::chats;

namespace {
constexpr qint64 numOfUnconfirmed = 4294967295; // above every real number, so that the message stands last
// The same value as the default of Text::existingMid. Any other, 0 included, makes no local copy.
constexpr qint64 newMessage = -1;

// Set by call_sendTextMessage alone, before it is known whether the message can leave, and never
// cleared.
bool wasMessage = false;

bool send(const QString& method, const QJsonValue& data)
{
    if (method != "pong")
        echo("WSClient", "send", method);
    return WS::send(method, data);
}

constexpr auto orNull = &Convert::orNull;

QJsonArray list(const QStringList& values) { return QJsonArray::fromStringList(values); }

// By the server's clock, as all others: a wrong one would put the copy above older messages.
qint64 createdAt(qint64 mid) { return qint64(serverTime(mid)); }

// The id is the negated mid: mid 1700000000000 gives id -1700000000000, so the sign alone tells a
// copy that still awaits its confirmation. The chat's uid stands under both spellings.
QJsonObject localCopy(const WSClient::Text& message, qint64 mid)
{
    QJsonObject copy {
        {"chat_uid", message.chatUID},
        {"chatUID", message.chatUID},
        {"created", createdAt(mid)},
        {"delivery", "created"},
        {"id", -mid},
        {"num", numOfUnconfirmed},
        {"mid", mid},
        {"platform", "mob"},
        {"status", "created"},
        {"text", message.text},
        {"user_avatar", orNull(Auth::profileAvatar())},
        {"user_name", orNull(Auth::username())},
        {"user_uid", orNull(Auth::uid())},
    };
    // Marks what stays on this device; call_updateTextMessage sets the same key for a local
    // change.
    if (message.doNotSendToWS)
        copy["nsws"] = true;
    return copy;
}

// The address is no part of what the user wrote, but without it the message would go to the whole chat when
// it is sent again.
void splitAddress(QJsonObject& message)
{
    const QString whole = message["text"].toString();
    const qsizetype end = TextMark::endOfAddress(whole);
    // With an end of 0 the message stays as it is and gets no address field. With an end of 10,
    // the first 10 characters become the address, and the text goes on from index 10.
    if (end == 0)
        return;
    message["address"] = whole.left(end);
    message["text"] = whole.mid(end);
}

// A packet for a chat comes out as {mode: "chat", chatUID, data: payload}. The payload is put in
// last, so a "data" key in `to` would be overwritten.
bool relay(const QJsonObject& to, const QJsonObject& payload)
{
    QJsonObject data = to;
    data["data"] = payload;
    return send(WSMethodType::BLACK_HOLE, data);
}

bool relayToUsers(const QStringList& userUIDs, const QJsonObject& payload)
{
    // The mode is the array of uids itself here, not a word such as "chat" or "group".
    return relay({{"mode", list(userUIDs)}}, payload);
}

bool relayToUsersOrOwn(const QStringList& userUIDs, const QJsonObject& payload)
{
    // An empty list becomes the mode "user". relayToUsers makes no such switch and would send the
    // empty array.
    return userUIDs.isEmpty() ? relay({{"mode", "user"}}, payload) : relayToUsers(userUIDs, payload);
}

bool relayToChat(const QString& chatUID, const QJsonObject& payload)
{
    return relay({{"mode", "chat"}, {"chatUID", chatUID}}, payload);
}

bool setModerator(const QString& channelUid, const QString& userUID, bool set)
{
    return send(
        WSMethodType::CHAT_MODERATOR_SET, QJsonObject {{"chatUID", channelUid}, {"userUid", userUID}, {"set", set}});
}

QJsonObject forChat(const QString& chatUID) { return {{"chatUID", chatUID}}; }
}

// Messages

qint64 WSClient::newMid()
{
    static qint64 last = 0;
    // Follows the clock unless that has not moved on: with last at 5000 and a clock of 5000 or
    // 4990, the result is 5001. So mids rise even within one millisecond or after the clock was
    // set back, though just within one run, as last starts at 0.
    last = qMax(Clock::unixMilliseconds(), last + 1);
    return last;
}

bool WSClient::call_sendTextMessage(const Text& message)
{
    echo("WSClient", "call_sendTextMessage", "START");
    wasMessage = true;
    // Three cases: existingMid -1 is a new message, which takes message.mid or, if that is 0, a
    // fresh one; a positive value sends an earlier message again under its old mid; 0 sends a
    // command with mid 0. Only the first goes on to the local copy.
    const bool isNew = message.existingMid == newMessage;
    const qint64 newOne = message.mid != 0 ? message.mid : newMid();
    const qint64 mid = isNew ? newOne : message.existingMid;

    // With doNotSendToWS no packet leaves, and the result just tells whether the link is up.
    bool result = WS::connected() && NetworkManager::isConnected();
    if (result && !message.doNotSendToWS) {
        QJsonObject data {{"chatUID", message.chatUID}, {"text", message.text}, {"mid", mid}};
        if (chats.isAnon(message.chatUID))
            data["anonymous"] = true;
        result = send(WSMethodType::CHAT_MESSAGE_ADD, data);
    }
    // A new message that could not leave still gets its copy if addLocallyOnNetworkFailed is set.
    // The caller then receives false although S_CHAT_MSG has announced the message.
    if (!isNew || !(result || message.addLocallyOnNetworkFailed))
        return result;

    // Told before the copy goes out, so that a listener can know the mid by the time S_CHAT_MSG
    // brings it.
    if (!message.senderId.isEmpty())
        S_MESSAGE_SENT_ADDITIONAL.invoke(message.senderId, mid);
    QJsonObject copy = localCopy(message, mid);
    // onSent comes before splitAddress because it takes the text with its address; in the other
    // order it would get the shortened one. A message that did not leave is not reported to it.
    if (result && !message.doNotSendToWS)
        chats.onSent(copy);
    splitAddress(copy);
    S_CHAT_MSG.invoke(copy);
    echo("WSClient", "call_sendTextMessage", "END");
    return result;
}

bool WSClient::call_sendQMessage(const QString& chatUID, const QString& text, bool anonymous, qint64 mid)
{
    QJsonObject data {{"chatUID", chatUID}, {"text", text}, {"qa", 1}, {"anonymous", anonymous}};
    // Left out when 0; the server then has no mid by which to know a repeat. Unlike
    // call_sendTextMessage, this sender makes no local copy.
    if (mid != 0)
        data["mid"] = mid;
    return send(WSMethodType::CHAT_MESSAGE_ADD, data);
}

void WSClient::call_sendTextMessages(const QString& chatUID, const QJsonArray& messages)
{
    send("msgsAdd", QJsonObject {{"chatUID", chatUID}, {"msgs", messages}});
}

bool WSClient::call_updateTextMessage(const QString& chatUID, const QString& text, qint64 msgID, bool updateLocaly)
{
    QJsonObject data {{"chatUID", chatUID}, {"text", text}, {"id", msgID}};
    if (!updateLocaly)
        return send(WSMethodType::CHAT_MESSAGE_CHANGE, data);
    // Nothing goes to the server on this path: the listeners get the change, and the result is
    // true even without a connection.
    data["nsws"] = true;
    S_CHAT_MSG_UPDATED.invoke(data);
    return true;
}

bool WSClient::call_removeMessage(const QString& chatUID, qint64 msgID)
{
    return send(WSMethodType::CHAT_MESSAGE_REMOVE, QJsonObject {{"chatUID", chatUID}, {"id", msgID}});
}

bool WSClient::call_addMessageReaction(const QJsonObject& message)
{
    return send(WSMethodType::CHAT_MESSAGE_REACTION, message);
}

bool WSClient::call_removeMessageReaction(const QJsonObject& message)
{
    QJsonObject data = message;
    // Taking a reaction back is the same packet with null as the reaction. It must be null, since
    // an undefined value would remove the key from the object.
    data["reaction"] = QJsonValue();
    return send(WSMethodType::CHAT_MESSAGE_REACTION, data);
}

bool WSClient::getWasMessage() { return wasMessage; }

// Chats

bool WSClient::call_chatUserEnter(const QString& chatUID)
{
    return send(WSMethodType::CHAT_USER_ENTER, forChat(chatUID));
}
bool WSClient::call_chatUserExit(const QString& chatUID)
{
    return send(WSMethodType::CHAT_USER_EXIT, forChat(chatUID));
}

bool WSClient::call_chatUserAdd(const QString& chatUID, const QStringList& userUIDs)
{
    // userUid holds a list here, but no list in call_chatUserRemove.
    return send(WSMethodType::CHAT_USER_ADD, QJsonObject {{"chatUID", chatUID}, {"userUid", list(userUIDs)}});
}

bool WSClient::call_chatUserRemove(const QString& chatUID, const QString& userUID)
{
    return send(WSMethodType::CHAT_USER_REMOVE, QJsonObject {{"chatUID", chatUID}, {"userUid", orNull(userUID)}});
}

bool WSClient::call_changeNotoficationsMode(bool value, const QString& chatUID)
{
    QJsonObject data {{"mode", value}};
    if (!chatUID.isEmpty())
        data["chatUID"] = chatUID;
    return send(WSMethodType::PUSH_ALLOW, data);
}

bool WSClient::call_chatTitleChanged(const QStringList& userUIDs, const QString& chatUID, const QString& value)
{
    // This method lies inside the payload, for the apps that receive it; the packet itself leaves
    // as BLACK_HOLE.
    return relayToUsers(
        userUIDs, {{"method", WSMethodType::CHAT_TITLE_CHANGE}, {"chatUID", chatUID}, {"topic", value}});
}

bool WSClient::call_chatAvatarChanged(const QStringList& userUIDs, const QString& chatUID, const QString& value)
{
    return relayToUsers(
        userUIDs, {{"method", WSMethodType::CHAT_AVATAR_CHANGE}, {"chatUID", chatUID}, {"avatar", orNull(value)}});
}

bool WSClient::call_chatSendAll(const QString& chatUID, const QJsonObject& data) { return relayToChat(chatUID, data); }

// Channels

bool WSClient::channel_user_ban(
    const QString& channelUid, const QString& userUid, const QString& reason, double minutes)
{
    // JSON has no NaN, so a ban without end goes out with time null, while 30 minutes go out as
    // 30. An empty reason is left out altogether.
    QJsonObject data {{"chatUID", channelUid}, {"userUid", userUid},
        {"time", std::isnan(minutes) ? QJsonValue() : QJsonValue(minutes)}};
    if (!reason.isEmpty())
        data["reason"] = reason;
    return send(WSMethodType::CHAT_USER_BAN, data);
}

bool WSClient::channel_user_kick(const QString& channelUid, const QString& userUid)
{
    return send(WSMethodType::CHAT_USER_KICK, QJsonObject {{"chatUID", channelUid}, {"userUid", userUid}});
}

bool WSClient::channel_user_unban(const QString& channelUid, const QString& userUid)
{
    return send(WSMethodType::CHAT_USER_UNBAN, QJsonObject {{"chatUID", channelUid}, {"userUid", userUid}});
}

bool WSClient::channel_change_mode(const QString& channelUid, const QString& newValue)
{
    return send(WSMethodType::CHAT_MODE_SET, QJsonObject {{"chatUID", channelUid}, {"mode", newValue}});
}

bool WSClient::channel_add_moderator(const QString& channelUid, const QString& userUID)
{
    return setModerator(channelUid, userUID, true);
}

bool WSClient::channel_remove_moderator(const QString& channelUid, const QString& userUID)
{
    return setModerator(channelUid, userUID, false);
}

// The result of the relay is dropped here and in the next two, so the caller does not learn
// whether the notice left.
void WSClient::channel_notify_background_changed(const QString& channelUid, const QString& background)
{
    relayToChat(channelUid,
        {{"method", WSMethodType::BH_METHOD_CHANNEL_BACKGROUND_CHANGED}, {"chatUID", channelUid},
            {"back", background}});
}

void WSClient::channel_notify_avatar_changed(const QString& channelUid, const QString& avatar)
{
    relayToChat(channelUid,
        {{"method", WSMethodType::BH_METHOD_CHANNEL_AVATAR_CHANGED}, {"chatUID", channelUid}, {"avatar", avatar}});
}

void WSClient::channel_notify_title_changed(const QString& channelUid, const QString& title)
{
    relayToChat(channelUid,
        {{"method", WSMethodType::BH_METHOD_CHANNEL_TITLE_CHANGED}, {"chatUID", channelUid}, {"title", title}});
}

// Users

bool WSClient::call_authorize(const QString& key) { return send(WSMethodType::AUTH, QJsonObject {{"authKey", key}}); }

bool WSClient::call_contactsOnline(const QStringList& usersUIDs, int flag, const QString& chatUID)
{
    return send(WSMethodType::USERS_ONLINE,
        QJsonObject {{"uids", list(usersUIDs)}, {"flag", flag}, {"chatUID", orNull(chatUID)}});
}

void WSClient::call_userObserve(const QStringList& uids) { send("userObserve", QJsonObject {{"uids", list(uids)}}); }

void WSClient::call_sleepMode(bool sleeping)
{
    // Without an accepted session WS::send would refuse the packet and log that, so it is not even
    // tried.
    if (WS::connected())
        send("sleepStatus", QJsonObject {{"sleep", sleeping}});
}

bool WSClient::updateUserStatus() { return send(WSMethodType::MY_STATUS, QJsonObject()); }

bool WSClient::call_notificationBadgeCount(int count) { return send("msgPushBadge", QJsonObject {{"badge", count}}); }

bool WSClient::call_pushToUser(
    const QStringList& usersUIDs, const QString& type, const QString& sound, const QJsonObject& customData)
{
    // Empty custom data is sent as null, not as {}; the key is there either way.
    const QJsonValue custom = customData.isEmpty() ? QJsonValue() : QJsonValue(customData);
    return send(
        "pushToUser", QJsonObject {{"uid", list(usersUIDs)}, {"type", type}, {"sound", sound}, {"customData", custom}});
}

// Company entry points

bool WSClient::call_entryPointStart(int pointID, const QString& chatUID, const QString& text)
{
    return send(WSMethodType::ENTRY_POINT_START,
        QJsonObject {{"pointId", pointID}, {"chatUID", chatUID}, {"text", orNull(text)}});
}

bool WSClient::call_entryPointAccept(const QString& chatUID)
{
    return send(WSMethodType::ENTRY_POINT_ACCEPT, forChat(chatUID));
}

bool WSClient::call_entryPointCancel(const QString& chatUID)
{
    return send(WSMethodType::ENTRY_POINT_CANCEL, forChat(chatUID));
}

bool WSClient::call_entryPointFinish(const QString& chatUID) { return send("entryPointFinish", forChat(chatUID)); }

bool WSClient::call_entryPointForward(const QString& userUid, const QString& chatUID)
{
    return send(WSMethodType::ENTRY_POINT_FORWARD, QJsonObject {{"userUid", userUid}, {"chatUID", chatUID}});
}

bool WSClient::call_addMemberToCompanyChat(const QStringList& userUIDs, const QString& chatUID)
{
    return relayToUsers(userUIDs, {{"method", WSMethodType::ADD_TO_COMPANY_CHAT}, {"chatUID", chatUID}});
}

// The braces make a null value, so these two packets carry data: null, whereas updateUserStatus
// sends an empty object.
void WSClient::call_getEntryPointNotifications() { send(WSMethodType::ENTRY_POINT_NOTIFICATIONS, {}); }
void WSClient::call_getCompanyOnlineUsers() { send(WSMethodType::COMPANY_ONLINE_USERS, {}); }

void WSClient::call_addAnswerInvoice(const QString& chatUID, const QString& invoiceString)
{
    send("addAnswerInvoice", QJsonObject {{"chatUID", chatUID}, {"text", invoiceString}});
}

// Relays

bool WSClient::call_blackHole(const QStringList& userUIDs, const QString& method, const QJsonObject& data)
{
    return relayToUsersOrOwn(userUIDs, {{"method", method}, {"data", data}});
}

bool WSClient::call_blackHoleWebRTC(const QStringList& userUIDs, const QString& method, const QJsonValue& data)
{
    return relayToUsersOrOwn(userUIDs, {{"method", method}, {"message", data}});
}

bool WSClient::call_blackHoleToGroup(
    const QString& group, const QString& action, const QString& scope, const QString& method, const QJsonObject& data)
{
    // The receivers are described by three fields beside the mode. Empty data turns into null, so
    // the payload keeps both of its keys.
    return relay({{"mode", "group"}, {"group", group}, {"action", action}, {"scope", orNull(scope)}},
        {{"method", orNull(method)}, {"data", data.isEmpty() ? QJsonValue() : QJsonValue(data)}});
}

QJsonObject WSClient::enciphered(const QJsonObject& payload)
{
    // The payload is written as one JSON string and then encrypted whole, field names included.
    // Nothing is sent here: the caller passes the result on, and a method given beside it to
    // call_blackHole stays readable.
    return {{"cpt", Crypter::crypt(Json::write(payload), Config::RELAY_KEY())}};
}
