#include "sys/php/PHP.h"

#include "Config.h"
#include "sys/auth/Auth.h"
#include "sys/crypter/Base64Modified.h"
#include "sys/crypter/Crypter.h"
#include "utils/Json.h"
#include "vo/CallsHistoryItemVO.h"

// Chats

void PHP::chat_start(Reply reply, const QJsonArray& userUIDS, bool createChatOnly)
{
    call(
        "chat.start", {{"userUIDS", userUIDS}}, reply, about({.userUIDs = userUIDS, .createChatOnly = createChatOnly}));
}

void PHP::call_chatCreateOrbifyn(Reply reply, quint32 orbifynid)
{
    call("chat.orbifynstart", {{"orbifynid", qint64(orbifynid)}}, reply);
}

void PHP::chat_getLatest(Reply reply, const QString& hash, const QString& ignore, int firstCount)
{
    const QJsonObject data {{"sort", "msg"}, {"hash", orNull(hash)}, {"ignore", orNull(ignore)},
        {"limit", firstCount ? firstCount : WHOLE_PAGE}};
    call("chat.hLatest", data, reply, about({.firstTime = firstCount != 0}));
}

void PHP::chat_getMessages(
    Reply reply, const QString& chatUID, const QString& hash, qint64 lastID, const QString& chatType, int firstCount)
{
    QJsonObject data {{"chatUID", chatUID}, {"hash", hash.isNull() ? "-1" : hash}, {"banan", 0}, {"stat", true}};
    if (lastID)
        data["banan"] = '-' + QString::number(lastID);
    else
        data["limit"] = firstCount ? firstCount : WHOLE_PAGE;
    setIfGiven(data, "tp", chatType);
    call("chat.hGetMessages", data, reply, about({.chatUID = chatUID, .firstTime = firstCount != 0}));
}

void PHP::chat_get(Reply reply, const QString& chatUID, bool fullKey, bool updateUnreaded)
{
    call("chat.get", {{"chatUID", chatUID}, {"fullKey", fullKey}, {"updateUnreaded", updateUnreaded}, {"ver", 1}},
        reply);
}

void PHP::chat_updateUnreadedMessages(const QString& chatUID, Reply reply)
{
    call("chat.updateUnreaded", {{"chatUID", chatUID}}, reply);
}

void PHP::chat_startOffline(Reply reply, const QString& userUID, const QString& securityKey)
{
    call("chat.startOffline", {{"userUID", userUID}, {"sKey", securityKey}}, reply);
}

void PHP::call_chatRemove(const QString& chatUID, const QString& userUID, Reply reply, Context context)
{
    call("chat.remove", {{"chatUID", chatUID}, {"userUID", userUID}}, reply, context);
}

void PHP::addUsersToChat(const QString& chatUID, const QJsonArray& users, Reply reply, const QString& requestID)
{
    call("chat.add", {{"chatUID", chatUID}, {"userUIDs", users}}, reply,
        about({.chatUID = chatUID, .users = users, .requestID = requestID}));
}

void PHP::changeChatTitle(const QString& uid, const QString& value, Reply reply, Context context)
{
    call("chat.topic", {{"chatUID", uid}, {"topic", value}}, reply, context);
}

void PHP::changeChatAvatar(const QString& uid, const QString& image, Reply reply)
{
    callPlain("chat.setAvatar", {{"chatUID", uid}, {"img", orNull(image)}}, reply);
}

// Companies, contacts and phone book

void PHP::company_getEPs(Reply reply, const QString& hash, const QString& id)
{
    const QString company = id.isNull() ? Config::BANK_COMPANY_ID() : id;
    call("company.get", {{"companyID", company}, {"hash", orNull(hash)}}, reply);
}

void PHP::company_get(Reply reply, const QString& hash) { call("company.get", {{"hash", orNull(hash)}}, reply); }

void PHP::company_startChat(Reply reply, int epID)
{
    call("company.startChat", {{"epID", epID}, {"ignoreMember", true}, {"ts", true}}, reply);
}

void PHP::call_openSupportChat(Reply reply, int epID)
{
    QJsonObject data {{"epID", epID}};
    if (Auth::type() == "guest")
        data["guestUID"] = Auth::uid();
    call("company.startChat", data, reply);
}

void PHP::getCompanyMemberProfile(Reply reply, const QString& uid, const QString& hash)
{
    call("company.getCompanyMemberData", {{"mUID", uid}, {"hash", orNull(hash)}}, reply);
}

void PHP::contacts_get(Reply reply, const QString& hash)
{
    call("contacts.get", {{"hash", orNull(hash)}, {"ver", 1}}, reply);
}

void PHP::bots_get(Reply reply, const QString& hash) { call("contacts.botList", {{"hash", orNull(hash)}}, reply); }

void PHP::addUserToMemo(Reply reply, const QString& uid, const QString& userName, const QString& info)
{
    const QJsonValue name = userName.isEmpty() ? QJsonValue() : QJsonValue(Base64Modified::encode(userName.toUtf8()));
    call("memobook.addContact", {{"uid", uid}, {"name", name}, {"info", info}, {"c", true}}, reply);
}

