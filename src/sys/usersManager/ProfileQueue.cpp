#include "sys/usersManager/ProfileQueue.h"

#include "platform/Delayed.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/php/PHP.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WS.h"

#include <QSet>

namespace {
constexpr int batchSize = 50;
constexpr double gatheringTime = 0.3; // seconds

struct Queue {
    QSet<QString> known {};
    QStringList waiting {};
    QStringList asked {};
    bool isStuck = false; // the server could not be reached
};

// Answers of an ended session find their queue gone.
std::shared_ptr<Queue>& queue()
{
    static auto& queue = *new std::shared_ptr<Queue>(std::make_shared<Queue>());
    return queue;
}

void ask();

// The phone's network may stand all the time while the server is away.
void waitForConnection()
{
    NetworkManager::S_CONNECTION_CHANGED.add(&ask);
    WS::S_CONNECTED.add(&ask);
}

void stopWaiting()
{
    NetworkManager::S_CONNECTION_CHANGED.remove(&ask);
    WS::S_CONNECTED.remove(&ask);
}

void onReply(const std::shared_ptr<Queue>& session, const PHPRespond& respond)
{
    if (session != queue())
        return;
    const QStringList asked = std::exchange(session->asked, {});
    if (respond.isNetworkError()) {
        session->waiting = asked + session->waiting;
        session->isStuck = true;
        return waitForConnection();
    }
    if (respond.error) {
        session->known.subtract(QSet<QString>(asked.begin(), asked.end()));
    } else {
        // A list, or an object by uid.
        const QJsonArray list = respond.data.toArray();
        for (const auto& profile : list)
            UsersManager::setFullUserData(profile.toObject());
        const QJsonObject table = respond.data.toObject();
        for (const auto& profile : table)
            UsersManager::setFullUserData(profile.toObject());
        UsersManager::S_USERS_FULL_DATA.invoke();
    }
    ask();
}

void ask()
{
    Queue& now = *queue();
    if (now.waiting.isEmpty() || !now.asked.isEmpty())
        return;
    if (!NetworkManager::isConnected())
        return waitForConnection();
    stopWaiting();
    now.asked = now.waiting.mid(0, batchSize);
    now.waiting = now.waiting.mid(batchSize);
    QJsonArray users;
    for (const QString& uid : std::as_const(now.asked)) {
        const auto user = UsersManager::getFullUserData(uid);
        users += QJsonObject {
            {"uid", uid}, {"hash", user && !user->hash().isNull() ? QJsonValue(user->hash()) : QJsonValue()}};
    }
    PHP::user_getByUIDs([session = queue()](const PHPRespond& respond) { onReply(session, respond); }, users);
}
}

void ProfileQueue::add(const QString& uid)
{
    Queue& now = *queue();
    if (now.known.contains(uid))
        return;
    now.known.insert(uid);
    if (now.waiting.isEmpty() || std::exchange(now.isStuck, false))
        Delayed::seconds(gatheringTime, &ask);
    now.waiting += uid;
}

void ProfileQueue::clear()
{
    queue() = std::make_shared<Queue>();
    Delayed::cancel(&ask);
    stopWaiting();
}
