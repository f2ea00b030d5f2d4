#include "sys/channelsManager/BotManager.h"

#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/php/PHP.h"
#include "sys/store/PublishedList.h"
#include "utils/ArrayUtils.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"

#include <QJsonArray>
#include <QSet>

namespace {
using Bots = BotManager::Bots;

constexpr PublishedList storedBots {Store::VAR_BOTS, Store::VAR_BOTS_HASH};

struct State {
    std::shared_ptr<Bots> bots {};
    bool isLoading = false;
};

State& state()
{
    static auto* state = new State;
    return *state;
}

void take(const QJsonArray& list)
{
    QList<std::shared_ptr<ChatUserVO>> bots;
    QSet<QString> known;
    for (const QJsonValue& record : list) {
        const QString uid = Convert::toText(record["uid"]);
        if (uid.isEmpty() || known.contains(uid))
            continue;
        known.insert(uid);
        bots += make<ChatUserVO>(record.toObject());
    }
    bots = ArrayUtils::sortArray(bots, &ChatUserVO::name);
    state().bots = std::make_shared<Bots>(bots.begin(), bots.end());
}

void askServer(const QString& hash)
{
    PHP::bots_get(inThisSession([](const PHPRespond& respond) {
        state().isLoading = false;
        if (!respond.error && respond.data["bots"].isArray()) {
            const QJsonArray bots = respond.data["bots"].toArray();
            take(bots);
            storedBots.save(bots, PublishedList::isSound(bots) ? Convert::toText(respond.data["hash"]) : QString());
        }
        BotManager::S_BOTS.invoke(state().bots);
    }),
        hash);
}

void endSession()
{
    const State ended = std::exchange(state(), State {});
    if (ended.bots)
        for (const auto& bot : *ended.bots)
            bot->dispose();
}
}

void BotManager::getAllBots()
{
    Auth::S_NEED_AUTHORIZATION.add(&endSession);
    if (state().bots && !state().isLoading)
        return S_BOTS.invoke(state().bots);
    if (std::exchange(state().isLoading, true))
        return;
    storedBots.load([](const QJsonValue& stored, const QString& hash) {
        if (!stored.isArray())
            return askServer({});
        take(stored.toArray());
        S_BOTS.invoke(state().bots);
        askServer(hash);
    });
}

void BotManager::addBotToChannel(const QString& channelUID, const QString& botUID, const QString& requestId)
{
    if (channelUID.isEmpty() || botUID.isEmpty())
        return;
    PHP::addBotToChannel(
        channelUID, botUID,
        [=](const PHPRespond& respond) {
            if (respond.error)
                return S_BOT_ADDED_TO_CHAT.invoke({.requestId = requestId});
            if (const auto channel = ChannelsManager::getChannel(channelUID))
                channel->addUser(make<ChatUserVO>(QJsonObject {{"uid", botUID}}));
            S_BOT_ADDED_TO_CHAT.invoke({.success = true, .requestId = requestId, .botUID = botUID});
        },
        requestId);
}

void BotManager::removeBotFromChannel(const QString& channelUID, const QString& botUID)
{
    PHP::removeBotFromChannel(channelUID, botUID, {});
}
