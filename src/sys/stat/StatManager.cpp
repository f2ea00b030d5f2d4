#include "sys/stat/StatManager.h"

#include "Config.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/crypter/Crypter.h"
#include "sys/php/PHPLoader.h"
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

void stop()
{
    Delayed::cancel(&checkWindow);
    Store::remove(keyOfStart);
    state().collecting = false;
    WS::S_CONNECTED.remove(&onConnected);
    WS::S_DISCONNECTED.remove(&onDisconnected);
    Application::onActivate().remove(&onActivate);
    Application::onDeactivate().remove(&onDeactivate);
    Auth::S_LOGOUT.remove(&onLogout);
    Auth::S_NEED_AUTHORIZATION.remove(&stop);
    state().sources->screens.remove(&onScreen);
    for (Signal<QString>* buttons : state().sources->buttons)
        buttons->remove(&onButton);
}

void start()
{
    if (std::exchange(state().collecting, true))
        return;
    WS::S_CONNECTED.add(&onConnected);
    WS::S_DISCONNECTED.add(&onDisconnected);
    Application::onActivate().add(&onActivate);
    Application::onDeactivate().add(&onDeactivate);
    Auth::S_LOGOUT.add(&onLogout);
    Auth::S_NEED_AUTHORIZATION.add(&stop);
    state().sources->screens.add(&onScreen);
    for (Signal<QString>* buttons : state().sources->buttons)
        buttons->add(&onButton);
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
