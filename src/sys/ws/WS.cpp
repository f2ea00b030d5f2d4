/*
 * Keeps one socket open while there is a session key and a network. openSocket makes it, onOpened
 * sends the key, and the server's answer comes back through signals of WSClient to onAuthorized or
 * onAuthorizedError; ordinary packets may leave only after acceptance. The functions here share
 * one Connection as their state. A loss leads to a delayed new attempt, while onFrame looks for
 * sleep, a lost network and silence. WS::init must run first, because it ties these functions to
 * their signals.
 */
#include "sys/ws/WS.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/HttpClient.h"
#include "platform/Reachability.h"
#include "platform/WebSocketClient.h"
#include "sys/auth/Auth.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/echo/echo.h"
#include "sys/php/PHP.h"
#include "sys/ws/IosWebSocket.h"
#include "sys/ws/WSClient.h"
#include "type/WSMethodType.h"
#include "utils/Json.h"
#include "utils/Loop.h"

#include <QJsonObject>
#include <QRandomGenerator>

#include <optional>

namespace {
constexpr const char* origin = "BrasquenMobile";
// Counted in frames, not in time: at 60 frames a second a check comes every 5 seconds.
constexpr int framesBetweenChecks = 300;
constexpr qint64 silenceLimit = 15'000;
constexpr qint64 shortestSleep = 30'000;
constexpr qsizetype shortestKey = 20; // "web" stands for no session

void openAgain();

struct Connection {
    std::shared_ptr<IWebSocket> socket {};
    bool inited = false;
    bool connecting = false; // until the server accepted or refused the key, or the socket ended
    bool connected = false;
    std::optional<qint64> keySentAt {}; // by this socket
    int failures = 0; // since the server was there
    int frames = 0;
    qint64 lastMessage = 0;
    qint64 lastFrame = 0; // by the wall clock, which goes on while the phone sleeps
    bool isOfThisNetwork = false;
};

Connection& connection()
{
    // Never deleted, so callbacks that run while the program ends still find it.
    static auto* one = new Connection;
    return *one;
}

bool hasKey() { return Auth::key().size() >= shortestKey; }

void closeSocket()
{
    echo("WS", "onClose");
    const bool wasConnected = std::exchange(connection().connected, false);
    connection().connecting = false;
    // The flags and the pointer are cleared before close() and the signal, so a call that comes
    // back here from either finds no socket and repeats nothing. S_DISCONNECTED is sent just for a
    // session that the server had accepted.
    if (const auto socket = std::exchange(connection().socket, nullptr)) {
        socket->close();
        if (wasConnected)
            WS::S_DISCONNECTED.invoke();
    }
}

void authorize()
{
    // Without a network the key is refused and keySentAt stays empty. By that onConnectionChanged
    // knows later that an open socket still needs its key.
    if (WSClient::call_authorize(Auth::key()))
        connection().keySentAt = Clock::now();
}

void onOpened()
{
    echo("WS", "onWSOpened");
    authorize();
}

// At different moments, so that not all phones come at once when a server has gone, and ever more rarely.
double pauseAfterLoss()
{
    // The first loss waits 1 to 2 seconds, the second 2 to 4, the third 4 to 8, and from the
    // fourth on it is 8 to 16, since the shift stops at 3. onAuthorized sets the count back to 0.
    const int doublings = std::min(connection().failures++, 3);
    return (1 + QRandomGenerator::global()->generateDouble()) * (1 << doublings);
}

void onSocketClosed(const QString& failure)
{
    if (!failure.isEmpty())
        echo("WS", "onSocketClosed", failure);
    closeSocket();
    Delayed::cancel(&openAgain); // others open sockets, too, and each failure would add one more row of attempts
    Delayed::seconds(pauseAfterLoss(), &openAgain);
}

void onMessage(const QString& text)
{
    // Noted before the text is looked at, so that even a null or unreadable packet counts as a
    // sign of life.
    connection().lastMessage = Clock::now();
    if (text.isNull())
        return;
    const QJsonValue packet = Json::parse(text);
    if (packet.isUndefined())
        echo("WS", "onWSMessage", "Can not parse JSON", true);
    else if (packet.isObject())
        WSClient::handlePacket(packet.toObject());
}

std::shared_ptr<IWebSocket> makeSocket()
{
    const QString address = Config::URL_WS_HOST();
    if (MobileGui::mte && MobileGui::mte->isConnected())
        return make<IosWebSocket>(address, origin, MobileGui::mte);
    return make<WebSocketClient>(address, origin);
}

void openSocket()
{
    echo("WS", "connect");
    if (connection().connecting)
        return;
    if (connection().socket)
        closeSocket();
    connection().connecting = true;
    connection().connected = false;
    connection().keySentAt.reset();
    connection().isOfThisNetwork = true;

    const auto socket = makeSocket();
    // Stored, and given its callbacks, before connect(): onOpened sends the key through
    // connection().socket and would be refused while that is null.
    connection().socket = socket;
    socket->onOpen = &onOpened;
    socket->onMessage = &onMessage;
    socket->onClosed = &onSocketClosed;
    socket->connect();
    WS::S_START_CONNECTING.invoke();
}

void onAuthorized()
{
    echo("WS", "onWSAuthorized");
    connection().connected = true;
    connection().connecting = false;
    connection().failures = 0;
    WS::S_CONNECTED.invoke();
}

void onAuthorizedError(const QString& text)
{
    echo("WS", "onWSAuthorizedError", "Error: " + text, true);
    Auth::clearAuthorization(text);
    connection().connected = false;
    connection().connecting = false;
}

bool isAlive()
{
    // Accepted, opened on the present network and heard from lately: a last message 14,999 ms old
    // still passes, one of 15,000 ms does not.
    return connection().connected && connection().isOfThisNetwork
        && Clock::now() - connection().lastMessage < silenceLimit;
}

// onFrame calls this too, without any change of the network, to have a silent socket replaced:
// isAlive is false by then, and openSocket closes the old one first.
void onConnectionChanged()
{
    const bool online = NetworkManager::isConnected();
    echo("WS", "onConnectionChanged", QStringLiteral("Online: ") + (online ? "true" : "false"));
    if (!online) {
        closeSocket();
        return;
    }
    if (!hasKey()) {
        echo("WS", "onConnectionChanged", "No auth key");
        return;
    }
    // The socket opened while the network counted as gone, so the key could not leave.
    if (connection().connecting && connection().socket->isOpen() && !connection().keySentAt)
        authorize();
    else if (!isAlive())
        openSocket();
}

void openIfMissing()
{
    if (hasKey() && !connection().connected && !connection().connecting)
        openSocket();
}

void openAgain()
{
    if (NetworkManager::isConnected())
        openIfMissing();
}

bool isUnanswered()
{
    const auto& sentAt = connection().keySentAt;
    return connection().connecting && sentAt && Clock::now() - *sentAt >= silenceLimit;
}

// A closed laptop, or a phone that stopped the app: routers have forgotten its connections by now.
void onWake()
{
    echo("WS", "onWake");
    HttpClient::connectAnew(HttpClient::Because::NetworkChanged);
    closeSocket();
    if (hasKey() && NetworkManager::isConnected())
        openSocket();
}

void onFrame()
{
    const qint64 time = Clock::unixMilliseconds();
    // A gap of more than 30 seconds between two frames means that the app stood still. The first
    // frame finds 0 here and is no gap.
    const qint64 before = std::exchange(connection().lastFrame, time);
    if (before > 0 && time - before > shortestSleep)
        onWake();
    if (!NetworkManager::isConnected())
        connection().isOfThisNetwork = false; // who gave up meanwhile asks again after the next connection
    if (++connection().frames < framesBetweenChecks)
        return;
    connection().frames = 0;
    if (!hasKey() || Clock::now() - connection().lastMessage < silenceLimit)
        return;
    echo("WS", "onWSCheck", "Probably dead");
    if (!NetworkManager::isConnected())
        return;
    if (!connection().connecting)
        HttpClient::connectAnew(HttpClient::Because::SocketIsSilent); // requests go over connections of the same age
    // An attempt whose key got no answer for 15 seconds is closed first. This clears connecting,
    // without which openSocket would return at once and leave the dead socket in place.
    if (isUnanswered())
        closeSocket();
    onConnectionChanged();
}

bool refuse(const QString& reason, const QString& method)
{
    echo("WS", "send", reason + "; Method: " + method, true);
    return false;
}
}

