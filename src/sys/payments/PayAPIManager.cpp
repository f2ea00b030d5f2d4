/*
 * Keeps the two payments servers with the result of their latest check, and puts one of them into
 * PayConfig as the current one. A login loads the app's configuration, which may name the main
 * server; then that server is selected and both are checked, first for their time, then by a login
 * with the token. The results stay in PayServers and are announced by signals. Requests refused
 * for a wrong time wait here until the clock is read anew. checkAPIS() does nothing before the
 * configuration is there.
 */
#include "sys/payments/PayAPIManager.h"

#include "Config.h"
#include "langs/LangManager.h"
#include "langs/LangModel.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Settings.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/echo/echo.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayServer.h"
#include "sys/payments/PayState.h"
#include "sys/payments/payCallID.h"
#include "sys/php/PHP.h"
#include "sys/promocodes/ReferralProgram.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/store/Store.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "sys/ws/WS.h"
#include "utils/Convert.h"
#include "utils/Json.h"

QString PayAPIManager::selectedAPI {};
bool PayAPIManager::needSelectAPI = true;
QString PayAPIManager::keptAPI {};
QString PayAPIManager::accountAPI {};

namespace {
constexpr int swissSupport = 137;

// A payments server, and what its latest check said.
struct CheckedServer {
    QString name {};
    QString title {}; // in the log
    PayServerConfig config {};
    Signal<>* checkedSignal = nullptr;

    // Says that a check has come to some result, not that it went well.
    bool isChecked = false;
    bool hasAccount = false;
    // A login failed for another reason than that there is no account.
    bool hasError = false;
    // Once set, it stays until a forced check.
    bool hasTimestampError = false;
    // The time question was answered, even if with an error.
    bool hasTime = false;
    bool awaitsAccount = false; // the user has gone to open one
    // The latest time question; answers to earlier ones are dropped.
    QString timeCall {};
    qint64 timeAskedAt = 0; // seconds
    std::vector<PayRequest> refused {}; // for a wrong time
};

// A test build talks to other servers: "SWISS_TEST_PAY_API_URL". What both builds share has one setting.
PayServerConfig configOf(const QByteArray& server, const PayServerConfig& builtIn)
{
    // A setting is named after its server, as in "EUROPE_QEN_LINK"; the built-in value serves when
    // there is none.
    const auto shared = [&server](const char* name, const QString& otherwise) {
        return Settings::text((server + name).constData(), otherwise.toUtf8().constData());
    };
    const auto own = [&shared](const char* name, const QString& otherwise) {
        return shared(QByteArray(Config::isTest() ? "_TEST" : "").append(name).constData(), otherwise);
    };
    PayServerConfig config = builtIn;
    config.PAY_API_URL = own("_PAY_API_URL", builtIn.PAY_API_URL);
    config.PAY_CLIENT_ID = own("_PAY_CLIENT_ID", builtIn.PAY_CLIENT_ID);
    config.PAY_CLIENT_SECRET = own("_PAY_CLIENT_SECRET", builtIn.PAY_CLIENT_SECRET);
    config.QEN_LINK = shared("_QEN_LINK", builtIn.QEN_LINK);
    // The Swiss server has one FAQ setting for both builds. The other reads "EUROPE_TEST_FAQ_URL"
    // in a test build and "EUROPE_FAQ_URL" otherwise.
    config.FAQ_URL
        = builtIn.EP_PAYMENTS == swissSupport ? shared("_FAQ_URL", builtIn.FAQ_URL) : own("_FAQ_URL", builtIn.FAQ_URL);
    config.TERMS_URL = own("_TERMS_URL", builtIn.TERMS_URL);
    // Built from the address after the settings were read, so the time always comes from the
    // server that is really used. The address has to end with a slash.
    config.TIMESTAMP_API = config.PAY_API_URL + "time.php";
    return config;
}

struct PayServers {
    CheckedServer swiss {
        .name = PayAPIManager::SWISS_API_NAME,
        .title = "SWISS",
        .config = configOf("SWISS",
            {
                .PAY_API_URL = "https://localhost:8443/swiss/api/",
                .PAY_CLIENT_ID = "4e1b7c02d95f4a83b6607f2ad1c8e935",
                .PAY_CLIENT_SECRET = "a0da6c4d9740c5c6997c897bff4f19c6",
                .EP_PAYMENTS = swissSupport,
                .QEN_LINK = "https://localhost:8443/swiss/pages/open?target=account",
                .FAQ_URL = "https://localhost:8443/swiss/pages/faq",
                .TERMS_URL = "https://localhost:8443/swiss/pages/terms",
            }),
        .checkedSignal = &PayAPIManager::S_SWISS_API_CHECKED,
    };
    CheckedServer europe {
        .name = PayAPIManager::EUROPE_API_NAME,
        .title = "EUROPE",
        .config = configOf("EUROPE",
            {
                .PAY_API_URL = "https://localhost:8443/europe/api/",
                .PAY_CLIENT_ID = "c92f60a4e7184d3b85f1093bd67ea21c",
                .PAY_CLIENT_SECRET = "1defb3aa5c34427cee874cf6ca063a1f",
                .EP_PAYMENTS = Config::EP_PAYMENTS,
                .QEN_LINK = "https://localhost:8443/europe/pages/open?target=account",
                .FAQ_URL = "https://localhost:8443/europe/pages/faq",
                .TERMS_URL = "https://localhost:8443/europe/pages/terms",
            }),
        .checkedSignal = &PayAPIManager::S_EUROPE_API_CHECKED,
    };
    // Holds until the configuration brings a MAIN_API.
    QString main = PayAPIManager::EUROPE_API_NAME;
    QString current {};
    bool configSeted = false;
    bool isConfigMissing = false; // it could not be loaded
    bool hasSwissAccountLocal = false;

