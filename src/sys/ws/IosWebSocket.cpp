/*
 * Drives a connection that lives in the shared native extension: calls go down as method calls,
 * and events come back as status codes, which onStatus sorts into the callbacks of the base. The
 * listener is added in construct() and removed on close or loss, so a socket that has ended passes
 * nothing more on.
 */
#include "sys/ws/IosWebSocket.h"

#include "bridges/MorvaneExtension.h"

namespace {
constexpr int readyStateOpening = 0;
constexpr int readyStateOpen = 1;
}

IosWebSocket::IosWebSocket(const QString& address, const QString& origin, std::shared_ptr<MorvaneExtension> extension)
    : m_address(address)
    , m_origin(origin)
    , m_extension(std::move(extension))
{
}

void IosWebSocket::construct() { m_extension->onStatus().add(bind<&IosWebSocket::onStatus>(this)); }

void IosWebSocket::stopListening() { m_extension->onStatus().remove(bind<&IosWebSocket::onStatus>(this)); }

void IosWebSocket::connect() { m_extension->connectWebSocket(m_address, m_origin); }

bool IosWebSocket::isOpen() const { return m_extension->webSocketReadyState() == readyStateOpen; }

// All sockets share the extension, and the goodbye of the last one may come when the next is on its way.
bool IosWebSocket::isAlive() const
{
    const double state = m_extension->webSocketReadyState();
    return state == readyStateOpening || state == readyStateOpen;
}

void IosWebSocket::sendUTF(const QString& text) { m_extension->sendWebSocketPacket(text); }

void IosWebSocket::close()
{
    stopListening();
    // The extension is told once at most. After a loss m_closed is already true, and a late
    // close() must not end the connection of the socket that came next.
    if (!std::exchange(m_closed, true))
        m_extension->closeWebSocket();
}

void IosWebSocket::onStatus(StatusEvent& event)
{
    if (event.code == "webSocketMessage") {
        onMessage(event.level);
    } else if (event.code == "webSocket" && event.level == "didOpen") {
        onOpen();
    } else if (event.code == "webSocket" && event.level == "didClose" && !isAlive()) {
        m_closed = true;
        stopListening();
        onClosed("");
    }
}
