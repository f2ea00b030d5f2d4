#pragma once

#include "Bank.h"

#include <functional>
#include <vector>

class HttpServer;

// Orders on standard input, one a line, for people and tests. Each is answered by "ok", a result or "error".
class Console {
public:
    Console(Bank& bank, HttpServer& server);

    void run(const QString& line);

private:
    struct Order {
        QString name {}, usage {}, meaning {};
        std::function<QString(const QString&)> work {}; // gives the answer, throws a text
    };

    Bank& bank;
    std::vector<Order> orders;
    QByteArray input {};

    void listen();
    void read();
    QString sendAs(const QString& author, const QString& chat, const QString& text);
    QString messages(const QString& chat) const;
};
