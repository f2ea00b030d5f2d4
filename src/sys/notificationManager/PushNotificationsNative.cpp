/*
 * Links the phone's push service and the app's life cycle to the server and to the launch target.
 * The token goes to the server once there is both a token and a sign-in, whichever comes first.
 * Going to the background and back switches the sleep mode. Each return to the foreground is
 * handled once, either as a tapped notification or as a plain launch, and stored messages are
 * taken before any target is followed.
 */
#include "sys/notificationManager/PushNotificationsNative.h"

#include "Config.h"
#include "MobileGui.h"
#include "platform/Application.h"
#include "platform/Delayed.h"
#include "platform/PushClient.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/echo/echo.h"
#include "sys/notificationManager/LaunchTarget.h"
#include "sys/notificationManager/NotifiedMessages.h"
#include "sys/php/PHP.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"

namespace {
struct PushState {
    bool started = false;
    QString token {};
    // A notification or the launch has been handled since the app came to the foreground.
    bool invoked = false;
};

PushState& state()
{
    static auto* now = new PushState;
    return *now;
}

constinit OfSession<bool> isAuthorised;

void log(const char* method, const QString& data, bool error = false)
{
    echo("PushNotificationsNative", method, data, error);
}

// --- Token and sleep ---

// Not repeated when it fails: the next sign-in sends the token again.
void sendToken()
{
    PHP::set_token(
        [](const PHPRespond& respond) {
            if (respond.error)
                log("sendToken", respond.errorMsg, true);
        },
        state().token);
}

void onToken(const QString& token)
{
    state().token = token;
    // Before the sign-in the token is only kept; onAuthorized() sends it then.
    if (isAuthorised())
        sendToken();
}

void onRegistrationFailed(int id, const QString& message)
{
    log("onRegistrationFailed", QString::number(id) + ' ' + message, true);
}

void onAuthorized()
{
    isAuthorised() = true;
    if (state().token.isEmpty())
        log("onAuthorized", "Empty token");
    else
        sendToken();
}

void onActivate() { WSClient::call_sleepMode(false); }

void onDeactivate()
{
    // Lets the next return to the foreground be handled again; without it checkLaunch() and
    // onResumed() would stop at their first line.
    state().invoked = false;
    WSClient::call_sleepMode(true);
}

// The server takes each new connection for a user who is present, and sends him no notifications.
void onConnected()
{
    if (!MobileGui::isActive)
        WSClient::call_sleepMode(true);
}

// --- How the app was opened ---

void readMessages(bool opensChat)
{
    // With new messages the target is left alone here: they must first be saved, and their chat is
    // opened after that. With none, the target can be followed at once.
    if (!NotifiedMessages::take(opensChat))
        PushNotificationsNative::handleRemoteNotification();
}

void checkLaunch()
{
    if (std::exchange(state().invoked, true))
        return;
    // The user opened the app himself, so messages are saved without taking him to their chat.
    readMessages(false);
}

void onResumed(const QJsonObject& payload)
{
    if (std::exchange(state().invoked, true))
        return;
    // Must come before the messages are read: once they are saved, the chat to open is looked up
    // in this target first.
    LaunchTarget::set(payload);
    readMessages(true);
}

void onInvoke(const QString& reason, const QStringList& arguments)
{
    if (reason == "openUrl" && !arguments.isEmpty()) {
        // A link is followed whether or not this return to the foreground has been handled, and
        // does not mark it as handled. An "openUrl" without arguments falls to the branch below
        // and counts as a plain launch.
        if (LaunchTarget::setLink(arguments.first()))
            PushNotificationsNative::handleRemoteNotification();
    } else if (reason != "notification") {
        // The event of a notification may still come within this frame, and goes first.
        Delayed::frames(1, &checkLaunch);
    }
}

void initNotifications()
{
    if (!PushClient::isSupported()) {
        log("initNotifications", "push is not supported");
        return;
    }
    PushClient::onToken().add(&onToken);
    PushClient::onRegistrationFailed().add(&onRegistrationFailed);
    PushClient::onResumed().add(&onResumed);
    PushClient::start(Config::PUSH_SENDER_ID());
}
}

void PushNotificationsNative::init()
{
    // A second call would otherwise register the handlers again.
    if (std::exchange(state().started, true))
        return;
    Application::onActivate().add(&onActivate);
    Application::onDeactivate().add(&onDeactivate);
    Application::onInvoke().add(&onInvoke);
    WS::S_CONNECTED.add(&onConnected);
    initNotifications();
    Auth::S_AUTHORIZED.add(&onAuthorized);
}

bool PushNotificationsNative::handleRemoteNotification()
{
    if (!LaunchTarget::follow())
        return false;
    // Messages may still be on their way into the database; when that ends, their chat must not
    // replace the screen just opened.
    NotifiedMessages::openNoChat();
    return true;
}

QString PushNotificationsNative::token() { return state().token; }
