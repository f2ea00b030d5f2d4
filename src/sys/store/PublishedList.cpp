#include "sys/store/PublishedList.h"

#include "sys/auth/inThisSession.h"
#include "utils/Convert.h"

void PublishedList::save(const QJsonValue& list, const QString& hash) const
{
    Store::save(m_listKey, list);
    Store::save(m_hashKey, hash);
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
