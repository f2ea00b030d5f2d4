/*
 * Keeps one status record for each registered uid and tells listeners when it changes. A
 * registered uid waits in `unasked` until ask() sends it, and then in `asked` until an answer
 * comes. Answers carry no mark of their question, so onList() matches them by order, and whoever
 * was asked about but is not listed counts as offline. check() puts questions back that stay
 * unanswered. A new connection asks about everybody again, and a lost one turns everybody offline.
 */
#include "sys/usersManager/Presence.h"

#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "utils/Convert.h"

#include <QHash>
#include <QJsonArray>
#include <QSet>

#include <deque>
#include <tuple>

namespace {
using Status = std::shared_ptr<OnlineStatus>;

constexpr double gatheringTime = 0.1; // seconds
constexpr double checkTime = 5;
constexpr qint64 patience = 30'000; // milliseconds

constexpr const char* offline = "offline";

struct Question {
    QStringList uids {};
    qint64 time = 0;
};

struct State {
    QHash<QString, Status> watched {};
    QSet<QString> unasked {};
    std::deque<Question> asked {}; // answers come in the same order
};

constinit OfSession<State> state;

// --- What the server tells: a uid alone, or a record with what is known ---

QString uidIn(const QJsonValue& record)
{
    return record.isString() ? record.toString() : Convert::toText(record["uid"]);
}

bool takeNews(OnlineStatus& user, const QJsonValue& record)
{
    // A bare uid has no "status", and neither has a record that leaves it out: both mean online.
    const QJsonValue given = record["status"];
    const QString status = given.isUndefined() ? "online" : Convert::toText(given);
    const auto before = std::tuple {user.status, user.web, user.desk, user.mob};
    user.status = status;
    user.online = status != offline;
    user.web = Convert::toInt32(record["web"]);
    user.desk = Convert::toInt32(record["desk"]);
    user.mob = Convert::toInt32(record["mob"]);
    // `online` is not compared, because it follows from the status.
    return before != std::tuple {user.status, user.web, user.desk, user.mob};
}

bool setOffline(OnlineStatus& user) { return takeNews(user, QJsonObject {{"status", offline}}); }

// --- Asking ---

void ask()
{
    if (state().unasked.isEmpty() || !WS::connected())
        return;
    const QStringList uids = state().unasked.values();
    WSClient::call_userObserve(state().watched.keys());
    // When the question cannot be sent, `unasked` stays full and check() tries again.
    if (!WSClient::call_contactsOnline(uids, 0))
        return;
    state().unasked.clear();
    state().asked.push_back({uids, Clock::now()});
}

void askSoon()
{
    Delayed::cancel(&ask);
    Delayed::seconds(gatheringTime, &ask);
}

void check()
{
    // Keeps itself running. A question put at second 1 is 29 seconds old at the check of second
    // 30, which is not enough, and is repeated at second 35.
    Delayed::seconds(checkTime, &check);
    auto& asked = state().asked;
    // The oldest question is in front, so the loop may stop at the first one that is young enough.
    while (!asked.empty() && Clock::now() - asked.front().time > patience) {
        for (const QString& uid : std::as_const(asked.front().uids))
            state().unasked.insert(uid);
        asked.pop_front();
    }
    ask();
}

void onConnected()
{
    const QStringList all = state().watched.keys();
    state().unasked = QSet<QString>(all.begin(), all.end());
    // Questions of the old connection get no answer on this one; left here, they would be matched
    // with the wrong lists.
    state().asked.clear();
    askSoon();
}

// --- News ---

void onList(const QJsonValue& answer)
{
    const QJsonArray list = answer.isArray() ? answer.toArray() : answer["users"].toArray();
    QStringList others;
    // A list that comes without an open question turns nobody offline.
    if (!state().asked.empty()) {
        others = state().asked.front().uids;
        state().asked.pop_front();
    }
    std::vector<Status> changed;
    for (const QJsonValue& record : list) {
        const Status user = state().watched.value(uidIn(record));
        if (!user)
            continue;
        others.removeOne(user->uid);
        if (takeNews(*user, record))
            changed.push_back(user);
    }
    for (const QString& uid : std::as_const(others))
        if (const Status user = state().watched.value(uid); user && setOffline(*user))
            changed.push_back(user);
    // Told only after all records have changed, so no listener sees half of the list.
    for (const Status& user : changed)
        UsersManager::S_ONLINE_CHANGED.invoke(user, "methodOnlineList");
    UsersManager::S_ONLINE_STATUS_LIST.invoke();
}

void onStatus(const QJsonObject& record)
{
    const Status user = state().watched.value(uidIn(record));
    if (user && takeNews(*user, record))
        UsersManager::S_ONLINE_CHANGED.invoke(user, user->online ? "methodOnlineStatus" : "methodOfflineStatus");
}

void onDisconnected()
{
    state().asked.clear();
    // A copy, so listeners may register users while the loop runs.
    const auto all = state().watched.values();
    for (const Status& user : all)
        if (user->online && setOffline(*user))
            UsersManager::S_ONLINE_CHANGED.invoke(user, "methodDisconnected");
    UsersManager::S_OFFLINE_ALL.invoke();
}
}

void Presence::init()
{
    WS::S_CONNECTED.add(&onConnected);
    WS::S_DISCONNECTED.add(&onDisconnected);
    WSClient::S_ONLINE_USERS.add(&onList);
    WSClient::S_USERS_STATUS.add(&onStatus);
    // At most one timer runs, even if this is called again.
    Delayed::cancel(&check);
    Delayed::seconds(checkTime, &check);
}

void UsersManager::registrateUserUID(const QString& uid)
{
    if (uid.isEmpty() || uid == Auth::uid() || state().watched.contains(uid))
        return;
    state().watched.insert(uid, make<OnlineStatus>(uid));
    // The first one starts the wait for others.
    if (state().unasked.isEmpty())
        askSoon();
    // Added after the test above: the other way round the set would never be empty there, and
    // nothing would start the short wait.
    state().unasked.insert(uid);
}

std::shared_ptr<OnlineStatus> UsersManager::isOnline(const QString& uid) { return state().watched.value(uid); }
