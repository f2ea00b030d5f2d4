#include "sys/chatManager/ChatHistory.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/readBanInfo.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatReading.h"
#include "sys/chatManager/IncomingMessages.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/errors/ErrorMessages.h"
#include "sys/php/PHP.h"
#include "sys/sqlite/SQLite.h"
#include "sys/store/retryIfLost.h"
#include "sys/video/VideoUploader.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"

#include <QSet>

#include <algorithm>
#include <functional>

namespace {
constexpr int pageSize = 100; // on the screen and in history
constexpr int mostMissed = 1000; // messages that are fetched at once so that the user can go on reading
constexpr int usualFirstCount = 10;
constexpr int identifications[] = {Config::EP_VI_DEF, Config::EP_VI_EUR, Config::EP_VI_PAY};

int firstCount = usualFirstCount;

// One loading of one chat; ends when another one starts or the chat is closed.
struct Load {
    std::shared_ptr<ChatVO> chat {};
    bool announced = false;
    bool reading = false;
    bool failed = false; // the server could not be reached
    bool isAnswered = false; // it has said what is newest, or that it says nothing
    double known = 0; // the newest message when the server was asked
    bool keepsPlace = false; // the user has messages before him, which must not go
    int length = pageSize; // of what shows
    // Since the rows that are being read were asked for
    QJsonArray news {};
    bool changed = false;
    bool isOutdated = false; // a message has changed since the server was asked: its page may not know it
};
using LoadRef = std::shared_ptr<Load>;

struct State {
    LoadRef load {};
    std::shared_ptr<Load> history {}; // an older page is on its way
    QHash<QString, QString> hashes {}; // of pages that lie in the database
    QString staffToldIn {}; // once for each opening
};

constinit OfSession<State> state;

bool isWanted(const LoadRef& load) { return state().load == load; }

QString pageName(const QString& chatUID, bool first) { return chatUID + (first ? "/first" : "/whole"); }

// The server may take back what has come since such a page, and would call the old page nothing new.
void forgetHashes(const QString& chatUID)
{
    for (const bool first : {true, false})
        state().hashes.remove(pageName(chatUID, first));
}

// Rows. All pages run from the newest message to the oldest.

double idOf(const QJsonValue& row) { return Convert::toNumber(row["id"]); }

// Without what has no id of the server: it would pass for a message of this device.
QJsonArray pageOf(const PHPRespond& respond)
{
    QJsonArray page;
    for (const QJsonValue& message : Convert::toList(respond.data["messages"]))
        if (idOf(message) > 0)
            page.append(message);
    return page;
}

// The stored rows that belong to the server's page. What the page lacks was removed meanwhile; before the
// page only what joins it without a gap counts, or missing messages would hide in the middle. `known`: what is newer
// may have come since the page was asked for.
QJsonArray cutTo(const QJsonArray& page, const QJsonArray& rows, double known)
{
    QSet<qint64> ids;
    for (const QJsonValue& message : page)
        ids.insert(Convert::toInt64(idOf(message)));
    const double newest = std::max(idOf(page.first()), known);
    const double oldest = idOf(page.last());
    int num = Convert::toInt32(page.last()["num"]);
    QJsonArray kept;
    for (const QJsonValue& row : rows) {
        const double id = idOf(row);
        if (id >= 0 && id < oldest && Convert::toInt32(row["num"]) != --num)
            break;
        if (id >= oldest && id <= newest && !ids.contains(Convert::toInt64(id)))
            SQLite::call_removeMessage({}, Convert::toInt64(id));
        else
            kept.append(row);
    }
    return kept;
}

QJsonArray withNews(const QJsonArray& news, QJsonArray rows)
{
    for (const QJsonValue& message : news) {
        const double copy = -Convert::toNumber(message["mid"]);
        for (auto i = rows.size(); i-- > 0;)
            if (idOf(rows[i]) == idOf(message) || (idOf(message) >= 0 && idOf(rows[i]) == copy))
                rows.removeAt(i);
        rows.prepend(message);
    }
    return rows;
}

// Without a database only the screen has them.
QJsonArray withUnsent(const ChatVO& chat, QJsonArray rows)
{
    for (const auto& message : chat.messages())
        if (message->id() < 0)
            rows.prepend(message->rawObject());
    return rows;
}

void announce(const LoadRef& load)
{
    load->announced = true;
    ChatManager::S_MESSAGES.invoke();
}

// The older page that is on its way would no longer join the loaded ones.
void giveUpHistory()
{
    if (std::exchange(state().history, nullptr))
        ChatManager::S_HISTORICAL_MESSAGES.invoke();
}

void show(const LoadRef& load, const QJsonArray& rows)
{
    const auto& chat = load->chat;
    const auto oldest = chat->oldestReceived();
    const bool changed = chat->setMessages(withNews(std::exchange(load->news, {}), rows));
    if (chat->oldestReceived() != oldest)
        giveUpHistory();
    ChatReading::onShown(chat);
    if (changed || !load->announced)
        announce(load);
}

// What the device holds may have been removed since.
void showPage(const LoadRef& load, const QJsonArray& rows)
{
    load->isAnswered = true;
    show(load, rows);
    if (isWanted(load))
        IncomingMessages::onPage(load->chat);
}

// The list is whole as it is, or there will be no other.
void onNoPage(const LoadRef& load)
{
    load->isAnswered = true;
    if (!load->announced)
        announce(load);
    if (isWanted(load))
        ChatReading::onShown(load->chat);
}

// Some are missing between what the user is reading and these. Of a chat that he has left they are not fetched.
bool wouldLosePlace(const LoadRef& load, const QJsonArray& rows)
{
    const bool isRead = load->keepsPlace && MobileGui::mainScreenClass() == &Screens::ChatScreen;
    return isRead && !load->chat->isJoinedBy(rows);
}

using OnRows = std::function<void(const QJsonArray&)>;

// `isAlone`: without a page of the server, so that only what hangs together may show.
void read(const LoadRef& load, bool isAlone, const OnRows& then)
{
    load->news = {};
    load->changed = false;
    load->reading = true;
    const auto onRows = [=](const SQLRespond& respond) {
        load->reading = false;
        if (!isWanted(load))
            return;
        if (load->changed)
            read(load, isAlone, then);
        else
            then(respond.data);
    };
    if (isAlone)
        SQLite::call_getRun(onRows, load->chat->uid(), pageSize);
    else
        SQLite::call_getMessages(onRows, load->chat->uid(), -1, load->length);
}

double oldestId(const QJsonArray& rows)
{
    double oldest = idOf(rows.first());
    for (const QJsonValue& row : rows)
        oldest = idOf(row) > 0 ? idOf(row) : oldest;
    return oldest;
}

// The server's pages

void askServer(const LoadRef& load, bool first);

void onBanned(const ChatVO& chat, const QJsonValue& info)
{
    const auto ban = readBanInfo(Auth::uid(), info);
    Auth::addBan(chat.uid(), ban);
    ChatManager::S_BANNED_IN_CHAT.invoke(chat.uid(), ban);
}

void onError(const LoadRef& load, const PHPRespond& respond, bool first)
{
    const QJsonValue ban = respond.data["data"]["banInfo"];
    if (respond.errorMsg.startsWith(QLatin1String(ErrorMessages::PHP_IRC_NO_ACCESS)) && ban.isObject())
        onBanned(*load->chat, ban);
    else if (!respond.isNetworkError())
        ChatManager::S_ERROR_CANT_OPEN_CHAT.invoke(respond.errorMsg);
    // It may have ended while the phone had no connection.
    if (!ban.isObject() && KnownChats::isGone(respond))
        KnownChats::endIfGone(load->chat->uid());
    load->failed = respond.isNetworkError();
    if (isWanted(load))
        load->failed ? announce(load) : onNoPage(load);
    retryIfLost(respond, [=] {
        if (isWanted(load))
            askServer(load, first);
    });
}

// Staff who identify by video hear that the user is there.
void tellStaff(const ChatVO& chat)
{
    const bool isIdentification
        = std::find(std::begin(identifications), std::end(identifications), chat.pid()) != std::end(identifications);
    if (chat.type() != ChatRoomType::COMPANY || !isIdentification || state().staffToldIn == chat.uid())
        return;
    if (WSClient::call_entryPointStart(chat.pid(), chat.uid(), ""))
        state().staffToldIn = chat.uid();
}

void goOn(const LoadRef& load, bool first)
{
    if (!isWanted(load) || !first)
        return;
    tellStaff(*load->chat);
    askServer(load, false);
}

void fillGap(const LoadRef& load, const QJsonArray& page, const QString& hash);

void store(const LoadRef& load, const QJsonArray& page, const QString& hash, bool first)
{
    SQLite::call_makeMessages({}, page);
    read(load, false, [=](const QJsonArray& rows) {
        const bool isStored = std::any_of(
            rows.begin(), rows.end(), [&](const QJsonValue& row) { return idOf(row) == idOf(page.first()); });
        const QJsonArray shown = isStored ? cutTo(page, rows, load->known) : page;
        if (wouldLosePlace(load, shown))
            return first ? goOn(load, first) : fillGap(load, page, hash);
        if (isStored) {
            state().hashes[pageName(load->chat->uid(), first)] = hash;
            SQLite::saveStartOfRun(load->chat->uid(), Convert::toInt64(oldestId(shown)));
        }
        showPage(load, shown);
        goOn(load, first);
    });
}

// More was missed than a page holds.
void fillGap(const LoadRef& load, const QJsonArray& page, const QString& hash)
{
    PHP::chat_getMessages(
        [=](const PHPRespond& respond) {
            if (!isWanted(load))
                return;
            if (respond.isNetworkError())
                return onError(load, respond, false);
            if (load->isOutdated)
                return askServer(load, false);
            QJsonArray whole = page;
            const QJsonArray older = respond.error ? QJsonArray() : pageOf(respond);
            for (const QJsonValue& message : older)
                whole.append(message);
            load->keepsPlace = !older.isEmpty() && whole.size() < mostMissed;
            load->length = int(whole.size()) + pageSize;
            store(load, whole, hash, false);
        },
        load->chat->uid(), {}, Convert::toInt64(oldestId(page)), load->chat->type());
}

void onPage(const LoadRef& load, const PHPRespond& respond, bool first)
{
    if (!isWanted(load))
        return;
    ChatManager::S_REMOTE_MESSAGES_STOP_LOADING.invoke();
    if (respond.error)
        return onError(load, respond, first);
    load->failed = false;
    if (load->isOutdated)
        return askServer(load, first);
    ChatReading::onStatistics(load->chat, Convert::toList(respond.data["stat"]));
    const QJsonArray page = pageOf(respond);
    if (!page.isEmpty() && SQLite::isReady())
        return store(load, page, Convert::asText(respond.data["hash"]), first);
    if (!page.isEmpty())
        showPage(load, withUnsent(*load->chat, page));
    else
        onNoPage(load);
    goOn(load, first);
}

void askServer(const LoadRef& load, bool first)
{
    const auto& chat = load->chat;
    if (chat->isLocal() || !NetworkManager::isConnected()) {
        if (!load->announced)
            announce(load);
        return;
    }
    load->known = ChatReading::newestIn(*chat);
    load->isOutdated = false;
    ChatManager::S_MESSAGES_LOADING_FROM_PHP.invoke();
    if (isWanted(load))
        PHP::chat_getMessages([=](const PHPRespond& respond) { onPage(load, respond, first); }, chat->uid(),
            state().hashes.value(pageName(chat->uid(), first)), 0, chat->type(), first ? firstCount : 0);
}

// Older messages

QJsonArray joining(int num, const QJsonArray& rows)
{
    QJsonArray run;
    for (const QJsonValue& row : rows) {
        if (Convert::toInt32(row["num"]) != --num)
            break;
        run.append(row);
    }
    return run;
}

void finishHistory(const LoadRef& load, const QJsonArray& older)
{
    state().history = nullptr;
    load->chat->addMessages(older);
    ChatReading::onShown(load->chat);
    ChatManager::S_HISTORICAL_MESSAGES.invoke();
}

void loadHistory(const std::shared_ptr<ChatVO>& chat);

void askServerForHistory(const LoadRef& load, qint64 before)
{
    PHP::chat_getMessages(
        [=](const PHPRespond& respond) {
            if (state().history != load)
                return;
            if (load->isOutdated)
                return loadHistory(load->chat);
            QJsonArray page = respond.error ? QJsonArray() : pageOf(respond);
            SQLite::call_makeMessages({}, page);
            while (page.size() > pageSize)
                page.removeLast();
            finishHistory(load, page);
        },
        load->chat->uid(), {}, before, load->chat->type());
}

void loadHistory(const std::shared_ptr<ChatVO>& chat)
{
    const auto oldest = chat->oldestReceived();
    const LoadRef load = state().history = std::make_shared<Load>(Load {.chat = chat});
    if (!oldest)
        return finishHistory(load, {});
    const auto before = Convert::toInt64(oldest->id());
    if (!SQLite::isReady())
        return askServerForHistory(load, before);
    SQLite::call_getMessages(
        [=, num = oldest->num()](const SQLRespond& respond) {
            if (state().history != load)
                return;
            if (load->isOutdated)
                return loadHistory(chat);
            const QJsonArray older = joining(num, respond.data);
            if (older.isEmpty())
                askServerForHistory(load, before);
            else
                finishHistory(load, older);
        },
        chat->uid(), before, pageSize);
}
}

