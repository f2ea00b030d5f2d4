/*
 * Keeps what was said in calls until it has surely left over a living connection. A word waits,
 * leaves when WSClient accepts it, and is gone when a packet from the server arrives afterwards; a
 * new connection makes those that were still leaving wait again. The list belongs to the session,
 * and its order is the order of sending.
 */
#include "sys/callManager/CallWords.h"

#include "sys/auth/OfSession.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/WSMethodType.h"

#include <algorithm>

namespace {
enum class Way { Waits, Leaves, IsGone };

struct Said {
    CallWords::Word word {};
    Way way = Way::Waits;
};

constinit OfSession<QList<Said>> said;

// Of these only the last one counts.
bool isState(const QString& method)
{
    return method == WSMethodType::CALL_CHANGE_MODE || method == WSMethodType::CALL_BROADCAST_MODE
        || method == WSMethodType::CALL_CHANGE_QUALITY || method == WSMethodType::CALL_RECOGNITION_STATE;
}

bool isEnd(const QString& method) { return method == WSMethodType::CALL_CANCEL || method == WSMethodType::CALL_REJECT; }

void sendWaiting()
{
    for (Said& one : said()) {
        if (one.way != Way::Waits)
            continue;
        // Stopping at the first failure keeps later words from overtaking this one.
        if (!WS::connected() || !WSClient::call_blackHole(one.word.users, one.word.method, one.word.data))
            return;
        one.way = Way::Leaves;
    }
}

void turn(Way from, Way to)
{
    for (Said& one : said())
        if (one.way == from)
            one.way = to;
}

// A dead connection takes what it is given. What comes from the server shows that it still stood.
void onPacket(const QJsonObject& packet)
{
    if (!packet.isEmpty() && WS::connected())
        turn(Way::Leaves, Way::IsGone);
}

void onConnected()
{
    turn(Way::Leaves, Way::Waits);
    sendWaiting();
}
}

void CallWords::init()
{
    WSClient::S_MESSAGE.add(&onPacket);
    WS::S_CONNECTED.add(&onConnected);
}

void CallWords::say(const Word& word)
{
    if (isState(word.method))
        said().removeIf([&word](const Said& one) { return one.word.method == word.method; });
    said().append({.word = word});
    sendWaiting();
}

void CallWords::repeat(const QString& call, const QString& user)
{
    // Words that are already gone wait again too, since the receiver had no connection when they
    // were relayed.
    for (Said& one : said())
        if (one.word.call == call && one.word.users.contains(user))
            one.way = Way::Waits;
    sendWaiting();
}

bool CallWords::haveArrived()
{
    return std::ranges::all_of(said(), [](const Said& one) { return one.way == Way::IsGone; });
}

void CallWords::endCall()
{
    // Of five words ending in CALL_CANCEL the first four go and the cancel stays to be delivered;
    // if the last is no end, all five go.
    if (!said().isEmpty())
        said().remove(0, said().size() - int(isEnd(said().last().word.method)));
}
