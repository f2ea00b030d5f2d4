#include "sys/chatManager/ChatReading.h"

#include "platform/Application.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatHistory.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/ChatUsersCollection.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/LatestChats.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/chatManager/Strangers.h"
#include "sys/php/PHP.h"
#include "sys/store/KeptRecords.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"

#include <QHash>
#include <QSet>

#include <algorithm>

namespace {
constexpr double secondsBetweenReports = 1;
constexpr double secondsUntilNextLook = 3; // after a report that was lost
constexpr double secondsUntilBack = 0.5; // a notification may lead the user elsewhere than where he was
constexpr int framesUntilLastReport = 120; // of who has just left the chat

struct Reading : ReadUpTo {
    bool failed = false;
};
struct Reports {
    bool isAway = false; // the user has left the app, or has hardly come back
    bool resting = false;
    QSet<QString> waiting {}; // chats read meanwhile
    QHash<QString, Reading> unconfirmed {}; // the server may not know of them, by chat
    QSet<QString> readElsewhere {}; // chats that this phone does not know yet
    // The last reading: the chat, and the last message that was there
    QString chat {};
    double newest = 0;
};

constinit OfSession<Reports> reports;

// Those that have failed, for the next run: {upTo, num, written}, by chat
KeptRecords& failures()
{
    static auto* records = new KeptRecords("failedReadings");
    return *records;
}

void keep(const QString& chatUID, const Reading& reading)
{
    failures().set(chatUID, {{"upTo", reading.time}, {"num", reading.num}, {"written", reading.written}});
}

void takeUp()
{
    const QStringList chats = failures().all().keys();
    for (const QString& uid : chats) {
        const QJsonObject kept = failures().value(uid);
        if (!reports().unconfirmed.contains(uid))
            reports().unconfirmed[uid]
                = {{kept["upTo"].toInteger(), kept["num"].toInt(), kept["written"].toInt()}, true};
    }
}

void forget(const QString& chatUID)
{
    reports().unconfirmed.remove(chatUID);
    failures().remove(chatUID);
}

// Newer messages may have come since, so the list is asked first.
void lookForFailed()
{
    const auto& unconfirmed = reports().unconfirmed;
    if (WS::connected() && std::ranges::any_of(unconfirmed, &Reading::failed))
        LatestChats::renew();
}

void keepForLater(const QString& chatUID)
{
    Reading& reading = reports().unconfirmed[chatUID];
    reading.failed = true;
    keep(chatUID, reading);
}

void onLost(const QString& chatUID)
{
    keepForLater(chatUID);
    Delayed::cancel(&lookForFailed);
    Delayed::seconds(secondsUntilNextLook, &lookForFailed);
}

void onReported(const QString& chatUID, const ReadUpTo& reported, const PHPRespond& respond)
{
    const ReadUpTo now = reports().unconfirmed.value(chatUID);
    if (now.time != reported.time || now.num != reported.num)
        return; // he has read on
    if (respond.isNetworkError())
        onLost(chatUID);
    else
        forget(chatUID);
}

ReadUpTo noteUnconfirmed(const QString& chatUID)
{
    const auto chat = KnownChats::find(chatUID);
    Reading& reading = reports().unconfirmed[chatUID];
    reading.failed = false;
    reading.time = chat ? chat->getTime() : 0;
    if (chat && chat->messageID() > 0) {
        reading.num = chat->messageVO()->num();
        reading.written = 0;
    } else if (const auto last = chat && reading.num == 0 ? chat->newestReceived() : nullptr) {
        // What is still to leave has no number, and its time says nothing of what others wrote before.
        reading.num = last->num();
        reading.written = int(std::ranges::count_if(chat->messages(), [](const auto& each) { return each->id() < 0; }));
    }
    return reading;
}

void noteWritten(const QString& chatUID)
{
    const auto reading = reports().unconfirmed.find(chatUID);
    if (reading == reports().unconfirmed.end())
        return;
    ++reading->written;
    if (reading->failed)
        keep(chatUID, *reading);
}

// The server takes all that it has by then for read. So what came since must be known, and must not be unread.
void report(const QString& chatUID)
{
    if (const auto chat = KnownChats::find(chatUID); chat && chat->unreaded() > 0)
        return keepForLater(chatUID);
    const ReadUpTo upTo = noteUnconfirmed(chatUID);
    if (!WS::connected())
        return onLost(chatUID);
    PHP::chat_updateUnreadedMessages(chatUID, [=](const PHPRespond& respond) { onReported(chatUID, upTo, respond); });
}

void onRested()
{
    reports().resting = false;
    const QSet<QString> waiting = std::exchange(reports().waiting, {});
    if (waiting.isEmpty())
        return;
    reports().resting = true;
    Delayed::seconds(secondsBetweenReports, &onRested);
    for (const QString& chatUID : waiting)
        report(chatUID);
}

// What still waits to be reported was read before this connection, and so before its news.
void onConnected()
{
    for (const QString& chatUID : std::exchange(reports().waiting, {}))
        onLost(chatUID);
}

void reportSoon(const QString& chatUID)
{
    if (reports().resting) {
        reports().waiting.insert(chatUID);
        noteUnconfirmed(chatUID);
        return;
    }
    reports().resting = true;
    Delayed::seconds(secondsBetweenReports, &onRested);
    report(chatUID);
}

// After a connection only the list of its kind tells what has come into a chat meanwhile.
bool areNewsKnown(const ChatVO& chat)
{
    if (chat.isPublicQuestion()) // not all servers list it
        return false;
    return chat.type() == ChatRoomType::CHANNEL ? ChatNeighbours::channels.isFresh()
        : chat.type() == ChatRoomType::QUESTION ? ChatNeighbours::answers.isFresh()
                                                : LatestChats::isFresh();
}

// A chat with newer messages waits until these are read as well.
void reportIfAllIsRead(const ChatVO& chat)
{
    const Reading reading = reports().unconfirmed.value(chat.uid());
    if (!reading.failed)
        return;
    const bool isUnsent = chat.messageID() < 0; // and has no number yet
    if (isUnsent ? chat.unreaded() == 0 : reading.isAllOf(chat.getRawData()))
        reportSoon(chat.uid());
}

void askForNews(const QString& chatUID)
{
    KnownChats::ask(chatUID, [chatUID](const PHPRespond& respond, const SinceAsked& since) {
        if (const auto chat = KnownChats::take(respond, since))
            reportIfAllIsRead(*chat);
        else if (KnownChats::isGone(respond))
            forget(chatUID);
    });
}

// What was read without a connection.
void reportFailed()
{
    if (!LatestChats::isFresh() || !WS::connected())
        return;
    const auto unconfirmed = reports().unconfirmed;
    for (const auto& [chatUID, reading] : unconfirmed.asKeyValueRange()) {
        if (!reading.failed)
            continue;
        if (const auto chat = KnownChats::find(chatUID); chat && areNewsKnown(*chat))
            reportIfAllIsRead(*chat);
        else
            askForNews(chatUID);
    }
}

double lastConfirmed(const ChatVO& chat)
{
    const auto last = chat.newestReceived();
    return last ? last->id() : 0;
}

QJsonObject readUpTo(const QString& uid, double id) { return {{"uid", uid}, {"lastID", id}}; }

void endCount(const ChatManager::Chat& chat)
{
    const bool hadUnread = chat->unreaded() > 0;
    chat->resetUnreaded();
    SinceAsked::onRead(chat->uid());
    if (!chat->questionID().isEmpty())
        ChatNeighbours::questions.onRead(*chat);
    if (!hadUnread)
        return;
    LatestChats::save();
    ChatManager::S_CHAT_UNREADED_UPDATED.invoke(chat);
}

void markRead(const ChatManager::Chat& chat)
{
    reports().chat = chat->uid();
    reports().newest = ChatReading::newestIn(*chat);
    endCount(chat);
    if (!chat->isLocal())
        reportSoon(chat->uid());
}

void onBack()
{
    reports().isAway = false;
    OpenChat::tellPresence();
    if (const auto& chat = OpenChat::chat(); chat && OpenChat::isBeingRead(*chat))
        markRead(chat);
}

void onActivate()
{
    Delayed::cancel(&onBack);
    Delayed::seconds(secondsUntilBack, &onBack);
}

void onDeactivate()
{
    Delayed::cancel(&onBack);
    reports().isAway = true;
    OpenChat::tellPresence();
}

// Without the server's word the phone knows only what it holds. That hangs together down to the first gap in the
// numbers, below which a message that came live may stand.
bool holdsUnread(const ChatVO& chat)
{
    if (WS::connected() && !areNewsKnown(chat))
        return false;
    // Nobody knows what is below an own message that has not left.
    if (!(chat.messageID() > 0))
        return chat.unreaded() == 0;
    std::vector<std::shared_ptr<ChatMessageVO>> received;
    std::ranges::copy_if(
        chat.messages(), std::back_inserter(received), [](const auto& message) { return message->id() > 0; });
    std::ranges::sort(received, std::greater(), &ChatMessageVO::id);
    if (received.empty() || received.front()->id() < chat.messageID())
        return false;
    int held = 0;
    for (std::size_t i = 0; i < received.size() && (i == 0 || received[i]->num() + 1 == received[i - 1]->num()); ++i)
        held += !received[i]->isOwn();
    return held >= chat.unreaded();
}

// On his other phone.
void onReadElsewhere(const QJsonObject& packet)
{
    if (Convert::toText(packet["userUid"]) != Auth::uid())
        return;
    const QString chatUID = Convert::toText(packet["chatUID"]);
    if (const auto chat = KnownChats::find(chatUID))
        endCount(chat);
    else
        reports().readElsewhere.insert(chatUID);
}

// The other phone's report follows a little later.
void askSoonUnlessRead(const QString& chatUID)
{
    Delayed::answer(framesUntilLastReport, inThisSession([chatUID] {
        if (const auto chat = KnownChats::find(chatUID))
            ChatReading::askUnlessRead(chat);
    }));
}

// The list may be older than what was read while it was on its way.
void askAboutNewlyKnown()
{
    reports().readElsewhere.removeIf([](const QString& chatUID) {
        const bool isKnown = KnownChats::find(chatUID) != nullptr;
        if (isKnown)
            askSoonUnlessRead(chatUID);
        return isKnown;
    });
}

// What came while he read there counts here.
void onLeftElsewhere(const QJsonObject& packet)
{
    if (Convert::toText(packet["userUid"]) == Auth::uid())
        askSoonUnlessRead(Convert::toText(packet["chatUID"]));
}
}

