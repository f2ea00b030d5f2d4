#pragma once

#include "data/MessageData.h"
#include "sys/signals/Signal.h"
#include "sys/ws/ChannelUpdate.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QStringList>

#include <limits>

// The language of the WebSocket: a sender for each packet that leaves, a signal for each event that arrives.
// Senders with a result tell whether the packet left; nothing is queued.
class WSClient {
public:
    // What the link must know of the chats. The chat engine fills it when it starts.
    struct Chats {
        // The user asks in this question chat without his name.
        bool (*isAnon)(const QString& chatUID) = [](const QString&) { return false; };
        bool (*isOpen)(const QString& chatUID) = [](const QString&) { return false; };
        // The user owns or moderates the channel.
        bool (*isManagedBy)(const QString& chatUID, const QString& userUID)
            = [](const QString&, const QString&) { return false; };
        // False for chats that this phone does not know, true for everybody in a channel.
        bool (*isMember)(const QString& chatUID, const QString& userUID)
            = [](const QString&, const QString&) { return false; };
        bool (*isGroup)(const QString& chatUID) = [](const QString&) { return false; };
        // A new message left and awaits its confirmation. Its text is as sent, with the address.
        void (*onSent)(const QJsonObject& message) = [](const QJsonObject&) {};
        // Messages that the server has not confirmed, {text, mid} each.
        void (*sendAgain)(const QString& chatUID, const QJsonArray& messages)
            = [](const QString&, const QJsonArray&) {};
    };
    static Chats chats;

    // The time of sending, in milliseconds. It names a message until the server has given it an id, so no two share it.
    static qint64 newMid();

    // Messages. A text may be addressed to one member: "^", his uid, "^" and the enciphered text.
    struct Text {
        QString chatUID {};
        QString text {};
        qint64 mid = 0; // of a new message; 0 = a new one
        qint64 existingMid = -1; // of a message sent again; 0 for a command to the chat, which leaves no copy
        bool addLocallyOnNetworkFailed = true;
        QString senderId {}; // comes back with S_MESSAGE_SENT_ADDITIONAL
        bool doNotSendToWS = false; // for this device only
    };
    static bool call_sendTextMessage(const Text& message);
    // With a mid the server takes it once, however often it is sent.
    static bool call_sendQMessage(const QString& chatUID, const QString& text, bool anonymous = false, qint64 mid = 0);
    static void call_sendTextMessages(const QString& chatUID, const QJsonArray& messages); // {text, mid} each
    static bool call_updateTextMessage(
        const QString& chatUID, const QString& text, qint64 msgID, bool updateLocaly = false);
    static bool call_removeMessage(const QString& chatUID, qint64 msgID);
    static bool call_addMessageReaction(const QJsonObject& message); // {chatUID, id, reaction}
    static bool call_removeMessageReaction(const QJsonObject& message);
    // The user has sent something since the app started.
    static bool getWasMessage();

    // Chats
    static bool call_chatUserEnter(const QString& chatUID);
    static bool call_chatUserExit(const QString& chatUID);
    static bool call_chatUserAdd(const QString& chatUID, const QStringList& userUIDs);
    static bool call_chatUserRemove(const QString& chatUID, const QString& userUID = {});
    static bool call_changeNotoficationsMode(bool value, const QString& chatUID = {}); // "" = all chats
    static bool call_chatTitleChanged(const QStringList& userUIDs, const QString& chatUID, const QString& value);
    static bool call_chatAvatarChanged(const QStringList& userUIDs, const QString& chatUID, const QString& value);
    static bool call_chatSendAll(const QString& chatUID, const QJsonObject& data);

    // Channels
    static bool channel_user_ban(const QString& channelUid, const QString& userUid, const QString& reason,
        double minutes = std::numeric_limits<double>::quiet_NaN()); // NaN = for ever
    static bool channel_user_kick(const QString& channelUid, const QString& userUid);
    static bool channel_user_unban(const QString& channelUid, const QString& userUid);
    static bool channel_change_mode(const QString& channelUid, const QString& newValue);
    static bool channel_add_moderator(const QString& channelUid, const QString& userUID);
    static bool channel_remove_moderator(const QString& channelUid, const QString& userUID);
    static void channel_notify_background_changed(const QString& channelUid, const QString& background);
    static void channel_notify_avatar_changed(const QString& channelUid, const QString& avatar);
    static void channel_notify_title_changed(const QString& channelUid, const QString& title);

    // Users
    static bool call_authorize(const QString& key);
    static bool call_contactsOnline(const QStringList& usersUIDs, int flag, const QString& chatUID = {});
    static void call_userObserve(const QStringList& uids);
    static void call_sleepMode(bool sleeping);
    static bool call_pushToUser(const QStringList& usersUIDs, const QString& type = "call",
        const QString& sound = "42.caf", const QJsonObject& customData = {});

