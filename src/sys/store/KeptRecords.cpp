#include "sys/store/KeptRecords.h"

#include "platform/KeyStore.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/store/Store.h"
#include "utils/Json.h"

namespace {
constexpr const char* userField = "user";

std::vector<KeptRecords*>& unsettledRecords()
{
    static auto* records = new std::vector<KeptRecords*>;
    return *records;
}

// {user, records by store key}
QJsonObject readUnsettled()
{
    const QJsonObject unsettled = Json::parse(QString::fromUtf8(KeyStore::get(KeptRecords::UNSETTLED))).toObject();
    return unsettled[userField] == Auth::uid() ? unsettled : QJsonObject {{userField, Auth::uid()}};
}

void writeUnsettled(const QJsonObject& unsettled)
{
    if (unsettled.size() > 1)
        KeyStore::set(KeptRecords::UNSETTLED, Json::write(unsettled).toUtf8());
    else
        KeyStore::remove(KeptRecords::UNSETTLED);
}
}

KeptRecords::KeptRecords(const char* storeKey, End end)
    : m_storeKey(QLatin1String(storeKey))
    , m_end(end)
{
    if (end == End::WithSession)
        return;
    unsettledRecords().push_back(this);
    Store::S_CLEARING.add(&KeptRecords::keepUnsettled);
}

// The store is wiped also at a start without a session.
void KeptRecords::keepUnsettled()
{
    if (Auth::uid().isEmpty())
        return;
    QJsonObject unsettled = readUnsettled();
    for (KeptRecords* each : unsettledRecords())
        if (!each->all().isEmpty())
            unsettled[each->m_storeKey] = each->all();
    writeUnsettled(unsettled);
}

void KeptRecords::takeUnsettled()
{
    if (KeyStore::get(UNSETTLED).isEmpty())
        return;
    const QJsonObject own = readUnsettled()[m_storeKey].toObject();
    add(own);
    const auto forget = [this] {
        QJsonObject unsettled = readUnsettled();
        unsettled.remove(m_storeKey);
        writeUnsettled(unsettled);
    };
    if (own.isEmpty())
        forget();
    else
        save(inThisSession([forget](bool error) {
            if (!error)
                forget();
        }));
}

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
    add(stored.toObject());
    if (m_end == End::WhenSettled)
        takeUnsettled();
    m_state().isLoaded = true;
    if (Store::isClearing()) // the session ends while they were read
        keepUnsettled();
    for (const Answer<>& each : std::exchange(m_state().waiting, {}))
        each();
}

// What this run knows is newer.
void KeptRecords::add(const QJsonObject& old)
{
    for (auto each = old.begin(); each != old.end(); ++each)
        if (!m_state().records.contains(each.key()))
            m_state().records.insert(each.key(), each.value());
}

void KeptRecords::set(const QString& name, const QJsonObject& record, const Stored& stored)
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

void KeptRecords::save(const Stored& stored)
{
    // A last word at the session's end comes too late: the next user would find it.
    if (m_state().session == SessionEnd::count())
        Store::save(m_storeKey, m_state().records, [stored](const QJsonValue&, bool error) { stored(error); });
}
