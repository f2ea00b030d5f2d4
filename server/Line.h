#pragma once

#include "Speed.h"

#include <QTcpServer>
#include <QTimer>

#include <array>
#include <list>

class QTcpSocket;

// The one line from the phones to the bank. It may carry little, or pause: the rest waits at its ends, in the system's
// buffers.
class Line : public QTcpServer {
public:
    Line();

    quint16 open(quint16 port, quint16 bank);
    void cut(int seconds); // and nobody can connect for this time
    void stall(int seconds); // all connections that stand hear and say nothing
    void goOn();
    void setSpeed(int bytes); // a second; 0 = any

private:
    struct Connection {
        std::array<QTcpSocket*, 2> ends {}; // by the direction of what comes in there
        bool isStalled = false;
    };

    quint16 m_bank = 0;
    std::list<Connection> m_connections {};
    std::array<QTimer, 2> m_turns;
    QTimer m_stall {};

    void take(QTcpSocket* phone);
    void passAll();
    void pass(Speed::Direction direction);
    void endWhatIsOver();
    void comeBack(quint16 port);
};