    static PayServers& get()
    {
        static constinit OfSession<PayServers> servers;
        return servers();
    }
    // Any name but the second server's means the first.
    CheckedServer& mainServer() { return main == europe.name ? europe : swiss; }
    // Whatever doesn't start with the European address counts as Swiss, unknown addresses
    // included.
    CheckedServer& serverOf(const QString& url) { return url.startsWith(europe.config.PAY_API_URL) ? europe : swiss; }
    // Both servers share their callbacks, and the address of the request tells whose answer it is.
    CheckedServer& serverOf(const PayRespond& respond) { return serverOf(respond.savedRequestData.url); }
};

// --- The check of one server: its time, then a login ---

void note(const QString& text) { echo("PayAPIManager", "checkAPIS", text); }

void endCheck(CheckedServer& server)
{
    // Set before the signals, so that listeners who ask already see the check as done. The main
    // server announces itself twice: under its own name, then as the main one.
    server.isChecked = true;
    server.checkedSignal->invoke();
    if (&server == &PayServers::get().mainServer())
        PayAPIManager::S_MAIN_API_CHECKED.invoke();
}

void keepSwissAccount()
{
    PayServers::get().hasSwissAccountLocal = true;
    Auth::removeVIPhase();
}

void onServerLogin(const PayRespond& respond)
{
    CheckedServer& server = PayServers::get().serverOf(respond);
    note(server.title + " API CHECKED");
    if (Convert::isPresent(respond.data) && respond.error)
        note("ERROR: Code - " + QString::number(respond.errorCode) + "; Msg - " + respond.errorMsg);
    // Having no account is a proper answer and no error: hasError stays false and hasAccount
    // becomes false.
    const bool hasNone = respond.errorCode == PayRespond::ERROR_NO_ACCOUNT;
    server.hasError = respond.error && !hasNone;
    if (server.hasError)
        note("REASON: " + QString::number(respond.errorCode));
    server.hasTimestampError |= respond.errorCode == PayRespond::ERROR_EXPIRED_TIMESTAMP;
    // After a real error the earlier knowledge stays. If an account was found before and this
    // login fails, hasAccount is still true beside hasError.
    if (!server.hasError)
        server.hasAccount = !hasNone;
    if (!respond.error) {
        // The session is kept in the server's own configuration, from where select() copies it
        // into PayConfig.
        server.config.PAY_SESSION_ID = PayState::sessionOf(respond);
        if (server.name == PayAPIManager::SWISS_API_NAME) {
            keepSwissAccount();
            // init() reads this mark at a later start, before any server has answered.
            Store::save(Store::HAS_SWISS_ACCOUNT, true);
        }
    }
    endCheck(server);
}

// The offset is the server's time less the device's time at the question: asked at 1000 and
// answered with 1030, it is 30 seconds, travelling time included. So timeAskedAt must be set
// before the call. A failure leaves the old offset in place.
bool takeTime(CheckedServer& server, const PayRespond& respond)
{
    if (respond.error || !Convert::isPresent(respond.data))
        return false;
    server.config.TIMESTAMP_DIFF = Convert::toNumber(respond.data) - double(server.timeAskedAt);
    return true;
}

void logInTo(const CheckedServer& server)
{
    PayServer::call_loginWithTokenAdvanced(&onServerLogin, PayServer::loginToken(), server.config);
}

void onServerTime(const PayRespond& respond)
{
    CheckedServer& server = PayServers::get().serverOf(respond);
    // An older answer would be measured against the start of the newer question and give a wrong
    // offset.
    if (respond.callID() != server.timeCall)
        return;
    server.hasTime = true;
    if (takeTime(server, respond)) {
        PayManager::correctServerTime(server.config.TIMESTAMP_DIFF);
    } else {
        note("REASON: timestamp");
        // The server counts as checked from here on, but the signals wait for the answer to the
        // login, which is tried even without the time.
        server.isChecked = true;
    }
    note(server.title + " TIME DELTA: " + QString::number(server.config.TIMESTAMP_DIFF));
    logInTo(server);
}

void askTimeOf(CheckedServer& server)
{
    // Until the answer comes, another unforced check of a server not yet checked asks for the time
    // again, and its call id replaces this one.
    server.hasTime = false;
    server.timeAskedAt = Clock::unixMilliseconds() / 1000;
    server.timeCall = payCallID();
    PayServer::call_getServerTimeAdvanced(&onServerTime, server.config, server.timeCall);
}

// A forced check goes the whole way, time and login. An unforced one does only what is left: for a
// checked server it repeats the signals without asking, with a known time it just logs in. Forcing
// doesn't reset isChecked, so an unforced check in the meantime still announces the earlier
// result.
void check(CheckedServer& server, bool force)
{
    if (force)
        server.hasTimestampError = false;
    if (!force && server.isChecked)
        endCheck(server);
    else if (!force && server.hasTime)
        logInTo(server);
    else
        askTimeOf(server);
}

// --- A clock that has jumped ---

// Without the time they are refused again, and whoever sent them hears so.
void onClockRead(const PayRespond& respond)
{
    CheckedServer& server = PayServers::get().serverOf(respond);
    // PayConfig holds a copy of the current server's configuration, so the new offset has to be
    // written there too. The other server's offset gets there when it is selected.
    if (takeTime(server, respond) && server.name == PayServers::get().current) {
        PayConfig::current().TIMESTAMP_DIFF = server.config.TIMESTAMP_DIFF;
        PayState::takeServerTime(server.config.TIMESTAMP_DIFF);
    }
    // The list is emptied before the first request leaves, so that correctClock() finds it empty
    // and can begin a new round.
    for (const PayRequest& request : std::exchange(server.refused, {}))
        PayServer::callAgain(request);
}

// --- The app's configuration ---

void handOut(const QJsonObject& config)
{
    PayServers& servers = PayServers::get();
    // An absent or empty text leaves the target as it was.
    const auto takeText = [&config](const char* name, QString& target) {
        const QString text = config[QLatin1String(name)].toString();
        if (!text.isEmpty())
            target = text;
    };
    takeText("QEN_SW_LINK", servers.swiss.config.QEN_LINK);
    takeText("QEN_EU_LINK", servers.europe.config.QEN_LINK);
    takeText("MAIN_API", servers.main);

    const auto has = [&config](const char* name) { return Convert::isPresent(config[QLatin1String(name)]); };
    if (has("msgsCount"))
        ChatManager::setFirstMsgsCount(Convert::toNumber(config["msgsCount"]));
    if (has("chatsCount"))
        ChatManager::setFirstChatsCount(Convert::toNumber(config["chatsCount"]));
    if (has("questionWait"))
        QuestionsManager::setFirstQuestionTimeOut(Convert::toInt32(config["questionWait"]));
    if (has("refCodes"))
        ReferralProgram::setRefCodes(Convert::toText(config["refCodes"]));
    // Only "0" switches this off; without the entry nothing changes. The same holds for the ban
    // below.
    if (Convert::toText(config["referral"]) == "0")
        ReferralProgram::disable();
    if (Convert::toText(config["userban"]) == "0")
        PaidBan::disable();
}

// What can't be loaded leaves the built-in values, until the next connection.
void onConfig(const PHPRespond& respond)
{
    PayServers::get().isConfigMissing = respond.error;
    // If two loads overlap, only the first answer is handed out; the second just signals. The flag
    // is set before checkAPIS(), which would otherwise refuse to work.
    if (!std::exchange(PayServers::get().configSeted, true)) {
        // This comes before the selection, since it may change which server is the main one.
        handOut(Json::parse(Convert::toText(respond.data)).toObject());
        if (PayAPIManager::needSelectAPI) // else an account of the user's choice is open already
            PayAPIManager::selectMainAPI();
        PayAPIManager::checkAPIS(true);
    }
    PayAPIManager::S_CONFIG_READY.invoke();
}

// Does something only after a load that failed. The flag must be taken back first, or
// callLoadConfig() would merely check the servers.
void onConnected()
{
    PayServers& servers = PayServers::get();
    if (!std::exchange(servers.isConfigMissing, false))
        return;
    servers.configSeted = false;
    PayAPIManager::callLoadConfig();
}

// --- The app's session ---

void onSessionEnd()
{
    // These are plain statics and not part of the session's PayServers, so they have to be cleared
    // by hand.
    PayAPIManager::needSelectAPI = true;
    PayAPIManager::selectedAPI.clear();
    PayAPIManager::keptAPI.clear();
    PayAPIManager::accountAPI.clear();
    PayManager::currentScreen = PayManager::SCREEN_HOME;
    PayManager::reset();
}

// --- Which server ---

void select(const CheckedServer& server, const CheckedServer& other)
{
    PayServers& servers = PayServers::get();
    PayState& state = PayState::get();
    // Selecting the current server again leaves nothing, but still copies its configuration, and
    // with it a session or offset learnt since.
    if (servers.current != server.name)
        state.leaveServer(other.name);
    servers.current = server.name;
    PayConfig::current() = server.config;
    state.enterServer(server.name);
}

void selectByName(const QString& name)
{
    // Unlike select(), this doesn't refresh the configuration when the server is current already.
    if (name == PayServers::get().current)
        return;
    if (name == QLatin1String(PayAPIManager::EUROPE_API_NAME))
        PayAPIManager::selectEuropeAPI();
    else
        PayAPIManager::selectSwissAPI();
}

// Who comes back may have an account by now.
void onActivate()
{
    if (!Auth::hasSession())
        return;
    PayState::forgetMissingAccount();
    for (const CheckedServer* server : {&PayServers::get().swiss, &PayServers::get().europe})
        if (server->awaitsAccount && server->hasTime && !server->hasAccount)
            logInTo(*server);
}

void openAccountPage(CheckedServer& server)
{
    server.awaitsAccount = true;
    // The link is itself part of an address, so its "&" and "=" travel encoded.
    Application::openLink(server.config.QEN_LINK + "%26lang%3D" + LangManager::model()->getCurrentLanguageID());
}
}

