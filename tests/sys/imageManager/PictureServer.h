/*
 * Listens on the loopback address and hands out the byte arrays in files under their names,
 * logging the path of each request in requests. Construction points the URL_IMAGE setting at this
 * server, so code that reads the setting afterwards fetches from here. A request for the name in
 * held is parked in m_waiting until letGo() sends it.
 */
#pragma once

#include "platform/Settings.h"

#include <QHash>
#include <QStringList>
#include <QTcpServer>
#include <QTcpSocket>

// Serves pictures to the running test as the bank's picture server, and remembers what was asked for.
class PictureServer {
public:
    PictureServer()
    {
        // Without a port the system picks a free one, and url() can name it only after this call.
        m_server.listen(QHostAddress::LocalHost);
        Settings::set("URL_IMAGE", url(""));
        QObject::connect(&m_server, &QTcpServer::newConnection, [this] {
            QTcpSocket* client = m_server.nextPendingConnection();
            QObject::connect(client, &QTcpSocket::readyRead, [this, client] { answer(*client); });
        });
    }

    QString url(const QString& name) const
    {
        return QStringLiteral("http://127.0.0.1:%1/%2").arg(m_server.serverPort()).arg(name);
    }

    QHash<QString, QByteArray> files {}; // others are not found
    QStringList requests {}; // names, with the query
    // Who asks for it waits until letGo().
    QString held {};
    void letGo()
    {
        held.clear();
        // The list is emptied before anything is sent, so a parked client gets one answer.
        for (const auto& [client, path] : std::exchange(m_waiting, {}))
            send(*client, path);
    }

private:
    void answer(QTcpSocket& client)
    {
        // The second word of the request line without its slash: "GET /a.png?s=2 HTTP/1.1" gives
        // "a.png?s=2".
        const QString path = QString::fromLatin1(client.readAll()).section(' ', 1, 1).mid(1);
        requests += path;
        if (!held.isEmpty() && path.section('?', 0, 0) == held)
            m_waiting.emplace_back(&client, path);
        else
            send(client, path);
    }
    void send(QTcpSocket& client, const QString& path)
    {
        // The query is cut off for the lookup. An unlisted name gives an empty body, so a file
        // listed with no bytes is also answered with 404.
        const QByteArray body = files.value(path.section('?', 0, 0));
        client.write(body.isEmpty() ? "HTTP/1.1 404 None\r\n" : "HTTP/1.1 200 OK\r\n");
        client.write("Content-Length: " + QByteArray::number(body.size()) + "\r\nConnection: close\r\n\r\n" + body);
        client.disconnectFromHost();
    }

    QTcpServer m_server {};
    std::vector<std::pair<QTcpSocket*, QString>> m_waiting {};
};
