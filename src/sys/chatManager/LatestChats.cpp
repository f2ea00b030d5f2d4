#include "sys/chatManager/LatestChats.h"

#include "platform/Application.h"
#include "platform/Delayed.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/SyncedChats.h"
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
#include "vo/ChatVO.h"

namespace {
using Chat = ChatManager::Chat;
using Chats = ChatManager::Chats;

constexpr int formVersion = 2;
constexpr int wholePage = 50;
constexpr int usualFirstCount = 10;
constexpr double secondsBeforeSaving = 1;
const QString notListed = QStringLiteral("que,public");

struct State {
    SyncedChats chats {};
    bool isHeld = false; // a whole list, stored or from the server; until then some chats may have come alone
    bool wanted = false; // somebody has asked for the list in this session
    bool loading = false;
    bool stale = true; // no server list since the last connection
    bool responded = false;
    bool announced = false;
    QString serverHash {}; // of the last whole page
    QString storedHash {};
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
    if (!state().isHeld)
        return;
    QJsonArray data;
    for (const Chat& chat : state().chats.all())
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

void endMissing(const QJsonArray& page, const SinceAsked& since)
{
    const qint64 end = page.size() >= wholePage ? KnownChats::timeOf(page.last()) : 0;
    state().chats.endMissing(page, since, [end](const ChatVO& chat) { return chat.isLocal() || chat.getTime() < end; });
}

void take(const QJsonObject& record, const SinceAsked& since)
{
    const QString type = Convert::toText(record["type"]);
    if (type == ChatRoomType::QUESTION || type == ChatRoomType::CHANNEL)
        KnownChats::take(record, since);
    else
        state().chats.take(record, since);
}

void merge(const QJsonValue& data, const SinceAsked& since, bool isWhole)
{
    state().isHeld = true;
    // Without a list: nothing has changed.
    if (!data["latest"].isArray())
        return;
    const QJsonArray page = data["latest"].toArray();
    for (const QJsonValue& record : page)
        take(record.toObject(), since);
    if (isWhole && PublishedList::isSound(page)) {
        endMissing(page, since);
        state().serverHash = Convert::asText(data["hash"]);
    }
    state().chats.sort();
    LatestChats::save();
}

void onWholePage(const PHPRespond& respond, const SinceAsked& since)
{
    if (!respond.error) {
        merge(respond.data, since, true);
        state().responded = true;
    }
    end(respond.error);
}

void askForWholePage()
{
    state().stale = false;
    ChatManager::S_SERVER_DATA_LOAD_START.invoke();
    PHP::chat_getLatest(
        inThisSession([since = SinceAsked()](const PHPRespond& respond) { onWholePage(respond, since); }),
        state().serverHash, notListed);
}

void onFirstPage(const PHPRespond& respond, const SinceAsked& since)
{
    if (respond.error)
        return end(true);
    merge(respond.data, since, false);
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
    ChatManager::S_SERVER_DATA_LOAD_START.invoke();
    PHP::chat_getLatest(
        inThisSession([since = SinceAsked()](const PHPRespond& respond) { onFirstPage(respond, since); }), {},
        notListed, firstCount);
}

void onStored(const QJsonValue& stored, const SinceAsked& since)
{
    const QJsonArray data = stored["data"].toArray();
    const QString hash = stored["hash"].toString();
    const bool isWhole
        = stored["ver"].toInt() == formVersion && stored["data"].isArray() && hash == Digest::md5(Json::write(data));
    if (isWhole) {
        state().storedHash = hash;
        for (const QJsonValue& record : data)
            state().chats.restore(record.toObject(), since);
    }
    if (isWhole || !state().chats.isEmpty()) {
        state().isHeld = true;
        state().chats.sort();
        announce();
    }
    if (state().loading)
        askServer();
}

void load()
{
    state().loading = true;
    if (state().isHeld)
        askServer();
    else
        Store::load(QLatin1String(Store::VAR_CHATS),
            inThisSession([since = SinceAsked()](const QJsonValue& stored) { onStored(stored, since); }));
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
    state() = {};
}

Chat LatestChats::find(const QString& uid) { return state().chats.find(uid); }

void LatestChats::add(const Chat& chat)
{
    save();
    if (!state().chats.add(chat))
        return;
    if (!state().isHeld) {
        // A chat made here must be stored with the others, not in their place.
        if (chat->isLocal() && !state().loading)
            load();
        return;
    }
    state().chats.sort();
    announce();
}

bool LatestChats::remove(const QString& uid)
{
    if (!state().chats.remove(uid))
        return false;
    save();
    announce();
    return true;
}

void LatestChats::rename(const QString& uid, const QString& newUID)
{
    state().chats.rename(uid, newUID);
    state().chats.sort();
    save();
}

void LatestChats::moveUp(const Chat& chat, const QDateTime& before)
{
    save();
    if (!state().isHeld || !find(chat->uid()))
        return add(chat);
    if (!state().chats.toFront(chat->uid()))
        return;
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

void ChatManager::getChats()
{
    state().wanted = true;
    if (state().isHeld)
        announce();
    if ((!state().isHeld || state().stale) && !state().loading)
        load();
}

Chats ChatManager::allChats() { return state().isHeld ? state().chats.all() : Chats(); }

bool ChatManager::isListHeld() { return state().isHeld; }

bool ChatManager::latestsResponded() { return state().responded; }

void ChatManager::setFirstChatsCount(double count)
{
    if (count >= 1)
        firstCount = Convert::toInt(count);
}
