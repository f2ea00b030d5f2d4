#include "Config.h"
#include "data/UserBanData.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/crypter/Crypter.h"
#include "sys/echo/echo.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "utils/Convert.h"
#include "utils/Json.h"

#include <QHash>

#include <algorithm>

namespace {
// Neither absent, null nor "".
bool hasAll(const QJsonObject& data, std::initializer_list<const char*> names)
{
    return std::all_of(names.begin(), names.end(),
        [&data](const char* name) { return !Convert::toText(data[QLatin1String(name)]).isEmpty(); });
}

// Hands the packet's data on as it is.
template <auto& signal> void pass(const QJsonObject& packet)
{
    const QJsonValue data = packet["data"];
    if constexpr (std::is_same_v<decltype(signal), Signal<QJsonObject>&>)
        signal.invoke(data.toObject());
    else if constexpr (std::is_same_v<decltype(signal), Signal<QJsonArray>&>)
        signal.invoke(data.toArray());
    else
        signal.invoke(data);
}

void notify(const QString& event, const QString& chatUID, const QString& value)
{
    WSClient::S_CHANNEL_UPDATE.invoke({.event = event, .chatUID = chatUID, .value = value});
}

void fail(const QString& words, const QString& reason)
{
    ToastMessage::display(words + ": " + reason);
}

// Connection and users

void onPing(const QJsonObject& packet)
{
    WS::send("pong", packet["data"]);
}

void onUserOffline(const QJsonObject& packet)
{
    WSClient::S_OFFLINE_USER.invoke(packet["data"]["uid"].toString());
}

void onUserCreated(const QJsonObject& packet)
{
    const QJsonValue data = packet["data"];
    WSClient::S_USER_CREATED.invoke(Convert::toText(data["phone"]), Convert::toText(data["name"]));
}

void onUserProfileUpdate(const QJsonObject& packet)
{
    const QJsonValue profile = Json::parse(packet["data"].toString());
    if (profile.isObject())
        WSClient::S_USER_PROFILE_UPDATE.invoke(profile.toObject());
    else
        echo("WSClient", "handlePacket", "userProfileUpdate: JSON ERROR!!!", true);
}

void onInit(const QJsonObject&)
{
    WSClient::S_AUTHORIZED.invoke();
}

// The server only writes "auth" to refuse the key.
void onAuth(const QJsonObject& packet)
{
    const QJsonValue info = packet["data"]["info"];
    const bool hasWords = packet.contains("error") && !info.isUndefined();
    WSClient::S_AUTHORIZED_ERROR.invoke(hasWords ? Convert::toText(info) : "Auth error");
}

template <bool blocked> void onBlock(const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    if (hasAll(data, {"uid"}))
        WSClient::S_USER_BLOCK_STATUS.invoke(data["uid"].toString(), blocked);
}

void onPushAllow(const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    if (!data.contains("mode"))
        return;
    const bool allowed = Convert::truthy(data["mode"]);
    const QString chatUID = Convert::toText(data["chatUID"]);
    if (chatUID.isNull())
        WSClient::S_PUSH_GLOBAL_STATUS.invoke(allowed);
    else
        WSClient::S_PUSH_CHAT_STATUS.invoke(allowed, chatUID);
}

// Messages

struct Refusal {
    const char* reason;
    bool isBlock;
    const char* error; // for the chat screen
};
constexpr Refusal refusals[] = {
    {"Wrong status", false, "questionClosed"},
    {"You are blocked", true, "youBlockedInChat"},
    {"Moderated channel", true, "noRightsSendInChannel"},
    {"You don't have right", false, "noRightsSendInChannelBlocked"},
    {"You are banned", true, "youBanned"},
};

void onRefused(const QJsonObject& data)
{
    const QString reason = data["reason"].toString();
    echo("WSClient", "msgAdd", reason, true);
    if (!hasAll(data, {"chatUID", "mid"}))
        return;
    const MessageData message {
        .chatUID = data["chatUID"].toString(), .mid = qint64(Convert::toNumber(data["mid"]))};

    if (reason == "Duplicate key") {
        WSClient::S_DUPLICATED_MESSAGE.invoke(message);
        return;
    }
    if (reason == "No free slots") {
        WSClient::S_BLOCKED_NO_SLOTS_MESSAGE.invoke(message);
        WSClient::S_MSG_ADD_ERROR.invoke("noFreeSlotsInQuestion");
        return;
    }
    const auto refusal = std::find_if(std::begin(refusals), std::end(refusals),
        [&reason](const Refusal& row) { return reason == row.reason; });
    if (refusal == std::end(refusals))
        return;
    if (reason == "You are banned")
        notify(ChannelUpdate::BANNED, message.chatUID, {});
    if (refusal->isBlock)
        WSClient::S_BLOCKED_MESSAGE.invoke(message);
    WSClient::S_REMOVE_MESSAGE.invoke(message);
    if (WSClient::chats.isOpen(message.chatUID))
        WSClient::S_MSG_ADD_ERROR.invoke(refusal->error);
}

void onMessage(const QJsonObject& packet)
{
    static const QString form = QString(Config::BOUNDS) + R"({"method":"form")";
    const QJsonObject data = packet["data"].toObject();
    if (data["error"].toBool())
        onRefused(data);
    else if (!data["text"].toString().startsWith(form))
        WSClient::S_CHAT_MSG.invoke(data);
}

// Chats and channels

template <auto& signal> void onMembers(const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    if (data["error"].toBool())
        echo("WSClient", packet["method"].toString(), data["reason"].toString(), true);
    else
        signal.invoke(data);
}

void onUserEnter(const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    if (!data.contains("error"))
        WSClient::S_CHAT_USER_ENTER.invoke(data);
}

void onKick(const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    if (data.contains("error")) {
        if (hasAll(data, {"reason"}))
            fail(Lang::failedUserKick, data["reason"].toString());
    } else if (hasAll(data, {"chatUID", "userUid"})) {
        notify(ChannelUpdate::KICKED, data["chatUID"].toString(), data["userUid"].toString());
    }
}

void onBan(const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    if (data.contains("error")) {
        if (hasAll(data, {"reason"}))
            fail(Lang::failedUserBan, data["reason"].toString());
        return;
    }
    if (!hasAll(data, {"chatUID", "userUid"}))
        return;
    const auto ban = make<UserBanData>();
    if (data.contains("banEndTime") && data.contains("banCreateTime") && data.contains("moderatorUID")
        && data.contains("reason")) {
        ban->uid = data["userUid"].toString();
        ban->moderator = data["moderatorUID"].toString();
        ban->reason = data["reason"].toString();
        ban->banCreatedTime = Convert::toNumber(data["banCreateTime"]) / 1000;
        ban->banEndTime = Convert::toNumber(data["banEndTime"]) / 1000;
    }
    WSClient::S_CHANNEL_UPDATE.invoke(
        {.event = ChannelUpdate::BANNED, .chatUID = data["chatUID"].toString(), .ban = ban});
}

void onUnban(const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    if (hasAll(data, {"chatUID", "userUid"}))
        notify(ChannelUpdate::UNBAN, data["chatUID"].toString(), data["userUid"].toString());
}

void onMode(const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    if (hasAll(data, {"chatUID", "mode"}))
        notify(ChannelUpdate::MODE_CHANGED, data["chatUID"].toString(), data["mode"].toString());
}

void onModerator(const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    const bool set = data["set"].toBool();
    if (data.contains("error")) {
        const LangText words = !data.contains("set") ? Lang::failedMamageModerator
            : set                                    ? Lang::failedAddModerator
                                                     : Lang::failedRemoveModerator;
        fail(words, data["reason"].toString());
        return;
    }
    const bool isWhole = hasAll(data, {"chatUID", "userUid"}) && data.contains("avatar")
        && data.contains("moderatorUID") && data.contains("name") && data.contains("set");
    if (!isWhole)
        return;
    const QString chatUID = data["chatUID"].toString();
    const QString userUID = data["userUid"].toString();
    if (!set) {
        notify(ChannelUpdate::MODERATOR_REMOVED, chatUID, userUID);
        return;
    }
    WSClient::S_CHANNEL_UPDATE.invoke({
        .event = ChannelUpdate::MODERATOR_ADDED,
        .chatUID = chatUID,
        .value = userUID,
        .moderator = {{"uid", userUID}, {"name", data["name"]}, {"avatar", data["avatar"]}},
    });
}

// Relays: what another user's app sends through the server, which vouches for nothing but the sender.

struct Relay {
    QJsonObject packet {}; // {sender, data}
    QString sender {};
    QJsonObject payload {}; // {method, ...}
    QJsonObject inner {}; // the payload's own data
};

template <auto& signal> void relayInner(const Relay& relay)
{
    if (!relay.inner.isEmpty())
        signal.invoke(relay.inner);
}

template <auto& signal> void relayChannel(const Relay& relay)
{
    if (hasAll(relay.inner, {"cuid"}))
        signal.invoke(relay.inner);
}

void relaySignaling(const Relay& relay)
{
    if (!relay.sender.isEmpty() && relay.sender != Auth::uid() && !relay.inner.isEmpty())
        WSClient::S_SIGNALING.invoke(relay.inner, relay.sender);
}

void relayQuestionClosed(const Relay& relay)
{
    if (hasAll(relay.inner, {"quid"}))
        WSClient::S_QUESTION_CLOSED.invoke(relay.inner["quid"].toString());
}

void relayPuzzlePaid(const Relay& relay)
{
    if (hasAll(relay.inner, {"user_uid"}) && relay.inner["user_uid"].toString() == relay.sender)
        WSClient::S_PUZZLE_PAID.invoke(relay.inner);
}

void relayWriting(const Relay& relay)
{
    const QString userUID = relay.payload["userUID"].toString();
    if (hasAll(relay.payload, {"chatUID", "userUID", "userName"}) && userUID == relay.sender
        && userUID != Auth::uid())
        WSClient::S_USER_WRITING.invoke(
            {relay.payload["chatUID"].toString(), userUID, relay.payload["userName"].toString()});
}

void relayTitle(const Relay& relay)
{
    if (hasAll(relay.payload, {"chatUID", "topic"}))
        WSClient::S_CHAT_TITLE_CHANGE.invoke(
            {relay.payload["chatUID"].toString(), relay.payload["topic"].toString(), relay.sender});
}

void relayAvatar(const Relay& relay)
{
    if (hasAll(relay.payload, {"chatUID", "avatar"}))
        WSClient::S_CHAT_AVATAR_CHANGE.invoke(
            {relay.payload["chatUID"].toString(), relay.payload["avatar"].toString(), relay.sender});
}

void relayChannelLook(const Relay& relay)
{
    struct Look {
        const char* method;
        const char* field;
        const char* event;
    };
    constexpr Look looks[] = {
        {"ch_back_ch", "back", ChannelUpdate::BACKGROUND_CHANGED},
        {"ch_ava_ch", "avatar", ChannelUpdate::AVATAR_CHANGED},
        {"ch_title_ch", "title", ChannelUpdate::TITLE_CHANGED},
    };
    const QString chatUID = relay.payload["chatUID"].toString();
    if (!WSClient::chats.isManagedBy(chatUID, relay.sender) && !Config::isAdmin(relay.sender))
        return;
    for (const Look& look : looks)
        if (relay.payload["method"].toString() == look.method && relay.payload.contains(look.field))
            notify(look.event, chatUID, relay.payload[QLatin1String(look.field)].toString());
}

void relayCompanyChat(const Relay& relay)
{
    WSClient::S_BL_ADD_TO_COMPANY_CHAT_BY_REQUEST.invoke(relay.payload["chatUID"].toString());
}

void relayPhase(const Relay& relay)
{
    WSClient::S_UPDATE_ENTRY_POINTS.invoke(relay.payload);
}

// The calls subsystem's, mostly.
void relayOther(const Relay& relay)
{
    const bool isCall = relay.payload["method"].toString().startsWith("call_");
    if (isCall && relay.inner["senderUID"].toString() != relay.sender)
        return;
    QJsonObject payload = relay.payload;
    if (!relay.inner.isEmpty())
        payload["data"] = relay.inner;
    QJsonObject packet = relay.packet;
    packet["data"] = payload;
    WSClient::S_BLACK_HOLE.invoke(packet);
}

const QHash<QString, void (*)(const Relay&)>& relays()
{
    static const auto* table = new QHash<QString, void (*)(const Relay&)> {
        {"callSignaling", &relaySignaling},
        {"questionCreated", &relayInner<WSClient::S_QUESTION_NEW>},
        {"questionUpdated", &relayInner<WSClient::S_QUESTION_UPDATED>},
        {"questionClosed", &relayQuestionClosed},
        {"puzzlePaid", &relayPuzzlePaid},
        {"userWriting", &relayWriting},
        {"topicChange", &relayTitle},
        {"avatarChange", &relayAvatar},
        {"ch_back_ch", &relayChannelLook},
        {"ch_ava_ch", &relayChannelLook},
        {"ch_title_ch", &relayChannelLook},
        {"addToCompanyChat", &relayCompanyChat},
        {"set_phase", &relayPhase},
        {"channelCreated", &relayChannel<WSClient::S_CHANNEL_NEW>},
        {"channelClosed", &relayChannel<WSClient::S_CHANNEL_CLOSED>},
    };
    return *table;
}

void onRelay(const QJsonObject& packet)
{
    const QJsonValue data = packet["data"];
    Relay relay {
        .packet = data.toObject(),
        .sender = data["sender"].toString(),
        .payload = data["data"].toObject(),
        .inner = data["data"]["data"].toObject(),
    };
    const QString method = data["data"]["method"].toString();
    if (method.isEmpty())
        return;
    if (const QString cipher = data["data"]["data"]["cpt"].toString(); !cipher.isEmpty()) {
        const QJsonValue clear = Json::parse(Crypter::decrypt(cipher, Config::RELAY_KEY()));
        if (!clear.isObject())
            return;
        relay.inner = clear.toObject();
    }
    relays().value(method, &relayOther)(relay);
}

struct Entry {
    void (*handle)(const QJsonObject& packet) = nullptr;
    bool isFrequent = false; // not logged
};

const QHash<QString, Entry>& packets()
{
    static const auto* table = new QHash<QString, Entry> {
        {"ping", {&onPing, true}},
        {"usersOnline", {&pass<WSClient::S_ONLINE_USERS>, true}},
        {"userOnline", {&pass<WSClient::S_ONLINE_USER>, true}},
        {"userStatus", {&pass<WSClient::S_USERS_STATUS>, true}},
        {"userOffline", {&onUserOffline, true}},
        {"userCreated", {&onUserCreated}},
        {"userProfileUpdate", {&onUserProfileUpdate}},
        {"init", {&onInit}},
        {"auth", {&onAuth}},
        {"userToad", {&pass<WSClient::S_USER_TOAD>}},
        {"userBlock", {&onBlock<true>}},
        {"userUnblock", {&onBlock<false>}},
        {"pushAllow", {&onPushAllow}},
        {"blackHole", {&onRelay}},

        {"epEvent", {&pass<WSClient::S_BL_NOTIFICATION_UPDATED>}},
        {"entryPointStart", {&pass<WSClient::S_BL_NOTIFICATION_ADD>}},
        {"entryPointForward", {&pass<WSClient::S_BL_ENTRY_POINT_FORVARD>}},
        {"entryPointAccept", {&pass<WSClient::S_BL_NOTIFICATION_ACCEPTED_ERR>}},
        {"entryPointCancel", {&pass<WSClient::S_BL_ENTRY_POINT_CANCEL>}},
        {"getEntryPointNotifications", {&pass<WSClient::S_BL_ENTRY_POINTS_NOTIFICATIONS>}},
        {"getCompanyOnlineUsers", {&pass<WSClient::S_BL_COMPANY_ONLINE_USERS>}},
        {"getCompanyUserOnlineStatus", {&pass<WSClient::S_BL_COMPANY_ONLINE_USER_STATUS>}},

        {"msgAdd", {&onMessage}},
        {"msgChange", {&pass<WSClient::S_CHAT_MSG_UPDATED>}},
        {"msgRemove", {&pass<WSClient::S_CHAT_MSG_REMOVED>}},
        {"msgReaction", {&pass<WSClient::S_MESSAGE_REACTION>}},
        {"chatUserAdd", {&onMembers<WSClient::S_CHAT_USERS_ADD>}},
        {"chatUserRemove", {&onMembers<WSClient::S_CHAT_USER_REMOVE>}},
        {"chatUserEnter", {&onUserEnter}},
        {"chatUserExit", {&pass<WSClient::S_CHAT_USER_EXIT>}},
        {"paidBan", {&pass<WSClient::S_PAID_BAN_USER_BANNED>}},
        {"paidUnban", {&pass<WSClient::S_PAID_BAN_USER_UNBANNED>}},

        {"userKick", {&onKick}},
        {"userBan", {&onBan}},
        {"userUnban", {&onUnban}},
        {"setMode", {&onMode}},
        {"chatModerator", {&onModerator}},
    };
    return *table;
}
}

void WSClient::handlePacket(const QJsonObject& packet)
{
    S_MESSAGE.invoke(packet);
    const QString method = packet["method"].toString();
    const Entry entry = packets().value(method);
    if (!entry.isFrequent)
        echo("WSClient", "handlePacket", method);
    if (entry.handle)
        entry.handle(packet);
}
