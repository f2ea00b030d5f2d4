// The chat engine under load: opening a long chat, scrolling back in it, and 1,000 messages within a second.

#include "Measure.h"
#include "platform/Device.h"
#include "platform/Stage.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/crypter/Crypter.h"
#include "sys/sqlite/SQLite.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WSClient.h"
#include "utils/Json.h"
#include "utils/Loop.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QTemporaryDir>

#include <algorithm>
#include <cstdio>
#include <ctime>

namespace {
constexpr int longChat = 20000;
constexpr int shortChat = 50;
constexpr int openings = 15;
constexpr int arrivals = 1000;
constexpr int chatsThatGetThem = 20;
constexpr int longList = 400;
constexpr int membersThere = 8;
constexpr int savings = 5;
constexpr int framesInASecond = 60;
constexpr double mostDelay = 16; // milliseconds
constexpr double mostWhileScrolling = 16;
constexpr double mostWhileReceiving = 50;
// Compared with processor time of the main thread, whereas the other limits here are for elapsed
// time.
constexpr double mostWhileSaving = 4;

// The messages are encrypted with the same key that the chats get as "securityKey"; the two must
// match for the texts to be readable.
const QString key = "0123456789abcdefghijklmnopqrstuv";

std::shared_ptr<Stage> stage;
// Both flags are raised by the signals connected in `main`. Whoever waits for one must lower it
// before starting the action, or the wait ends at once.
bool messagesCame = false;
bool historyCame = false;

double frame()
{
    // Elapsed time, not processor time: a frame is late for the user whatever held it up. Pending
    // events are handled first, so callbacks from the database count as part of the frame.
    QElapsedTimer timer;
    timer.start();
    QCoreApplication::processEvents();
    stage->tick();
    return double(timer.nsecsElapsed()) / 1e6;
}

// The longest frame until then.
double framesUntil(const bool& done)
{
    // Stays 0 when `done` is already set, as no frame runs then.
    double longest = 0;
    while (!done)
        longest = std::max(longest, frame());
    return longest;
}

QJsonObject message(const QString& chat, int id, int num)
{
    // The same object serves as a row to store and as the data of a socket packet, and it carries
    // the chat's uid under two names. The number is part of the text, so the encrypted texts
    // differ too.
    return {{"chat_uid", chat}, {"chatUID", chat}, {"id", id}, {"num", num}, {"created", 1700000000 + num},
        {"text", Crypter::crypt("Shall we meet at the station at six? " + QString::number(num), key)},
        {"user_uid", "u2000"}, {"user_name", "Partner"}, {"user_avatar", QJsonValue()}, {"reaction", QJsonValue()}};
}

void store(const QString& chat, int count, int firstId)
{
    QJsonArray messages;
    // Numbers run from 1 to `count` and ids from `firstId` + 1, so a caller can keep the ids of
    // two chats apart.
    for (int num = 1; num <= count; ++num)
        messages.append(message(chat, firstId + num, num));
    SQLite::call_makeMessages({}, messages);
    bool done = false;
    // The answer to this query shows that the messages are stored, provided that calls are served
    // in order.
    SQLite::call_getMessages([&] { done = true; }, {}, -1, 1);
    framesUntil(done);
}

ChatManager::Chat makeChat(const QString& uid, int members = 1)
{
    QJsonArray users;
    // The first member is "u2000", the sender of all messages made here. More than one member
    // makes the chat a group.
    for (int i = 0; i < members; ++i)
        users += QJsonObject {{"uid", "u" + QString::number(2000 + i)}, {"name", "Partner"}};
    return make<ChatVO>(QJsonObject {{"uid", uid}, {"type", members > 1 ? "group" : "private"}, {"securityKey", key},
        {"created", 1700000000}, {"users", users}});
}

double opening(const ChatManager::Chat& chat)
{
    std::vector<double> times;
    for (int i = 0; i < openings; ++i) {
        // Lowered before opening; otherwise the flag of the previous round would end the wait
        // without a frame.
        messagesCame = false;
        QElapsedTimer timer;
        timer.start();
        ChatManager::openChatByVO(chat);
        framesUntil(messagesCame);
        times.push_back(double(timer.nsecsElapsed()) / 1e6);
        // Closing in each round makes the next one a new opening instead of a chat that is already
        // open.
        ChatManager::closeChat();
    }
    return middle(times);
}

double scrollingBack(const ChatManager::Chat& chat)
{
    messagesCame = false;
    ChatManager::openChatByVO(chat);
    framesUntil(messagesCame);
    double longest = 0;
    // Each page is waited for before the next is asked for, so a frame deals with one page at
    // most. The chat stays open afterwards, because `main` counts its messages before closing it.
    for (int page = 0; page < 20; ++page) {
        historyCame = false;
        ChatManager::loadChatHistorycalMessages();
        longest = std::max(longest, framesUntil(historyCame));
    }
    return longest;
}

// As the socket hands them over, as texts, while one of the chats is open.
double receiving(const std::vector<ChatManager::Chat>& chats)
{
    QStringList packets;
    // Encrypting and writing the packets happens before the clock starts. With 20 chats, i % 20
    // gives each of them 50 of the 1,000. Ids start at 1,000,000, by which `storedNews` knows
    // them.
    for (int i = 0; i < arrivals; ++i) {
        const QString chat = chats[i % chats.size()]->uid();
        packets += Json::write(
            QJsonObject {{"method", "msgAdd"}, {"data", message(chat, 1'000'000 + i, longChat + 1 + i)}});
    }
    double longest = 0;
    for (int sent = 0, tick = 1; tick <= framesInASecond; ++tick) {
        QElapsedTimer timer;
        timer.start();
        // Integer division spreads the packets evenly: 16 are sent by the first tick, 33 by the
        // second, 50 by the third and exactly 1,000 by the sixtieth.
        for (; sent < arrivals * tick / framesInASecond; ++sent)
            WSClient::handlePacket(Json::parse(packets[sent]).toObject());
        // Handing over the packets blocks the same thread as drawing, so both count towards one
        // frame.
        const double handing = double(timer.nsecsElapsed()) / 1e6;
        longest = std::max(longest, handing + frame());
    }
    return longest;
}

// Processor time of this thread: what else the machine does must not count.
double threadMilliseconds()
{
    timespec now {};
    // Counts only the calling thread, so work that the database does on another thread stays out.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// The longest frame after a message into a long list, which is saved a second later.
double saving()
{
    std::vector<ChatManager::Chat> chats;
    for (int i = 0; i < longList; ++i) {
        chats.push_back(makeChat("listed" + QString::number(i), membersThere));
        // Opening and closing makes the chat known to the manager before packets arrive that name
        // it only by its uid.
        ChatManager::openChatByVO(chats.back());
        ChatManager::closeChat();
    }
    ChatManager::getChats();
    for (const auto& chat : chats)
        WSClient::handlePacket({{"method", "msgAdd"}, {"data", message(chat->uid(), 2'000'000, longChat)}});
    std::vector<double> times;
    for (int i = 0; i < savings; ++i) {
        // Each round picks another chat and gives it a message with a higher id and number than
        // the one it got above.
        WSClient::handlePacket({{"method", "msgAdd"}, {"data", message(chats[i]->uid(), 2'000'001, longChat + 1)}});
        QElapsedTimer timer;
        timer.start();
        double longest = 0;
        // The window is 1.5 seconds of real time, so the saving one second after the message falls
        // inside it. Frames follow each other without a pause.
        while (timer.elapsed() < 1500) {
            const double start = threadMilliseconds();
            frame();
            longest = std::max(longest, threadMilliseconds() - start);
        }
        times.push_back(longest);
    }
    return middle(times);
}

int storedNews()
{
    int count = 0;
    for (int i = 0; i < chatsThatGetThem; ++i) {
        bool done = false;
        SQLite::call_getMessages(
            [&](const SQLRespond& respond) {
                // The comparison adds 1 or 0. Only ids from 1,000,000 up count, the ones that
                // `receiving` gave out.
                for (const QJsonValue& row : respond.data)
                    count += row["id"].toInt() >= 1'000'000;
                // Set after the loop, so that the wait ends with the count complete.
                done = true;
            },
            "c" + QString::number(i));
        framesUntil(done);
    }
    return count;
}
}

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(argc, argv);
    const QTemporaryDir folder;
    Device::facts().storageFolder = folder.path();
    stage = make<Stage>(QSize(1080, 1920));
    // The loop takes the stage, so the stage has to exist by now, and `frame` needs it too.
    Loop::init(stage.get());
    MessagesController::init();
    ChatManager::init();
    SQLite::init();
    UsersManager::init();
    // The plus turns the lambda into a plain function pointer. It can capture nothing, which is
    // why the flags are global.
    ChatManager::S_MESSAGES.add(+[] { messagesCame = true; });
    ChatManager::S_HISTORICAL_MESSAGES.add(+[] { historyCame = true; });
    while (!SQLite::isReady())
        frame();

