/*
 * Holds one RTMP connection, plain or over TLS, and shares it among streams. The socket's opening
 * leads to greet, shakeHands and the connect command in turn, and send drops what comes before the
 * handshake. Received bytes become messages in RtmpChunks; take handles those for the connection
 * and passes others to their stream. A stream waits in m_early for the connection and in m_opening
 * for its id, then stands in m_streams. These pointers are not owned, so a stream must call
 * closeStream before it is destroyed.
 */
#include "platform/media/rtmp/RtmpLink.h"

#include "platform/LiveConnection.h"
#include "platform/media/rtmp/Amf.h"

#include <QJsonObject>
#include <QRandomGenerator>
#include <QSslConfiguration>
#include <QSslSocket>
#include <QUrl>
#include <QtEndian>

#ifdef Q_OS_LINUX
#include <linux/sockios.h>
#include <linux/tcp.h>
#include <netinet/in.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#endif

namespace {
constexpr int greetingSize = 1536;
constexpr char protocolVersion = 3;
constexpr int plainPort = 1935;
constexpr int securePort = 443;
constexpr int connectCall = 1;
constexpr quint16 pingRequest = 6;
constexpr quint16 pingAnswer = 7;
constexpr qint64 mostBytesWaiting = 2 * 1024;
constexpr quint32 longestQueue = 200'000; // microseconds

QByteArray bigEndian(quint32 number)
{
    const quint32 big = qToBigEndian(number);
    return {reinterpret_cast<const char*>(&big), sizeof big};
}

// The system's buffer holds seconds of a slow line, and what has left may queue on its way. So no more is there than
// twice what the line has carried in its quickest time, and nothing joins it while that takes much longer.
bool isLineFree([[maybe_unused]] qintptr socket)
{
#ifdef Q_OS_LINUX
    tcp_info info {};
    socklen_t size = sizeof info;
    // If the ioctl fails this stays 0, and the line counts as free.
    int notArrived = 0;
    getsockopt(int(socket), IPPROTO_TCP, TCP_INFO, &info, &size);
    ioctl(int(socket), SIOCOUTQ, &notArrived);
    // The system takes each packet for a full one, and sound leaves in small ones.
    const double packet = double(info.tcpi_bytes_acked) / (1.0 + info.tcpi_data_segs_out);
    // At a reported 1,000,000 bytes a second, packets of 145 bytes against a full 1450 make it
    // 100,000.
    const double speed = double(info.tcpi_delivery_rate) * packet / std::max(1u, info.tcpi_snd_mss);
    // Twice the quickest round trip plus a tenth of a second: at 100,000 bytes a second and 40 ms
    // that is 18,000 bytes.
    const double usual = speed * (2.0 * info.tcpi_min_rtt + longestQueue / 2.0) / 1e6;
    const bool isQuick = info.tcpi_rtt <= info.tcpi_min_rtt + longestQueue;
    // With nothing under way no new times are measured, so an empty line counts as free whatever
    // the old ones say.
    return notArrived == 0
        || (isQuick && info.tcpi_notsent_bytes <= mostBytesWaiting
            && notArrived <= std::max<double>(mostBytesWaiting, usual));
#else
    // Elsewhere only the bytes in Qt's own buffers hold pictures back.
    return true;
#endif
}

quint32 firstNumber(const QByteArray& bytes)
{
    return bytes.size() < 4 ? 0 : qFromBigEndian<quint32>(bytes.constData());
}
}

RtmpLink::RtmpLink() = default;

RtmpLink::~RtmpLink() = default;

void RtmpLink::open(const Order& order)
{
    m_order = order;
    const QUrl url(order.url);
    const bool secure = url.scheme() == QLatin1String("rtmps");
    m_socket = std::make_unique<QSslSocket>();
    // For rtmps the greeting waits for encrypted, since connected comes before the TLS handshake.
    QObject::connect(m_socket.get(), secure ? &QSslSocket::encrypted : &QSslSocket::connected, [this] { greet(); });
    QObject::connect(m_socket.get(), &QSslSocket::readyRead, [this] { onBytes(); });
    QObject::connect(m_socket.get(), &QSslSocket::errorOccurred, [this] { fail(); });
    if (secure) {
        // An rtmps order must carry trusted.
        m_socket->setSslConfiguration(*order.trusted);
        m_socket->connectToHostEncrypted(url.host(), quint16(url.port(securePort)));
    } else {
        m_socket->connectToHost(url.host(), quint16(url.port(plainPort)));
    }
}

