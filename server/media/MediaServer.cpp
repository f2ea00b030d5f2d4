#include "media/MediaServer.h"

#include "media/MediaRelay.h"

#include <csignal>

MediaServer::MediaServer()
    : relay(new MediaRelay)
{
    std::signal(SIGPIPE, SIG_IGN); // apps may go at any moment
    relay->moveToThread(&thread);
    QObject::connect(&thread, &QThread::finished, relay, &QObject::deleteLater);
}

MediaServer::~MediaServer()
{
    thread.quit();
    thread.wait();
}

quint16 MediaServer::open()
{
    listen(QHostAddress::LocalHost);
    return serverPort();
}

void MediaServer::mirror(const QString& name, const QString& source)
{
    QMetaObject::invokeMethod(relay, [this, name, source] { relay->mirror(name, source); });
}

void MediaServer::damage(quint32 seed)
{
    QMetaObject::invokeMethod(relay, [this, seed] { relay->damage(seed); });
}

void MediaServer::incomingConnection(qintptr socket)
{
    if (!thread.isRunning())
        thread.start();
    QMetaObject::invokeMethod(relay, [this, socket] { relay->take(int(socket)); });
}