bool ReadUpTo::isAllOf(const QJsonObject& record) const
{
    const QJsonValue message = record["message"];
    const int last = Convert::toInt32(message["num"]);
    if (num == 0 || last == 0) // the times are whole seconds, in which two may have written
        return KnownChats::timeOf(record) <= time;
    const bool isOwn = Convert::toText(message["user_uid"]) == Auth::uid();
    return last <= num + (isOwn ? written : 0);
}

int ReadUpTo::unreadIn(const QJsonObject& record) const
{
    const int count = Convert::toInt32(record["unreaded"]);
    const int newer = Convert::toInt32(record["message"]["num"]) - num;
    return isAllOf(record) ? 0 : num > 0 && newer > 0 ? std::min(count, newer) : count;
}

void ChatReading::init()
{
    Auth::S_AUTHORIZED.add(+[] { failures().whenLoaded(&takeUp); });
    WS::S_CONNECTED.add(&onConnected);
    WSClient::S_CHAT_USER_ENTER.add(&onReadElsewhere);
    WSClient::S_CHAT_USER_EXIT.add(&onLeftElsewhere);
    Application::onActivate().add(&onActivate);
    Application::onDeactivate().add(&onDeactivate);
    ChatManager::S_SERVER_DATA_LOAD_END.add(&reportFailed);
    ChatManager::S_SERVER_DATA_LOAD_END.add(&askAboutNewlyKnown);
}

