#include "sys/ws/AnsweredPackets.h"

#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/auth/OfSession.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/WSMethodType.h"

#include <algorithm>
#include <vector>

namespace {
struct Sent {
    QString method {};
    QJsonObject data {};
    qint64 time = 0;
    bool isLost = false;
    bool isAgain = false;
};

constinit OfSession<std::vector<Sent>> unanswered;
constexpr qint64 longestWait = 60'000; // milliseconds; what has no answer by then was refused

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

bool isAnswer(const Sent& sent, const QJsonObject& packet)
{
    const QJsonObject data = packet["data"].toObject();
    return packet["method"] == QLatin1String(answerTo(sent.method))
        && std::ranges::all_of(sent.data.keys(),
            [&](const QString& field) { return !data.contains(field) || data[field] == sent.data[field]; });
}

bool isAboutSame(const QJsonObject& one, const QJsonObject& other)
{
    constexpr const char* names[] = {"chatUID", "id", "userUid"};
    return std::ranges::all_of(
        names, [&](const char* name) { return one[QLatin1String(name)] == other[QLatin1String(name)]; });
}

void onPacket(const QJsonObject& packet)
{
    auto& waiting = unanswered();
    const auto answered = std::ranges::find_if(waiting, [&](const Sent& sent) { return isAnswer(sent, packet); });
    if (answered != waiting.end())
        waiting.erase(answered);
}

void onDisconnected()
{
    const qint64 now = Clock::now();
    std::erase_if(unanswered(), [now](const Sent& sent) { return sent.isAgain || now - sent.time > longestWait; });
    for (Sent& sent : unanswered())
        sent.isLost = true;
}

void sendAgain()
{
    for (Sent& sent : unanswered())
        if (sent.isLost && WS::send(sent.method, sent.data)) {
            sent.isLost = false;
            sent.isAgain = true;
        }
}

// Whoever repeats such a packet himself comes first.
void onConnected() { Delayed::frames(1, &sendAgain); }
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
    std::erase_if(
        unanswered(), [&](const Sent& sent) { return sent.method == method && isAboutSame(sent.data, data); });
    unanswered().push_back({method, data, Clock::now()});
}
