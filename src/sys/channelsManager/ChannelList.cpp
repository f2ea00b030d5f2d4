/*
 * Holds the channels known to the signed-in user, merges stored records and the server's answers
 * into them, and tells the screens through S_CHANNELS. An answer reaches build(), which updates
 * the synced chats, saves them when they came from the server, and then signals. Notices of new
 * and closed channels are gathered by uid and settled by fetching the chat or loading the list.
 * The group that carries those notices is joined only while the channels' tab or the chat screen
 * listens, and again after each connection.
 */
#include "sys/channelsManager/ChannelList.h"

#include "langs/Lang.h"
#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/SyncedChats.h"
#include "sys/php/PHP.h"
#include "sys/store/GatheredNews.h"
#include "sys/store/PublishedList.h"
#include "sys/store/Store.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"

#include <QJsonArray>

#include <algorithm>

namespace {
using Channel = ChannelsManager::Channel;
using Channels = ChannelsManager::Channels;

constexpr qint64 freshness = 15'000; // milliseconds
constexpr const char* group = "public";

struct ChannelsState final : PublishedList {
    ChannelsState()
        : PublishedList(Store::VAR_CHANNELS, Store::VAR_CHANNELS_HASH)
    {
    }
    void ask(const PHP::Reply& reply, const QString& hash) override;
    QJsonValue listIn(const QJsonValue& data) const override { return data["channels"]; }
    void build(const QJsonValue& list, bool isStored) override;
    void onEnd(End end) override;
    bool hasNews() const override;
    void takeStored(const QJsonArray& records);
    void save() const;

    SyncedChats channels {};
    SinceAsked since {}; // the server, or the device in the beginning
    // Made by the first getAllChannels() and reused, so the row stays one object between calls. It
    // is not in channels, so save() doesn't write it.
    Channel addRow {};
    // When the last load ended without failure. Empty until then, which getChannels() takes as not
    // recent.
    std::optional<qint64> loaded {};
    // Who wants to hear of new and closed channels
    bool tabListens = false;
    bool chatListens = false;
    // What the last successful request asked for on this connection, so that joinOrLeave() doesn't
    // repeat it.
    bool isInGroup = false;
};

constinit OfSession<ChannelsState> state;

// Channels about a question share the synced chats with the others, but stay out of the stored
// list and out of getAllChannels().
bool isAboutQuestion(const ChatVO& channel) { return !channel.questionID().isEmpty(); }

void ChannelsState::ask(const PHP::Reply& reply, const QString& hash)
{
    // The mark is renewed before the request leaves, so the answer is weighed against what changed
    // after this moment.
    since = SinceAsked();
    PHP::channelGet(reply, hash);
}

bool ChannelsState::hasNews() const
{
    const Channels known = channels.all();
    return std::ranges::any_of(known, [this](const Channel& each) { return since.hasNews(each->uid()); });
}

void ChannelsState::build(const QJsonValue& list, bool isStored)
{
    const QJsonArray records = Convert::toList(list);
    // Stored records are only restored: no channel ends because it is missing there, and nothing
    // is written back.
    if (isStored) {
        takeStored(records);
    } else {
        for (const QJsonValue& record : records)
            channels.take(record.toObject(), since);
        // A list that is not sound may still add channels, but it must not end those that are
        // missing from it.
        if (isSound(list))
            channels.endMissing(records, since, &isAboutQuestion);
        save();
    }
    ChannelsManager::S_CHANNELS.invoke();
}

void ChannelsState::takeStored(const QJsonArray& records)
{
    for (const QJsonValue& record : records)
        channels.restore(record.toObject(), since);
}

void ChannelsState::onEnd(End end)
{
    // After a failure the old time stays, so a failed attempt doesn't hold back the next one.
    if (end != End::Failed)
        loaded = Clock::now();
}

// With the channels that the server's last list did not know yet.
void ChannelsState::save() const
{
    QJsonArray data;
    for (const Channel& channel : channels.all())
        if (!isAboutQuestion(*channel))
            data.append(channel->getRawData());
    keep(data);
}

// --- News of others ---

void joinOrLeave()
{
    // The two listeners share one membership. When the chat screen starts to listen while the tab
    // does, wanted stays true and nothing is sent; when one of them stops, the other keeps the
    // group. The flag follows only a call that succeeded, so a later call can try again.
    const bool wanted = state().tabListens || state().chatListens;
    if (wanted != state().isInGroup && WS::connected()
        && WSClient::call_blackHoleToGroup(group, wanted ? "subscribe" : "unsubscribe"))
        state().isInGroup = wanted;
}

void onConnected()
{
    // Membership is taken to end with the old connection. Without this reset joinOrLeave() would
    // see no difference and send nothing.
    state().isInGroup = false;
    joinOrLeave();
}

void fetch(const QString& uid)
{
    // Decided by what is known now, not when the notice came: a known channel may have been
    // closed, an unknown one may be new. The answer for an unknown uid is taken only when it is a
    // channel.
    if (ChannelsManager::getChannel(uid))
        return KnownChats::endIfGone(uid);
    KnownChats::ask(uid, [](const PHPRespond& respond, const SinceAsked& since) {
        if (respond.data["type"].toString() == ChatRoomType::CHANNEL)
            KnownChats::take(respond, since);
    });
}

struct ChannelNews {
    std::shared_ptr<GatheredNews> gathered = make<GatheredNews>(GatheredNews::List {
        .fetch = &fetch, .load = [] { state().load(); }, .isLoading = [] { return state().isLoading(); }});
};

constinit OfSession<ChannelNews> news;

// A notice comes back to the phone that sent it, and finds its channel there, or gone. The user's other phones need it.

void onNew(const QJsonObject& notice)
{
    const QString uid = Convert::toText(notice["cuid"]);
    if (!ChannelsManager::getChannel(uid))
        news().gathered->add(uid);
}

void onClosed(const QJsonObject& notice)
{
    const QString uid = Convert::toText(notice["cuid"]);
    if (ChannelsManager::getChannel(uid))
        news().gathered->add(uid);
}
}

