#pragma once

#include <QTcpServer>
#include <QThread>

class MediaRelay;

// Where calls meet: what somebody publishes under a name goes to all who play it. Its thread starts with the first
// connection.
class MediaServer : public QTcpServer {
public:
    MediaServer();
    ~MediaServer() override;

    quint16 open(); // gives the port
    // Who plays the one gets the other.
    void mirror(const QString& name, const QString& source);
    void damage(quint32 seed); // every third packet comes damaged; 0 ends it
    void goAway(int seconds);

protected:
    void incomingConnection(qintptr socket) override;

private:
    QThread m_thread {};
    MediaRelay* m_relay; // lives there
};
