/*
 * Reads HTTP/1 requests from local connections, has them answered by a callback and sends the
 * replies, bent by the faults in force. A socket goes from serve to read, which gathers whole
 * requests, and on to reply; a request for a web socket leaves that path and goes to m_upgrades.
 * Clients connect to the line, which stands before the port opened here. Replies on hold wait in
 * m_held until release.
 */
#include "HttpServer.h"

#include "Log.h"

#include <QPointer>
#include <QSslServer>
#include <QSslSocket>
#include <QTimer>
#include <QWebSocket>

namespace {
constexpr qsizetype headLimit = 64 * 1024;
constexpr qint64 bodyLimit = 64 * 1024 * 1024;

// The length tells the client where the reply ends on a connection that stays open.
void send(QTcpSocket* socket, const HttpReply& reply, bool close)
{
    socket->write("HTTP/1.1 " + QByteArray::number(reply.status) + (reply.status == 200 ? " OK" : " Refused")
        + "\r\nContent-Type: " + reply.type + "\r\nContent-Length: " + QByteArray::number(reply.body.size())
        + "\r\nConnection: " + (close ? "close" : "keep-alive") + "\r\n\r\n" + reply.body);
    if (close)
        socket->disconnectFromHost();
}
}

HttpServer::HttpServer(Faults& faults, Answer answer, Connected connected)
    : m_faults(faults)
    , m_answer(std::move(answer))
    , m_connected(std::move(connected))
    , m_port(std::make_unique<QTcpServer>())
    , m_upgrades("localserver", QWebSocketServer::NonSecureMode)
{
    QObject::connect(&m_upgrades, &QWebSocketServer::newConnection, &m_upgrades, [this] {
        while (QWebSocket* socket = m_upgrades.nextPendingConnection())
            this->m_connected(socket);
    });
}

// Has to come before listen: the port put here replaces the old one, and with it whatever listen
// had opened and connected.
void HttpServer::useTls(const QSslConfiguration& configuration)
{
    auto secure = std::make_unique<QSslServer>();
    secure->setSslConfiguration(configuration);
    // Qt 6.4 crashes when this time is over, as after a connection that ended before it was encrypted.
    secure->setHandshakeTimeout(std::numeric_limits<int>::max());
    m_port = std::move(secure);
}

quint16 HttpServer::listen(quint16 number)
{
    QObject::connect(m_port.get(), &QTcpServer::pendingConnectionAvailable, m_port.get(), [this] {
        while (QTcpSocket* socket = m_port->nextPendingConnection())
            serve(socket);
    });
    // The port takes any free number; the line gets the wanted one and leads there. The result is
    // the line's number, or 0 when either can't be opened.
    return m_port->listen(QHostAddress::LocalHost) ? line.open(number, m_port->serverPort()) : 0;
}

void HttpServer::goAway(int seconds)
{
    line.cut(seconds);
    for (QTcpSocket* socket : m_port->findChildren<QTcpSocket*>())
        socket->abort();
}

int HttpServer::release()
{
    const auto replies = std::exchange(m_held, {});
    for (const auto& reply : replies)
        reply();
    return int(replies.size());
}

void HttpServer::serve(QTcpSocket* socket)
{
    // All that listens to the socket hangs on the reader, so that an upgrade can take the socket over.
    auto* reader = new QObject(socket);
    // Keeps a request whose head has been read while its body is still on the way, from one call
    // of read to the next.
    auto request = std::make_shared<std::optional<HttpRequest>>();
    QObject::connect(socket, &QTcpSocket::disconnected, reader, [socket] { socket->deleteLater(); });
    QObject::connect(socket, &QIODevice::readyRead, reader, [=, this] { read(socket, reader, *request); });
    // Bytes that came before the signal was connected wouldn't announce themselves again.
    read(socket, reader, *request);
}

void HttpServer::read(QTcpSocket* socket, QObject* reader, std::optional<HttpRequest>& request)
{
    while (socket->bytesAvailable() > 0 || request) {
        if (!request) {
            // Peeked, not read: an upgrade needs its head still in the socket when m_upgrades
            // takes it over.
            const QByteArray start = socket->peek(headLimit);
            const auto end = start.indexOf("\r\n\r\n");
            if (end < 0 && start.size() < headLimit)
                return;
            request = HttpRequest::fromHead(start.left(end));
            // No end by now means a head over the limit. Bodies are measured by their
            // content-length alone, so those sent in chunks are refused.
            if (end < 0 || !request || request->headers.value("content-length").toLongLong() > bodyLimit
                || request->headers.contains("transfer-encoding")) {
                Log::refused("request", "not readable as HTTP");
                return socket->abort();
            }
            if (request->isUpgrade()) {
                QObject::disconnect(socket, nullptr, reader, nullptr);
                reader->deleteLater();
                return m_upgrades.handleConnection(socket);
            }
            socket->skip(end + 4);
        }
        const qint64 size = request->headers.value("content-length").toLongLong();
        if (socket->bytesAvailable() < size)
            return;
        request->body = socket->read(size);
        const HttpRequest whole = std::move(*request);
        request.reset();
        reply(socket, whole);
    }
}

void HttpServer::reply(QTcpSocket* socket, const HttpRequest& request)
{
    if (m_faults.silent)
        return;
    HttpReply result;
    try {
        result = m_answer(request);
    } catch (const Faults::Late& late) {
        QTimer::singleShot(late.seconds * 1000, m_port.get(), [=, this] {
            // Orders for other calls are put aside, as a second Late thrown here would find nobody
            // to catch it.
            const auto forOthers = std::exchange(m_faults.lates, {});
            m_answer(request);
            m_faults.lates = forOthers;
        });
        return socket->disconnectFromHost();
    }
    if (result.way == HttpReply::Way::Replace)
        result = {.body = R"({"message":"Endpoint request timed out"})", .status = 504};
    // This takes the place of the whole reply, its way included, so a cut or hold ordered for it
    // has no effect.
    if (m_faults.nonsense)
        result = {.body = "<html><body>Bad weather</body></html>", .type = "text/html", .status = 502};
    if (m_faults.damage)
        result.body = m_faults.damage->of(result.body);
    if (result.way == HttpReply::Way::Cut)
        return socket->disconnectFromHost();
    const bool close = request.headers["connection"].toLower() == "close";
    // A held reply may outlive its socket; then nothing is said.
    const auto say = [=, this, line = QPointer(socket)] {
        if (line)
            m_faults.say(socket, [=] { send(socket, result, close); });
    };
    if (result.way == HttpReply::Way::Hold)
        m_held.emplace_back(say);
    else
        say();
}