// Connects the life of the session to the servers: a login loads the configuration, a new
// connection makes up for a failed load, and the end of the session clears the choice.
void PayAPIManager::init()
{
    ChatNeighbours::hasAccount = &hasSwissAccountLocal;
    Auth::S_AUTHORIZED.add(&callLoadConfig);
    WS::S_CONNECTED.add(&onConnected);
    Auth::S_NEED_AUTHORIZATION.add(&onSessionEnd);
    Application::onExiting().add(&PayManager::reset);
    Application::onActivate().add(&onActivate);
    Store::load(Store::HAS_SWISS_ACCOUNT, inThisSession([](const QJsonValue& found, bool error) {
        if (!error && Convert::isPresent(found))
            keepSwissAccount();
    }));
}

// Once the configuration is there, a further login leads only to an unforced check.
void PayAPIManager::callLoadConfig()
{
    if (configSeted())
        checkAPIS();
    else
        PHP::call_getConfig(&onConfig);
}

bool PayAPIManager::configSeted() { return PayServers::get().configSeted; }

void PayAPIManager::selectMainAPI() { selectByName(PayServers::get().main); }

void PayAPIManager::selectAPIOf(const QString& url) { selectByName(nameOf(url)); }

QString PayAPIManager::nameOf(const QString& url) { return PayServers::get().serverOf(url).name; }

