#include "sys/auth/Auth.h"

#include "Config.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/Device.h"
#include "platform/KeyStore.h"
#include "sys/auth/AuthState.h"
#include "sys/auth/SessionEnd.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/echo/echo.h"
#include "sys/errors/ErrorLocalizer.h"
#include "sys/php/PHP.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/settings/GlobalSettings.h"
#include "sys/sqlite/SQLite.h"
#include "sys/store/KeptRecords.h"
#include "sys/store/Store.h"
#include "sys/usersManager/UsersManager.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/Digest.h"
#include "utils/Json.h"
#include "utils/Print_r.h"
#include "utils/Zip.h"

#include <QHash>
#include <QRandomGenerator>

#include <cmath>

bool Auth::needToAskFirstQuestion = false;

namespace {
constexpr const char* AUTH_KEY = "mv_tandem_authKey";
constexpr const char* DEVICE_ID = "mv_tandem_devID";
constexpr const char* MY_PHONE = "myPhone";
constexpr int mostRepeats = 3;
constexpr qint64 soon = 10'000; // milliseconds

AuthState& state() { return AuthState::get(); }

// Login

// A server that is silent keeps the user waiting long enough the first time.
bool mayRepeat(const PHPRespond& respond, int attempt, qint64 askedAt)
{
    return respond.isUnreachable() && NetworkManager::isConnected() && attempt < mostRepeats
        && Clock::now() - askedAt < soon;
}

void alertOf(const PHPRespond& failure)
{
    if (!failure.isNetworkError())
        DialogManager::alert(
            {.title = Lang::alertAuthorisationError, .text = ErrorLocalizer::getText(failure.errorMsg, "AUTH")});
    else if (NetworkManager::isConnected())
        DialogManager::alert({.title = Lang::textAlert, .text = Lang::alertServerUnderMaintenance});
    else
        DialogManager::alert({.title = Lang::textAlert, .text = Lang::alertProvideInternetConnection});
}

void refuseLogin(const QString& what)
{
    // The key came before the rest of the reply and must not stay behind the login screen.
    state().key = Auth::NO_SESSION;
    Auth::S_SMS_CODE_VERIFICATION_RESPOND.invoke(true);
    DialogManager::alert({.title = Lang::alertAuthorisationError, .text = Lang::serverError + what});
}

void startSession()
{
    state().loggingOut = false;
    state().expired = false;
    state().listen();
    Auth::S_AUTHORIZED.invoke();
}

void welcome()
{
    ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, Screens::AppIntroScreen);
    Auth::S_FIRST_INSTALL.invoke();
    if (!state().identificationKnown)
        Auth::needToAskFirstQuestion = true;
    Store::save(Store::SHOW_QUESTION_INFO, QJsonObject {{"val", true}});
}

void onLogin(const QJsonObject& reply)
{
    // The last session is still being wiped away, and this one would go with it.
    if (Store::isClearing()) {
        state().key = Auth::NO_SESSION;
        return Delayed::answer(1, [reply] { onLogin(reply); });
    }
    if (Convert::asText(reply["authKey"]).isEmpty())
        return refuseLogin(Lang::noAuthKey);
    if (!reply["profile"].isObject())
        return refuseLogin(Lang::noProfileData);
    Auth::S_SMS_CODE_VERIFICATION_RESPOND.invoke(false);
    // Whoever asked for something at the login screen got no answer, and must not wait for it any more.
    SessionEnd::empty();
    state().apply(reply, true);
    if (reply["firstInstall"].toBool())
        welcome();
    if (reply["newUser"].toBool())
        state().newUser = true;
    Auth::setItem(AUTH_KEY, state().key);
    state().store();
    startSession();
}

// Logout

void wipeKeyStore()
{
    QHash<QString, QByteArray> kept;
    for (const char* item : {DEVICE_ID, KeptRecords::UNSETTLED})
        if (const QByteArray value = KeyStore::get(item); !value.isEmpty())
            kept[item] = value;
    KeyStore::reset();
    for (const auto& [item, value] : kept.asKeyValueRange())
        KeyStore::set(item, value);
}

bool checkKeyStore()
{
    if (KeyStore::isSupported())
        return true;
    Auth::S_SYS_ERROR_DEVICE_NOT_SUPPORTED.invoke();
    return false;
}

QString makeDeviceId()
{
    const QString& unique = Device::facts().uniqueId;
    if (!unique.isEmpty())
        return Digest::sha1(unique);
    const int random = QRandomGenerator::global()->bounded(10001);
    return Digest::md5(Device::facts().capabilities)
        + Digest::md5(QString::number(Clock::unixMilliseconds()) + ',' + QString::number(random));
}
}

