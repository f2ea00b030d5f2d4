#pragma once

#include <QHash>
#include <QStringList>
#include <QTcpServer>
#include <QTcpSocket>

// Serves pictures to the running test and remembers what was asked for.
class PictureServer {
public:
    PictureServer()
    {
        m_server.listen(QHostAddress::LocalHost);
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

private:
    void answer(QTcpSocket& client)
    {
        const QString path = QString::fromLatin1(client.readAll()).section(' ', 1, 1).mid(1);
        requests += path;
        const QByteArray body = files.value(path.section('?', 0, 0));
        client.write(body.isEmpty() ? "HTTP/1.1 404 None\r\n" : "HTTP/1.1 200 OK\r\n");
        client.write("Content-Length: " + QByteArray::number(body.size()) + "\r\nConnection: close\r\n\r\n" + body);
        client.disconnectFromHost();
    }

    QTcpServer m_server {};
};