void PHP::phonebook_sync(Reply reply, const QJsonArray& phones, const QString& hash, const QString& devID)
{
    const QJsonObject data {{"phones", phones}, {"hash", hash.isEmpty() ? "0" : hash}, {"devID", devID}, {"ver", 1}};
    call("phonebook.sync", data, reply);
}

void PHP::phonebook_invite(Reply reply, const QString& phone)
{
    call("phonebook.invite", {{"phone", phone}, {"ver", 1}}, reply);
}

void PHP::findating_get(Reply reply, const QString& hash) { call("findating.get", {{"hash", orNull(hash)}}, reply); }

void PHP::search_all(Reply reply, const QString& value) { call("search.all", {{"part", value}, {"ver", 1}}, reply); }

void PHP::search_channel(Reply reply, const QString& value) { call("irc.getByCodename", {{"code", value}}, reply); }

void PHP::search_category(Reply reply, const QString& value)
{
    call("question.getCategories", {{"search", value}}, reply);
}

// Calls

void PHP::calls_get(Reply reply, const QString& hash) { call("call.getAll", {{"hash", orNull(hash)}}, reply); }

void PHP::sendNewCallInfo(CallsHistoryItemVO& newCall, Reply reply)
{
    QJsonObject data {{"cID", newCall.id()}, {"toUID", newCall.userUID()}, {"t", "placed"}};
    if (newCall.pid() > 0) {
        const QJsonObject entryPoint {{"pid", newCall.pid()}, {"pidTitle", orNull(newCall.title())}};
        data["data"] = Crypter::cryptAES(Json::write(entryPoint), Auth::uid());
    }
    call("call.set", data, reply);
}

void PHP::updateCallInfo(const QString& callId, const QString& callStatus, Reply reply)
{
    call("call.upd", {{"cID", callId}, {"t", callStatus}}, reply);
}

void PHP::markCallsSeen(Reply reply) { call("call.viewed", {}, reply); }

// Channels

void PHP::channelStart(Reply reply, const QString& title, const QString& mode, const QJsonObject& settings)
{
    QJsonObject data {{"settings", settings}};
    setIfGiven(data, "topic", title);
    setIfGiven(data, "type", mode);
    call("irc.start", data, reply);
}

void PHP::channelGet(Reply reply, const QString& hash)
{
    call("irc.channels", {{"my", false}, {"hash", orNull(hash)}}, reply);
}

void PHP::irc_updateSetting(
    Reply reply, const QString& chatUID, const QString& settingsType, const QJsonValue& value, Context context)
{
    call("irc.updateSetting", {{"cuid", chatUID}, {"k", settingsType}, {"val", value}}, reply, context);
}

void PHP::irc_setAvatar(Reply reply, const QString& channelUID, const QString& imageString)
{
    call("irc.setAvatar", {{"chatUID", channelUID}, {"img", orNull(imageString)}}, reply);
}

void PHP::irc_changeTopic(Reply reply, const QString& channelUID, const QString& value, Context context)
{
    call("irc.topic", {{"chatUID", channelUID}, {"topic", value}, {"b64", true}}, reply, context);
}

void PHP::irc_addModerator(Reply reply, const QString& channelUID, const QString& userUID, Context context)
{
    call("irc.addOP", {{"chatUID", channelUID}, {"uid", userUID}, {"remove", false}}, reply, context);
}

void PHP::irc_removeModerator(Reply reply, const QString& channelUID, const QString& userUID, Context context)
{
    call("irc.addOP", {{"chatUID", channelUID}, {"uid", userUID}, {"remove", true}}, reply, context);
}

void PHP::irc_getBans(Reply reply, const QString& channelUID, Context context)
{
    call("irc.getBans", {{"chatUID", channelUID}, {"ver", 1}}, reply, context);
}

void PHP::irc_getSettings(Reply reply, const QString& channelUID, Context context)
{
    call("irc.getSettings", {{"uid", channelUID}}, reply, context);
}

void PHP::irc_remove(Reply reply, const QString& channelUID, Context context)
{
    call("irc.close", {{"uid", channelUID}}, reply, context);
}

void PHP::irc_subscribe(Reply reply, const QString& channelUID, Context context)
{
    call("irc.signChannel", {{"cuid", channelUID}}, reply, context);
}

void PHP::irc_unsubscribe(Reply reply, const QString& channelUID, Context context)
{
    call("irc.exitChannel", {{"cuid", channelUID}}, reply, context);
}

void PHP::addBotToChannel(const QString& channelID, const QString& botID, Reply reply, const QString& requestID)
{
    call("irc.signBotToChannel", {{"cuid", channelID}, {"botUID", botID}, {"action", "sign"}}, reply,
        about({.chatUID = channelID, .botUID = botID, .requestID = requestID}));
}

void PHP::removeBotFromChannel(const QString& channelID, const QString& botID, Reply reply, const QString& requestID)
{
    call("irc.signBotToChannel", {{"cuid", channelID}, {"botUID", botID}, {"action", "delete"}}, reply,
        about({.chatUID = channelID, .botUID = botID, .requestID = requestID}));
}