void PayAPIManager::returnToAccount()
{
    if (accountAPI.isEmpty())
        return;
    // Goes back to the server in accountAPI. Clearing needSelectAPI afterwards keeps onConfig()
    // from switching to the main server when the configuration arrives later.
    selectByName(accountAPI);
    selectedAPI = accountAPI;
    needSelectAPI = false;
}

void PayAPIManager::selectSwissAPI() { select(PayServers::get().swiss, PayServers::get().europe); }
void PayAPIManager::selectEuropeAPI() { select(PayServers::get().europe, PayServers::get().swiss); }
QString PayAPIManager::getMainAPI() { return PayServers::get().main; }
QString PayAPIManager::getCurrentAPI() { return PayServers::get().current; }
bool PayAPIManager::isCurrentlySwiss() { return getCurrentAPI() == SWISS_API_NAME; }

const PayServerConfig& PayAPIManager::swissConfig() { return PayServers::get().swiss.config; }
const PayServerConfig& PayAPIManager::europeConfig() { return PayServers::get().europe.config; }

void PayAPIManager::checkAPIS(bool forceCheck)
{
    if (!configSeted()) {
        note("CONFIG IS NOT SETTED, LOAD IT FIRST");
        return;
    }
    check(PayServers::get().swiss, forceCheck);
    check(PayServers::get().europe, forceCheck);
}