void ChatHistory::load(const std::shared_ptr<ChatVO>& chat)
{
    const LoadRef load = state().load
        = std::make_shared<Load>(Load {.chat = chat, .keepsPlace = bool(chat->oldestReceived())});
    if (!SQLite::isReady())
        return askServer(load, true);
    read(load, true, [=](const QJsonArray& rows) {
        if (!wouldLosePlace(load, rows))
            show(load, rows);
        VideoUploader::dropGivenUp(load->chat);
        if (isWanted(load))
            askServer(load, true);
    });
}

void ChatHistory::stop()
{
    state().load = state().history = nullptr;
    state().staffToldIn.clear();
}

bool ChatHistory::isWhole(const ChatVO& chat)
{
    const LoadRef& load = state().load;
    return load && load->chat.get() == &chat && load->isAnswered && WS::connected();
}

void ChatHistory::onNews(const QString& chatUID, const QJsonObject& message)
{
    forgetHashes(chatUID);
    if (const auto& load = state().load; load && load->reading && load->chat->uid() == chatUID)
        load->news.append(message);
}

void ChatHistory::onChange(const QString& chatUID)
{
    forgetHashes(chatUID);
    for (const LoadRef& load : {state().load, state().history})
        if (load && load->chat->uid() == chatUID)
            load->changed = load->isOutdated = true;
}

bool ChatManager::areMessagesMissing()
{
    const LoadRef& load = state().load;
    return load && load->failed && load->chat->messages().empty();
}

void ChatManager::loadChatHistorycalMessages()
{
    const auto chat = getCurrentChat();
    if (chat && !state().history && !chat->isHistoryLoaded())
        loadHistory(chat);
}

void ChatManager::setFirstMsgsCount(double count)
{
    if (count >= 1)
        firstCount = Convert::toInt(count);
}

int ChatManager::getFirstMsgsCount() { return firstCount; }
