#include "HttpServer.h"
#include "console/Orders.h"

#include <QCoreApplication>

OrderList Orders::server(Bank& bank, HttpServer& port)
{
    return {
        {"packet", "JSON", "goes as it stands to every signed-in web socket",
            [&](const QString& packet) {
                bank.sockets.toEverybody(packet);
                return ok;
            }},
        {"drop", "", "cuts all web sockets",
            [&](const QString&) { return ok + " " + QString::number(bank.sockets.drop()); }},
        {"away", "SECONDS", "cuts everything and closes the port for a while",
            [&](const QString& seconds) {
                bank.sockets.drop();
                port.goAway(seconds.toInt());
                return ok;
            }},
        {"expire", "", "ends all sessions",
            [&](const QString&) {
                bank.world.endSessions();
                return ok;
            }},
        {"forget", "", "ends all payments sessions",
            [&](const QString&) {
                for (PayServer* house : {&bank.payments.swiss, &bank.payments.europe})
                    house->closeAll();
                return ok;
            }},
        {"count", "METHOD", "how often the method was called",
            [&](const QString& method) { return "count " + QString::number(bank.calls.value(method)); }},
        {"quit", "", "ends the server",
            [](const QString&) {
                QCoreApplication::quit();
                return ok;
            }},
    };
}
