#pragma once

#include "platform/media/rtmp/RtmpChunks.h"

#include <QJsonArray>

#include <functional>
#include <memory>
#include <vector>

class QSslConfiguration;
class QSslSocket;

// The talk with a media server. But for its making it lives on the sound thread.
class RtmpLink {
public:
    RtmpLink();
    ~RtmpLink();

    struct Order {
        QString url {};
        std::shared_ptr<QSslConfiguration> trusted {}; // for rtmps
        std::function<void(const QString& code)> onStatus {};
        std::function<void(const QString& text)> onError {};
    };
    void open(const Order& order);

    // Whoever has a stream gets its messages.
    class Stream {
    public:
        virtual ~Stream() = default;
        virtual void onOpened(quint32 id) = 0;
        virtual void onMessage(const RtmpMessage& message) = 0;
    };
    void openStream(Stream* stream);
    void closeStream(Stream* stream, quint32 id);

    // Pictures wait for room, since sound and messages would stand behind them.
    void send(const RtmpMessage& message);
    void command(quint32 stream, const QJsonArray& values);
    bool sendPictures(); // those that wait; gives whether there is room for more

private:
    void greet();
    void onBytes();
    void shakeHands();
    void take(const RtmpMessage& message);
    void takeCommand(const RtmpMessage& message, const QJsonArray& values);
    void acknowledge();
    bool hasRoom();
    void fail();
    void end(const std::function<void()>& tell);

    Order m_order {};
    std::unique_ptr<QSslSocket> m_socket {};
    QByteArray m_greeting {}; // of the server, until it is whole
    bool m_greeted = false;
    bool m_connected = false;
    RtmpChunks m_chunks {};
    QByteArrayList m_pictures {}; // their chunks that wait
    quint32 m_window = 0;
    quint32 m_received = 0;
    quint32 m_acknowledged = 0;
    int m_lastCall = 0;
    std::vector<Stream*> m_early {}; // wait for the connection
    std::map<int, Stream*> m_opening {};
    std::map<quint32, Stream*> m_streams {};
};
