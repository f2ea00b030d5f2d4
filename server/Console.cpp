/*
 * Steers the running server by lines on standard input. The constructor fills a table of orders,
 * each with its name, usage, meaning and function; a notifier in Qt's event loop then collects the
 * input, read() cuts it into lines, and run() finds the order by the first word. The answer goes
 * out through Log: what the function returns, or "error" with the QString it threw. Several orders
 * only set a field of the bank's faults and leave the effect to the code that reads it. The
 * functions keep references to bank and server, so both must outlive the console.
 */
#include "Console.h"

#include "HttpServer.h"
#include "Log.h"
#include "socket/Post.h"
#include "world/Seed.h"

#include <QCoreApplication>
#include <QJsonArray>
#include <QJsonDocument>
#include <QSocketNotifier>
#include <algorithm>
#include <sys/stat.h>
#include <unistd.h>

namespace {
const QString ok = "ok";

struct Words {
    QString first {}, rest {};
};

Words cut(const QString& line)
{
    const auto blank = line.indexOf(' ');
    return blank < 0 ? Words {line, {}} : Words {line.left(blank), line.mid(blank + 1).trimmed()};
}

bool isOn(const QString& word)
{
    // Anything else is refused, not taken for off. What orders throw must be a QString, the only
    // type that run() catches.
    if (word != "on" && word != "off")
        throw QString("say on or off");
    return word == "on";
}

QJsonValue parse(const QString& text)
{
    QJsonParseError error;
    // The brackets let plain values such as 5 or "x" through, which are no JSON document for
    // fromJson() on their own. The list then must hold exactly one value: broken JSON and an empty
    // text give none, "1, 2" gives two.
    const auto list = QJsonDocument::fromJson("[" + text.toUtf8() + "]", &error).array();
    if (list.size() != 1)
        throw "no JSON: " + error.errorString();
    return list.first();
}
}

Console::Console(Bank& bank, HttpServer& server)
    : bank(bank)
{
    // The functions below outlive this constructor. Capturing by reference works because bank,
    // server and faults all refer to objects outside it; a local value captured this way would be
    // gone when the order runs.
    Faults& faults = bank.faults;
    orders = {
        {"say", "TEXT", "the partner writes to the user who came on line last",
            [&](const QString& text) {
                const auto& links = bank.sockets.all();
                // With nobody on line, the seeded demo user receives the text.
                const QString user = links.empty() ? QString(Seed::demo) : links.back().user;
                const Chat* chat = bank.world.privateChat(user, Seed::partner);
                return sendAs(Seed::partner, chat ? chat->uid : QString(), text);
            }},
        {"sayin", "CHAT USER TEXT", "the user writes in the chat",
            [&](const QString& line) {
                // Two cuts take the line apart: "c1 u1 Hello there" gives chat c1, user u1 and the
                // text "Hello there".
                const auto [chat, rest] = cut(line);
                const auto [user, text] = cut(rest);
                return sendAs(user, chat, text);
            }},
        {"echo", "on|off", "whether the partner answers",
            [&](const QString& word) {
                bank.world.user(Seed::partner)->manner = isOn(word) ? "echo" : "";
                return ok;
            }},
        {"online", "USER on|off", "somebody who lives here comes or goes",
            [&](const QString& line) {
                const auto [uid, word] = cut(line);
                User* user = bank.world.user(uid);
                if (!user)
                    throw "no user " + uid;
                // Set before tellPresence(), which is handed the uid and not the new state.
                user->present = isOn(word);
                bank.sockets.tellPresence(uid);
                return ok;
            }},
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
                server.goAway(seconds.toInt());
                return ok;
            }},
        {"refuse", "[REASON]", "the next new message meets \"You are blocked\" or the given reason",
            [&](const QString& reason) {
                // The order without a reason falls back to the usual words.
                faults.refusal = reason.isEmpty() ? "You are blocked" : reason;
                return ok;
            }},
        {"fail", "METHOD ERROR",
            "the next call of the method fails, as in fail chat.start chat.04 No access, "
            "or fail PUT:money/send 3408 Too much",
            [&](const QString& line) {
                // The first word is the method, and all that follows is the error: "chat.start"
                // and "chat.04 No access". Another error for the same method replaces the one that
                // waits.
                const auto [method, error] = cut(line);
                faults.errors[method] = error;
                return ok;
            }},
        {"answer", "METHOD JSON", "the next call of the method gets this data",
            [&](const QString& line) {
                const auto [method, data] = cut(line);
                // parse() runs before the entry is made, so bad JSON leaves no answer behind.
                faults.answers[method] = parse(data);
                return ok;
            }},
        {"silent", "on|off", "takes everything and answers nothing",
            [&](const QString& word) {
                faults.silent = isOn(word);
                return ok;
            }},
        {"slow", "MILLISECONDS", "delays every answer and packet; 0 ends it",
            [&](const QString& milliseconds) {
                // toInt() gives 0 for text that is no number, so such a word ends the delay just
                // as 0 does.
                faults.slowness = milliseconds.toInt();
                return ok;
            }},
        {"nonsense", "on|off", "answers requests with a page instead of JSON",
            [&](const QString& word) {
                faults.nonsense = isOn(word);
                return ok;
            }},
        {"expire", "", "ends all sessions",
            [&](const QString&) {
                bank.world.endSessions();
                return ok;
            }},
        {"count", "METHOD", "how often the method was called",
            [&](const QString& method) { return "count " + QString::number(bank.calls.value(method)); }},
        {"cut", "METHOD", "does the next call of the method, then closes the connection unanswered",
            [&](const QString& method) {
                faults.cuts.insert(method);
                return ok;
            }},
        {"hold", "METHOD", "keeps the reply to the next call of the method",
            [&](const QString& method) {
                faults.holds.insert(method);
                return ok;
            }},
        {"release", "", "sends what was kept",
            [&](const QString&) { return ok + " " + QString::number(server.release()); }},
        {"clock", "SECONDS", "the clocks of both payments servers are off by this",
            [&](const QString& seconds) {
                faults.payClock = seconds.toInt();
                return ok;
            }},
        {"forget", "", "ends all payments sessions",
            [&](const QString&) {
                // Goes over pointers, as a list of the servers themselves would hold copies, and
                // closing those would change nothing.
                for (PayServer* house : {&bank.payments.swiss, &bank.payments.europe})
                    house->closeAll();
                return ok;
            }},
        {"messages", "CHAT", "the chat's messages in clear, oldest first, as one line of JSON",
            [&](const QString& chat) { return "messages " + messages(chat); }},
        {"help", "", "this list",
            [&](const QString&) {
                // Built from the table at the time of the call, so new orders show up by
                // themselves. Names with their usage are padded to 24 characters, and longer ones
                // are not cut.
                QString list;
                for (const Order& order : orders)
                    list += (order.name + " " + order.usage).leftJustified(24) + " " + order.meaning + "\n";
                return list + ok;
            }},
        {"quit", "", "ends the server",
            [&](const QString&) {
                // Only asks the event loop to end, so the answer "ok" still goes out first.
                QCoreApplication::quit();
                return ok;
            }},
    };
    // Comes last, when the table is complete.
    listen();
}

