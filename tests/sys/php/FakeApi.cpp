/*
 * Plays the server on the local host: the constructor listens and points the settings at itself,
 * take() collects a connection's bytes until a request is whole, keeps it in requests and then
 * answers or hangs up. Tests set status, answer and hangsUp before a call and read the request
 * afterwards.
 */
#include "sys/php/FakeApi.h"

#include "platform/Settings.h"
#include "sys/crypter/Crypter.h"
#include "utils/Json.h"

#include <QTcpSocket>
#include <QUrlQuery>

FakeApi::FakeApi()
{
    // No port is named, so the system picks a free one, which is known only after this.
    m_server.listen(QHostAddress::LocalHost);
    const QString address = QStringLiteral("http://127.0.0.1:%1/").arg(m_server.serverPort());
    for (const char* name : {"URL_PHP_CORE_SERVER", "URL_PHP_CORE_SERVER_FILE", "URL_PHP_LOG_SERVER", "URL_VI_STAT"})
        Settings::set(name, address + name);
    QObject::connect(&m_server, &QTcpServer::newConnection, [this] {
        QTcpSocket* socket = m_server.nextPendingConnection();
        // The bytes belong to this connection's lambda, so halves of requests on different sockets
        // do not mix.
        QObject::connect(socket, &QTcpSocket::readyRead,
            [this, socket, bytes = QByteArray()]() mutable { take(*socket, bytes += socket->readAll()); });
        QObject::connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
    });
}

void FakeApi::take(QTcpSocket& socket, QByteArray& bytes)
{
    const qsizetype end = bytes.indexOf("\r\n\r\n");
    if (end < 0)
        return;
    const Request request {bytes.left(end), bytes.mid(end + 4)};
    // A missing length counts as 0, so a request without a body is whole at once.
    if (request.body.size() < request.header("Content-Length").toInt())
        return;
    requests.append(request);
    bytes.clear();
    if (hangsUp)
        return socket.disconnectFromHost();
    socket.write("HTTP/1.1 " + QByteArray::number(status)
        + " Said\r\nContent-Length: " + QByteArray::number(answer.size()) + "\r\n\r\n" + answer);
}

QByteArray FakeApi::Request::header(const QByteArray& name) const
{
    for (const QByteArray& line : head.split('\n'))
        if (line.toLower().startsWith(name.toLower() + ':'))
            return line.mid(name.size() + 1).trimmed();
    return {};
}

QHash<QString, QString> FakeApi::Request::fields() const
{
    QHash<QString, QString> all;
    for (const auto& [name, value] : QUrlQuery(QString::fromLatin1(body)).queryItems(QUrl::FullyDecoded))
        all.insert(name, value);
    return all;
}

QJsonObject FakeApi::Request::parameters() const
{
    const QString data = fields().value("cdata");
    // The first 32 characters go to decrypt() as its second argument, the rest as the text.
    return Json::parse(Crypter::decrypt(data.mid(32), data.left(32))).toObject();
}
