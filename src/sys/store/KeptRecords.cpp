#include "sys/store/KeptRecords.h"

#include "sys/auth/inThisSession.h"
#include "sys/store/Store.h"

void KeptRecords::renew()
{
    if (m_session == endedSessions())
        return;
    m_session = endedSessions();
    m_isAsked = m_isLoaded = false;
    m_waiting.clear();
    m_records = {};
}

void KeptRecords::whenLoaded(const Answer<>& then)
{
    renew();
    if (m_isLoaded)
        return then();
    m_waiting.push_back(then);
    if (!std::exchange(m_isAsked, true))
        Store::load(m_storeKey, inThisSession([this](const QJsonValue& stored) { onLoaded(stored); }));
}

bool KeptRecords::isLoaded()
{
    renew();
    return m_isLoaded;
}

void KeptRecords::onLoaded(const QJsonValue& stored)
{
    const QJsonObject old = stored.toObject();
    for (auto each = old.begin(); each != old.end(); ++each)
        if (!m_records.contains(each.key()))
            m_records.insert(each.key(), each.value());
    m_isLoaded = true;
    for (const Answer<>& each : std::exchange(m_waiting, {}))
        each();
}

bool KeptRecords::mayContain(const QString& name)
{
    whenLoaded({});
    return !m_isLoaded || m_records.contains(name);
}

const QJsonObject& KeptRecords::all()
{
    renew();
    return m_records;
}

void KeptRecords::set(const QString& name, const QJsonObject& record, const Answer<>& stored)
{
    renew();
    m_records[name] = record;
    whenLoaded([this, stored] { save(stored); });
}

void KeptRecords::remove(const QString& name)
{
    whenLoaded([this, name] {
        if (!m_records.contains(name))
            return;
        m_records.remove(name);
        save();
    });
}

void KeptRecords::save(const Answer<>& stored)
{
    Store::save(m_storeKey, m_records, [stored] { stored(); });
}
