/*
 * Accepts media connections and hands their sockets to the relay on another thread. Calls to the
 * relay go through invokeMethod, which queues them there, so its maps need no lock. What is asked
 * before the first connection waits until the thread starts.
 */
#include "media/MediaServer.h"

#include "media/MediaRelay.h"

#include <QTimer>
#include <csignal>

MediaServer::MediaServer()
    : m_relay(new MediaRelay)
{
    std::signal(SIGPIPE, SIG_IGN); // apps may go at any moment
    m_relay->moveToThread(&m_thread);
    QObject::connect(&m_thread, &QThread::finished, m_relay, &QObject::deleteLater);
}

MediaServer::~MediaServer()
{
    // The thread must have ended before its QThread is destroyed.
    m_thread.quit();
    m_thread.wait();
}

quint16 MediaServer::open()
{
    // Without a number the system picks a free port.
    listen(QHostAddress::LocalHost);
    return serverPort();
}

void MediaServer::mirror(const QString& name, const QString& source)
{
    QMetaObject::invokeMethod(m_relay, [this, name, source] { m_relay->mirror(name, source); });
}

void MediaServer::damage(quint32 seed)
{
    QMetaObject::invokeMethod(m_relay, [this, seed] { m_relay->damage(seed); });
}

void MediaServer::goAway(int seconds)
{
    if (!isListening())
        return;
    // Read before close, after which it would be 0. Apps know just this port, so the server must
    // come back on it.
    const quint16 number = serverPort();
    close();
    QMetaObject::invokeMethod(m_relay, [this] { m_relay->cut(); });
    QTimer::singleShot(seconds * 1000, this, [this, number] { listen(QHostAddress::LocalHost, number); });
}

void MediaServer::incomingConnection(qintptr socket)
{
    // No QTcpSocket is made here; the bare socket goes to the relay, whose line closes it.
    if (!m_thread.isRunning())
        m_thread.start();
    QMetaObject::invokeMethod(m_relay, [this, socket] { m_relay->take(int(socket)); });
}
