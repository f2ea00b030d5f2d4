#pragma once

#include <QList>
#include <QObject>
#include <QPointer>
#include <functional>
#include <vector>

class QTcpSocket;

// While it lives, the connections that it got hear and say nothing. What was sent meanwhile arrives at its end.
class Stall : public QObject {
public:
    explicit Stall(const QList<QTcpSocket*>& connections);
    ~Stall() override;

    bool holds(quint16 port) const; // of the other side
    void sayLater(std::function<void()> words) { m_unsaid.push_back(std::move(words)); }

private:
    QList<QPointer<QTcpSocket>> m_connections {};
    QList<quint16> m_ports {};
    std::vector<std::function<void()>> m_unsaid {};
};
