/*
 * Keeps named records in memory and writes them all under one store key at each change. The stored
 * ones are read once a session and merged beneath those set meanwhile. Records that must survive a
 * logout are copied to the key store when the store starts clearing, and come back when their
 * user's records are next loaded.
 */
#include "sys/store/KeptRecords.h"

#include "platform/KeyStore.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/store/Store.h"
#include "utils/Json.h"

namespace {
std::vector<KeptRecords*>& unsettledRecords()
{
    static auto* records = new std::vector<KeptRecords*>;
    return *records;
}

// By user. Earlier releases kept those of the last one alone, and named him beside them.
QJsonObject readUnsettled()
{
    QJsonObject unsettled = Json::parse(QString::fromUtf8(KeyStore::get(KeptRecords::UNSETTLED))).toObject();
    // The older form {"user": "7", "a": {...}} becomes {"7": {"a": {...}}}. Without "user" the
    // object is by user already.
    const QString last = unsettled.take(QLatin1String("user")).toString();
    return last.isEmpty() ? unsettled : QJsonObject {{last, unsettled}};
}

// By store key
QJsonObject ownUnsettled() { return readUnsettled()[Auth::uid()].toObject(); }

void setOwnUnsettled(const QJsonObject& own)
{
    // Read anew each time, so the entries of other users stay as they are.
    QJsonObject unsettled = readUnsettled();
    if (own.isEmpty())
        unsettled.remove(Auth::uid());
    else
        unsettled[Auth::uid()] = own;
    if (unsettled.isEmpty())
        KeyStore::remove(KeptRecords::UNSETTLED);
    else
        KeyStore::set(KeptRecords::UNSETTLED, Json::write(unsettled).toUtf8());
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
    // Starts from what waits already: a list with no records in memory leaves its earlier entry
    // alone.
    QJsonObject own = ownUnsettled();
    for (KeptRecords* each : unsettledRecords())
        if (!each->all().isEmpty())
            own[each->m_storeKey] = each->all();
    setOwnUnsettled(own);
}

void KeptRecords::takeUnsettled()
{
    const QJsonObject left = ownUnsettled()[m_storeKey].toObject();
    if (left.isEmpty())
        return;
    add(left);
    // The copy in the key store goes only after the store has saved the records. If the run ends
    // in between they are in both places, and add() takes each name just once.
    save(inThisSession([this](bool error) {
        if (error)
            return;
        QJsonObject own = ownUnsettled();
        own.remove(m_storeKey);
        setOwnUnsettled(own);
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
    // add() never replaces a name, so the order decides: first this run's records, then the
    // store's, then those from the key store.
    add(stored.toObject());
    if (m_end == End::WhenSettled)
        takeUnsettled();
    // Set before the waiting ones are called, so what they ask for in turn runs at once.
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
    // Seen in memory at once, but saved only after loading: a save writes the whole set and would
    // wipe stored records not yet read.
    m_state().records[name] = record;
    whenLoaded([this, stored] { save(stored); });
}

void KeptRecords::remove(const QString& name)
{
    // Waits as a whole, since a record taken out earlier would be put back by the load.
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
