/*
 * Helpers that the order files share: they take a line apart and find chats and users. What is
 * wrong or not found is thrown as a QString, so callers can use the results without checking.
 */
#include "console/Orders.h"

#include "world/Seed.h"

#include <QJsonArray>
#include <QJsonDocument>

const QString Orders::ok = "ok";

bool Orders::isOn(const QString& word)
{
    if (word != "on" && word != "off")
        throw QString("say on or off");
    return word == "on";
}

QString Orders::cut(QString& line)
{
    const QString word = line.section(' ', 0, 0);
    // "u1 3 Rude words" returns "u1" and leaves "3 Rude words"; after the last word the line is
    // empty.
    line = line.mid(word.size()).trimmed();
    return word;
}

QJsonValue Orders::json(const QString& text)
{
    QJsonParseError error;
    // The brackets let a bare number or string parse too, and the count then refuses empty text
    // and lists such as "1,2".
    const auto list = QJsonDocument::fromJson("[" + text.toUtf8() + "]", &error).array();
    if (list.size() != 1)
        throw "no JSON: " + error.errorString();
    return list.first();
}

Chat& Orders::chat(Bank& bank, const QString& uid)
{
    Chat* found = bank.world.chat(uid);
    if (!found)
        throw "no chat " + uid;
    return *found;
}

User& Orders::user(Bank& bank, const QString& uid)
{
    User* found = bank.world.user(uid);
    if (!found)
        throw "no user " + uid;
    return *found;
}

User& Orders::guest(Bank& bank)
{
    const auto& links = bank.sockets.all();
    // The demo user stands in when no app is connected or the newest connection has no user yet.
    return user(bank, links.empty() || links.back().user.isEmpty() ? QString(Seed::demo) : links.back().user);
}
