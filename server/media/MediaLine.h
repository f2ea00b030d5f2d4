/*
 * Describes one RTMP connection to its owner: the packets and commands that arrive, and the line
 * that reads them and writes back. The owner passes in callbacks and answers through the line's
 * methods. A socket notifier drives the reading, so the line needs a thread with an event loop.
 */
#pragma once

#include <QByteArray>
#include <QSocketNotifier>
#include <QString>
#include <functional>
#include <memory>

struct RTMP;
struct RTMPPacket;

struct MediaPacket {
    int type = 0;
    int stream = 0;
    quint32 time = 0;
    QByteArray body {};

    bool isPicture() const;
    bool isKeyPicture() const;
    bool isPictureHead() const; // what a decoder must know first
};

struct MediaCommand {
    QString name {};
    // The app's own number for this call; the answer repeats it, so that the app can match the
    // two.
    double call = 0;
    int stream = 0;
    QString text {}; // its first text argument
    double number = 0; // its first number
};

// One app on the line of the media server.
class MediaLine {
public:
    // They run inside read, so none of them may destroy the line on the spot.
    struct Events {
        std::function<void(const MediaCommand&)> onCommand {};
        std::function<void(const MediaPacket&)> onMedia {};
        std::function<void()> onEnd {};
    };
    MediaLine(int socket, const Events& events);
    ~MediaLine();

    void send(const MediaPacket& packet);
    void answerConnect(const MediaCommand& command);
    void answerStream(const MediaCommand& command);
    void tell(int stream, const char* code);

private:
    void read();
    void goOn();
    bool readPacket();
    void take(const RTMPPacket& packet);

    std::unique_ptr<RTMP, void (*)(RTMP*)> m_rtmp;
    Events m_events;
    // Declared after m_rtmp and so destroyed before it, while the socket is still open.
    QSocketNotifier m_notifier;
    bool m_greeted = false;
    int m_lastStream = 0;
};
