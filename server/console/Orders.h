#pragma once

#include "Bank.h"

#include <functional>
#include <vector>

class HttpServer;

// An order of the console. Its work gives the answer or throws a text.
struct Order {
    QString name {}, usage {}, meaning {};
    std::function<QString(const QString&)> work {};
};
using OrderList = std::vector<Order>;

// The orders of each area, every area in a file of its own.
struct Orders {
    static OrderList server(Bank& bank, HttpServer& port);
    static OrderList faults(Bank& bank, HttpServer& port);
    static OrderList chats(Bank& bank);
    static OrderList questions(Bank& bank);
    static OrderList paidBans(Bank& bank);
    static OrderList calls(Bank& bank);

    // What they share.
    static const QString ok;
    static bool isOn(const QString& word);
    static QString cut(QString& line); // takes the first word away and gives it
    static QJsonValue json(const QString& text);
    static Chat& chat(Bank& bank, const QString& uid);
    static User& user(Bank& bank, const QString& uid);
    static User& guest(Bank& bank); // whose app came on line last
};
