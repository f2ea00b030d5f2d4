#include "calls/Talk.h"

#include <QJsonDocument>

namespace {
constexpr int second = 1000;
constexpr int patience = 45 * second;

enum class Habit { Answers, RingsOn, Refuses, IsBusy };

Habit habitOf(const User& person)
{
    static const QMap<QString, Habit> known {
        {"wangfang", Habit::RingsOn}, {"olena", Habit::Refuses}, {"marie", Habit::IsBusy}};
    return known.value(person.login, Habit::Answers);
}

QString modeOf(bool video) { return video ? "modeVideo" : "modeAudio"; }
}

Talk::Talk(Bank& bank, const Parties& parties)
    : parties(parties)
    , bank(bank)
    , stream("mirror" + parties.id)
    , video(parties.video)
{
}

void Talk::repeat(int milliseconds, const std::function<void()>& work)
{
    auto* timer = new QTimer(this);
    timer->callOnTimeout(work);
    timer->start(milliseconds);
}

void Talk::later(int milliseconds, const std::function<void()>& work) { QTimer::singleShot(milliseconds, this, work); }

void Talk::send(const char* method, QJsonObject data)
{
    for (const auto& [name, value] :
        {std::pair("id", parties.id), {"clientID", QString("resident")}, {"senderUID", parties.person}})
        if (!data.contains(name))
            data[name] = value;
    bank.sockets.toUser(parties.user, "blackHole",
        QJsonObject {{"sender", parties.person}, {"ip", "127.0.0.1"},
            {"data", QJsonObject {{"method", method}, {"data", data}}}});
}

void Talk::answer(const QJsonObject& from)
{
    const Habit habit = habitOf(*bank.world.user(parties.person));
    if (habit == Habit::IsBusy) {
        send("call_busy", {{"id", "another"}});
        return end();
    }
    send("call_received");
    if (std::exchange(heard, true))
        return; // the offer came again
    stream = from["farID"].toString();
    video = from["mode"] == modeOf(true);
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
        {{"mode", modeOf(video)}, {"farID", stream}, {"farEncMic", !bank.talks.plainMicrophones}, {"farVer", 1}});
    start();
}

void Talk::start()
{
    sendMode();
    repeat(10 * second, [this] {
        if (pings)
            send("call_ping");
    });
}

void Talk::ring(const QJsonObject& more)
{
    const User& person = *bank.world.user(parties.person);
    offer = {{"videoRecognition", false}, {"recognitionState", 0}, {"id", parties.id}, {"clientID", "resident"},
        {"senderUID", person.uid}, {"uid", person.uid}, {"name", person.name}, {"avatar", bank.wire.avatar(person)},
        {"mode", modeOf(video)}, {"farID", stream}, {"farEncMic", !bank.talks.plainMicrophones}, {"farVer", 1}};
    for (auto field = more.begin(); field != more.end(); ++field)
        offer[field.key()] = field.value();
    const auto call = [this] {
        if (heard)
            return;
        const QString json = QString::fromUtf8(QJsonDocument(offer).toJson(QJsonDocument::Compact));
        bank.sockets.toUser(parties.user, "blackHole",
            QJsonObject {{"sender", parties.person}, {"ip", "127.0.0.1"},
                {"data",
                    QJsonObject {{"method", "call_placed"},
                        {"data", QJsonObject {{"cpt", bank.cipher.crypt(json, bank.options.relayKey)}}}}}});
    };
    call();
    repeat(3 * second, call);
    later(patience, [this] {
        if (stream.startsWith("mirror"))
            hangUp();
    });
}

void Talk::hear(const QString& method, const QJsonObject& data)
{
    if (method == "call_received") {
        heard = true;
    } else if (method == "call_accept") {
        const QString far = data["farID"].toString();
        bank.media.mirror(stream, far);
        stream = far;
        start();
        if (offer["videoRecognition"].toBool())
            identify();
    } else if (method == "call_broadcastMode") {
        // What he sends is what he gets.
        for (const char* name : {"camW", "camH", "camR"})
            picture[name] = data[name];
        setVideo(data["mode"] == modeOf(true));
    } else if (method == "call_cancel" || method == "call_reject" || method == "call_busy") {
        end();
    }
}

void Talk::identify()
{
    constexpr int stepTime = 8 * second;
    for (const int step : {1, 2, 3, 4})
        lead((step < 4 ? step - 1 : step) * stepTime, [this, step] { tellStep(step); });
    lead(3 * stepTime, [this] { send("call_secCode", {{"secCode", "4711"}}); });
    lead(5 * stepTime, [this] { hangUp(); });
}

void Talk::lead(int milliseconds, const std::function<void()>& work)
{
    later(milliseconds, [this, work] {
        if (!isLed)
            work();
    });
}

void Talk::tellStep(int step) { send("call_rstate", {{"rstate", step}}); }

void Talk::setStep(int step)
{
    isLed = true;
    tellStep(step);
}

void Talk::setVideo(bool on)
{
    video = on;
    sendMode();
}

void Talk::sendMode()
{
    QJsonObject data = picture;
    data["remoteQuality"] = "medium";
    data["mode"] = modeOf(video);
    send("call_broadcastMode", data);
}

void Talk::hangUp()
{
    send("call_cancel");
    end();
}

void Talk::end() { bank.talks.end(this); }
