/*
 * Wraps a QWebSocket and passes on what it reports as onOpen, onMessage and onClosed. construct()
 * makes the socket and listen() hears it through m_ears; connect() then opens it under a time
 * limit. An end that comes from the socket or the limit goes through finish(), which closes and
 * then reports. A close() by the owner reports nothing, and afterwards connect() and sendUTF() do
 * nothing.
 */
#include "platform/WebSocketClient.h"

#include "platform/Application.h"
#include "platform/Certificates.h"

#include <QElapsedTimer>
#include <QTimer>
#include <QUrl>
#include <QWebSocket>

namespace {
constexpr int stepLimit = 10'000; // for the connection, and again for the handshake
constexpr int lookInterval = 250;
constexpr int goodbyeLimit = 5'000;
// Bytes; a longer message goes out in several frames.
constexpr quint64 largestFrameOut = 16'384;
constexpr quint64 largestFrameIn = 1'048'576;
constexpr quint64 largestMessageIn = 8'388'608;
}

WebSocketClient::WebSocketClient(const QString& address, const QString& origin)
    : m_address(address)
    , m_origin(origin)
{
}

WebSocketClient::~WebSocketClient() { close(); }

void WebSocketClient::construct()
{
    m_socket = new QWebSocket(m_origin);
    m_socket->setSslConfiguration(Certificates::trusted());
    m_socket->setOutgoingFrameSize(largestFrameOut);
    m_socket->setMaxAllowedIncomingFrameSize(largestFrameIn);
    m_socket->setMaxAllowedIncomingMessageSize(largestMessageIn);
    listen();
}

void WebSocketClient::listen()
{
    m_ears = std::make_unique<QObject>();
    QObject* ears = m_ears.get();
    QObject::connect(m_socket, &QWebSocket::connected, ears, [this] {
        m_wasOpen = true;
        Application::guarded([this] { onOpen(); });
    });
    // A null string stands for a binary message, so a null text is turned into an empty one to
    // keep the two apart.
    QObject::connect(m_socket, &QWebSocket::textMessageReceived, ears,
        [this](const QString& text) { Application::guarded([&] { onMessage(text.isNull() ? QString("") : text); }); });
    QObject::connect(m_socket, &QWebSocket::binaryMessageReceived, ears,
        [this] { Application::guarded([this] { onMessage(QString()); }); });
    QObject::connect(m_socket, &QWebSocket::disconnected, ears, [this] {
        const auto code = m_socket->closeCode();
        // These two codes give an empty failure; any other counts as an abnormal close.
        const bool isPlanned
            = code == QWebSocketProtocol::CloseCodeNormal || code == QWebSocketProtocol::CloseCodeGoingAway;
        finish(isPlanned ? "" : ABNORMAL_CLOSE);
    });
#if QT_VERSION >= QT_VERSION_CHECK(6, 5, 0)
    const auto errorOccurred = &QWebSocket::errorOccurred;
#else
    const auto errorOccurred = QOverload<QAbstractSocket::SocketError>::of(&QWebSocket::error);
#endif
    QObject::connect(m_socket, errorOccurred, ears, [this] { finish(m_wasOpen ? IO_ERROR : CONNECTION_FAIL); });
}

void WebSocketClient::connect()
{
    if (!m_socket)
        return;
    QUrl url(m_address);
    // The request of the handshake needs a path, so an address without one asks for the root.
    if (url.path().isEmpty())
        url.setPath("/");

    limitSteps();
    m_socket->open(url);
}

// The socket does not tell when its connection stands and the handshake begins.
void WebSocketClient::limitSteps()
{
    auto* const looks = new QTimer(m_ears.get());
    QElapsedTimer step;
    step.start();
    // A local port shows that the connection stands, and the clock then starts again for the
    // handshake. Opening may so take about 20 seconds in all, looked at every 250 ms.
    QObject::connect(looks, &QTimer::timeout, m_ears.get(), [this, looks, step, isConnected = false]() mutable {
        if (m_wasOpen)
            return looks->stop();
        if (!isConnected && m_socket->localPort() != 0) {
            isConnected = true;
            step.restart();
        } else if (step.elapsed() >= stepLimit) {
            // This deletes the timer together with m_ears, so nothing may follow it here.
            finish(CONNECTION_FAIL);
        }
    });
    looks->start(lookInterval);
}

bool WebSocketClient::isOpen() const { return m_socket && m_socket->state() == QAbstractSocket::ConnectedState; }

void WebSocketClient::sendUTF(const QString& text)
{
    // Text sent before the opening or after the end is dropped, not kept for later.
    if (!isOpen())
        return;
    m_socket->sendTextMessage(text);
    m_socket->flush(); // the app may be about to end
}

void WebSocketClient::close()
{
    // The ears go first, so the closing itself reaches no callback. A second call finds no socket
    // and returns.
    m_ears.reset();
    QWebSocket* socket = std::exchange(m_socket, nullptr);
    if (!socket)
        return;
    if (socket->state() != QAbstractSocket::ConnectedState) {
        // Not deleted at once, because this may run within one of the socket's own signals.
        socket->deleteLater();
        return;
    }
    // The socket is deleted when the goodbye is done or when the limit is over, whichever comes
    // first.
    QObject::connect(socket, &QWebSocket::disconnected, socket, &QObject::deleteLater);
    QTimer::singleShot(goodbyeLimit, socket, &QObject::deleteLater);
    socket->close();
}

void WebSocketClient::finish(const QString& failure)
{
    // Its owner may let go of this object in the callback.
    const auto keep = shared(this);
    // Closed before the callback, which therefore finds isOpen() false. As the ears are gone too,
    // a disconnected signal after an error brings no second report.
    close();
    Application::guarded([&] { onClosed(failure); });
}
