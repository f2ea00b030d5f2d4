/*
 * Loads the user's bots as a published list and changes which bots belong to a channel. The list
 * comes from the store or the server, is rebuilt whole by build() and goes out with S_BOTS. Adding
 * a bot waits for the server, while removing one shows at once and is undone on an error.
 */
#include "sys/channelsManager/BotManager.h"

#include "sys/auth/OfSession.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatUsersCollection.h"
#include "sys/errors/ErrorMessages.h"
#include "sys/php/PHP.h"
#include "sys/store/PublishedList.h"
#include "sys/store/Store.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/ChannelUpdate.h"
#include "utils/ArrayUtils.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"

#include <QJsonArray>
#include <QSet>

namespace {
using Bots = BotManager::Bots;

struct BotsState final : PublishedList {
    BotsState()
        : PublishedList(Store::VAR_BOTS, Store::VAR_BOTS_HASH)
    {
    }
    void ask(const PHP::Reply& reply, const QString& hash) override { PHP::bots_get(reply, hash); }
    QJsonValue listIn(const QJsonValue& data) const override { return data["bots"]; }
    void build(const QJsonValue& list, bool isStored) override;
    // However the load ends, S_BOTS is raised. bots is null until a first list has been built, so
    // a listener may get null.
    void onEnd(End) override { BotManager::S_BOTS.invoke(bots); }

    std::shared_ptr<Bots> bots {};
};

constinit OfSession<BotsState> state;

void BotsState::build(const QJsonValue& list, bool isStored)
{
    QList<std::shared_ptr<ChatUserVO>> sorted;
    QSet<QString> known;
    const QJsonArray records = Convert::toList(list);
    for (const QJsonValue& record : records) {
        const QString uid = Convert::toText(record["uid"]);
        // A record without a uid is left out, and of several with the same uid the first one
        // counts.
        if (uid.isEmpty() || known.contains(uid))
            continue;
        known.insert(uid);
        sorted += make<ChatUserVO>(record.toObject());
    }
    sorted = ArrayUtils::sortArray(sorted, &ChatUserVO::name);
    // A new vector each time, so a list already handed out does not change under its holder.
    bots = std::make_shared<Bots>(sorted.begin(), sorted.end());
    // The stored list is shown without waiting for the server. A list from the server is left to
    // onEnd(), or it would be announced twice.
    if (isStored)
        BotManager::S_BOTS.invoke(bots);
}
}

void BotManager::getAllBots()
{
    // A list once built is given out again without a new request, unless a load is running.
    if (state().bots && !state().isLoading())
        S_BOTS.invoke(state().bots);
    else
        state().load();
}

void BotManager::addBotToChannel(const QString& channelUID, const QString& botUID, const QString& requestId)
{
    if (channelUID.isEmpty() || botUID.isEmpty())
        return;
    PHP::addBotToChannel(
        channelUID, botUID,
        [=](const PHPRespond& respond) {
            // The requestId goes back on failure as well, so that the one who asked can tell his
            // answer from others.
            if (respond.error)
                return S_BOT_ADDED_TO_CHAT.invoke({.requestId = requestId});
            // Looked up when the reply comes, for the chat may have gone meanwhile. The signal is
            // raised even then, because the server has added the bot.
            if (const auto channel = ChatManager::getChatByUID(channelUID))
                channel->addUser(make<ChatUserVO>(QJsonObject {{"uid", botUID}}));
            S_BOT_ADDED_TO_CHAT.invoke({.success = true, .requestId = requestId, .botUID = botUID});
        },
        requestId);
}

void BotManager::removeBotFromChannel(const QString& channelUID, const QString& botUID)
{
    if (const auto channel = ChatManager::getChatByUID(channelUID))
        channel->removeUser(botUID);
    // Who is no member can't be there either.
    ChatUsersCollection::remove(botUID);
    // Success needs nothing more, since the bot is already gone here. On an error he is put back
    // with his uid alone, and the signal makes the views show him again.
    const auto done = [=](const PHPRespond& respond) {
        // Looked up anew instead of kept from above; if the channel is gone there is nothing to
        // restore.
        const auto channel = ChatManager::getChatByUID(channelUID);
        if (!respond.error || !channel)
            return;
        ToastMessage::display(ErrorMessages::getLocal(respond.errorMsg));
        channel->addUser(make<ChatUserVO>(QJsonObject {{"uid", botUID}}));
        ChannelsManager::S_CHANNEL_MODERATORS_UPDATED.invoke(ChannelUpdate::MODERATOR_ADDED, channelUID);
    };
    PHP::removeBotFromChannel(channelUID, botUID, done);
}
