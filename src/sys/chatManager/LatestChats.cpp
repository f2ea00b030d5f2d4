#include "sys/chatManager/LatestChats.h"

#include "platform/Application.h"
#include "platform/Background.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/SyncedChats.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/php/PHP.h"
#include "sys/store/FreshRequest.h"
#include "sys/store/PublishedList.h"
#include "sys/store/Store.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "utils/Convert.h"
#include "utils/Digest.h"
#include "utils/FrameWork.h"
#include "utils/GlobalDate.h"
#include "utils/Json.h"
#include "vo/ChatVO.h"

#include <algorithm>

namespace {
using Chat = ChatManager::Chat;
using Chats = ChatManager::Chats;

constexpr int formVersion = 2;
constexpr int usualFirstCount = 10;
constexpr double secondsBeforeSaving = 1;
constexpr std::size_t recordsInAFrame = 8;
const QString notListed = QStringLiteral("que,public");

void load(const FreshRequest::Answered& answered);

struct State {
    SyncedChats chats {};
    FreshRequest request {&load};
    bool isHeld = false; // a whole list, stored or from the server; until then some chats may have come alone
    bool responded = false;
    bool announced = false;
    QString serverHash {}; // of the last whole page
    SinceAsked since {}; // the last question
    QString storedHash {};
    int savings = 0; // begun; a later one holds all that an earlier one does
};
int firstCount = usualFirstCount;

constinit OfSession<State> state;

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

QString hashOf(const QJsonArray& data) { return Digest::md5(Json::write(data)); }

void store(const QJsonArray& data, const QString& hash)
{
    if (hash == state().storedHash)
        return;
    state().storedHash = hash;
    Store::save(QLatin1String(Store::VAR_CHATS), QJsonObject {{"hash", hash}, {"data", data}, {"ver", formVersion}});
}

void storeBeside(const QJsonArray& data, int saving)
{
    const auto onHash = [=](const QString& hash) {
        if (saving == state().savings)
            store(data, hash);
    };
    Background::run(
        QLatin1String(Store::VAR_CHATS), [data] { return hashOf(data); }, inThisSession(onHash));
}

// A long list would hold up the frame after each message. What changes meanwhile is saved once more.
void saveBeside()
{
    if (!state().isHeld)
        return;
    const auto data = std::make_shared<QJsonArray>();
    const auto addSome = [data, chats = state().chats.all(), next = std::size_t()]() mutable {
        for (const std::size_t end = std::min(next + recordsInAFrame, chats.size()); next < end; ++next)
            if (!chats[next]->isDisposed()) // it has ended since the first slice
                data->append(storedForm(*chats[next]));
        return next < chats.size();
    };
    FrameWork::run(addSome, inThisSession([data, saving = ++state().savings] { storeBeside(*data, saving); }));
}

// The phone may end the app now.
void saveNow()
{
    Delayed::cancel(&saveBeside);
    if (!state().isHeld)
        return;
    ++state().savings;
    QJsonArray data;
    for (const Chat& chat : state().chats.all())
        data.append(storedForm(*chat));
    store(data, hashOf(data));
}

// Loading

void endMissing(const QJsonArray& page, const SinceAsked& since)
{
    state().chats.endMissing(
        page, since, [&](const ChatVO& chat) { return chat.isLocal() || SyncedChats::isBeyond(page, chat); });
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
    if (!Convert::isList(data["latest"]))
        return;
    const QJsonArray page = Convert::toList(data["latest"]);
    for (const QJsonValue& record : page)
        take(record.toObject(), since);
    if (isWhole && PublishedList::isSound(page)) {
        endMissing(page, since);
        state().serverHash = Convert::asText(data["hash"]);
    }
    state().chats.sort();
    LatestChats::save();
}

void askServer(const FreshRequest::Answered& answered);

void onPage(const PHPRespond& respond, bool isWhole, const SinceAsked& since, const FreshRequest::Answered& answered)
{
    if (!answered)
        return;
    if (!respond.error) {
        merge(respond.data, since, isWhole);
        state().responded = true;
    }
    if (isWhole || respond.error)
        answered(FreshRequest::endOf(respond));
    ChatManager::S_SERVER_DATA_LOAD_END.invoke();
    announce();
    // After the short page, which comes soon.
    if (answered)
        askServer(answered);
}

void askServer(const FreshRequest::Answered& answered)
{
    if (!NetworkManager::isConnected()) {
        answered(FreshRequest::End::Lost);
        if (!state().announced)
            announce();
        return;
    }
    ChatManager::S_SERVER_DATA_LOAD_START.invoke();
    const bool isWhole = state().responded;
    if (state().since.hasNews())
        state().serverHash = QString();
    const SinceAsked since = state().since = {};
    const auto onReply = [=](const PHPRespond& respond) { onPage(respond, isWhole, since, answered); };
    PHP::chat_getLatest(onReply, state().serverHash, notListed, isWhole ? 0 : firstCount);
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
}

void load(const FreshRequest::Answered& answered)
{
    LatestChats::whenRestored([=] {
        if (answered)
            askServer(answered);
    });
}

// A list that somebody has seen in this session is kept equal to the server's.
void onConnected()
{
    if (state().announced)
        state().request.want();
}

// On his other phone the user may have read what counts as unread here.
void onActivate()
{
    if (state().announced && WS::connected())
        state().request.renew();
}

void onNames()
{
    if (state().chats.updateTitles())
        announce();
}
}

