/*
 * Keeps the history of calls between users. The table is filled with invented calls of the demo
 * user when it is first needed, which is why the other methods reach it through all(). Calls are
 * added once by place(), then changed by update() and markSeen(), with each change saved.
 */
#include "calls/CallLog.h"

#include "Bank.h"
#include "world/Seed.h"

#include <algorithm>

namespace {
constexpr int entries = 40;
constexpr int hour = 3600;
constexpr auto missed = "missed", accepted = "accepted";
}

CallLog::CallLog(Bank& bank, Journal& journal)
    : m_bank(bank)
    , m_calls(journal, "call")
{
}

Table<CallEntry>& CallLog::all()
{
    if (m_calls.empty())
        found();
    return m_calls;
}

// Writes to m_calls directly, since all() would call back here as long as the table is empty.
void CallLog::found()
{
    const QString states[] {accepted, "canceled", accepted, "rejected", "busy"};
    for (int i = 0; i < entries; ++i) {
        // Entry 7 gives 21 % 20, so u2001. Entries 0, 4 and 8 are missed and unseen; of the rest,
        // those not divisible by 3 are outgoing. Calls lie 7 hours apart, the latest 1 hour ago.
        const QString other = "u" + QString::number(2000 + i * 3 % 20);
        const bool isMissed = i < 9 && i % 4 == 0;
        const bool isOwn = !isMissed && i % 3 != 0;
        const qint64 time = World::now() - (1 + i * 7) * hour;
        m_calls.keep({.uid = "k" + QString::number(i + 1),
            .caller = isOwn ? Seed::demo : other,
            .callee = isOwn ? other : Seed::demo,
            .state = isMissed ? missed : states[i % 5],
            .seen = !isMissed,
            .started = time,
            .updated = time + 60});
    }
}

void CallLog::place(CallEntry call)
{
    // A uid placed again changes nothing, neither state nor times.
    if (all().contains(call.uid))
        return;
    call.started = call.updated = World::now();
    m_calls.keep(std::move(call));
}

bool CallLog::update(const QString& uid, const User& person, const QString& state)
{
    CallEntry* call = all().known(uid);
    // Only the two people of a call may change it.
    if (!call || (call->caller != person.uid && call->callee != person.uid))
        return false;
    // Whoever hangs up later reports one more state, which says nothing about the call.
    if (!QStringList {accepted, "rejected", "busy"}.contains(call->state))
        call->state = state;
    call->updated = World::now();
    m_calls.save(*call);
    return true;
}

void CallLog::markSeen(const User& person)
{
    // Seen concerns the one called, so the caller's own entries stay as they are.
    for (auto& [uid, call] : all())
        if (call.callee == person.uid && !call.seen) {
            call.seen = true;
            m_calls.save(call);
        }
}

std::vector<const CallEntry*> CallLog::of(const User& person)
{
    std::vector<const CallEntry*> result;
    for (const auto& [uid, call] : all())
        if (call.caller == person.uid || call.callee == person.uid)
            result.push_back(&call);
    std::ranges::sort(result, std::greater(), &CallEntry::started);
    return result;
}