    // Company entry points
    static bool call_entryPointStart(int pointID, const QString& chatUID, const QString& text = {});
    static void call_addAnswerInvoice(const QString& chatUID, const QString& invoiceString);

    // Relays: the server hands `data` on to the users, or to all who subscribed to a group.
    static bool call_blackHole(const QStringList& userUIDs, const QString& method, const QJsonObject& data);
    static bool call_blackHoleToGroup(const QString& group, const QString& action, const QString& scope = {},
        const QString& method = {}, const QJsonObject& data = {});
    // For a payload that must not travel readable: {cpt}.
    static QJsonObject enciphered(const QJsonObject& payload);

    // Takes every packet that arrives: see IncomingPackets.cpp, IncomingRelays.cpp.
    static void handlePacket(const QJsonObject& packet);

    // Connection and users
    static inline constinit Signal<QJsonObject> S_MESSAGE {"WSClient.S_MESSAGE"}; // empty when one leaves
    static inline constinit Signal<> S_AUTHORIZED {"WSClient.S_AUTHORIZED"};
    static inline constinit Signal<QString> S_AUTHORIZED_ERROR {"WSClient.S_AUTHORIZED_ERROR"};
    static inline constinit Signal<QJsonValue> S_ONLINE_USERS {"WSClient.S_ONLINE_USERS"};
    static inline constinit Signal<QJsonObject> S_ONLINE_USER {"WSClient.S_ONLINE_USER"};
    static inline constinit Signal<QJsonObject> S_USERS_STATUS {"WSClient.S_USERS_STATUS"};
    static inline constinit Signal<QString> S_OFFLINE_USER {"WSClient.S_OFFLINE_USER"};
    static inline constinit Signal<QString, QString> S_USER_CREATED {"WSClient.S_USER_CREATED"}; // phone, name
    static inline constinit Signal<QJsonObject> S_USER_PROFILE_UPDATE {"WSClient.S_USER_PROFILE_UPDATE"};
    static inline constinit Signal<QJsonObject> S_USER_TOAD {"WSClient.S_USER_TOAD"};
    static inline constinit Signal<QString, bool> S_USER_BLOCK_STATUS {"WSClient.S_USER_BLOCK_STATUS"}; // uid, blocked
    static inline constinit Signal<bool> S_PUSH_GLOBAL_STATUS {"WSClient.S_PUSH_GLOBAL_STATUS"};
    static inline constinit Signal<bool, QString> S_PUSH_CHAT_STATUS {"WSClient.S_PUSH_CHAT_STATUS"}; // ..., chat

    // Company entry points
    static inline constinit Signal<QJsonValue> S_BL_NOTIFICATION_UPDATED {"WSClient.S_BL_NOTIFICATION_UPDATED"};
    static inline constinit Signal<QJsonValue> S_BL_NOTIFICATION_ADD {"WSClient.S_BL_NOTIFICATION_ADD"};
    static inline constinit Signal<QJsonValue> S_BL_ENTRY_POINT_FORVARD {"WSClient.S_BL_ENTRY_POINT_FORVARD"};
    static inline constinit Signal<QJsonValue> S_BL_NOTIFICATION_ACCEPTED_ERR {
        "WSClient.S_BL_NOTIFICATION_ACCEPTED_ERR"};
    static inline constinit Signal<QJsonValue> S_BL_ENTRY_POINT_CANCEL {"WSClient.S_BL_ENTRY_POINT_CANCEL"};
    static inline constinit Signal<QJsonValue> S_BL_ENTRY_POINTS_NOTIFICATIONS {
        "WSClient.S_BL_ENTRY_POINTS_NOTIFICATIONS"};
    static inline constinit Signal<QJsonValue> S_BL_COMPANY_ONLINE_USERS {"WSClient.S_BL_COMPANY_ONLINE_USERS"};
    static inline constinit Signal<QJsonValue> S_BL_COMPANY_ONLINE_USER_STATUS {
        "WSClient.S_BL_COMPANY_ONLINE_USER_STATUS"};
    static inline constinit Signal<QString> S_BL_ADD_TO_COMPANY_CHAT_BY_REQUEST {
        "WSClient.S_BL_ADD_TO_COMPANY_CHAT_BY_REQUEST"}; // chat
    static inline constinit Signal<QJsonObject> S_UPDATE_ENTRY_POINTS {"WSClient.S_UPDATE_ENTRY_POINTS"};