    const auto large = makeChat("large");
    const auto small = makeChat("small");
    store("large", longChat, 0);
    // The large chat has ids 1 to 20,000, so these go on from 20,001.
    store("small", shortChat, longChat);
    const double openLarge = opening(large);
    const double openSmall = opening(small);
    const double scrolling = scrollingBack(large);
    // Read while the chat is still open, after the opening and 20 pages back.
    const auto loaded = large->messages().size();
    ChatManager::closeChat();

    std::vector<ChatManager::Chat> chats;
    for (int i = 0; i < chatsThatGetThem; ++i) {
        chats.push_back(makeChat("c" + QString::number(i)));
        ChatManager::openChatByVO(chats.back());
        ChatManager::closeChat();
    }
    messagesCame = false;
    // The first chat stays open while the messages come, so there is one on show and 19 in the
    // background.
    ChatManager::openChatByVO(chats.front());
    framesUntil(messagesCame);
    const double longest = receiving(chats);
    const int stored = storedNews();
    int unread = 0;
    // The sum has to reach 1,000, so the 50 messages for the open chat must be counted as well.
    for (const auto& chat : chats)
        unread += chat->unreaded();

    ChatManager::closeChat();
    const double whileSaving = saving();

    std::printf("opening: %.1f ms with %d messages, %.1f ms with %d; %.0f ms later allowed\n", openLarge, longChat,
        openSmall, shortChat, mostDelay);
    std::printf(
        "scrolling back to %zu messages: longest frame %.1f ms, %.0f allowed\n", loaded, scrolling, mostWhileScrolling);
    std::printf("%d messages in a second: %d stored, %d counted, longest frame %.1f ms, %.0f allowed\n", arrivals,
        stored, unread, longest, mostWhileReceiving);
    std::printf("a list of %zu chats: longest frame while it is saved %.1f ms, %.0f allowed\n",
        ChatManager::allChats().size(), whileSaving, mostWhileSaving);
    // A long chat may take 16 ms more than a short one, whatever the short one takes. The counts
    // must match exactly: a lost message or a page that came short fails the run however fast it
    // was.
    return openLarge <= openSmall + mostDelay && loaded == 2100 && scrolling <= mostWhileScrolling && stored == arrivals
            && unread == arrivals && longest <= mostWhileReceiving && whileSaving <= mostWhileSaving
        ? 0
        : 1;
}
