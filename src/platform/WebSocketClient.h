#pragma once

#include "platform/IWebSocket.h"

#include <memory>

class QObject;
class QWebSocket;

// The device's own client. Checks the server's certificate.
class WebSocketClient : public IWebSocket {
public:
    WebSocketClient(const QString& address, const QString& origin);
    ~WebSocketClient() override;

    static constexpr const char* CONNECTION_FAIL = "connectionFail";
    static constexpr const char* ABNORMAL_CLOSE = "abnormalClose";
    static constexpr const char* IO_ERROR = "ioError";

    void connect() override;
    bool isOpen() const override;
    void sendUTF(const QString& text) override;
    void close() override;

protected:
    void construct() override;

private:
    void listen();
    void limitSteps();
    void finish(const QString& failure);

    QString m_address;
    QString m_origin;
    QWebSocket* m_socket = nullptr; // ends in its own time, after the goodbye
    std::unique_ptr<QObject> m_ears; // what it has to say reaches this object only as long as they are there
    bool m_wasOpen = false;
};