void LatestChats::init()
{
    Auth::AUTH_DATA_UPDATED.add(&onNames);
    UsersManager::S_USERS_FULL_DATA.add(&onNames);
    WS::S_CONNECTED.add(&onConnected);
    GlobalDate::S_NEW_DATE.add(&announce);
    Application::onActivate().add(&onActivate);
    Application::onDeactivate().add(&saveNow);
}

void LatestChats::whenRestored(const Answer<>& then)
{
    if (state().isHeld)
        return then();
    Store::load(QLatin1String(Store::VAR_CHATS), inThisSession([=, since = SinceAsked()](const QJsonValue& stored) {
        if (!state().isHeld)
            onStored(stored, since);
        then();
    }));
}

void LatestChats::renew()
{
    state().request.expire();
    state().request.renew();
}

bool LatestChats::isFresh() { return state().request.isFresh(); }

Chat LatestChats::find(const QString& uid) { return state().chats.find(uid); }

void LatestChats::add(const Chat& chat)
{
    save();
    if (!state().chats.add(chat))
        return;
    if (!state().isHeld) {
        // A chat made here must be stored with the others, not in their place.
        if (chat->isLocal())
            state().request.want();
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
    save();
}

void LatestChats::moveUp(const Chat& chat, const QDateTime& before)
{
    save();
    if (!state().isHeld || !find(chat->uid()))
        return add(chat);
    if (!state().chats.moveUp(chat->uid()))
        return;
    if (chat->getDate() == before)
        ChatManager::S_LATEST_REPOSITION.invoke();
    else
        ChatManager::S_LATEST_OVERRIDE.invoke();
}

void LatestChats::place(const Chat& chat)
{
    save();
    if (!find(chat->uid()))
        return;
    state().chats.sort();
    announce();
}

void LatestChats::save()
{
    Delayed::cancel(&saveBeside);
    Delayed::seconds(secondsBeforeSaving, &saveBeside);
}

void LatestChats::onChanged(const ChatVO& chat)
{
    SinceAsked::onChanged(chat.uid());
    save();
}

void ChatManager::getChats()
{
    if (state().isHeld)
        announce();
    state().request.want();
}

Chats ChatManager::allChats() { return state().isHeld ? state().chats.all() : Chats(); }

bool ChatManager::isListHeld() { return state().isHeld; }

bool ChatManager::latestsResponded() { return state().responded; }

void ChatManager::setFirstChatsCount(double count)
{
    if (count >= 1)
        firstCount = Convert::toInt(count);
}

int ChatManager::getFirstChatsCount() { return firstCount; }
