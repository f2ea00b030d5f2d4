/*
 * Silences sockets by blocking their signals, and makes up for it in the destructor: the postponed
 * words run first, then each socket that still exists speaks again and reports waiting bytes and
 * its end.
 */
#include "Stall.h"

#include <QTcpSocket>

Stall::Stall(const QList<QTcpSocket*>& connections)
{
    for (QTcpSocket* connection : connections) {
        connection->blockSignals(true);
        m_connections.append(connection);
        // Noted now, because a socket no longer tells its peer's port once it is disconnected.
        m_ports.append(connection->peerPort());
    }
}

Stall::~Stall()
{
    for (const auto& words : m_unsaid)
        words();
    for (const QPointer<QTcpSocket>& connection : m_connections) {
        if (!connection)
            continue;
        connection->blockSignals(false);
        Q_EMIT connection->readyRead();
        // Checked again, since a slot of readyRead may have deleted the socket.
        if (connection && connection->state() == QAbstractSocket::UnconnectedState) {
            Q_EMIT connection->stateChanged(QAbstractSocket::UnconnectedState);
            Q_EMIT connection->disconnected();
        }
    }
}

bool Stall::holds(quint16 port) const { return m_ports.contains(port); }
