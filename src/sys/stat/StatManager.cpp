#include "sys/stat/StatManager.h"

#include "Config.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/crypter/Crypter.h"
#include "sys/php/PHPLoader.h"
#include "sys/signals/follow.h"
#include "sys/store/Store.h"
#include "sys/ws/WS.h"
#include "utils/Convert.h"
#include "utils/Digest.h"
#include "utils/Json.h"

#include <deque>

namespace {
constexpr qint64 windowLength = 600'000;
constexpr double secondsBetweenChecks = 5;
constexpr const char* keyOfStart = "firstExecutionTS";

struct State {
    std::optional<StatManager::Sources> sources {}; // from the start on
    bool collecting = false;
    qint64 windowStart = 0;
    std::shared_ptr<PHPLoader> loader {}; // while a record is on its way
    std::deque<QJsonObject> queue {};
};

State& state()
{
    static auto* now = new State;
    return *now;
}

void sendNext()
{
    state().loader = nullptr;
    if (state().queue.empty())
        return;
    const QJsonObject record = state().queue.front();
    state().queue.pop_front();
    const QString cipher = Crypter::crypt(Json::write(record), Digest::md5(Config::STAT_PASS_PHRASE()));
    state().loader = make<PHPLoader>();
    state().loader->load({
        .url = Config::URL_PHP_STAT_SERVER(),
        .callBack = &sendNext,
        .data = QJsonObject {{"data", cipher}, {"method", ""}},
        .crypt = false,
    });
}

void record(const char* type, const QString& action, const QJsonObject& more = {})
{
    if (!state().collecting)
        return;
    QJsonObject record = more;
    record["uid"] = Convert::orNull(Auth::uid());
    record["type"] = type;
    record["action"] = action;
    state().queue.push_back(record);
    if (!state().loader)
        sendNext();
}

void onConnected() { StatManager::sendMyInfo(); }
void onDisconnected() { record("action", "disconnect"); }
void onActivate() { record("action", "activate"); }
void onDeactivate() { record("action", "deactivate"); }
void onLogout() { record("action", "logout"); }
void onScreen(const QString& classText) { record("screen", classText.mid(7, classText.size() - 8)); }
void onButton(const QString& title) { record("button", title); }

void checkWindow();
void stop();

void followUse(bool on)
{
    follow(WS::S_CONNECTED, &onConnected, on);
    follow(WS::S_DISCONNECTED, &onDisconnected, on);
    follow(Application::onActivate(), &onActivate, on);
    follow(Application::onDeactivate(), &onDeactivate, on);
    follow(Auth::S_LOGOUT, &onLogout, on);
    follow(Auth::S_NEED_AUTHORIZATION, &stop, on);
    follow(state().sources->screens, &onScreen, on);
    for (Signal<QString>* buttons : state().sources->buttons)
        follow(*buttons, &onButton, on);
}

// The window does not go on with the next user.
void stop()
{
    Delayed::cancel(&checkWindow);
    Store::remove(keyOfStart);
    state().collecting = false;
    followUse(false);
}

void start()
{
    if (std::exchange(state().collecting, true))
        return;
    followUse(true);
    StatManager::sendMyInfo(true);
}

void checkWindow()
{
    if (Clock::unixMilliseconds() - state().windowStart > windowLength) {
        stop();
        return;
    }
    start();
    Delayed::seconds(secondsBetweenChecks, &checkWindow);
}

void openWindow(qint64 since)
{
    state().windowStart = since;
    checkWindow();
}
}

void StatManager::init(const Sources& sources)
{
    if (state().sources)
        return;
    state().sources.emplace(sources);
    if (Auth::newUser()) {
        const qint64 now = Clock::unixMilliseconds();
        Store::save(keyOfStart, now);
        openWindow(now);
        return;
    }
    Store::load(keyOfStart, [](const QJsonValue& since, bool error) {
        if (!error && since.isDouble())
            openWindow(since.toInteger());
    });
}

void StatManager::sendMyInfo(bool isStart)
{
    record("action", isStart ? "start" : "connect", {{"phone", Auth::phone()}, {"device", Auth::devID()}});
}