void Auth::init()
{
    if (!checkKeyStore())
        return;
    const QString storedKey = getItem(AUTH_KEY);
    const QJsonObject reply = Json::parse(getItem(AuthState::PROFILE)).toObject();
    if (storedKey.isEmpty() || storedKey == NO_SESSION || !reply["profile"].isObject())
        return clearAuthorization("");
    state().key = storedKey;
    state().storedHash = getItem(AuthState::PROFILE_HASH);
    state().apply(reply, false);
    startSession();
    updateAfterPhasePush();
}

QString Auth::key() { return state().key; }

void Auth::not_recomendet_setAuth(const QString& key) { state().key = key.isEmpty() ? NO_SESSION : key; }

QString Auth::devID()
{
    QString& id = state().devID;
    if (!id.isEmpty())
        return id;
    if (Config::PLATFORM_WINDOWS())
        return id = "test";
    id = getItem(DEVICE_ID);
    if (id.isEmpty()) {
        id = makeDeviceId();
        setItem(DEVICE_ID, id);
    }
    return id;
}

bool Auth::isExpired() { return state().expired; }

void Auth::setExpired(bool expired) { state().expired = expired; }

void Auth::clearAuthorization(const std::optional<QString>& error)
{
    if (state().loggingOut)
        return;
    if (!error)
        S_LOGOUT.invoke();
    state().expired = true;
    state().loggingOut = true;
    // A session that runs ends in any case.
    if (!hasSession() && !checkKeyStore())
        return;
    if (const auto user = std::exchange(state().user, nullptr))
        UsersManager::removeUser(user, user->uid(), true);
    PHP::auth_logout();
    state().key = NO_SESSION;
    state().storedHash.clear();
    GlobalSettings::reset();
    wipeKeyStore();
    SQLite::clear();
    state().callable = true;
    Store::clearAll([] {
        echo("Auth", "clearAuthorization", "store cleared");
        state().reset();
        SessionEnd::come();
    });
}

void Auth::authorize_requestCode(const QString& phone, int attempt)
{
    PHP::auth_requestCode(
        [phone, attempt, askedAt = Clock::now()](const PHPRespond& respond) {
            // The user has signed in by an earlier message.
            if (hasSession())
                return;
            if (mayRepeat(respond, attempt, askedAt)) {
                echo("Auth", "authorize_requestCode", "attempt " + QString::number(attempt + 1));
                return authorize_requestCode(phone, attempt + 1);
            }
            S_GET_SMS_CODE_RESPOND.invoke(respond.error);
            if (respond.error)
                return alertOf(respond);
            DialogManager::alert({.title = Lang::information, .text = Lang::smsCodeSent});
            Print_r::show(respond.data);
            const QJsonValue callable = respond.data["isCallable"];
            state().callable = callable.isUndefined() || Convert::truthy(callable);
        },
        phone, devID());
}

void Auth::authorize_requestCall(const QString& phone)
{
    PHP::auth_requestCall(
        [phone](const PHPRespond& respond) {
            if (hasSession())
                return;
            if (respond.error)
                return alertOf(respond);
            DialogManager::alert({.title = Lang::information, .text = Lang::verificationCodeVoiceCall + phone});
        },
        phone, devID());
}

void Auth::authorize_sendCode(const QString& phone, const QString& code, int attempt)
{
    PHP::auth_sendCode(
        [phone, code, attempt, askedAt = Clock::now()](const PHPRespond& respond) {
            if (mayRepeat(respond, attempt, askedAt))
                return authorize_sendCode(phone, code, attempt + 1);
            if (!respond.error)
                return onLogin(respond.data.toObject());
            S_SMS_CODE_VERIFICATION_RESPOND.invoke(true);
            alertOf(respond);
        },
        phone, devID(), code, Config::PLATFORM_TYPE, Device::facts().manufacturer);
}

bool Auth::isCallableToObtainLoginCode() { return state().callable; }

bool Auth::newUser() { return state().newUser; }

QString Auth::getMyPhone()
{
    const QString phone = getItem(MY_PHONE);
    return phone.isNull() ? "" : phone;
}

void Auth::setMyPhone(const QString& phone)
{
    if (!std::isnan(Convert::parseNumber(phone)))
        setItem(MY_PHONE, phone);
}

QString Auth::getItem(const QString& key)
{
    const QByteArray packed = KeyStore::get(key);
    if (packed.isEmpty())
        return {};
    const auto bytes = Zip::unpack(packed);
    if (!bytes) {
        echo("Auth", "getItem", "Can`t uncompress bytes!", true);
        return {};
    }
    return bytes->isEmpty() ? "" : QString::fromUtf8(*bytes);
}

void Auth::setItem(const QString& key, const QString& value)
{
    echo("Auth", "setItem", key);
    if (!KeyStore::set(key, Zip::pack(value.toUtf8())))
        echo("Auth", "setItem", "Can't store " + key, true);
}

void Auth::removeItem(const QString& key) { KeyStore::remove(key); }
