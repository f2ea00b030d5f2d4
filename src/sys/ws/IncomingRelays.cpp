#include "sys/ws/IncomingRelays.h"

#include "Config.h"
#include "sys/auth/Auth.h"
#include "sys/crypter/Crypter.h"
#include "sys/ws/WSClient.h"
#include "type/WSMethodType.h"
#include "utils/Convert.h"
#include "utils/Json.h"

#include <QHash>

#include <algorithm>

namespace {
constexpr auto hasAll = &IncomingRelays::hasAll;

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
        WSClient::S_QUESTION_CLOSED.invoke(relay.inner["quid"].toString(), relay.sender);
}

void relayPuzzlePaid(const Relay& relay)
{
    if (hasAll(relay.inner, {"user_uid"}) && relay.inner["user_uid"].toString() == relay.sender)
        WSClient::S_PUZZLE_PAID.invoke(relay.inner);
}

void relayWriting(const Relay& relay)
{
    const QString userUID = relay.payload["userUID"].toString();
    if (hasAll(relay.payload, {"chatUID", "userUID", "userName"}) && userUID == relay.sender && userUID != Auth::uid())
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
        {WSMethodType::BH_METHOD_CHANNEL_BACKGROUND_CHANGED, "back", ChannelUpdate::BACKGROUND_CHANGED},
        {WSMethodType::BH_METHOD_CHANNEL_AVATAR_CHANGED, "avatar", ChannelUpdate::AVATAR_CHANGED},
        {WSMethodType::BH_METHOD_CHANNEL_TITLE_CHANGED, "title", ChannelUpdate::TITLE_CHANGED},
    };
    const QString chatUID = relay.payload["chatUID"].toString();
    if (!WSClient::chats.isManagedBy(chatUID, relay.sender) && !Config::isAdmin(relay.sender))
        return;
    for (const Look& look : looks)
        if (relay.payload["method"].toString() == look.method && relay.payload.contains(look.field))
            WSClient::S_CHANNEL_UPDATE.invoke({.event = look.event,
                .chatUID = chatUID,
                .value = relay.payload[QLatin1String(look.field)].toString()});
}

void relayCompanyChat(const Relay& relay)
{
    WSClient::S_BL_ADD_TO_COMPANY_CHAT_BY_REQUEST.invoke(relay.payload["chatUID"].toString());
}

void relayPhase(const Relay& relay) { WSClient::S_UPDATE_ENTRY_POINTS.invoke(relay.payload); }

// Mostly of calls.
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
        {WSMethodType::CALL_SIGNALING, &relaySignaling},
        {WSMethodType::QUESTION_CREATED, &relayInner<WSClient::S_QUESTION_NEW>},
        {WSMethodType::QUESTION_UPDATED, &relayInner<WSClient::S_QUESTION_UPDATED>},
        {WSMethodType::QUESTION_CLOSED, &relayQuestionClosed},
        {WSMethodType::PUZZLE_PAID, &relayPuzzlePaid},
        {WSMethodType::CHAT_USER_WRITING, &relayWriting},
        {WSMethodType::CHAT_TITLE_CHANGE, &relayTitle},
        {WSMethodType::CHAT_AVATAR_CHANGE, &relayAvatar},
        {WSMethodType::BH_METHOD_CHANNEL_BACKGROUND_CHANGED, &relayChannelLook},
        {WSMethodType::BH_METHOD_CHANNEL_AVATAR_CHANGED, &relayChannelLook},
        {WSMethodType::BH_METHOD_CHANNEL_TITLE_CHANGED, &relayChannelLook},
        {WSMethodType::ADD_TO_COMPANY_CHAT, &relayCompanyChat},
        {WSMethodType::SET_PHASE, &relayPhase},
        {WSMethodType::CHANNEL_CREATED, &relayChannel<WSClient::S_CHANNEL_NEW>},
        {WSMethodType::CHANNEL_CLOSED, &relayChannel<WSClient::S_CHANNEL_CLOSED>},
    };
    return *table;
}
}

bool IncomingRelays::hasAll(const QJsonObject& data, std::initializer_list<const char*> names)
{
    return std::all_of(names.begin(), names.end(),
        [&data](const char* name) { return !Convert::toText(data[QLatin1String(name)]).isEmpty(); });
}

void IncomingRelays::handle(const QJsonObject& packet)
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
