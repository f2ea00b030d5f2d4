/*
 * Takes each packet from the server and turns it into signals of WSClient. handlePacket first
 * shows the packet to the listeners of S_MESSAGE, then looks its method up in one table and calls
 * the handler found there. A handler checks the fields it needs and drops the packet, or only logs
 * it, when they are not there; a few also answer the server or show a toast. Packets that users
 * send each other go on to IncomingRelays. The handlers keep no state between packets.
 */
#include "Config.h"
#include "data/UserBanData.h"
#include "langs/Lang.h"
#include "sys/echo/echo.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/IncomingRelays.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ErrorCode.h"
#include "type/WSMethodType.h"
#include "utils/Convert.h"
#include "utils/Json.h"

#include <QHash>

#include <algorithm>

namespace {
constexpr auto hasAll = &IncomingRelays::hasAll;

// Hands the packet's data on as it is.
template <auto& signal> void pass(const QJsonObject& packet)
{
    const QJsonValue data = packet["data"];
    // A signal of objects gets an empty one when the data is anything else. The others get the
    // value itself, so that an array comes through too.
    if constexpr (std::is_same_v<decltype(signal), Signal<QJsonObject>&>)
        signal.invoke(data.toObject());
    else
        signal.invoke(data);
}

// For changes that one text describes. The moderator stays empty and the ban null.
void notify(const QString& event, const QString& chatUID, const QString& value)
{
    WSClient::S_CHANNEL_UPDATE.invoke({.event = event, .chatUID = chatUID, .value = value});
}

void fail(const QString& words, const QString& reason) { ToastMessage::display(words + ": " + reason); }

// Connection and users

void onPing(const QJsonObject& packet) { WS::send("pong", packet["data"]); }

void onUserOffline(const QJsonObject& packet) { WSClient::S_OFFLINE_USER.invoke(packet["data"]["uid"].toString()); }

void onUserCreated(const QJsonObject& packet)
{
    const QJsonValue data = packet["data"];
    WSClient::S_USER_CREATED.invoke(Convert::toText(data["phone"]), Convert::toText(data["name"]));
}

void onUserProfileUpdate(const QJsonObject& packet)
{
    // The data is a string that holds JSON itself, so it has to be parsed once more. Unless that
    // gives an object, there is only a line in the log.
    const QJsonValue profile = Json::parse(packet["data"].toString());
    if (profile.isObject())
        WSClient::S_USER_PROFILE_UPDATE.invoke(profile.toObject());
    else
        echo("WSClient", "handlePacket", "userProfileUpdate: JSON ERROR!!!", true);
}

void onInit(const QJsonObject&) { WSClient::S_AUTHORIZED.invoke(); }

// The server only writes "auth" to refuse the key.
void onAuth(const QJsonObject& packet)
{
    const QJsonValue info = packet["data"]["info"];
    // The words are taken from the data, but only when "error" stands beside it in the packet:
    // {error, data: {info: "x"}} gives "x", and without the error it is "Auth error".
    const bool hasWords = packet.contains("error") && !info.isUndefined();
    WSClient::S_AUTHORIZED_ERROR.invoke(hasWords ? Convert::toText(info) : "Auth error");
}

// Serves two rows of the table: the template argument is the status handed on, true for
// "userBlock" and false for "userUnblock".
template <bool blocked> void onBlock(const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    if (hasAll(data, {"uid"}))
        WSClient::S_USER_BLOCK_STATUS.invoke(data["uid"].toString(), blocked);
}

void onPushAllow(const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    // Without a mode there is no status to tell, and a missing one must not be read as "not
    // allowed".
    if (!data.contains("mode"))
        return;
    const bool allowed = Convert::truthy(data["mode"]);
    const QString chatUID = Convert::toText(data["chatUID"]);
    // Null means that no chat was named, and the status is the global one. An empty text that is
    // not null still goes the way of a chat.
    if (chatUID.isNull())
        WSClient::S_PUSH_GLOBAL_STATUS.invoke(allowed);
    else
        WSClient::S_PUSH_CHAT_STATUS.invoke(allowed, chatUID);
}

// Messages

struct Refusal {
    // Compared as a whole with the server's text, so it must be the same to the letter.
    const char* reason;
    // S_BLOCKED_MESSAGE is raised too, ahead of the removal
    bool isBlock;
    // Raised only while the chat is open
    const char* error;
};
// A reason that is neither here nor handled by name in onRefused ends in the log: the message is
// not removed and no error is raised.
constexpr Refusal refusals[] = {
    {"Wrong status", false, ErrorCode::QUESTION_CLOSED},
    {"You are blocked", true, ErrorCode::YOU_BLOCKED_IN_CHAT},
    {"Moderated channel", true, ErrorCode::NO_RIGHTS_SEND_IN_CHANNEL},
    {"You don't have right", false, ErrorCode::NO_RIGHTS_SEND_IN_CHANNEL_BLOCKED},
    {"You are banned", true, ErrorCode::YOU_BANNED},
};

void onRefused(const QJsonObject& data)
{
    const QString reason = data["reason"].toString();
    echo("WSClient", "msgAdd", reason, true);
    // The chat and the mid are what the listeners get to find the refused message by, so without
    // both there is nothing to do.
    if (!hasAll(data, {"chatUID", "mid"}))
        return;
    const MessageData message {
        .chatUID = data["chatUID"].toString(), .mid = Convert::toInt64(Convert::toNumber(data["mid"]))};

    // These two reasons return early: they have signals of their own, and S_REMOVE_MESSAGE is not
    // raised for them.
    if (reason == "Duplicate key") {
        WSClient::S_DUPLICATED_MESSAGE.invoke(message);
        return;
    }
    if (reason == "No free slots") {
        // Unlike the errors at the end, this one is raised whether or not the chat is open.
        WSClient::S_BLOCKED_NO_SLOTS_MESSAGE.invoke(message);
        WSClient::S_MSG_ADD_ERROR.invoke(ErrorCode::NO_FREE_SLOTS_IN_QUESTION);
        return;
    }
    const auto refusal = std::find_if(
        std::begin(refusals), std::end(refusals), [&reason](const Refusal& row) { return reason == row.reason; });
    if (refusal == std::end(refusals))
        return;
    // The ban in this update stays null, which tells it from the one that onBan sends.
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
    // Built once, at the first message. The match is to the letter: "method" has to be the first
    // key and no space may stand in between, or the message is passed on like any other.
    static const QString form = QString(Config::BOUNDS) + R"({"method":"form")";
    const QJsonObject data = packet["data"].toObject();
    if (data["error"].toBool())
        return onRefused(data);
    // Only this device's own copies have such ids: it would be sent again in the user's name.
    if (Convert::toNumber(data["id"]) < 0)
        return;
    if (!data["text"].toString().startsWith(form))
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
    // The mere presence of "error" stops it here, whatever its value, while onMembers asks whether
    // it is true.
    if (!data.contains("error"))
        WSClient::S_CHAT_USER_ENTER.invoke(data);
}

void onKick(const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    // A refusal without a reason is dropped silently, as there would be nothing to put after the
    // colon.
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
    // Made in any case, so that listeners get a ban that is not null. Its fields are filled only
    // when the packet has all four details; otherwise they keep their defaults.
    const auto ban = make<UserBanData>();
    if (data.contains("banEndTime") && data.contains("banCreateTime") && data.contains("moderatorUID")
        && data.contains("reason")) {
        ban->uid = data["userUid"].toString();
        ban->moderator = data["moderatorUID"].toString();
        ban->reason = data["reason"].toString();
        // Both times are divided by 1000 on the way: 1'700'000'000'000 becomes 1'700'000'000.
        ban->banCreatedTime = Convert::toNumber(data["banCreateTime"]) / 1000;
        ban->banEndTime = Convert::toNumber(data["banEndTime"]) / 1000;
    }
    // The value is left empty here: the user's uid travels in the ban.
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

// One answer serves both adding and removing, and "set" tells which.
void onModerator(const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    const bool set = data["set"].toBool();
    if (data.contains("error")) {
        // Without "set" nobody knows which of the two failed, so the words are the general ones.
        // {error, set: false} gives those for a failed removal.
        const LangText words = !data.contains("set") ? Lang::failedMamageModerator
            : set                                    ? Lang::failedAddModerator
                                                     : Lang::failedRemoveModerator;
        fail(words, data["reason"].toString());
        return;
    }
    // The two uids must have a text, the rest need only be there: a moderator with an empty avatar
    // still counts. "set" is asked for because a missing one reads as false and would pass for a
    // removal.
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

// The defaults are what an unknown method gets from the table: it is logged, and no handler is
// called.
struct Entry {
    void (*handle)(const QJsonObject& packet) = nullptr;
    bool isFrequent = false; // not logged
};

// The table is built at the first call and never deleted. A new method needs a row here; `pass`
// will do when its data needs no check.
const QHash<QString, Entry>& packets()
{
    static const auto* table = new QHash<QString, Entry> {
        {"ping", {&onPing, true}},
        {WSMethodType::USERS_ONLINE, {&pass<WSClient::S_ONLINE_USERS>, true}},
        {"userOnline", {&pass<WSClient::S_ONLINE_USER>, true}},
        {"userStatus", {&pass<WSClient::S_USERS_STATUS>, true}},
        {"userOffline", {&onUserOffline, true}},
        {"userCreated", {&onUserCreated}},
        {"userProfileUpdate", {&onUserProfileUpdate}},
        {"init", {&onInit}},
        {WSMethodType::AUTH, {&onAuth}},
        {"userToad", {&pass<WSClient::S_USER_TOAD>}},
        {"userBlock", {&onBlock<true>}},
        {"userUnblock", {&onBlock<false>}},
        {WSMethodType::PUSH_ALLOW, {&onPushAllow}},
        {WSMethodType::BLACK_HOLE, {&IncomingRelays::handle}},

        {"epEvent", {&pass<WSClient::S_BL_NOTIFICATION_UPDATED>}},
        {WSMethodType::ENTRY_POINT_START, {&pass<WSClient::S_BL_NOTIFICATION_ADD>}},
        {WSMethodType::ENTRY_POINT_FORWARD, {&pass<WSClient::S_BL_ENTRY_POINT_FORVARD>}},
        {WSMethodType::ENTRY_POINT_ACCEPT, {&pass<WSClient::S_BL_NOTIFICATION_ACCEPTED_ERR>}},
        {WSMethodType::ENTRY_POINT_CANCEL, {&pass<WSClient::S_BL_ENTRY_POINT_CANCEL>}},
        {WSMethodType::ENTRY_POINT_NOTIFICATIONS, {&pass<WSClient::S_BL_ENTRY_POINTS_NOTIFICATIONS>}},
        {WSMethodType::COMPANY_ONLINE_USERS, {&pass<WSClient::S_BL_COMPANY_ONLINE_USERS>}},
        {"getCompanyUserOnlineStatus", {&pass<WSClient::S_BL_COMPANY_ONLINE_USER_STATUS>}},

        {WSMethodType::CHAT_MESSAGE_ADD, {&onMessage}},
        {WSMethodType::CHAT_MESSAGE_CHANGE, {&pass<WSClient::S_CHAT_MSG_UPDATED>}},
        {WSMethodType::CHAT_MESSAGE_REMOVE, {&pass<WSClient::S_CHAT_MSG_REMOVED>}},
        {WSMethodType::CHAT_MESSAGE_REACTION, {&pass<WSClient::S_MESSAGE_REACTION>}},
        {WSMethodType::CHAT_USER_ADD, {&onMembers<WSClient::S_CHAT_USERS_ADD>}},
        {WSMethodType::CHAT_USER_REMOVE, {&onMembers<WSClient::S_CHAT_USER_REMOVE>}},
        {WSMethodType::CHAT_USER_ENTER, {&onUserEnter}},
        {WSMethodType::CHAT_USER_EXIT, {&pass<WSClient::S_CHAT_USER_EXIT>}},
        {WSMethodType::PAID_BAN_BANNED, {&pass<WSClient::S_PAID_BAN_USER_BANNED>}},
        {WSMethodType::PAID_BAN_UNBANNED, {&pass<WSClient::S_PAID_BAN_USER_UNBANNED>}},

        {WSMethodType::CHAT_USER_KICK_RESPONSE, {&onKick}},
        {WSMethodType::CHAT_USER_BAN_RESPONSE, {&onBan}},
        {WSMethodType::CHAT_USER_UNBAN_RESPONSE, {&onUnban}},
        {WSMethodType::CHAT_CHANGE_MODE_RESPONSE, {&onMode}},
        {WSMethodType::CHAT_MODERATOR_SET_RESPONSE, {&onModerator}},
    };
    return *table;
}
}

void WSClient::handlePacket(const QJsonObject& packet)
{
    // Comes before the handler, so that AnsweredPackets has struck off the answered packet before
    // a signal can lead to a new one of the same kind, which this answer would match as well.
    S_MESSAGE.invoke(packet);
    const QString method = packet["method"].toString();
    const Entry entry = packets().value(method);
    if (!entry.isFrequent)
        echo("WSClient", "handlePacket", method);
    if (entry.handle)
        entry.handle(packet);
}
