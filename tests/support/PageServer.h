/*
 * Serves web pages to a test from its own process. The test fills pages, opens address() of a path
 * and finds the requested targets in visits, in the order they came. Answers are given from Qt's
 * event loop, so the test must let events in.
 */
#pragma once

#include <QHash>
#include <QTcpServer>
#include <QTcpSocket>

// Gives every visitor the page that bears the path's name.
class PageServer {
public:
    PageServer()
    {
        // Without a port the system picks a free one, which address() reads back.
        m_server.listen(QHostAddress::LocalHost);
        QObject::connect(&m_server, &QTcpServer::newConnection, &m_server, [this] {
            QTcpSocket* socket = m_server.nextPendingConnection();
            QObject::connect(socket, &QTcpSocket::readyRead, socket, [this, socket] { serve(*socket); });
        });
    }
    QString address(const QString& path) const
    {
        return "http://127.0.0.1:" + QString::number(m_server.serverPort()) + path;
    }

    QHash<QByteArray, QByteArray> pages {}; // one that begins with "/" is an address to go to
    QByteArrayList visits {};

private:
    void serve(QTcpSocket& socket)
    {
        // From "GET /a?b=1 HTTP/1.1" this takes "/a?b=1"; visits keeps the query, while the lookup
        // drops it. An unknown path gives an empty page.
        const QByteArray target = socket.readAll().split(' ').value(1);
        const QByteArray page = pages.value(target.split('?')[0]);
        if (target != "/favicon.ico")
            visits += target;
        if (page.startsWith('/'))
            socket.write("HTTP/1.1 302 Found\r\nLocation: " + page + "\r\nContent-Length: 0\r\n\r\n");
        else
            socket.write("HTTP/1.1 200 OK\r\nContent-Type: text/html\r\nContent-Length: "
                + QByteArray::number(page.size()) + "\r\n\r\n" + page);
    }

    QTcpServer m_server {};
};
