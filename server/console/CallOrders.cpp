/*
 * Steers calls from the console: two orders start one, and most others act on the call that began
 * last. When that one ends, the call before it, if it still runs, becomes the target. Without a
 * call, talk() throws and the console answers with an error.
 */
#include "calls/Talk.h"
#include "console/Orders.h"

namespace {
Talk& talk(const Bank& bank)
{
    Talk* const last = bank.talks.last();
    if (!last)
        throw QString("nobody talks");
    return *last;
}

QString say(const Bank& bank, const char* method, const QJsonObject& data)
{
    talk(bank).send(method, data);
    return Orders::ok;
}
}

OrderList Orders::calls(Bank& bank)
{
    return {
        {"call", "USER [video]", "calls the app that came on line last",
            [&](QString line) {
                // cut() takes the person off the line, so what is left is empty or the word for
                // video. Anything other than "video" makes a call without it.
                const QString person = user(bank, cut(line)).uid;
                bank.talks.call(person, guest(bank).uid, line == "video");
                return ok;
            }},
        {"identify", "133 [docid|docpass]", "the staff call to see who its user is",
            [&](QString line) {
                const int entryPoint = cut(line).toInt();
                // Without a second word the user is asked for "docid"; a given word is passed on
                // unchecked.
                bank.talks.identify(guest(bank).uid, entryPoint, line.isEmpty() ? "docid" : line);
                return ok;
            }},
        {"hangup", "", "ends the last call",
            [&](const QString&) {
                talk(bank).hangUp();
                return ok;
            }},
        {"video", "on|off", "whether the other side of the call shows itself",
            [&](const QString& word) {
                talk(bank).setVideo(isOn(word));
                return ok;
            }},
        {"pings", "on|off", "whether the other side of the call is still there",
            [&](const QString& word) {
                talk(bank).setPings(isOn(word));
                return ok;
            }},
        {"mic", "plain|good", "whether the people's microphones cancel the echo, from the next call on",
            [&](const QString& word) {
                // Set on the list of calls and not on one call, so this order works even when
                // nobody talks. A word other than "plain" turns it off.
                bank.talks.plainMicrophones = word == "plain";
                return ok;
            }},
        {"step", "N", "of the identification, 1 to 4; the staff then wait for the next order",
            [&](const QString& step) {
                // The number is not checked against the range here, and text that is no number
                // arrives as 0.
                talk(bank).setStep(step.toInt());
                return ok;
            }},
        {"document", "docid|docpass", "that is to be shown",
            [&](const QString& name) {
                return say(bank, "call_documentType", {{"documentType", name}});
            }},
        {"code", "TEXT", "for the user to read out",
            [&](const QString& text) {
                // The whole rest of the line is the code, spaces included.
                return say(bank, "call_secCode", {{"secCode", text}});
            }},
        {"cameras", "", "the app takes its other camera",
            [&](const QString&) { return say(bank, "call_swipeCams", {}); }},
    };
}
