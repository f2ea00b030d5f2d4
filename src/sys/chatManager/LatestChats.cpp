#include "sys/chatManager/LatestChats.h"

#include "platform/Application.h"
#include "platform/Delayed.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/php/PHP.h"
#include "sys/store/PublishedList.h"
#include "sys/store/Store.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "utils/Convert.h"
#include "utils/Digest.h"
#include "utils/GlobalDate.h"
#include "utils/Json.h"
#include "utils/findFirst.h"
#include "vo/ChatVO.h"

#include <QSet>

#include <algorithm>
#include <optional>

namespace {
using Chat = ChatManager::Chat;
using Chats = ChatManager::Chats;

constexpr int formVersion = 2;
constexpr int wholePage = 50;
constexpr int usualFirstCount = 10;
constexpr double secondsBeforeSaving = 1;
const QString notListed = QStringLiteral("que,public");

struct State {
    std::optional<Chats> list {};
    Chats early {}; // came before the list
    bool wanted = false; // somebody has asked for the list in this session
    bool loading = false;
    bool stale = true; // no server list since the last connection
    bool responded = false;
    bool announced = false;
    QString serverHash {}; // of the last whole page
    QString storedHash {};
    // Since the server was last asked
    QSet<QString> news {};
    QSet<QString> removed {};
};
int firstCount = usualFirstCount;

State& state()
{
    static auto* state = new State;
    return *state;
}

void announce()
{
    state().announced = true;
    ChatManager::S_LATEST.invoke();
}

void sort()
{
    if (state().list)
        std::stable_sort(state().list->begin(), state().list->end(),
            [](const Chat& one, const Chat& other) { return one->getTime() > other->getTime(); });
}

// Saving

QJsonObject storedForm(const ChatVO& chat)
{
    QJsonObject form = chat.getRawData();
    if (chat.pid() >= 0)
        form["pointID"] = chat.pid();
    return form;
}

void saveNow()
{
    Delayed::cancel(&saveNow);
    if (!state().list)
        return;
    QJsonArray data;
    for (const Chat& chat : *state().list)
        data.append(storedForm(*chat));
    const QString hash = Digest::md5(Json::write(data));
    if (hash == state().storedHash)
        return;
    state().storedHash = hash;
    Store::save(QLatin1String(Store::VAR_CHATS), QJsonObject {{"hash", hash}, {"data", data}, {"ver", formVersion}});
}

// Loading

void askServer();

void end(bool failed)
{
    state().loading = false;
    if (failed)
        state().stale = true;
    ChatManager::S_SERVER_DATA_LOAD_END.invoke();
    announce();
    // The connection was made anew while the answer was on its way.
    if (!failed && state().stale && !state().loading) {
        state().loading = true;
        askServer();
    }
}

void removeMissing(const QJsonArray& page)
{
    QSet<QString> uids;
    for (const QJsonValue& record : page)
        uids.insert(Convert::toText(record["uid"]));
    const Chat last = page.isEmpty() ? nullptr : LatestChats::find(Convert::toText(page.last()["uid"]));
    const qint64 end = page.size() >= wholePage && last ? last->getTime() : 0;
    const Chats all = *state().list;
    for (const Chat& chat : all) {
        const bool isBeyondThePage = chat->getTime() < end;
        if (uids.contains(chat->uid()) || chat->isLocal() || isBeyondThePage || chat == OpenChat::chat()
            || state().news.contains(chat->uid()))
            continue;
        std::erase(*state().list, chat);
        chat->dispose();
    }
}

void take(const QJsonObject& record)
{
    const QString type = Convert::toText(record["type"]);
    const QString uid = Convert::toText(record["uid"]);
    if (uid.isEmpty() || state().removed.contains(uid))
        return;
    if (type == ChatRoomType::QUESTION || type == ChatRoomType::CHANNEL) {
        KnownChats::take(record);
        return;
    }
    Chat chat = KnownChats::find(uid);
    if (chat)
        KnownChats::refill(chat, record);
    else
        chat = make<ChatVO>(record);
    if (!LatestChats::find(uid))
        state().list->push_back(chat);
}

void makeList()
{
    if (!state().list)
        state().list.emplace();
    for (const Chat& chat : std::exchange(state().early, {}))
        if (std::find(state().list->begin(), state().list->end(), chat) == state().list->end())
            state().list->push_back(chat);
}

void merge(const QJsonValue& data, bool isWhole)
{
    makeList();
    // Without a list: nothing has changed.
    if (!data["latest"].isArray())
        return;
    const QJsonArray page = data["latest"].toArray();
    for (const QJsonValue& record : page)
        take(record.toObject());
    if (isWhole && PublishedList::isSound(page)) {
        removeMissing(page);
        state().serverHash = Convert::asText(data["hash"]);
    }
    sort();
    LatestChats::save();
}

void onWholePage(const PHPRespond& respond)
{
    if (!respond.error) {
        merge(respond.data, true);
        state().responded = true;
    }
    end(respond.error);
}

void askForWholePage()
{
    state().stale = false;
    state().news.clear();
    state().removed.clear();
    ChatManager::S_SERVER_DATA_LOAD_START.invoke();
    PHP::chat_getLatest(inThisSession(&onWholePage), state().serverHash, notListed);
}

void onFirstPage(const PHPRespond& respond)
{
    if (respond.error)
        return end(true);
    merge(respond.data, false);
    state().responded = true;
    ChatManager::S_SERVER_DATA_LOAD_END.invoke();
    announce();
    if (state().loading)
        askForWholePage();
}

void askServer()
{
    if (!NetworkManager::isConnected()) {
        state().loading = false;
        if (!state().announced)
            announce();
        return;
    }
    if (state().responded)
        return askForWholePage();
    state().news.clear();
    state().removed.clear();
    ChatManager::S_SERVER_DATA_LOAD_START.invoke();
    PHP::chat_getLatest(inThisSession(&onFirstPage), {}, notListed, firstCount);
}

void onStored(const QJsonValue& stored)
{
    const QJsonArray data = stored["data"].toArray();
    const QString hash = stored["hash"].toString();
    const bool isWhole
        = stored["ver"].toInt() == formVersion && stored["data"].isArray() && hash == Digest::md5(Json::write(data));
    if (isWhole || !state().early.empty())
        makeList();
    if (isWhole) {
        state().storedHash = hash;
        for (const QJsonValue& record : data) {
            const QString uid = Convert::toText(record["uid"]);
            if (uid.isEmpty() || LatestChats::find(uid))
                continue;
            const Chat known = KnownChats::find(uid);
            state().list->push_back(known ? known : make<ChatVO>(record.toObject()));
        }
    }
    if (state().list) {
        sort();
        announce();
    }
    if (state().loading)
        askServer();
}

void load()
{
    state().loading = true;
    if (state().list)
        askServer();
    else
        Store::load(QLatin1String(Store::VAR_CHATS),
            inThisSession([](const QJsonValue& stored, bool, const QString&) { onStored(stored); }));
}

// Whoever subscribes later hears of the connection first, so a screen may have asked for a list that still
// seemed fresh.
void onConnected()
{
    state().stale = true;
    if (state().wanted && !state().loading)
        load();
}
}

