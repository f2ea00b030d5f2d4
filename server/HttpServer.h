#pragma once

#include "Faults.h"
#include "HttpRequest.h"
#include "Line.h"

#include <QTcpServer>
#include <QWebSocketServer>
#include <functional>
#include <memory>

class QSslConfiguration;
class QWebSocket;

// The one port: requests are answered, upgrades become web sockets.
class HttpServer {
public:
    using Answer = std::function<HttpReply(const HttpRequest&)>;
    using Connected = std::function<void(QWebSocket*)>;

    HttpServer(Faults& faults, Answer answer, Connected connected);

    void useTls(const QSslConfiguration& configuration);
    quint16 listen(quint16 port);
    void goAway(int seconds);
    int release(); // sends the replies that were held back

    Line line {}; // to the phones

private:
    Faults& m_faults;
    Answer m_answer;
    Connected m_connected;
    std::unique_ptr<QTcpServer> m_port;
    std::vector<std::function<void()>> m_held {};
    QWebSocketServer m_upgrades;

    void serve(QTcpSocket* socket);
    void read(QTcpSocket* socket, QObject* reader, std::optional<HttpRequest>& request);
    void reply(QTcpSocket* socket, const HttpRequest& request);
};
