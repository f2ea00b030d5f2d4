/*
 * Collects the orders of all areas in one list and runs those that arrive on standard input.
 * listen() gathers bytes in m_input, read() cuts them into lines, and run() finds the order by its
 * first word and logs the answer. Orders work on the thread of the event loop, so a slow one holds
 * up whatever else runs there.
 */
#include "console/Console.h"

#include "Log.h"

#include <QCoreApplication>
#include <QSocketNotifier>
#include <algorithm>
#include <sys/stat.h>
#include <unistd.h>

Console::Console(Bank& bank, HttpServer& port)
{
    for (const OrderList& area : {Orders::chats(bank), Orders::questions(bank), Orders::paidBans(bank),
             Orders::calls(bank), Orders::faults(bank, port), Orders::server(bank, port)})
        m_orders.insert(m_orders.end(), area.begin(), area.end());
    // Holds this, as the notifier does too, so the Console must stay at its address while either
    // is in use.
    m_orders.push_back({"help", "", "this list", [this](const QString&) { return help(); }});
    listen();
}

QString Console::help() const
{
    QString list;
    for (const Order& order : m_orders)
        list += (order.name + " " + order.usage).leftJustified(28) + " " + order.meaning + "\n";
    return list + Orders::ok;
}

void Console::listen()
{
    auto* notifier = new QSocketNotifier(STDIN_FILENO, QSocketNotifier::Read, QCoreApplication::instance());
    QObject::connect(notifier, &QSocketNotifier::activated, notifier, [this, notifier] {
        char bytes[4096];
        const ssize_t count = ::read(STDIN_FILENO, bytes, sizeof bytes);
        if (count > 0) {
            m_input.append(bytes, count);
            return read();
        }
        // At the end of input the descriptor stays readable, so without this the notifier would
        // fire again and again.
        notifier->setEnabled(false);
        // A closed pipe means that the program which started this one is gone.
        struct stat kind;
        // Only a pipe ends the server; with a terminal or a file as input it runs on without
        // orders.
        if (fstat(STDIN_FILENO, &kind) == 0 && S_ISFIFO(kind.st_mode))
            QCoreApplication::quit();
    });
}

void Console::read()
{
    // An unfinished line waits in m_input: after "say Hi\nta" the first order runs and "ta" stays.
    // Decoding whole lines also keeps a character split between two reads intact.
    for (auto end = m_input.indexOf('\n'); end >= 0; end = m_input.indexOf('\n')) {
        const QString line = QString::fromUtf8(m_input.left(end)).trimmed();
        m_input.remove(0, end + 1);
        if (!line.isEmpty())
            run(line);
    }
}

void Console::run(const QString& line)
{
    QString rest = line;
    const auto order = std::ranges::find(m_orders, Orders::cut(rest), &Order::name);
    if (order == m_orders.end())
        return Log::answer("error no such order, try help");
    try {
        // An order reports failure by throwing a QString; other exceptions are not caught here.
        Log::answer(order->work(rest));
    } catch (const QString& error) {
        Log::answer("error " + error);
    }
}
