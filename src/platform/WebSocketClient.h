#pragma once

#include "platform/Callback.h"

#include <QString>

#include <memory>

class QObject;
class QWebSocket;

// One connection to a WebSocket server, whose certificate is checked. Not to be opened twice.
class WebSocketClient : public Object {
public:
    WebSocketClient(const QString& address, const QString& origin);
    ~WebSocketClient() override;

    static constexpr const char* CONNECTION_FAIL = "connectionFail";
    static constexpr const char* ABNORMAL_CLOSE = "abnormalClose";
    static constexpr const char* IO_ERROR = "ioError";

    Callback<> onOpen {};
    // Null for a message that is no text.
    Callback<QString> onMessage {};
    // The last event, with the failure or "".
    Callback<QString> onClosed {};

    void connect();
    bool isOpen() const;
    void sendUTF(const QString& text);
    // Says goodbye to the server; no event follows.
    void close();

protected:
    void construct() override;

private:
    void listen();
    void finish(const QString& failure);

    QString m_address;
    QString m_origin;
    QWebSocket* m_socket = nullptr; // ends in its own time, after the goodbye
    std::unique_ptr<QObject> m_ears; // what it has to say reaches this object only as long as they are there
    bool m_wasOpen = false;
};
