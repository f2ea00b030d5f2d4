/*
 * Keeps the session's call log from two sides: lists that come from the store and the server, and
 * status changes of the present call. A load reads the stored list first, then asks the server,
 * whose list replaces the log as a whole. Status changes add or update an entry and queue a
 * report, and the queue sends one report at a time. Both paths end in announce(), which sorts the
 * log and raises the signals, so a new way of changing the log has to end there too.
 */
#include "sys/callManager/CallsHistoryManager.h"

#include "platform/Clock.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/callManager/CallManager.h"
#include "sys/echo/echo.h"
#include "sys/php/PHP.h"
#include "sys/store/FreshRequest.h"
#include "sys/store/Store.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WS.h"
#include "utils/Convert.h"
#include "vo/CallVO.h"
#include "vo/CallsHistoryItemVO.h"

#include <QJsonArray>
#include <algorithm>
#include <deque>
#include <functional>

namespace {
using Entry = std::shared_ptr<CallsHistoryItemVO>;
using Calls = CallsHistoryManager::Calls;

constexpr const char* MISSED = "missed";
constexpr const char* wholeLog = "0"; // for a hash

// Declared ahead because the state below hands its address to the request.
void load(const FreshRequest::Answered& answered);

// Writes to the server's log.
using Report = std::function<void(const PHP::Reply& reply)>;

struct CallLogState {
    FreshRequest request {&load};
    Calls log {}; // newest first
    bool isLoaded = false; // else it holds no more than the calls since the start
    bool isOnShow = false;
    bool hasResponded = false;
    // Written by getMissedNum() alone, so it is as fresh as the last count.
    int newMissed = 0;
    // The first stays in the queue until its reply has come, which is how report() knows that one
    // is under way.
    std::deque<Report> reports {}; // the first is on its way
};

constinit OfSession<CallLogState> state;

// A true type is an outgoing call, as add() sets it, so a call placed from here is never counted
// as missed.
bool isMissed(const Entry& call) { return !call->type() && call->state() == QLatin1String(MISSED); }

void announce()
{
    // add() appends at the back, so the order is made here. Times are whole seconds; calls of the
    // same second keep the order they had.
    std::ranges::stable_sort(state().log, std::greater(), &CallsHistoryItemVO::sTime);
    // The count also refreshes newMissed, so whoever hears S_CALLS already finds the new number in
    // getNewMissedNum().
    CallsHistoryManager::S_MISSED_NUM.invoke(CallsHistoryManager::getMissedNum());
    CallsHistoryManager::S_CALLS.invoke();
}

// --- Loading: what the device knows first, then what the server has ---

void replaceLog(const QJsonArray& calls)
{
    // The old entries are dropped, not merged. Whoever still holds a list from getAllCalls() keeps
    // the old objects, which later updates no longer reach.
    state().log.clear();
    for (const QJsonValue& call : calls)
        state().log.push_back(make<CallsHistoryItemVO>(call.toObject()));
    state().isLoaded = true;
    state().hasResponded = true;
    announce();
}

void onServerCalls(const PHPRespond& respond, const FreshRequest::Answered& answered)
{
    // Without a valid answered the reply is dropped before it can touch the log or the store.
    if (!answered)
        return;
    answered(FreshRequest::endOf(respond));
    // An error sent by the server counts as a response, a network error does not. A response once
    // noted is not taken back by a later failure.
    state().hasResponded |= !respond.isNetworkError();
    CallsHistoryManager::S_CALLS_FINISHED_LOADING.invoke(respond.error);
    const QJsonValue calls = respond.data["calls"];
    // An error, or a reply without a list, leaves the log and the store as they are. S_CALLS is
    // raised all the same, because getCalls() promises to end in it.
    if (respond.error || !Convert::isList(calls)) {
        CallsHistoryManager::S_CALLS.invoke();
        return;
    }
    const QJsonArray list = Convert::toList(calls);
    Store::save(Store::VAR_CALLS, list);
    if (const QString hash = respond.data["hash"].toString(); !hash.isEmpty())
        Store::save(Store::VAR_CALLS_HASH, hash);
    replaceLog(list);
}

void askServer(const FreshRequest::Answered& answered)
{
    Store::load(Store::VAR_CALLS_HASH, inThisSession([=](const QJsonValue& stored) {
        // The stored hash is of use only beside the list it belongs to. If that list was not taken
        // into the log, the hash is passed over and "0" is sent, so that the reply does not rest
        // on a list that is not here.
        const QString hash = state().isLoaded ? stored.toString() : QString();
        PHP::calls_get(
            [=](const PHPRespond& respond) { onServerCalls(respond, answered); }, hash.isEmpty() ? wholeLog : hash);
    }));
}

void load(const FreshRequest::Answered& answered)
{
    // Once a list is in, the store has nothing newer to offer and the server is asked directly.
    if (state().isLoaded)
        return askServer(answered);
    Store::load(Store::VAR_CALLS, inThisSession([=](const QJsonValue& stored) {
        // It would hide the calls made meanwhile.
        if (stored.isArray() && state().log.empty())
            replaceLog(stored.toArray());
        // Asked whether or not a stored list was found. If replaceLog() ran just before, isLoaded
        // is set by now and the stored hash goes along.
        askServer(answered);
    }));
}

void onConnected()
{
    // While the log is hidden a new connection costs no request.
    if (state().isOnShow)
        state().request.want();
}

// --- The present call ---

// What a call has become. One that was placed and never answered is missed by who was called.
QString become(const QString& old, const QString& status, bool isIncoming)
{
    // Ended on this side. Before an answer this makes the call missed; after one, the status
    // passes through unchanged.
    const bool isEndedHere = status == QLatin1String(CallManager::STATUS_CANCELED_BY_SELF);
    const bool isPlaced = old == QLatin1String(CallManager::STATUS_PLACED);
    // The same status means different things by direction: a placed call that gets STATUS_CANCELED
    // becomes "missed" if it is incoming, but keeps STATUS_CANCELED if it is outgoing.
    const bool isGivenUp = isPlaced && isIncoming && status == QLatin1String(CallManager::STATUS_CANCELED);
    const bool neverAnswered = isPlaced || old == QLatin1String(CallManager::STATUS_START);
    // "missed" is final: whatever status follows, the result remains "missed".
    return old == QLatin1String(MISSED) || isGivenUp || (neverAnswered && isEndedHere) ? QString(MISSED) : status;
}

// What the network loses is not repeated: the log shows whatever the server has.
void sendReport()
{
    // A copy, because the reply's handler pops the queue's own. The function being called must
    // outlive that, even if the reply comes before the call returns.
    const Report first = state().reports.front();
    first([](const PHPRespond&) {
        // The reply is not looked at: an error also makes room for the next report, so one failure
        // does not hold up the queue.
        state().reports.pop_front();
        if (!state().reports.empty())
            sendReport();
    });
}

// One after the other: a call refused at once would end before the server has heard of it.
void report(const Report& send)
{
    state().reports.push_back(send);
    // With a size of 1 nothing else is under way, so it goes out now. With 2 or more, the handler
    // in sendReport() gets to it.
    if (state().reports.size() == 1)
        sendReport();
}

// If the user is not known, one is made from what the call itself carries, so that the entry still
// has a uid, a name and an avatar.
std::shared_ptr<UserVO> partner(const CallVO& call)
{
    const auto known = UsersManager::getFullUserData(call.uid);
    return known
        ? known
        : UsersManager::getUserByCallUserObject({{"uid", call.uid}, {"name", call.name}, {"avatar", call.avatar}});
}

void add(const CallVO& call, const QString& status)
{
    const bool isOutgoing = call.type == QLatin1String(CallManager::TYPE_OUTGOING);
    // The clock gives milliseconds and the log counts seconds: 1700000000999 becomes 1700000000.
    const auto entry = make<CallsHistoryItemVO>(QJsonObject {{"cID", call.id}, {"type", isOutgoing},
        {"state", CallsHistoryManager::convertToPhpStatus(status)}, {"sTime", Clock::unixMilliseconds() / 1000}});
    entry->setUser(partner(call));
    if (call.entryPointID != 0)
        entry->setData({{"pid", call.entryPointID}, {"pidTitle", call.name}});
    // An ordinary incoming call is left to the caller's report; one through an entry point is
    // reported from here as well. The report shares the entry, so it sends what the entry holds
    // when its turn comes, not what it held when queued.
    if ((isOutgoing || call.entryPointID > 0) && !entry->userUID().isEmpty())
        report([entry](const PHP::Reply& reply) { PHP::sendNewCallInfo(*entry, reply); });
    state().log.push_back(entry);
}

void update(CallsHistoryItemVO& entry, const CallVO& call, const QString& status)
{
    const bool isIncoming = !entry.type();
    const QString now = become(entry.state(), status, isIncoming);
    // The log of ordinary calls is written by who calls.
    if (!isIncoming || call.entryPointID > 0)
        report([id = call.id, now](const PHP::Reply& reply) { PHP::updateCallInfo(id, now, reply); });
    if (!isIncoming)
        return;
    // Without this an entry already viewed would be left out of getMissedNum().
    if (now == QLatin1String(MISSED))
        entry.unsetViewed();
    entry.setState(now);
}

void onStatus(const QString& status)
{
    // The status comes without its call, so the call is read from CallManager and must still be
    // there when the signal is raised.
    const auto& call = CallManager::getCallVO();
    if (!call) {
        echo("CallsHistoryManager", "onStatus", "callvo is null!", true);
        return;
    }
    // The id decides: the first status of a call makes its entry, the later ones change it.
    const auto known = std::ranges::find(state().log, call->id, &CallsHistoryItemVO::id);
    if (known == state().log.end())
        add(*call, status);
    else
        update(**known, *call, status);
    announce();
}
}

