#include "sys/store/PublishedList.h"

#include "sys/auth/inThisSession.h"
#include "utils/Convert.h"

#include <QJsonArray>

#include <algorithm>

void PublishedList::save(const QJsonValue& list, const QString& hash) const
{
    Store::save(m_listKey, list);
    Store::save(m_hashKey, hash);
}

bool PublishedList::isSound(const QJsonArray& list)
{
    return std::all_of(
        list.begin(), list.end(), [](const QJsonValue& record) { return !Convert::toText(record["uid"]).isEmpty(); });
}

void PublishedList::load(const Answer<QJsonValue, QString>& loaded) const
{
    Store::load(m_listKey, inThisSession([loaded, hashKey = m_hashKey](const QJsonValue& list, bool error) {
        if (error || list.isNull())
            return loaded({}, {});
        Store::load(
            hashKey, inThisSession([loaded, list](const QJsonValue& hash) { loaded(list, Convert::toText(hash)); }));
    }));
}