bool PayAPIManager::isSwissApiChecked() { return PayServers::get().swiss.isChecked; }
bool PayAPIManager::isEuropeApiChecked() { return PayServers::get().europe.isChecked; }
bool PayAPIManager::mainAPIAccountExistanceChecked() { return PayServers::get().mainServer().isChecked; }
bool PayAPIManager::hasSwissAccount() { return PayServers::get().swiss.hasAccount; }
bool PayAPIManager::hasEuropeAccount() { return PayServers::get().europe.hasAccount; }
bool PayAPIManager::hasMainAPIAccount() { return PayServers::get().mainServer().hasAccount; }
// Rests on the mark of an earlier run or on a login in this session, whereas hasSwissAccount()
// tells what the server has said.
bool PayAPIManager::hasSwissAccountLocal() { return PayServers::get().hasSwissAccountLocal; }
bool PayAPIManager::hasErrorGettingSwissAPI() { return PayServers::get().swiss.hasError; }
bool PayAPIManager::hasErrorGettingEuropeAPI() { return PayServers::get().europe.hasError; }
bool PayAPIManager::hasErrorGettingMainAPI() { return PayServers::get().mainServer().hasError; }
bool PayAPIManager::hasSwissTimestampError() { return PayServers::get().swiss.hasTimestampError; }
bool PayAPIManager::hasEuropeTimestampError() { return PayServers::get().europe.hasTimestampError; }

// The first refused request asks for the time, and those that follow only join the list: three
// refusals in a row cost one time question and are all sent again by onClockRead().
void PayAPIManager::correctClock(PayRequest refused)
{
    CheckedServer& server = PayServers::get().serverOf(refused.url);
    // Changed before it is stored, because the stored copy is the one that is sent again.
    refused.mayFollowClock = false;
    server.refused.push_back(refused);
    if (server.refused.size() > 1)
        return;
    server.timeAskedAt = Clock::unixMilliseconds() / 1000;
    PayServer::call_getServerTimeAdvanced(&onClockRead, server.config, payCallID());
}

void PayAPIManager::openSwissQEN() { openAccountPage(PayServers::get().swiss); }
void PayAPIManager::openEuropeQEN() { openAccountPage(PayServers::get().europe); }
void PayAPIManager::openQENLink()
{
    // Before any server is selected this opens the European page.
    openAccountPage(isCurrentlySwiss() ? PayServers::get().swiss : PayServers::get().europe);
}