// The end is told once, and nothing after it.
void RtmpLink::end(const std::function<void()>& tell)
{
    // onStatus also serves as the sign that the end has not been told, so an order needs it, and
    // onError with it.
    if (!m_socket || !m_order.onStatus)
        return;
    tell();
    // Cleared before the abort, so that a signal from it finds nobody left to tell.
    m_order.onStatus = m_order.onError = nullptr;
    m_socket->abort();
}

void RtmpLink::fail()
{
    end([this] {
        // A failed TLS handshake gives its text to onError. Other errors are a status: CLOSED once
        // the server had accepted the connection, FAILED before.
        if (m_socket->error() == QAbstractSocket::SslHandshakeFailedError)
            m_order.onError(m_socket->errorString());
        else
            m_order.onStatus(m_connected ? LiveConnection::CLOSED : LiveConnection::FAILED);
    });
}

void RtmpLink::greet()
{
    // Not before: what is set without a connection is forgotten. Else sound would leave in lumps.
    m_socket->setSocketOption(QAbstractSocket::LowDelayOption, 1);
    QByteArray greeting(1 + greetingSize, 0);
    greeting[0] = protocolVersion;
    // Index 0 is the version and the next eight bytes stay zero; the rest is random.
    for (int i = 9; i < greeting.size(); ++i)
        greeting[i] = char(QRandomGenerator::global()->generate());
    m_socket->write(greeting);
}

void RtmpLink::onBytes()
{
    const QByteArray bytes = m_socket->readAll();
    m_received += quint32(bytes.size());
    if (m_greeted)
        m_chunks.add(bytes);
    else
        m_greeting += bytes;
    // The server's part is 1 + 1536 + 1536 = 3073 bytes, so more than 3072 means it is whole.
    if (!m_greeted && m_greeting.size() > 2 * greetingSize)
        shakeHands();
    // One message at a time, because a ChunkSize message changes how the bytes after it must be
    // read.
    while (m_greeted) {
        const auto message = m_chunks.next();
        if (!message)
            break;
        take(*message);
    }
    acknowledge();
    if (m_chunks.isDamaged())
        end([this] { m_order.onError(QStringLiteral("damaged")); });
}

void RtmpLink::shakeHands()
{
    // Set first, since send drops everything while this is false.
    m_greeted = true;
    // The server's first block goes back as the answer. What follows its 3073 bytes already
    // belongs to chunks.
    m_socket->write(m_greeting.mid(1, greetingSize));
    m_chunks.add(m_greeting.mid(1 + 2 * greetingSize));
    m_greeting.clear();
    // Must go before connect, which may be longer than the 128 bytes the protocol assumes until
    // told otherwise.
    send({.type = RtmpMessage::ChunkSize, .body = bigEndian(RtmpChunks::sentChunkSize)});
    // Calls count on from here, so the first createStream is 2 and the answer to connect is never
    // found in m_opening.
    m_lastCall = connectCall;
    const QString application = QUrl(m_order.url).path().mid(1);
    command(0,
        {"connect", connectCall,
            QJsonObject {{"app", application}, {"tcUrl", m_order.url}, {"fpad", false}, {"capabilities", 15},
                {"audioCodecs", 0x0FFF}, {"videoCodecs", 0x00FF}, {"videoFunction", 1}, {"objectEncoding", 0}}});
}

// The server stops sending when it does not hear how much has come.
void RtmpLink::acknowledge()
{
    // With a window of 2,500,000 a report goes out after each 1,250,000 bytes or more. The
    // unsigned difference stays right when m_received wraps.
    if (m_window == 0 || m_received - m_acknowledged < m_window / 2)
        return;
    m_acknowledged = m_received;
    send({.type = RtmpMessage::Acknowledgement, .body = bigEndian(m_received)});
}

