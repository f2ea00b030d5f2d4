/*
 * Lets the console make the server misbehave, to see how an app copes. Most orders only note
 * something in bank.faults, which takes effect when a later request is handled; others act on the
 * port and its line right away. Notes kept by method can wait side by side for different methods,
 * and calm empties them together. The orders keep references to the bank and the port, so both
 * must outlive the list.
 */
#include "HttpServer.h"
#include "Log.h"
#include "console/Orders.h"
#include "pay/PayRefusal.h"

OrderList Orders::faults(Bank& bank, HttpServer& port)
{
    Faults& faults = bank.faults;
    return {
        {"expect", "[WORDS]", "a refusal with these words is no fault of the app, so it is not logged as REFUSED",
            [](const QString& words) {
                Log::expect(words);
                return ok;
            }},
        {"refuse", "[REASON]", "the next new message meets \"You are blocked\" or the given reason",
            [&](const QString& reason) {
                // The reason is also announced to the log, default or not, because a refusal that
                // was ordered is no fault of the app.
                faults.refusal = reason.isEmpty() ? "You are blocked" : reason;
                Log::expect(faults.refusal);
                return ok;
            }},
        {"fail", "METHOD ERROR", "the next call fails, as in fail chat.start chat.04 No access",
            [&](QString line) {
                const QString method = cut(line);
                // The rest of the line is the error, spaces included: "chat.start chat.04 No
                // access" stores "chat.04 No access" under chat.start. A second order for the
                // method replaces the first.
                faults.errors[method] = line;
                return ok;
            }},
        {"answer", "METHOD JSON", "the next call of the method gets this data",
            [&](QString line) {
                const QString method = cut(line);
                // The right side is evaluated first, so if json() throws, no empty answer is left
                // behind for the method.
                faults.answers[method] = json(line);
                return ok;
            }},
        {"cut", "METHOD", "does the next call of the method, then closes the connection unanswered",
            [&](const QString& method) {
                faults.cuts += method;
                return ok;
            }},
        {"gateway", "METHOD", "does the next call of the method, but a gateway on the way says that it took too long",
            [&](const QString& method) {
                faults.replaced += method;
                return ok;
            }},
        {"late", "SECONDS METHOD", "closes the connection of the next call of the method at once, and does it later",
            [&](QString line) {
                const int seconds = cut(line).toInt();
                // The seconds come first on the line but are the value here: "5 chat.start" stores
                // 5 under chat.start.
                faults.lates[line] = seconds;
                return ok;
            }},
        {"stall", "SECONDS",
            "all connections that stand hear and say nothing for this time; what was sent meanwhile arrives afterwards",
            [&](const QString& seconds) {
                port.line.stall(seconds.toInt());
                return ok;
            }},
        {"hold", "METHOD", "keeps the reply to the next call of the method",
            [&](const QString& method) {
                faults.holds += method;
                return ok;
            }},
        {"release", "", "sends the replies that were kept",
            [&](const QString&) { return ok + " " + QString::number(port.release()); }},
        {"calm", "", "sends the replies that were kept, and ends all that is ordered here",
            [&](const QString&) {
                // The faults go back to their defaults first, so that none of them is still noted
                // when the line goes on and the kept replies leave.
                faults = {};
                // 0 takes the limit off the line; it belongs to the port and is not reset with the
                // faults.
                port.line.setSpeed(0);
                port.line.goOn();
                port.release();
                return ok;
            }},
        {"silent", "on|off", "takes everything and answers nothing",
            [&](const QString& word) {
                faults.silent = isOn(word);
                return ok;
            }},
        {"slow", "MILLISECONDS", "delays every answer and packet; 0 ends it",
            [&](const QString& milliseconds) {
                // Text that is no number reads as 0 and so ends the delay.
                faults.slowness = milliseconds.toInt();
                return ok;
            }},
        {"speed", "BYTES", "what the line carries in a second, each way and for all together, calls too; 0 ends it",
            [&](const QString& bytes) {
                port.line.setSpeed(bytes.toInt());
                return ok;
            }},
        {"nonsense", "on|off", "answers requests with a page instead of JSON",
            [&](const QString& word) {
                faults.nonsense = isOn(word);
                return ok;
            }},
        {"files", "on|off", "whether pictures and other files can be fetched; all else goes on",
            [&](const QString& word) {
                // Here on is the normal state and off the fault, the reverse of silent and
                // nonsense.
                faults.hasFiles = isOn(word);
                return ok;
            }},
        {"damage", "SEED", "every third answer or packet comes damaged, those of calls too; 0 ends it",
            [&](const QString& seed) {
                // Calls carry their media on a path of their own, so the seed is given there as
                // well.
                bank.media.damage(seed.toUInt());
                // Zero empties the optional instead of making a Damage with seed 0. Another seed
                // replaces a running Damage with a new one, so repeating the order starts over.
                if (seed.toUInt() == 0)
                    faults.damage.reset();
                else
                    faults.damage.emplace(seed.toUInt());
                Log::expect({}); // who was told nonsense may ask for nonsense
                return ok;
            }},
        {"clock", "SECONDS", "the clocks of both payments servers are off by this",
            [&](const QString& seconds) {
                // May be negative, for clocks that are behind.
                faults.payClock = seconds.toInt();
                // Requests may now be refused for their time, so that code is expected in the log.
                Log::expect(QString::number(PayRefusal::WrongTime));
                return ok;
            }},
    };
}
