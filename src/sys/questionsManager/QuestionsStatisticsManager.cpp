/*
 * Holds one statistics object per uid for the session and fills it in two steps. get() returns the
 * object at once, perhaps still blank; the stored copy is read into it, then the server is asked
 * with the hash of that copy. Each step ends in announce(), which picks the signal for the user
 * himself or for somebody else.
 */
#include "sys/questionsManager/QuestionsStatisticsManager.h"

#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/php/PHP.h"
#include "sys/store/Store.h"
#include "sys/store/retryIfLost.h"
#include "vo/QuestionsStatVO.h"

#include <map>

namespace {
using Statistics = QuestionsStatisticsManager::Statistics;

const QString myself = QStringLiteral(""); // as the uid of the signed-in user

constinit OfSession<std::map<QString, Statistics>> allStatistics; // by uid

const Statistics& statisticsOf(const QString& uid)
{
    // operator[] adds a null pointer for a new uid. It is filled right away, so callers can use
    // the result without a check.
    Statistics& found = allStatistics()[uid];
    if (!found)
        found = make<QuestionsStatVO>();
    return found;
}

QString storeKeyOf(const QString& uid)
{
    return uid.isEmpty() ? QString(Store::VAR_RAVLO_STAT) : Store::VAR_RAVLO_STAT_USER + ('_' + uid);
}

void announce(const QString& uid)
{
    if (uid.isEmpty())
        QuestionsStatisticsManager::S_MY_STAT.invoke();
    else
        QuestionsStatisticsManager::S_USER_STAT.invoke(uid);
}

void onCounted(const QString& uid, const PHPRespond& respond)
{
    const QJsonObject data = respond.data.toObject();
    // An equal hash means that nothing has changed, so neither the object nor the store is
    // touched. The signal goes out even then, and after errors too.
    if (!respond.error && !data.isEmpty() && Convert::toText(data["hash"]) != statisticsOf(uid)->hash()) {
        statisticsOf(uid)->setData(data);
        Store::save(storeKeyOf(uid), data);
    }
    announce(uid);
}

void askServer(const QString& uid, const QString& hash = {})
{
    const auto reply = [=](const PHPRespond& respond) {
        onCounted(uid, respond);
        retryIfLost(respond, [=] { askServer(uid, hash); });
    };
    if (uid.isEmpty())
        PHP::question_getStatMy(reply, hash);
    else
        PHP::question_getStatUser(reply, uid, hash);
}

void onStatisticsStored(const QString& uid, const QJsonValue& stored, bool error)
{
    if (!error && stored.isObject()) {
        statisticsOf(uid)->setData(stored.toObject());
        announce(uid);
    }
    // Asked whether or not something was stored; the hash tells the server which state this device
    // has.
    askServer(uid, statisticsOf(uid)->hash());
}

Statistics get(const QString& uid, bool dontLoad, bool needUpdate)
{
    const Statistics statistics = statisticsOf(uid);
    if (dontLoad)
        return statistics;
    // Without a hash nothing has been loaded yet, so the way leads over the store, which ends in a
    // request anyway. `needUpdate` therefore matters only once there is a hash.
    if (statistics->hash().isNull())
        Store::load(storeKeyOf(uid),
            inThisSession([uid](const QJsonValue& stored, bool error) { onStatisticsStored(uid, stored, error); }));
    else if (needUpdate)
        askServer(uid);
    return statistics;
}
}

Statistics QuestionsStatisticsManager::getMyStat(bool dontLoad, bool needUpdate)
{
    return get(myself, dontLoad, needUpdate);
}

Statistics QuestionsStatisticsManager::getUserStat(const QString& userUID, bool dontLoad, bool needUpdate)
{
    return get(userUID, dontLoad, needUpdate);
}