    // Messages. The copy of an own message that the server has not confirmed has a negative id and, if it is
    // addressed to one member, its `address` apart from the `text`.
    static inline constinit Signal<QJsonObject> S_CHAT_MSG {"WSClient.S_CHAT_MSG"};
    static inline constinit Signal<QJsonObject> S_CHAT_MSG_UPDATED {"WSClient.S_CHAT_MSG_UPDATED"};
    static inline constinit Signal<QJsonObject> S_CHAT_MSG_REMOVED {"WSClient.S_CHAT_MSG_REMOVED"};
    static inline constinit Signal<QJsonObject> S_MESSAGE_REACTION {"WSClient.S_MESSAGE_REACTION"};
    static inline constinit Signal<QString, qint64> S_MESSAGE_SENT_ADDITIONAL {
        "WSClient.S_MESSAGE_SENT_ADDITIONAL_invoke"}; // sender id, mid

    // Own messages that the server refused
    static inline constinit Signal<QString> S_MSG_ADD_ERROR {
        "WSClient.S_MSG_ADD_ERROR"}; // of ErrorCode, for the chat screen
    static inline constinit Signal<MessageData> S_REMOVE_MESSAGE {"WSClient.S_REMOVE_MESSAGE"};
    static inline constinit Signal<MessageData> S_BLOCKED_MESSAGE {"WSClient.S_BLOCKED_MESSAGE"};
    static inline constinit Signal<MessageData> S_BLOCKED_NO_SLOTS_MESSAGE {"WSClient.S_BLOCKED_NO_SLOTS_MESSAGE"};
    static inline constinit Signal<MessageData> S_DUPLICATED_MESSAGE {"WSClient.S_DUPLICATED_MESSAGE"};

    // Chats and channels
    struct Writing {
        QString chatUID {};
        QString userUID {};
        QString userName {};
    };
    struct ChatChange {
        QString chatUID {};
        QString value {};
    };
    static inline constinit Signal<QJsonObject> S_CHAT_USERS_ADD {"WSClient.S_CHAT_USERS_CHANGED"};
    static inline constinit Signal<QJsonObject> S_CHAT_USER_REMOVE {"WSClient.S_CHAT_USER_REMOVE"};
    static inline constinit Signal<QJsonObject> S_CHAT_USER_ENTER {"WSClient.S_CHAT_USER_ENTER"};
    static inline constinit Signal<QJsonObject> S_CHAT_USER_EXIT {"WSClient.S_CHAT_USER_EXIT"};
    static inline constinit Signal<Writing> S_USER_WRITING {"WSClient.S_USER_WRITING"};
    static inline constinit Signal<ChatChange> S_CHAT_TITLE_CHANGE {"WSClient.S_CHAT_CHANGES"};
    static inline constinit Signal<ChatChange> S_CHAT_AVATAR_CHANGE {"WSClient.S_CHAT_AVATAR_CHANGE"};
    static inline constinit Signal<ChannelUpdate> S_CHANNEL_UPDATE {"WSClient.S_CHANNEL_UPDATE"};
    static inline constinit Signal<QJsonObject> S_CHANNEL_NEW {"WSClient.S_CHANNEL_NEW"};
    static inline constinit Signal<QJsonObject> S_CHANNEL_CLOSED {"WSClient.S_CHANNEL_CLOSED"};
    static inline constinit Signal<QJsonObject> S_PAID_BAN_USER_BANNED {"WSClient.S_PAID_BAN_USER_BANNED"};
    static inline constinit Signal<QJsonObject> S_PAID_BAN_USER_UNBANNED {"WSClient.S_PAID_BAN_USER_UNBANNED"};

    // Relays
    static inline constinit Signal<QJsonObject> S_QUESTION_NEW {"WSClient.S_QUESTION_NEW"};
    static inline constinit Signal<QJsonObject> S_QUESTION_UPDATED {"WSClient.S_ANSWER_UPDATED"};
    static inline constinit Signal<QString, QString> S_QUESTION_CLOSED {
        "WSClient.S_QUESTION_CLOSED"}; // question, who says so
    static inline constinit Signal<QJsonObject> S_PUZZLE_PAID {"WSClient.S_PUZZLE_PAID"};
    static inline constinit Signal<QJsonObject, QString> S_SIGNALING {"WSClient.S_SIGNALING"}; // payload, sender
    static inline constinit Signal<QJsonObject> S_BLACK_HOLE {"WSClient.S_BLACK_HOLE"}; // {sender, data {method, data}}

    // --- Offered; the app does without them so far ---
    static bool call_entryPointAccept(const QString& chatUID);
    static bool call_entryPointCancel(const QString& chatUID);
    static bool call_entryPointFinish(const QString& chatUID);
    static bool call_entryPointForward(const QString& userUid, const QString& chatUID);
    static bool call_addMemberToCompanyChat(const QStringList& userUIDs, const QString& chatUID);
    static void call_getEntryPointNotifications();
    static void call_getCompanyOnlineUsers();
    // The payload's own data stands under "message".
    static bool call_blackHoleWebRTC(const QStringList& userUIDs, const QString& method, const QJsonValue& data);
    static bool call_notificationBadgeCount(int count);
    static bool updateUserStatus();
};