void RtmpLink::take(const RtmpMessage& message)
{
    const quint32 number = firstNumber(message.body);
    switch (message.type) {
    case RtmpMessage::ChunkSize:
        // The top bit is not part of the size. With 0 no chunk would carry anything, so no message
        // with a body would ever be whole.
        m_chunks.setChunkSize(std::max(1u, number & 0x7FFFFFFF));
        return;
    case RtmpMessage::Abort:
        m_chunks.abort(number);
        return;
    case RtmpMessage::WindowSize:
        m_window = number;
        return;
    case RtmpMessage::PeerBandwidth:
        send({.type = RtmpMessage::WindowSize, .body = bigEndian(number)});
        return;
    case RtmpMessage::Event:
        // The first two bytes are the event's kind; the answer swaps in its own and repeats the
        // rest.
        if (number >> 16 == pingRequest)
            send({.type = RtmpMessage::Event, .body = bigEndian(pingAnswer).mid(2) + message.body.mid(2)});
        return;
    case RtmpMessage::Command:
        return takeCommand(message, Amf::read(message.body));
    case RtmpMessage::NewerCommand:
        return takeCommand(message, Amf::read(message.body.mid(1)));
    default:
        // Messages for an unknown stream are dropped, such as those still on their way after
        // closeStream.
        if (const auto stream = m_streams.find(message.stream); stream != m_streams.end())
            stream->second->onMessage(message);
    }
}

void RtmpLink::takeCommand(const RtmpMessage& message, const QJsonArray& values)
{
    const QString name = values.at(0).toString();
    const int call = values.at(1).toInt();
    const bool isAnswer = name == QLatin1String("_result") || name == QLatin1String("_error");
    if (isAnswer && m_opening.contains(call)) {
        // Null if the stream was closed while the answer was on its way.
        Stream* const stream = m_opening.extract(call).mapped();
        const quint32 id = quint32(std::max(0, values.at(3).toInt()));
        if (stream && name == QLatin1String("_result") && id > 0) {
            m_streams[id] = stream;
            stream->onOpened(id);
        }
        return;
    }
    if (!isAnswer && message.stream != 0) {
        if (const auto stream = m_streams.find(message.stream); stream != m_streams.end())
            stream->second->onMessage(message);
        return;
    }
    // Missing entries read as undefined, so a command without a code gives an empty text here.
    const QString code = values.at(3).toObject()["code"].toString();
    if (code == QLatin1String(LiveConnection::CONNECTED)) {
        // Before the loop, or openStream would put the streams back into m_early.
        m_connected = true;
        for (Stream* stream : std::exchange(m_early, {}))
            openStream(stream);
    }
    if (m_order.onStatus && !code.isEmpty())
        m_order.onStatus(code);
}

void RtmpLink::openStream(Stream* stream)
{
    if (!m_connected)
        return m_early.push_back(stream);
    m_opening[++m_lastCall] = stream;
    command(0, {"createStream", m_lastCall, QJsonValue()});
}

// Works at whatever stage the stream is. A call still open keeps its place with a null pointer, so
// that its answer is recognised but reaches nobody; an id of 0 means there is nothing to delete at
// the server.
void RtmpLink::closeStream(Stream* stream, quint32 id)
{
    std::erase(m_early, stream);
    for (auto& [call, opening] : m_opening)
        if (opening == stream)
            opening = nullptr;
    if (id == 0)
        return;
    m_streams.erase(id);
    command(0, {"deleteStream", 0, QJsonValue(), double(id)});
}

void RtmpLink::command(quint32 stream, const QJsonArray& values)
{
    send({.stream = stream, .body = Amf::write(values)});
}

void RtmpLink::send(const RtmpMessage& message)
{
    if (!m_greeted || m_socket->state() != QAbstractSocket::ConnectedState)
        return;
    const QByteArrayList chunks = RtmpChunks::cut(message);
    // Kept as single chunks, so that sound can go out between two parts of the same picture.
    if (message.type == RtmpMessage::Picture)
        m_pictures += chunks;
    else
        m_socket->write(chunks.join());
}

bool RtmpLink::sendPictures()
{
    if (!m_socket)
        return false;
    // Room is asked for before each chunk, so a large picture may leave over several calls.
    while (!m_pictures.isEmpty() && hasRoom())
        m_socket->write(m_pictures.takeFirst());
    return m_pictures.isEmpty() && hasRoom();
}

bool RtmpLink::hasRoom()
{
    // Flushed first, so that what is counted next is only what the system would not take. TLS
    // keeps bytes in a buffer of its own, hence the second count.
    m_socket->flush();
    return m_socket->bytesToWrite() + m_socket->encryptedBytesToWrite() <= mostBytesWaiting
        && isLineFree(m_socket->socketDescriptor());
}
