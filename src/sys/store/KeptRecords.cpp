#include "sys/store/KeptRecords.h"

#include "sys/auth/inThisSession.h"
#include "sys/store/Store.h"

void KeptRecords::whenLoaded(const Answer<>& then)
{
    if (m_state().isLoaded)
        return then();
    m_state().waiting.push_back(then);
    if (!std::exchange(m_state().isAsked, true))
        Store::load(m_storeKey, inThisSession([this](const QJsonValue& stored) { onLoaded(stored); }));
}

void KeptRecords::onLoaded(const QJsonValue& stored)
{
    const QJsonObject old = stored.toObject();
    for (auto each = old.begin(); each != old.end(); ++each)
        if (!m_state().records.contains(each.key()))
            m_state().records.insert(each.key(), each.value());
    m_state().isLoaded = true;
    for (const Answer<>& each : std::exchange(m_state().waiting, {}))
        each();
}

bool KeptRecords::mayContain(const QString& name)
{
    whenLoaded({});
    return !m_state().isLoaded || m_state().records.contains(name);
}

void KeptRecords::set(const QString& name, const QJsonObject& record, const Answer<>& stored)
{
    m_state().records[name] = record;
    whenLoaded([this, stored] { save(stored); });
}

void KeptRecords::remove(const QString& name)
{
    whenLoaded([this, name] {
        if (!m_state().records.contains(name))
            return;
        m_state().records.remove(name);
        save();
    });
}

void KeptRecords::save(const Answer<>& stored)
{
    // A last word at the session's end comes too late: the next user would find it.
    if (m_state().session == SessionEnd::count())
        Store::save(m_storeKey, m_state().records, [stored] { stored(); });
}
