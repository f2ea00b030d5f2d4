#pragma once

#include <QByteArray>
#include <QJsonObject>
#include <QSocketNotifier>

#include <functional>
#include <vector>

// The way to the app: one line of JSON for each order and each event, on standard input and output.
class Wire {
public:
    explicit Wire(std::function<void(const QJsonObject& order)> handler);

    // The bytes follow the line.
    void say(const QJsonObject& event, const QByteArray& bytes = {});
    // Stands still until the app has said "go"; other orders wait as long.
    bool mayGoTo(const QString& url);

private:
    void readOrders();
    void read();
    std::vector<QJsonObject> takeOrders();

    std::function<void(const QJsonObject&)> m_handler;
    QSocketNotifier m_notifier;
    QByteArray m_input {};
    std::vector<QJsonObject> m_waiting {};
};
