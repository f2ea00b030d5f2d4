// 1,000 chats from one reply beside the parsing of its JSON; links in texts that peers made to be slow.

#include "Measure.h"
#include "sys/auth/AuthState.h"
#include "vo/ChatVO.h"
#include "vo/chat/LinkVO.h"

#include <QCoreApplication>
#include <QJsonDocument>

#include <algorithm>
#include <cstdio>

namespace {
constexpr int chats = 1000;
constexpr int rounds = 20;
constexpr double mostTimes = 5;
constexpr int textLength = 100000;
constexpr double mostMilliseconds = 5;

QJsonObject user(const QString& uid)
{
    return {{"uid", uid}, {"username", "user of " + uid}, {"name", "Name of " + uid}, {"type", "user"},
        {"avatar", "https://pictures.example/imageserver/img/" + uid + "/90_3/image.jpg"}, {"anonym", 0}};
}

// Every round has people of its own, as after a login.
QByteArray reply(int round)
{
    QJsonArray list;
    for (int i = 0; i < chats; ++i) {
        // Numbers run on over the rounds: round 2, chat 5 gives 2005. So no uid of a chat or
        // partner comes twice in the run.
        const QString id = QString::number(round * chats + i);
        const bool isGroup = i % 4 == 0;
        QJsonArray members {user("me"), user("partner" + id)};
        // Groups, every fourth chat, get four friends besides "me" and the partner. A round has
        // 100 friends, so groups share them: chats 0 and 100 of the first round both hold friends
        // 0 to 3.
        for (int j = 0; isGroup && j < 4; ++j)
            members.append(user("friend" + QString::number(round * chats + (i + j) % 100)));
        const QJsonObject message {{"id", 1000 + i}, {"num", 20}, {"chat_uid", "chat" + id},
            {"user_uid", "partner" + id}, {"user_name", "Name of partner" + id},
            {"user_avatar", "https://pictures.example/a.jpg"}, {"status", "created"}, {"created", 1700000000 + i},
            {"text", QString(120, 'x')}, {"reaction", QJsonValue()}};
        list.append(QJsonObject {{"uid", "chat" + id}, {"type", isGroup ? "group" : "private"},
            {"title", "private chat"}, {"created", 1600000000}, {"accessed", 1700000000 + i}, {"ownerID", "me"},
            {"unreaded", 2}, {"pushAllowed", true}, {"securityKey", QString(96, 'k')}, {"avatar", QJsonValue()},
            {"users", members}, {"message", message}});
    }
    return QJsonDocument(list).toJson(QJsonDocument::Compact);
}

bool buildsChats()
{
    double parsing = 0;
    double building = 0;
    // Keeps all 20,000 chats to the end, so that freeing them does not fall into the time of
    // building.
    std::vector<std::shared_ptr<ChatVO>> built;
    for (int round = 0; round < rounds; ++round) {
        // Written before the clocks start, so neither side pays for making the JSON.
        const QByteArray json = reply(round);
        QJsonArray list;
        parsing += workTime([&] { list = QJsonDocument::fromJson(json).array(); });
        building += workTime([&] {
            for (const QJsonValue chat : list)
                built.push_back(make<ChatVO>(chat.toObject()));
        });
    }
    // The last chat is number 999 of its round and so a private one. It was sent with the title
    // "private chat"; a title with "artner" shows that the other member's name was put in its
    // place.
    return check("building 1,000 chats beside parsing them", building / rounds, parsing / rounds, mostTimes)
        && built.size() == size_t(chats * rounds) && built.back()->title().contains("artner");
}

bool findsLinks()
{
    double longest = 0;
    const char* slowest = "";
    for (const char* piece :
        {"!", "(", "a.", "a@", "www.(", "http://a(", "http://a ", "www.(a)", "a@b.ch/", "a.ch/b "}) {
        const QString text = "http://" + QString::fromLatin1(piece).repeated(textLength / int(qstrlen(piece)));
        // Starting at 50 ms caps the reading. The shortest of five runs counts, so that a pause of
        // the machine does not.
        double best = mostMilliseconds * 10;
        for (int run = 0; run < 5; ++run)
            best = std::min(best, workTime([&] { LinkVO::find(text); }));
        if (best > longest) {
            longest = best;
            slowest = piece;
        }
    }
    std::printf(
        "links in %d characters of \"%s\": %.2f ms, %.1f allowed\n", textLength, slowest, longest, mostMilliseconds);
    return longest < mostMilliseconds;
}
}

int main(int argc, char** argv)
{
    const QCoreApplication application(argc, argv);
    // Set before any chat is built: each chat in the replies has a member with this uid.
    AuthState::get().uid = "me";
    // Both run before their results are joined, so a failure of the first does not skip the
    // second.
    const bool areChatsFast = buildsChats();
    const bool areLinksFast = findsLinks();
    return areChatsFast && areLinksFast ? 0 : 1;
}