void LatestChats::init()
{
    WS::S_CONNECTED.add(&onConnected);
    GlobalDate::S_NEW_DATE.add(&announce);
    Application::onDeactivate().add(&saveNow);
}

void LatestChats::clear()
{
    Delayed::cancel(&saveNow);
    const State ended = std::exchange(state(), State());
    for (const Chats& chats : {ended.list.value_or(Chats()), ended.early})
        for (const Chat& chat : chats)
            chat->dispose();
}

Chat LatestChats::find(const QString& uid) { return findByUid(state().list ? *state().list : state().early, uid); }

void LatestChats::add(const Chat& chat)
{
    state().removed.remove(chat->uid());
    save();
    if (find(chat->uid()) == chat)
        return;
    if (!state().list) {
        state().early.push_back(chat);
        // A chat made here must be stored with the others, not in their place.
        if (chat->isLocal() && !state().loading)
            load();
        return;
    }
    state().list->push_back(chat);
    sort();
    announce();
}

bool LatestChats::remove(const QString& uid)
{
    const Chat chat = find(uid);
    if (!chat)
        return false;
    state().removed.insert(uid);
    std::erase(state().list ? *state().list : state().early, chat);
    save();
    announce();
    return true;
}

void LatestChats::moveUp(const Chat& chat, const QDateTime& before)
{
    state().news.insert(chat->uid());
    save();
    if (!state().list || !find(chat->uid()))
        return add(chat);
    Chats& list = *state().list;
    const auto place = std::find(list.begin(), list.end(), chat);
    if (place == list.begin())
        return;
    std::rotate(list.begin(), place, place + 1);
    if (chat->getDate() == before)
        ChatManager::S_LATEST_REPOSITION.invoke();
    else
        ChatManager::S_LATEST_OVERRIDE.invoke();
}

void LatestChats::save()
{
    Delayed::cancel(&saveNow);
    Delayed::seconds(secondsBeforeSaving, &saveNow);
}

bool LatestChats::hasNews(const QString& uid) { return state().news.contains(uid); }

void ChatManager::getChats()
{
    state().wanted = true;
    if (state().list)
        announce();
    if ((!state().list || state().stale) && !state().loading)
        load();
}

const Chats* ChatManager::allChats() { return state().list ? &*state().list : nullptr; }

bool ChatManager::latestsResponded() { return state().responded; }

void ChatManager::setFirstChatsCount(double count)
{
    if (count >= 1)
        firstCount = Convert::toInt(count);
}

int ChatManager::getFirstChatsCount() { return firstCount; }
