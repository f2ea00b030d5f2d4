/*
 * Keeps a Link for each open web socket and carries packets of the form {method, data} both ways.
 * Incoming text goes to receive, which deals with pong and auth itself and hands other methods to
 * a handler, together with the user that auth put into the link. Outgoing packets pass through
 * send, where the faults in m_bank can silence or damage them. The methods that address a user, a
 * chat, a group or everybody walk the same list and differ in the links they choose.
 */
#include "socket/Sockets.h"

#include "Bank.h"
#include "Log.h"
#include "socket/Handling.h"

#include <QJsonDocument>
#include <QWebSocket>
#include <algorithm>

namespace {
constexpr auto origin = "BrasquenMobile";

const Handlers& handlers()
{
    static const Handlers all = [] {
        Handlers result;
        for (const Handlers& area :
            {Handling::messages(), Handling::presence(), Handling::relays(), Handling::moderation()})
            result.insert(area);
        return result;
    }();
    return all;
}
}

bool Link::follows(const Chat& which) const
{
    return which.member(user) || (which.type == "public" && chat == which.uid);
}

Sockets::Sockets(Bank& bank)
    : m_bank(bank)
{
    m_heart.callOnTimeout([this] { beat(); });
    m_heart.start(bank.options.heartbeat);
}

void Sockets::take(QWebSocket* socket)
{
    if (socket->origin() != origin)
        Log::refused("web socket", "strange origin " + socket->origin());
    // The lambda below holds on to this reference, which works because a std::list keeps its
    // elements in place while others come and go.
    Link& link = m_links.emplace_back(Link {.socket = socket, .address = socket->peerAddress().toString()});
    QObject::connect(
        socket, &QWebSocket::textMessageReceived, socket, [this, &link](const QString& text) { receive(link, text); });
    // Queued, since a line may break while one of its packets is at work.
    QObject::connect(
        socket, &QWebSocket::disconnected, socket, [this, socket] { leave(socket); }, Qt::QueuedConnection);
}

void Sockets::leave(QWebSocket* socket)
{
    const auto link = std::ranges::find(m_links, socket, &Link::socket);
    if (link == m_links.end())
        return;
    const Link gone = *link;
    // Taken off the list before anybody is told, so that the lost line neither receives these
    // packets nor counts in isOnline; the copy still knows user and chat.
    m_links.erase(link);
    // This is QObject's disconnect: it cuts the signals, so that no late text reaches the lambda
    // whose link was just erased.
    socket->disconnect();
    socket->deleteLater();
    if (gone.user.isEmpty())
        return;
    if (const Chat* chat = m_bank.world.chat(gone.chat))
        toMembers(*chat, "chatUserExit", QJsonObject {{"chatUID", chat->uid}, {"userUid", gone.user}});
    if (!isOnline(gone.user))
        tellPresence(gone.user);
}

void Sockets::send(const Link& link, const QString& whole)
{
    QWebSocket* socket = link.socket;
    if (m_bank.faults.silent || !socket)
        return;
    const QString packet = m_bank.faults.damage ? QString::fromUtf8(m_bank.faults.damage->of(whole.toUtf8())) : whole;
    m_bank.faults.say(socket, [socket, packet] { socket->sendTextMessage(packet); });
}

void Sockets::to(const Link& link, const char* method, const QJsonValue& data)
{
    send(link,
        QString::fromUtf8(
            QJsonDocument({{"method", QLatin1String(method)}, {"data", data}}).toJson(QJsonDocument::Compact)));
}

// `except` is compared by address, so it has to point into m_links; a copy of a link would shut
// out nobody.
void Sockets::toUser(const QString& uid, const char* method, const QJsonValue& data, const Link* except)
{
    for (const Link& link : m_links)
        if (link.user == uid && &link != except)
            to(link, method, data);
}

void Sockets::toMembers(const Chat& chat, const char* method, const QJsonValue& data, const Link* except)
{
    for (const Link& link : m_links)
        if (link.follows(chat) && &link != except)
            to(link, method, data);
}

