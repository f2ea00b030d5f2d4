#pragma once

#include "console/Orders.h"

// Orders on standard input, one a line, for people and tests. Each is answered by "ok", a result or "error".
class Console {
public:
    Console(Bank& bank, HttpServer& port);

    void run(const QString& line);

private:
    OrderList m_orders {};
    QByteArray m_input {};

    void listen();
    void read();
    QString help() const;
};
