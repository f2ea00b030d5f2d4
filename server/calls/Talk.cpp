/*
 * Plays the resident's side of a call with a user. Either answer() reacts to the user's offer or
 * ring() makes one, and hear() then takes in what his app reports. Messages go out through send(),
 * which fills in the common fields and remembers them, and relay(), which only delivers. Timers
 * drive the rest, from pings to the steps of an identification, until end() hands the talk back to
 * the bank.
 */
#include "calls/Talk.h"

#include "Log.h"

#include <QJsonDocument>

namespace {
constexpr int second = 1000;
constexpr int patience = 45 * second;

enum class Habit { Answers, RingsOn, Refuses, IsBusy };

Habit habitOf(const User& person)
{
    static const QMap<QString, Habit> known {
        {"wangfang", Habit::RingsOn}, {"olena", Habit::Refuses}, {"marie", Habit::IsBusy}};
    // Whoever is not listed answers.
    return known.value(person.login, Habit::Answers);
}

QString modeOf(bool video) { return video ? "modeVideo" : "modeAudio"; }
}

Talk::Talk(Bank& bank, const Parties& parties)
    : parties(parties)
    , m_bank(bank)
    , m_stream("mirror" + parties.id)
    , m_video(parties.video)
{
}

// The timer is a child of the talk and goes with it, so work can't run on a talk that is gone.
// later() gets the same by naming this as its context.
void Talk::repeat(int milliseconds, const std::function<void()>& work)
{
    auto* timer = new QTimer(this);
    timer->callOnTimeout(work);
    timer->start(milliseconds);
}

void Talk::later(int milliseconds, const std::function<void()>& work) { QTimer::singleShot(milliseconds, this, work); }

void Talk::send(const char* method, QJsonObject data)
{
    // Values already in data win: a busy resident sends the id "another" instead of that of this
    // call.
    for (const auto& [name, value] :
        {std::pair("id", parties.id), {"clientID", QString("resident")}, {"senderUID", parties.person}})
        if (!data.contains(name))
            data[name] = value;
    Log::note(parties.person + " says " + method);
    const QJsonObject payload {{"method", method}, {"data", data}};
    // Pings are not kept, as only the other messages are worth repeating when the app reports that
    // it missed some.
    if (payload["method"] != "call_ping")
        m_said += payload;
    relay(payload);
}

void Talk::relay(const QJsonObject& payload)
{
    m_bank.sockets.toUser(
        parties.user, "blackHole", QJsonObject {{"sender", parties.person}, {"ip", "127.0.0.1"}, {"data", payload}});
}

void Talk::answer(const QJsonObject& from)
{
    const Habit habit = habitOf(*m_bank.world.user(parties.person));
    // A busy resident never confirms the offer and is done at once.
    if (habit == Habit::IsBusy) {
        send("call_busy", {{"id", "another"}});
        return end();
    }
    send("call_received");
    // The offer may arrive several times. Each is confirmed, but only the first sets the timers;
    // otherwise he would accept or refuse more than once. One who rings on sets none.
    if (std::exchange(m_heard, true))
        return; // the offer came again
    m_stream = from["farID"].toString();
    m_video = from["mode"] == modeOf(true);
    if (habit == Habit::Answers)
        later(2 * second, [this] { accept(); });
    else if (habit == Habit::Refuses)
        later(3 * second, [this] {
            send("call_reject", {{"uid", parties.user}});
            end();
        });
}

// One hears and sees oneself: his stream is the caller's own.
void Talk::accept()
{
    send("call_accept",
        {{"mode", modeOf(m_video)}, {"farID", m_stream}, {"farEncMic", !m_bank.talks.plainMicrophones}, {"farVer", 1}});
    start();
}

void Talk::start()
{
    sendMode();
    repeat(10 * second, [this] {
        if (m_pings)
            send("call_ping");
    });
}