QHash<QString, ReadUpTo> ChatReading::unconfirmed()
{
    QHash<QString, ReadUpTo> readings;
    for (const auto& [chatUID, reading] : reports().unconfirmed.asKeyValueRange())
        readings.insert(chatUID, reading);
    return readings;
}

void ChatReading::setLast(const Chat& chat, const QJsonObject& message, bool counts)
{
    const bool isBeingRead = OpenChat::isBeingRead(*chat); // while it still counts what is unread
    const int unread = chat->unreaded() + counts;
    chat->setNewUreadedMessage(message, counts);
    if (!isBeingRead)
        chat->update({{"unreaded", unread}});
    else if (chat->messageID() < 0)
        noteWritten(chat->uid());
}

void ChatReading::askUnlessRead(const Chat& chat)
{
    if (chat->unreaded() > 0 && !chat->isLocal() && !OpenChat::isBeingRead(*chat))
        KnownChats::renew(chat->uid());
}

double ChatReading::newestIn(const ChatVO& chat) { return std::max(chat.messageID(), lastConfirmed(chat)); }

bool ChatReading::showsAll(const Chat& chat)
{
    return !reports().isAway && !Strangers::waits(chat) && (ChatHistory::isWhole(*chat) || holdsUnread(*chat));
}

void ChatReading::dismiss(const Chat& chat)
{
    endCount(chat);
    report(chat->uid());
}

void ChatReading::onShown(const Chat& chat)
{
    OpenChat::tellPresence();
    const bool hasNews = chat->unreaded() > 0 || reports().chat != chat->uid() || newestIn(*chat) > reports().newest;
    if (hasNews && OpenChat::isBeingRead(*chat))
        markRead(chat);
}

void ChatReading::onStatistics(const Chat& chat, const QJsonArray& statistics)
{
    if (!statistics.isEmpty() && chat->addStat(statistics))
        ChatManager::S_CHAT_STAT_CHANGED.invoke(chat);
}

void ChatReading::onMessage(const Chat& chat, double id)
{
    QJsonArray readings;
    for (const auto& user : ChatUsersCollection::users())
        readings.append(readUpTo(user->uid(), id));
    onStatistics(chat, readings);
}

void ChatReading::onVisitors(const Chat& chat)
{
    if (const double id = lastConfirmed(*chat))
        onMessage(chat, id);
}
