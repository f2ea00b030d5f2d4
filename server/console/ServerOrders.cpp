/*
 * Runs the orders that act on the server as a whole: its sockets, ports, sessions and call counts.
 * The two that show accounts share operations, which collects the bookings of the user given by
 * guest. The works hold bank and port by reference, so the list must not outlive them.
 */
#include "HttpServer.h"
#include "console/Orders.h"
#include "pay/Money.h"

#include <QCoreApplication>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace {
// Goes through the Swiss books first and then the European ones, each in the order that history
// gives. A house where the user has no account adds nothing; with no account at all the answer is
// an empty array.
QString operations(Bank& bank, bool onlyPaid)
{
    QJsonArray list;
    const User& user = Orders::guest(bank);
    // Money that leaves has a negative amount: with onlyPaid an operation of -500 is listed and
    // one of 500 is not. The listed amount has lost its sign.
    for (Books* books : {&bank.payments.swiss.books, &bank.payments.europe.books})
        if (const Account* account = books->account(user))
            for (const Operation* operation : books->history(*account))
                if (operation->amount < 0 || !onlyPaid)
                    list.append(
                        QJsonObject {{"type", operation->type}, {"amount", Money::text(std::abs(operation->amount))},
                            {"to", operation->to}, {"created", operation->created}, {"message", operation->message}});
    // Compact writes no line breaks, and JSON escapes those inside a message, so the answer stays
    // one line.
    return QString::fromUtf8(QJsonDocument(list).toJson(QJsonDocument::Compact));
}
}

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
                // A text that is no number gives 0, and then the media server listens again at the
                // next turn of the event loop.
                bank.media.goAway(seconds.toInt());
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
        {"payments", "", "what the user who came on line last has paid, newest first, as one line of JSON",
            [&](const QString&) { return "payments " + operations(bank, true); }},
        {"operations", "", "the same of all that happened in his accounts",
            [&](const QString&) { return "operations " + operations(bank, false); }},
        {"count", "METHOD", "how often the method was called",
            [&](const QString& method) { return "count " + QString::number(bank.calls.value(method)); }},
        {"quit", "", "ends the server",
            [](const QString&) {
                // This only tells the event loop to end, so the work still returns its answer.
                QCoreApplication::quit();
                return ok;
            }},
    };
}