void ChannelList::init()
{
    WS::S_CONNECTED.add(&onConnected);
    WSClient::S_CHANNEL_NEW.add(&onNew);
    WSClient::S_CHANNEL_CLOSED.add(&onClosed);
}

bool ChannelList::remove(const QString& uid)
{
    if (!state().channels.remove(uid))
        return false;
    // While no list is held, saving would replace the stored list with the few channels known so
    // far.
    if (state().isHeld())
        state().save();
    ChannelsManager::S_CHANNELS.invoke();
    return true;
}

void ChannelList::restore(const Answer<>& then)
{
    if (state().isHeld())
        return then();
    Store::load(Store::VAR_CHANNELS, inThisSession([then](const QJsonValue& stored) {
        // The server's list may have come while the store was being read; older records are then
        // left aside, but then() runs all the same. This way goes past build(), so S_CHANNELS is
        // not invoked.
        if (!state().isHeld())
            state().takeStored(Convert::toList(stored));
        then();
    }));
}

bool ChannelList::isFresh() { return state().isFresh(); }

void ChannelsManager::getChannels()
{
    if (state().isHeld())
        S_CHANNELS.invoke();
    // A fresh list loaded 10 seconds ago is not asked for again, one loaded 20 seconds ago is. A
    // list that is not fresh is asked for whatever its age.
    const bool isRecent = state().loaded && Clock::now() - *state().loaded < freshness;
    if (!isRecent || !state().isFresh())
        state().load();
}

Channels ChannelsManager::getAllChannels()
{
    Channel& addRow = state().addRow;
    if (!addRow)
        addRow = make<ChatVO>(QJsonObject {{"type", ChatRoomType::CHANNEL}, {"ownerID", Auth::uid()}});
    // Set with each call, so the reused row follows a change of language.
    addRow->setTitle(Lang::addNewChannel);

    Channels rows {addRow};
    const Channels all = state().channels.all();
    std::copy_if(all.begin(), all.end(), std::back_inserter(rows),
        [](const Channel& channel) { return !isAboutQuestion(*channel); });
    // Sorting begins behind the row that adds a channel, which therefore stays first. Pairs
    // compare the subscription before the time: a subscribed channel with time 10 stands above an
    // unsubscribed one with time 50. Equal ones keep their order.
    std::stable_sort(rows.begin() + 1, rows.end(), [](const Channel& one, const Channel& other) {
        const auto rank = [](const Channel& channel) {
            return std::pair {channel->channelData && channel->channelData->subscribed, channel->getTime()};
        };
        return rank(one) > rank(other);
    });
    return rows;
}

bool ChannelsManager::isListHeld() { return state().isHeld(); }

// Also those of public questions, which may be listed with the answers alone.
Channel ChannelsManager::getChannel(const QString& uid)
{
    const Channel known = KnownChats::find(uid);
    return known && known->type() == ChatRoomType::CHANNEL ? known : nullptr;
}

void ChannelsManager::addNewChannel(const Channel& channel)
{
    if (!channel || channel->uid().isEmpty())
        return;
    // S_CHANNELS follows even when add() returns false; only the saving depends on it.
    if (state().channels.add(channel) && state().isHeld())
        state().save();
    S_CHANNELS.invoke();
}

void ChannelsManager::listenChannelsChanges()
{
    state().tabListens = true;
    joinOrLeave();
}

void ChannelsManager::stopListenChannelsChanges()
{
    state().tabListens = false;
    joinOrLeave();
}

void ChannelsManager::setInOut(bool in)
{
    state().chatListens = in;
    joinOrLeave();
}