void WS::init()
{
    if (std::exchange(connection().inited, true))
        return;
    Auth::S_AUTHORIZED.add(&openSocket);
    Auth::S_NEED_AUTHORIZATION.add(&closeSocket);
    WSClient::S_AUTHORIZED.add(&onAuthorized);
    WSClient::S_AUTHORIZED_ERROR.add(&onAuthorizedError);
    NetworkManager::S_CONNECTION_CHANGED.add(&onConnectionChanged);
    // Just marks the socket as old; it is replaced when onConnectionChanged next finds isAlive
    // false.
    Reachability::onChange().add(+[] { connection().isOfThisNetwork = false; });
    Loop::add(&onFrame);
    PHP::S_COMPLETE.add(&openIfMissing);
}

bool WS::connected() { return connection().connected; }

bool WS::send(const QString& method, const QJsonValue& data)
{
    // This copy of the pointer keeps the socket in existence while the listeners of S_MESSAGE run,
    // even if one of them closes the connection.
    const auto socket = connection().socket;
    if (!socket)
        return refuse("WS is null", method);
    if (!socket->isOpen())
        return refuse("WS ready state wrong", method);
    if (!NetworkManager::isConnected())
        return refuse("No network", method);
    // The server drops what comes before it has accepted the session.
    if (!connected() && method != WSMethodType::AUTH && method != "pong")
        return refuse("Not accepted yet", method);
    if (method == "msgAdd" && !data.toObject().contains("chatUID"))
        return false;

    WSClient::S_MESSAGE.invoke({});
    const QJsonValue sent = data.isUndefined() ? QJsonValue() : data; // Qt would leave out the name too
    socket->sendUTF(Json::write(QJsonObject {{"method", method}, {"data", sent}}));
    return true;
}
