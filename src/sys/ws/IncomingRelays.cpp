/*
 * Handles what users send each other through the server. handle() unpacks the packet into a Relay,
 * decrypts its inner data if need be, and looks the method up in a table of pairs: a check of the
 * sender and an action. The action runs only if the check agrees, and mostly raises one signal of
 * WSClient. The checks rest on what WSClient::chats knows about members and managers. A method
 * without a row goes to relayOther.
 */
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

// One unpacked packet, as the checks and actions see it. After decryption only `inner` is clear:
// `packet` and `payload` still hold the cipher, so encrypted fields have to be read from `inner`.
struct Relay {
    QJsonObject packet {}; // {sender, data}
    QString sender {};
    QJsonObject payload {}; // {method, ...}
    QJsonObject inner {}; // the payload's own data
};

// --- Who may send it: nobody else's packets get further ---

bool fromAnybody(const Relay&) { return true; }

// Any member may change the look of a group, but in a chat that is not one this way is closed to
// everybody.
bool fromMemberOfGroup(const Relay& relay)
{
    const QString chatUID = relay.payload["chatUID"].toString();
    return WSClient::chats.isGroup(chatUID) && WSClient::chats.isMember(chatUID, relay.sender);
}

bool fromManager(const Relay& relay)
{
    return WSClient::chats.isManagedBy(relay.payload["chatUID"].toString(), relay.sender)
        || Config::isAdmin(relay.sender);
}

// The uid in the payload must be the sender's own, so a member can't show somebody else as
// writing.
bool fromWriter(const Relay& relay)
{
    return relay.payload["userUID"].toString() == relay.sender
        && WSClient::chats.isMember(relay.payload["chatUID"].toString(), relay.sender);
}

// Reads the inner data, not the payload, and so works only because handle() decrypts before it
// asks.
bool fromBuyer(const Relay& relay)
{
    return relay.inner["user_uid"].toString() == relay.sender
        && WSClient::chats.isMember(relay.inner["chatUID"].toString(), relay.sender);
}

// --- What becomes of it ---

template <auto& signal> void relayInner(const Relay& relay)
{
    // Empty also when the data was missing or no object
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
    // Leaves out what this user sent himself, and what names no sender, as the listener needs one
    // to compare with the call's other party.
    if (!relay.sender.isEmpty() && relay.sender != Auth::uid() && !relay.inner.isEmpty())
        WSClient::S_SIGNALING.invoke(relay.inner, relay.sender);
}

void relayQuestionClosed(const Relay& relay)
{
    // The sender goes along so that the listener can compare him with the question's author.
    if (hasAll(relay.inner, {"quid"}))
        WSClient::S_QUESTION_CLOSED.invoke(relay.inner["quid"].toString(), relay.sender);
}

void relayWriting(const Relay& relay)
{
    const QString userUID = relay.payload["userUID"].toString();
    // fromWriter has made sure that this uid is the sender's, so the comparison leaves out the
    // user's own typing.
    if (hasAll(relay.payload, {"userName"}) && userUID != Auth::uid())
        WSClient::S_USER_WRITING.invoke(
            {relay.payload["chatUID"].toString(), userUID, relay.payload["userName"].toString()});
}

void relayTitle(const Relay& relay)
{
    if (hasAll(relay.payload, {"topic"}))
        WSClient::S_CHAT_TITLE_CHANGE.invoke({relay.payload["chatUID"].toString(), relay.payload["topic"].toString()});
}

void relayAvatar(const Relay& relay)
{
    if (hasAll(relay.payload, {"avatar"}))
        WSClient::S_CHAT_AVATAR_CHANGE.invoke(
            {relay.payload["chatUID"].toString(), relay.payload["avatar"].toString()});
}

