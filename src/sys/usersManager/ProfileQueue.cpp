/*
 * Gathers uids for a moment, asks for their profiles in batches and hands what comes to
 * UsersManager. The batch on its way stays at the head of `waiting` until onReply() cuts it off,
 * and later uids join the tail. With 120 waiting, batches of 50, 50 and 20 follow one another.
 */
#include "sys/usersManager/ProfileQueue.h"

#include "platform/Delayed.h"
#include "sys/auth/OfSession.h"
#include "sys/php/PHP.h"
#include "sys/store/FreshRequest.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Convert.h"
#include "vo/users/UserUse.h"

#include <QSet>

#include <map>

namespace {
constexpr int batchSize = 50;
constexpr double gatheringTime = 0.3; // seconds

void ask(const FreshRequest::Answered& answered);

struct Queue {
    QSet<QString> known {};
    QStringList waiting {}; // the first of them may be on their way
    std::map<QString, UserUse> kept {}; // nobody else may hold them when they are next shown, and they come only once
    FreshRequest request {&ask};
};

constinit OfSession<Queue> queue;

void keep(const QJsonObject& profile)
{
    UsersManager::setFullUserData(profile);
    // Looked up again, because setFullUserData() drops a profile without a uid.
    if (const auto user = UsersManager::getFullUserData(Convert::asText(profile["uid"])))
        queue().kept.insert_or_assign(user->uid(), UserUse(user));
}

// Who came while an answer was taken in has been asked for right after it, not only now.
void askNow()
{
    if (!queue().waiting.isEmpty())
        queue().request.renew();
}

void onReply(const QStringList& asked, const PHPRespond& respond, const FreshRequest::Answered& answered)
{
    if (!answered)
        return;
    answered(FreshRequest::endOf(respond));
    // The batch stays at the head of `waiting` and goes out again with the next request.
    if (respond.isNetworkError())
        return;
    queue().waiting = queue().waiting.mid(asked.size());
    // Forgotten after a refusal, so that a later add() may ask for them again.
    if (respond.error)
        queue().known.subtract(QSet<QString>(asked.begin(), asked.end()));
    else
        ProfileQueue::take(respond.data);
    askNow();
}

void ask(const FreshRequest::Answered& answered)
{
    const QStringList asked = queue().waiting.mid(0, batchSize);
    QJsonArray users;
    for (const QString& uid : asked) {
        const auto user = UsersManager::getFullUserData(uid);
        // The hash tells the server which profile is held already; null asks for the profile in
        // any case.
        users += QJsonObject {
            {"uid", uid}, {"hash", user && !user->hash().isNull() ? QJsonValue(user->hash()) : QJsonValue()}};
    }
    PHP::user_getByUIDs([=](const PHPRespond& respond) { onReply(asked, respond, answered); }, users);
}
}

void ProfileQueue::add(const QString& uid)
{
    if (queue().known.contains(uid))
        return;
    queue().known.insert(uid);
    // Only the first uid in an empty queue starts the timer. Later ones go with it, or follow the
    // batch under way through onReply().
    if (queue().waiting.isEmpty())
        Delayed::seconds(gatheringTime, &askNow);
    queue().waiting += uid;
}

void ProfileQueue::renew(const QStringList& uids)
{
    const QSet<QString> waiting(queue().waiting.begin(), queue().waiting.end());
    for (const QString& uid : uids) {
        // Who is still waiting stays known, so add() does not queue him twice.
        if (!waiting.contains(uid))
            queue().known.remove(uid);
        add(uid);
    }
}

void ProfileQueue::take(const QJsonValue& profiles)
{
    // The answer is either a list or an object, and the other conversion gives an empty one, so at
    // most one loop does anything.
    const QJsonArray list = profiles.toArray();
    for (const auto& profile : list)
        keep(profile.toObject());
    const QJsonObject table = profiles.toObject();
    for (const auto& profile : table)
        keep(profile.toObject());
    UsersManager::S_USERS_FULL_DATA.invoke();
}
