/*
 * Keeps a record of each packet whose method has a known answer until that answer comes or the
 * packet is given up. onSent writes the record, onPacket strikes it off, onDisconnected drops what
 * counts as refused, and sendLost repeats the rest on the next connection. A record's name is its
 * time of sending, so it serves both as key and as age. Which records went out on the present
 * connection is held in memory alone.
 */
#include "sys/ws/AnsweredPackets.h"

#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/auth/OfSession.h"
#include "sys/store/KeptRecords.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/WSMethodType.h"

#include <QSet>

#include <algorithm>

namespace {
// Milliseconds
constexpr qint64 longestAnswer = 60'000; // what has none by then was refused
constexpr qint64 longestWait = 600'000; // later the user may have set something else on his other phone

// By the time of sending: {method, data, isAgain}
KeptRecords& unanswered()
{
    static auto* records = new KeptRecords("unansweredPackets");
    return *records;
}

struct Connection {
    QSet<QString> onTheirWay {}; // of these
    qint64 lastHeard = 0;
};
constinit OfSession<Connection> connection; // the present one

// Null: nothing waits for one.
const char* answerTo(const QString& method)
{
    using Type = WSMethodType;
    constexpr std::pair<const char*, const char*> answers[] = {
        {Type::PUSH_ALLOW, Type::PUSH_ALLOW},
        {Type::CHAT_MESSAGE_CHANGE, Type::CHAT_MESSAGE_CHANGE},
        {Type::CHAT_MESSAGE_REMOVE, Type::CHAT_MESSAGE_REMOVE},
        {Type::CHAT_USER_KICK, Type::CHAT_USER_KICK_RESPONSE},
        {Type::CHAT_USER_BAN, Type::CHAT_USER_BAN_RESPONSE},
        {Type::CHAT_USER_UNBAN, Type::CHAT_USER_UNBAN_RESPONSE},
        {Type::CHAT_MODE_SET, Type::CHAT_CHANGE_MODE_RESPONSE},
        {Type::CHAT_MODERATOR_SET, Type::CHAT_MODERATOR_SET_RESPONSE},
    };
    const auto* known
        = std::ranges::find_if(answers, [&](const auto& each) { return method == QLatin1String(each.first); });
    return known == std::end(answers) ? nullptr : known->second;
}

// Compares only the fields that the answer carries: a packet with chatUID "a" and userUid "b" is
// answered by {chatUID: "a"}, but not by {chatUID: "c"}.
bool isAnswer(const QJsonValue& sent, const QJsonObject& packet)
{
    const QJsonObject wanted = sent["data"].toObject();
    const QJsonObject data = packet["data"].toObject();
    return packet["method"] == QLatin1String(answerTo(sent["method"].toString()))
        && std::ranges::all_of(
            wanted.keys(), [&](const QString& field) { return !data.contains(field) || data[field] == wanted[field]; });
}

// A field missing on both sides counts as equal. The wished value is not compared, so a new mode
// for a chat replaces the one still waiting, while a kick and a ban of one user stay apart by
// their methods.
bool isAboutSame(const QJsonValue& sent, const QString& method, const QJsonObject& data)
{
    constexpr const char* names[] = {"chatUID", "id", "userUid"};
    return sent["method"] == method && std::ranges::all_of(names, [&](const char* name) {
        return sent["data"][QLatin1String(name)] == data[QLatin1String(name)];
    });
}

void onPacket(const QJsonObject& packet)
{
    if (packet.isEmpty()) // it leaves
        return;
    connection().lastHeard = Clock::unixMilliseconds();
    // A copy, so that removing a record does not disturb the loop. One packet strikes off one
    // record at most.
    const QJsonObject all = unanswered().all();
    for (auto sent = all.begin(); sent != all.end(); ++sent)
        if (isAnswer(sent.value(), packet))
            return unanswered().remove(sent.key());
}

// Only a removal is right however late it comes.
bool isOutdated(const QString& name, qint64 time, qint64 limit)
{
    return unanswered().value(name)["method"] != WSMethodType::CHAT_MESSAGE_REMOVE && time - name.toLongLong() > limit;
}

// A phone that slept notices late.
void onDisconnected()
{
    const Connection last = std::exchange(connection(), {});
    // Sent at 1'000'000 and last heard at 1'061'000: the server was there for 61 s without
    // answering, so the record goes. Last heard at 1'030'000, it stays for the next connection.
    for (const QString& name : last.onTheirWay)
        if (isOutdated(name, last.lastHeard, longestAnswer))
            unanswered().remove(name);
}

void sendAgain(const QString& name)
{
    QJsonObject sent = unanswered().value(name);
    // One repetition is all, for a removal too. The name stays that of the first sending, so the
    // age counts from there.
    if (sent["isAgain"].toBool() || isOutdated(name, Clock::unixMilliseconds(), longestWait))
        return unanswered().remove(name);
    if (!WS::send(sent["method"].toString(), sent["data"]))
        return;
    connection().onTheirWay.insert(name);
    sent["isAgain"] = true;
    unanswered().set(name, sent);
}

void sendLost()
{
    const QStringList names = unanswered().all().keys();
    for (const QString& name : names)
        if (!connection().onTheirWay.contains(name))
            sendAgain(name);
}

// Whoever repeats such a packet himself comes first.
void onConnected()
{
    // What passes through onSent within this frame replaces its older record and is on its way
    // already, so sendLost leaves it alone.
    Delayed::frames(
        1, +[] { unanswered().whenLoaded(&sendLost); });
}
}

void AnsweredPackets::init()
{
    WSClient::S_MESSAGE.add(&onPacket);
    WS::S_DISCONNECTED.add(&onDisconnected);
    WS::S_CONNECTED.add(&onConnected);
}

void AnsweredPackets::onSent(const QString& method, const QJsonObject& data)
{
    if (!answerTo(method))
        return;
    // The latest wish holds.
    const QJsonObject all = unanswered().all();
    for (auto sent = all.begin(); sent != all.end(); ++sent)
        if (isAboutSame(sent.value(), method, data))
            unanswered().remove(sent.key());
    const QString name = QString::number(WSClient::newMid());
    connection().onTheirWay.insert(name);
    unanswered().set(name, {{"method", method}, {"data", data}});
}