// Serves three methods, each with its own field and event: a payload with the method for the title
// and {title: "x"} raises TITLE_CHANGED with the value "x". An "avatar" in that same payload would
// be ignored.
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
    for (const Look& look : looks)
        if (relay.payload["method"].toString() == look.method && relay.payload.contains(look.field))
            WSClient::S_CHANNEL_UPDATE.invoke({.event = look.event,
                .chatUID = relay.payload["chatUID"].toString(),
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
    // A call names its sender in the inner data as well, and both must agree. Other methods are
    // not compared.
    const bool isCall = relay.payload["method"].toString().startsWith("call_");
    if (isCall && relay.inner["senderUID"].toString() != relay.sender)
        return;
    // Puts the packet together again with the clear data in place of the cipher, so that listeners
    // find it at data.data.data whether it came encrypted or not. Without inner data the payload
    // stays as it came.
    QJsonObject payload = relay.payload;
    if (!relay.inner.isEmpty())
        payload["data"] = relay.inner;
    QJsonObject packet = relay.packet;
    packet["data"] = payload;
    WSClient::S_BLACK_HOLE.invoke(packet);
}

struct Kind {
    bool (*isFromWhoMay)(const Relay&);
    void (*pass)(const Relay&);
};

// A check must read the uids from where the action takes its data, payload or inner. A method left
// out here is not ignored: it reaches relayOther with no check but the one for calls.
const QHash<QString, Kind>& relays()
{
    static const auto* table = new QHash<QString, Kind> {
        {WSMethodType::CHAT_TITLE_CHANGE, {&fromMemberOfGroup, &relayTitle}},
        {WSMethodType::CHAT_AVATAR_CHANGE, {&fromMemberOfGroup, &relayAvatar}},
        {WSMethodType::BH_METHOD_CHANNEL_BACKGROUND_CHANGED, {&fromManager, &relayChannelLook}},
        {WSMethodType::BH_METHOD_CHANNEL_AVATAR_CHANGED, {&fromManager, &relayChannelLook}},
        {WSMethodType::BH_METHOD_CHANNEL_TITLE_CHANGED, {&fromManager, &relayChannelLook}},
        {WSMethodType::CHAT_USER_WRITING, {&fromWriter, &relayWriting}},
        {WSMethodType::PUZZLE_PAID, {&fromBuyer, &relayInner<WSClient::S_PUZZLE_PAID>}},
        // They only say that the server is to be asked. A question's author is believed by who listens.
        {WSMethodType::QUESTION_CREATED, {&fromAnybody, &relayInner<WSClient::S_QUESTION_NEW>}},
        {WSMethodType::QUESTION_UPDATED, {&fromAnybody, &relayInner<WSClient::S_QUESTION_UPDATED>}},
        {WSMethodType::QUESTION_CLOSED, {&fromAnybody, &relayQuestionClosed}},
        {WSMethodType::CHANNEL_CREATED, {&fromAnybody, &relayChannel<WSClient::S_CHANNEL_NEW>}},
        {WSMethodType::CHANNEL_CLOSED, {&fromAnybody, &relayChannel<WSClient::S_CHANNEL_CLOSED>}},
        {WSMethodType::SET_PHASE, {&fromAnybody, &relayPhase}},
        {WSMethodType::ADD_TO_COMPANY_CHAT, {&fromAnybody, &relayCompanyChat}},
        // Only the call itself knows its other party.
        {WSMethodType::CALL_SIGNALING, {&fromAnybody, &relaySignaling}},
    };
    return *table;
}
}

// False as soon as one field is missing or empty. It goes through toText because
// QJsonValue::toString() gives an empty string for a number, such as a `mid`.
bool IncomingRelays::hasAll(const QJsonObject& data, std::initializer_list<const char*> names)
{
    return std::all_of(names.begin(), names.end(),
        [&data](const char* name) { return !Convert::toText(data[QLatin1String(name)]).isEmpty(); });
}

void IncomingRelays::handle(const QJsonObject& packet)
{
    const QJsonValue data = packet["data"];
    // A level that is missing or no object gives empty texts and objects here, so nothing has to
    // be checked in between.
    Relay relay {
        .packet = data.toObject(),
        .sender = data["sender"].toString(),
        .payload = data["data"].toObject(),
        .inner = data["data"]["data"].toObject(),
    };
    const QString method = data["data"]["method"].toString();
    if (method.isEmpty())
        return;
    // Decrypted before the check, which may need the inner data. What does not turn into a JSON
    // object is dropped, or the actions would take the cipher for the data.
    if (const QString cipher = data["data"]["data"]["cpt"].toString(); !cipher.isEmpty()) {
        const QJsonValue clear = Json::parse(Crypter::decrypt(cipher, Config::RELAY_KEY()));
        if (!clear.isObject())
            return;
        relay.inner = clear.toObject();
    }
    const Kind kind = relays().value(method, {&fromAnybody, &relayOther});
    if (kind.isFromWhoMay(relay))
        kind.pass(relay);
}