void CallsHistoryManager::init()
{
    WS::S_CONNECTED.add(&onConnected);
    CallManager::S_CALL_STATUS_CHANGED.add(&onStatus);
}

void CallsHistoryManager::activate() { state().isOnShow = true; }

void CallsHistoryManager::deactivate() { state().isOnShow = false; }

void CallsHistoryManager::getCalls()
{
    // What is known is shown at once, and a loaded list is not asked for again. If the log has
    // calls but no list has come yet, S_CALLS is raised here and again when the request ends.
    if (!state().log.empty())
        S_CALLS.invoke();
    if (!state().isLoaded)
        state().request.want();
    else if (state().log.empty())
        S_CALLS.invoke();
}

// The list is a copy, but the entries in it are shared with the log.
CallsHistoryManager::Calls CallsHistoryManager::getAllCalls() { return state().log; }

CallsHistoryManager::Calls CallsHistoryManager::getMissedCalls()
{
    Calls missed;
    std::ranges::copy_if(state().log, std::back_inserter(missed), &isMissed);
    return missed;
}

void CallsHistoryManager::markNewAsSeen()
{
    // The entries below are marked without waiting for the reply. An error does not unmark them,
    // it only makes the listeners draw the log again.
    PHP::markCallsSeen([](const PHPRespond& respond) {
        if (respond.error)
            S_CALLS.invoke();
    });
    // With nothing loaded there is nothing to count, and a missed number of 0 would be a guess.
    if (!state().isLoaded && state().log.empty())
        return;
    for (const Entry& call : state().log)
        call->setViewed();
    S_MISSED_NUM.invoke(getMissedNum());
}

// More than a getter: it stores the count that getNewMissedNum() returns.
int CallsHistoryManager::getMissedNum()
{
    state().newMissed
        = int(std::ranges::count_if(state().log, [](const Entry& call) { return isMissed(call) && !call->view(); }));
    return state().newMissed;
}

int CallsHistoryManager::getNewMissedNum() { return state().newMissed; }

bool CallsHistoryManager::callsResponded() { return state().hasResponded; }

QString CallsHistoryManager::convertToPhpStatus(const QString& status)
{
    const QStringList known {CallManager::STATUS_PLACED, CallManager::STATUS_START, CallManager::STATUS_ACCEPTED,
        CallManager::STATUS_REJECTED, CallManager::STATUS_CANCELED, CallManager::STATUS_BUSY};
    return known.contains(status) ? status : QString(CallManager::STATUS_PLACED);
}