void Console::listen()
{
    // Belongs to the application and not to the console, yet its function uses this console; so
    // the console has to live as long as events are handled.
    auto* notifier = new QSocketNotifier(STDIN_FILENO, QSocketNotifier::Read, QCoreApplication::instance());
    QObject::connect(notifier, &QSocketNotifier::activated, notifier, [this, notifier] {
        char bytes[4096];
        // One read for each signal: input is waiting then, so the call does not hold up the
        // server. What goes beyond 4,096 bytes raises the next signal.
        const ssize_t count = ::read(STDIN_FILENO, bytes, sizeof bytes);
        if (count > 0) {
            input.append(bytes, count);
            return read();
        }
        // Reached at the end of the input or on an error. Left on, the notifier would fire again
        // and again at the end of a file.
        notifier->setEnabled(false);
        // A closed pipe means that the program which started this one is gone.
        struct stat kind;
        // Only a pipe ends the server. When the input was a file or a terminal, it runs on without
        // orders.
        if (fstat(STDIN_FILENO, &kind) == 0 && S_ISFIFO(kind.st_mode))
            QCoreApplication::quit();
    });
}

void Console::read()
{
    // A line may come in pieces, so what follows the last line break stays in the input until its
    // end arrives. Only whole lines are decoded, which keeps a UTF-8 character together that was
    // split between two reads.
    for (auto end = input.indexOf('\n'); end >= 0; end = input.indexOf('\n')) {
        const QString line = QString::fromUtf8(input.left(end)).trimmed();
        // Taken out before the order runs, so that the input already starts with the next line.
        input.remove(0, end + 1);
        if (!line.isEmpty())
            run(line);
    }
}

void Console::run(const QString& line)
{
    const auto [name, rest] = cut(line);
    // The name must match exactly, capitals included.
    const auto order = std::ranges::find(orders, name, &Order::name);
    if (order == orders.end())
        return Log::answer("error no such order, try help");
    try {
        Log::answer(order->work(rest));
    } catch (const QString& error) {
        Log::answer("error " + error);
    }
}

// The chat and the author must exist, but whether the author is a member of the chat is not asked
// here. The text is encrypted under the chat's key first, the form in which messages() finds the
// stored texts.
QString Console::sendAs(const QString& author, const QString& uid, const QString& text)
{
    Chat* chat = bank.world.chat(uid);
    const User* user = bank.world.user(author);
    if (!chat || !user)
        throw QString("no such chat or user");
    Post::send(bank, *chat, *user, bank.cipher.crypt(text, chat->textKey()));
    return ok;
}

QString Console::messages(const QString& uid) const
{
    const Chat* chat = bank.world.chat(uid);
    if (!chat)
        throw QString("no such chat");
    QJsonArray list;
    // Removed messages are left out; the others keep the order in which the chat holds them.
    for (const Message& message : chat->messages)
        if (!message.removed)
            list.append(QJsonObject {{"id", message.id}, {"mid", message.mid}, {"author", message.author},
                {"to", message.to}, {"text", bank.cipher.decrypt(message.text, chat->textKey())}});
    return QString::fromUtf8(QJsonDocument(list).toJson(QJsonDocument::Compact));
}
