/*
 * Keeps the log of calls between two users: the app enters a call, reports its changes of state
 * and reads the list back. The handlers check fields and shape answers, while the entries
 * themselves live in the bank's callLog. Both sides share one entry, and getAll() turns it to the
 * view of whoever asks.
 */
#include "api/Areas.h"

#include <QJsonArray>

namespace {
const QStringList states {
    "placed", "start", "accepted", "rejected", "canceled", "busy", "missed", "statusCanceledBySelf"};

QJsonValue getAll(Call& call)
{
    const QString me = call.me().uid;
    QJsonArray calls;
    for (const CallEntry* entry : call.bank.callLog.of(call.me())) {
        const bool isOwn = entry->caller == me;
        // Who neither accepted nor refused has missed the call.
        const bool isMissed = !isOwn && entry->state == "canceled";
        // The caller sees his canceled call as "canceled", the callee sees the same entry as
        // "missed". Own calls count as viewed, and data is returned to the caller alone.
        calls.append(QJsonObject {{"cID", entry->uid}, {"type", isOwn},
            {"state", isMissed ? QString("missed") : entry->state}, {"view", isOwn || entry->seen},
            {"sTime", entry->started}, {"uTime", entry->updated}, {"data", isOwn ? entry->data : ""},
            {"users", call.bank.wire.people({isOwn ? entry->callee : entry->caller})}});
    }
    return Wire::unlessKnown({{"calls", calls}}, call.text("hash"));
}

QJsonValue place(Call& call)
{
    call.bank.callLog.place({.uid = call.text("cID"),
        .caller = call.me().uid,
        .callee = call.user("toUID").uid,
        .data = call.text("data")});
    return true;
}

QJsonValue update(Call& call)
{
    // The state is compared with the list first, so an unknown word never reaches the log.
    if (!states.contains(call.text("t")) || !call.bank.callLog.update(call.text("cID"), call.me(), call.text("t")))
        throw Refusal {"call.02 No such call"};
    return true;
}

QJsonValue markSeen(Call& call)
{
    call.bank.callLog.markSeen(call.me());
    return true;
}
}

Methods Areas::calls()
{
    return {
        {"call.getAll", getAll},
        {"call.set", place},
        {"call.upd", update},
        {"call.viewed", markSeen},
    };
}