void Talk::ring(const QJsonObject& more)
{
    const User& person = *m_bank.world.user(parties.person);
    m_offer = {{"videoRecognition", false}, {"recognitionState", 0}, {"id", parties.id}, {"clientID", "resident"},
        {"senderUID", person.uid}, {"uid", person.uid}, {"name", person.name}, {"avatar", m_bank.wire.avatar(person)},
        {"mode", modeOf(m_video)}, {"farID", m_stream}, {"farEncMic", !m_bank.talks.plainMicrophones}, {"farVer", 1}};
    // Fields in more replace the defaults, for instance videoRecognition, which makes hear() start
    // identify() later.
    for (auto field = more.begin(); field != more.end(); ++field)
        m_offer[field.key()] = field.value();
    // The offer goes out at once and then every 3 seconds until the app confirms it. The timer
    // keeps ticking after that, but finds m_heard set. relay() is used so that repeated offers
    // don't pile up in m_said.
    const auto call = [this] {
        if (m_heard)
            return;
        const QString json = QString::fromUtf8(QJsonDocument(m_offer).toJson(QJsonDocument::Compact));
        relay({{"method", "call_placed"},
            {"data", QJsonObject {{"cpt", m_bank.cipher.crypt(json, m_bank.options.relayKey)}}}});
    };
    call();
    repeat(3 * second, call);
    later(patience, [this] {
        // Until the call is accepted the stream bears its first name, "mirror" and the id. hear()
        // replaces it with the user's stream, so after 45 seconds the old name means that nobody
        // picked up.
        if (m_stream.startsWith("mirror"))
            hangUp();
    });
}

void Talk::hear(const QString& method, const QJsonObject& data)
{
    if (method == "call_received") {
        m_heard = true;
    } else if (method == "call_ping" && data["missed"].toBool()) {
        // Goes through relay(), because send() would add to m_said while it is being read.
        for (const QJsonObject& payload : m_said)
            relay(payload);
    } else if (method == "call_accept") {
        const QString far = data["farID"].toString();
        // The mirror is set up under the name given in the offer, so this must come before
        // m_stream takes the user's stream.
        m_bank.media.mirror(m_stream, far);
        m_stream = far;
        start();
        if (m_offer["videoRecognition"].toBool())
            identify();
    } else if (method == "call_broadcastMode") {
        // What he sends is what he gets.
        for (const char* name : {"camW", "camH", "camR"})
            m_picture[name] = data[name];
        setVideo(data["mode"] == modeOf(true));
    } else if (method == "call_cancel" || method == "call_reject" || method == "call_busy") {
        end();
    }
}

// Steps 1, 2 and 3 come after 0, 8 and 16 seconds, the code after 24, step 4 after 32 and the end
// after 40.
void Talk::identify()
{
    constexpr int stepTime = 8 * second;
    for (const int step : {1, 2, 3, 4})
        lead((step < 4 ? step - 1 : step) * stepTime, [this, step] { tellStep(step); });
    lead(3 * stepTime, [this] { send("call_secCode", {{"secCode", "4711"}}); });
    lead(5 * stepTime, [this] { hangUp(); });
}

// Asks m_isLed when the time has come, not when the timer is set. One setStep() therefore silences
// everything still waiting, the hanging up included.
void Talk::lead(int milliseconds, const std::function<void()>& work)
{
    later(milliseconds, [this, work] {
        if (!m_isLed)
            work();
    });
}

void Talk::tellStep(int step) { send("call_rstate", {{"rstate", step}}); }

void Talk::setStep(int step)
{
    m_isLed = true;
    tellStep(step);
}

void Talk::setVideo(bool on)
{
    m_video = on;
    sendMode();
}

void Talk::sendMode()
{
    // Starts from the picture size the user last reported, so his own values go back to him with
    // the mode.
    QJsonObject data = m_picture;
    data["remoteQuality"] = "medium";
    data["mode"] = modeOf(m_video);
    send("call_broadcastMode", data);
}

void Talk::hangUp()
{
    send("call_cancel");
    end();
}

void Talk::end() { m_bank.talks.end(this); }
