/*
 * Keeps the running calls in the order they began and brings an app's packets to the call they
 * mean. A call starts in begin(), because the app placed it or because call() or identify() rings
 * the app. end() takes it off the list but keeps its id in m_ended, so that hear() can still hang
 * up on an app that goes on pinging it.
 */
#include "calls/Talks.h"

#include "calls/Talk.h"
#include "world/Seed.h"

#include <QJsonDocument>
#include <algorithm>

Talks::Talks(Bank& bank)
    : m_bank(bank)
{
}

// Stands here because the unique pointers need the complete Talk, which the header only declares.
Talks::~Talks() = default;

Talk& Talks::begin(const QString& person, const QString& user, const QString& id, bool video)
{
    m_talks.push_back(
        std::make_unique<Talk>(m_bank, Talk::Parties {.person = person, .user = user, .id = id, .video = video}));
    // The vector may move its pointers as it grows, but the Talk stays in place, so the reference
    // holds until end().
    return *m_talks.back();
}

void Talks::hear(const QString& user, const QString& person, const QJsonObject& payload)
{
    const User* const resident = m_bank.world.user(person);
    const QString method = payload["method"].toString();
    if (!resident || !resident->present || !method.startsWith("call"))
        return;
    // Their phones answer whatever the app's phone says.
    if (method == "callSignaling") {
        // Signaling is matched by the two parties, not by the id, and its data goes back as it
        // came; without such a call it is dropped.
        const auto talk = std::ranges::find_if(
            m_talks, [&](const auto& talk) { return talk->parties.user == user && talk->parties.person == person; });
        if (talk != m_talks.end())
            (*talk)->send("callSignaling", payload["data"].toObject());
        return;
    }
    QJsonObject data = payload["data"].toObject();
    if (data.contains("cpt"))
        data = QJsonDocument::fromJson(m_bank.cipher.decrypt(data["cpt"].toString(), m_bank.options.relayKey).toUtf8())
                   .object();
    const QString id = data["id"].toString();
    const auto talk = std::ranges::find_if(m_talks, [&](const auto& talk) {
        // Who is busy names the call that keeps him so.
        const bool isMeant = method == "call_busy" ? talk->parties.user == user : talk->parties.id == id;
        return isMeant && talk->parties.person == person;
    });
    // A call_placed whose id is already known goes to the standing call and begins no second one.
    if (method == "call_placed")
        (talk == m_talks.end() ? begin(person, user, id, false) : **talk).answer(data);
    else if (talk != m_talks.end())
        (*talk)->hear(method, data);
    else if (method == "call_ping" && data["missed"].toBool() && m_ended.contains(id))
        begin(person, user, id, false).hangUp(); // which the app has not heard
}

void Talks::call(const QString& person, const QString& user, bool video)
{
    begin(person, user, World::random(64), video).ring();
}

void Talks::identify(const QString& user, int entryPoint, const QString& document)
{
    begin(Seed::support, user, World::random(64), true)
        .ring({{"videoRecognition", true}, {"entryPointID", entryPoint}, {"callCount", ++m_identifications},
            {"documentType", document}});
}

Talk* Talks::last() const { return m_talks.empty() ? nullptr : m_talks.back().get(); }

// A talk that is no longer listed is left alone, so ending it again does nothing.
void Talks::end(const Talk* talk)
{
    const auto ended = std::ranges::find_if(m_talks, [talk](const auto& one) { return one.get() == talk; });
    if (ended == m_talks.end())
        return;
    m_ended += talk->parties.id;
    // It is at work right now.
    ended->release()->deleteLater();
    // After release() the slot holds null, so erasing it destroys nothing; the Talk lives until
    // its deferred deletion.
    m_talks.erase(ended);
}
