/*
 * Stands between the phones and the bank's port and passes bytes both ways, at a set speed, with
 * stalls and cuts. take pairs each phone with a socket of its own to the bank; pass moves waiting
 * bytes one way, woken by new bytes or by the timer of that direction; endWhatIsOver lets go of
 * pairs with an end that is done. Both ends sit in a connection at the index of the direction in
 * which they are read: the phone at ToBank, the bank at ToPhones.
 */
#include "Line.h"

#include <QTcpSocket>

#include <algorithm>

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

namespace {
constexpr qint64 packet = 1400;
constexpr int smallBuffer = 1 << 14, largeBuffer = 1 << 20;

// With larger ones the system would hide how slow the line is.
void limit(QTcpSocket* phone)
{
    // With a speed of 100000 the system's buffer is 50000 bytes; with 10000 it stays at 16384.
    const int speed = Speed::get();
    phone->setReadBufferSize(speed > 0 ? packet : 0);
    phone->setSocketOption(
        QAbstractSocket::ReceiveBufferSizeSocketOption, speed > 0 ? qMax(smallBuffer, speed / 2) : largeBuffer);
}

// Unread bytes keep an end alive, so that the last ones sent before a goodbye can still be passed
// on.
bool hasEnded(const QTcpSocket* end)
{
    return end->state() == QAbstractSocket::UnconnectedState && end->bytesAvailable() == 0;
}
}

Line::Line()
{
    connect(this, &QTcpServer::pendingConnectionAvailable, this, [this] {
        while (QTcpSocket* phone = nextPendingConnection())
            take(phone);
    });
    for (const auto direction : {Speed::ToBank, Speed::ToPhones}) {
        m_turns[direction].setSingleShot(true);
        m_turns[direction].setTimerType(Qt::PreciseTimer);
        m_turns[direction].callOnTimeout([this, direction] { pass(direction); });
    }
    m_stall.setSingleShot(true);
    m_stall.callOnTimeout([this] { goOn(); });
}

quint16 Line::open(quint16 port, quint16 bank)
{
    m_bank = bank;
    if (!listen(QHostAddress::LocalHost, port))
        return 0;
    // The system's own packets on this machine are larger than the buffers of a slow line.
    const int size = int(packet);
    setsockopt(int(socketDescriptor()), IPPROTO_TCP, TCP_MAXSEG, &size, sizeof size);
    return serverPort();
}

void Line::cut(int seconds)
{
    if (!isListening())
        return; // it is away, and will come back to its number
    // Asked before close, after which serverPort gives 0.
    const quint16 port = serverPort();
    close();
    m_connections.clear();
    for (QTcpSocket* end : findChildren<QTcpSocket*>(QString(), Qt::FindDirectChildrenOnly)) {
        end->abort();
        end->deleteLater();
    }
    QTimer::singleShot(seconds * 1000, this, [this, port] { comeBack(port); });
}

// Somebody's connection may have got the number meanwhile.
void Line::comeBack(quint16 port)
{
    if (open(port, m_bank) == 0)
        QTimer::singleShot(100, this, [this, port] { comeBack(port); });
}

void Line::stall(int seconds)
{
    for (Connection& connection : m_connections)
        connection.isStalled = true;
    m_stall.start(seconds * 1000);
}

void Line::goOn()
{
    m_stall.stop();
    for (Connection& connection : m_connections)
        connection.isStalled = false;
    // Bytes that came during the stall have already announced themselves; without this they would
    // lie there until more arrive.
    passAll();
}

void Line::setSpeed(int bytes)
{
    Speed::set(bytes);
    for (QTimer& turn : m_turns)
        turn.stop();
    for (const Connection& connection : m_connections)
        limit(connection.ends[Speed::ToBank]);
    passAll();
}

void Line::take(QTcpSocket* phone)
{
    auto* const bank = new QTcpSocket(this);
    m_connections.push_back({.ends = {phone, bank}});
    if (Speed::get() > 0)
        limit(phone);
    for (const auto& [end, direction] : {std::pair(phone, Speed::ToBank), std::pair(bank, Speed::ToPhones)}) {
        // Clang before 16 can't capture the name of a part itself.
        connect(end, &QIODevice::readyRead, this, [this, direction = direction] {
            if (!m_turns[direction].isActive())
                pass(direction);
        });
        // Queued, so that the list doesn't change while pass walks through it.
        connect(
            end, &QTcpSocket::disconnected, this, [this] { endWhatIsOver(); }, Qt::QueuedConnection);
    }
    // Has to come before pass: a bank socket that isn't yet connecting would count as ended there,
    // and the pair would be dropped at once.
    bank->connectToHost(QHostAddress::LocalHost, m_bank);
    pass(Speed::ToBank);
}

void Line::passAll()
{
    pass(Speed::ToBank);
    pass(Speed::ToPhones);
}

// On a slow line one packet at a time, of each connection in turn.
void Line::pass(Speed::Direction direction)
{
    for (auto each = m_connections.begin(); each != m_connections.end();) {
        QTcpSocket* const from = each->ends[direction];
        QTcpSocket* const to = each->ends[1 - direction];
        if (each->isStalled || from->bytesAvailable() == 0) {
            ++each;
            continue;
        }
        const QByteArray bytes = Speed::get() > 0 ? from->read(packet) : from->readAll();
        to->write(bytes);
        // Without a pause the same connection is read again until it is empty. With one it goes to
        // the end of the list, so that the next turn begins with another: of A and B, A sends up
        // to 1400 bytes, then B.
        if (const int pause = Speed::pass(direction, bytes.size()); pause > 0) {
            m_connections.splice(m_connections.end(), m_connections, each);
            m_turns[direction].start(pause);
            break;
        }
    }
    endWhatIsOver();
}

void Line::endWhatIsOver()
{
    std::erase_if(m_connections, [this](const Connection& connection) {
        if (connection.isStalled || std::ranges::none_of(connection.ends, hasEnded))
            return false;
        for (QTcpSocket* end : connection.ends) {
            end->disconnect(this);
            // Connected before the goodbye, which can be over at once when nothing is left to
            // write.
            connect(end, &QTcpSocket::disconnected, end, &QObject::deleteLater);
            if (end->state() == QAbstractSocket::UnconnectedState)
                end->deleteLater();
            else
                end->disconnectFromHost(); // once it has written all
        }
        return true;
    });
}
