/*
 * Collects uids for a second from the first one on, then has them fetched singly or the whole list
 * loaded.
 */
#include "sys/store/GatheredNews.h"

#include "platform/Delayed.h"

#include <utility>

namespace {
constexpr double secondsToGather = 1;
constexpr int mostSingle = 10;
}

void GatheredNews::add(const QString& uid)
{
    // The eleventh uid still gets in and tips the choice to the whole list; a twelfth would change
    // nothing.
    if (uid.isEmpty() || m_uids.size() > mostSingle)
        return;
    if (m_uids.isEmpty())
        Delayed::seconds(secondsToGather, bind<&GatheredNews::fetch>(this));
    m_uids.insert(uid);
}

void GatheredNews::fetch()
{
    const bool isMany = m_uids.size() > mostSingle;
    // The answer on its way may be older than they are.
    if (isMany && m_list.isLoading())
        return Delayed::seconds(secondsToGather, bind<&GatheredNews::fetch>(this));
    const QSet<QString> uids = std::exchange(m_uids, {});
    if (isMany)
        return m_list.load();
    for (const QString& uid : uids)
        m_list.fetch(uid);
}