void Sockets::toGroup(const QString& group, const char* method, const QJsonValue& data)
{
    for (const Link& link : m_links)
        if (link.groups.contains(group))
            to(link, method, data);
}

void Sockets::toEverybody(const QString& packet)
{
    for (const Link& link : m_links)
        if (!link.user.isEmpty())
            send(link, packet);
}

void Sockets::toEverybody(const char* method, const QJsonValue& data)
{
    for (const Link& link : m_links)
        if (!link.user.isEmpty())
            to(link, method, data);
}

bool Sockets::isOnline(const QString& uid) const
{
    const auto user = m_bank.world.users.find(uid);
    return (user != m_bank.world.users.end() && user->second.present)
        || std::ranges::any_of(m_links, [&](const Link& link) { return link.user == uid; });
}

QJsonObject Sockets::presence(const QString& uid) const
{
    const bool online = isOnline(uid);
    return {{"uid", uid}, {"status", online ? "online" : "offline"}, {"web", 0}, {"desk", 0}, {"mob", int(online)}};
}

// Asks isOnline at the moment of the call, so m_links must already show the change, as it does in
// leave and authorize.
void Sockets::tellPresence(const QString& uid)
{
    for (const Link& link : m_links)
        if (link.observed.contains(uid))
            to(link, "userStatus", presence(uid));
}

void Sockets::act(const QString& user, const QString& method, const QJsonObject& data)
{
    // Has no socket, so send drops whatever the handler addresses to it, while packets for links
    // on the list go out as usual.
    Link nobody {.user = user};
    if (User* sender = m_bank.world.user(user)) {
        Packet packet {m_bank, nobody, *sender, method, data};
        handlers()[method](packet);
    }
}

int Sockets::drop()
{
    for (const Link& link : m_links)
        link.socket->abort();
    // The links are still there to be counted, since leave runs queued and takes them off later.
    return int(m_links.size());
}

void Sockets::beat()
{
    for (Link& link : m_links) {
        if (link.user.isEmpty())
            continue;
        if (!link.pings.isEmpty())
            Log::note("no pong came from " + link.user);
        link.pings.append(QJsonObject {{"t", World::now()}});
        to(link, "ping", link.pings.last());
    }
}

void Sockets::receive(Link& link, const QString& text)
{
    if (m_bank.faults.silent)
        return;
    const QJsonDocument json = QJsonDocument::fromJson(text.toUtf8());
    const QString method = json["method"].toString();
    const QJsonObject data = json["data"].toObject();
    if (method.isEmpty())
        return Log::refused("web socket", "a packet is {method, data}");
    if (method == "pong") {
        // A busy phone may answer after the next one has left.
        if (!link.pings.contains(json["data"]))
            Log::refused("WS pong", "not the data of the ping");
        // One pong also settles older pings: with 100, 130 and 160 waiting, an answer to 130 takes
        // out the first two and leaves 160. Without a match the loop runs the array empty.
        while (!link.pings.isEmpty() && link.pings.takeAt(0) != json["data"]) {}
        return;
    }
    Log::note("WS " + method);
    if (method == "auth")
        return authorize(link, data);
    User* sender = m_bank.world.user(link.user);
    if (!sender)
        return Log::refused("WS " + method, "comes before the session was accepted");
    const Handler handler = handlers().value(method);
    if (!handler)
        return Log::refused("WS " + method, "no such method");
    Packet packet {m_bank, link, *sender, method, data};
    handler(packet);
}

void Sockets::authorize(Link& link, const QJsonObject& data)
{
    if (!link.user.isEmpty())
        return Log::refused("WS auth", "came twice");
    const User* user = m_bank.world.userBySession(data["authKey"].toString());
    if (!user) {
        Log::note("WS auth: the session has ended");
        return send(link, R"({"method":"auth","error":true,"data":{"info":"Session expired"}})");
    }
    // Must be asked before link.user is set, or this link itself would count. A second phone of
    // somebody who is online already thus causes no userStatus.
    const bool wasOnline = isOnline(user->uid);
    link.user = user->uid;
    to(link, "init", {});
    if (!wasOnline)
        tellPresence(user->uid);
}
