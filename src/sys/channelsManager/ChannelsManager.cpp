/*
 * Connects channels with the chats, the server and the screens. Requests go out over PHP and
 * report to the caller's callback; changes told by the server come in through onUpdate(), which
 * alters the known channel and announces it, or leaves the event to ChannelModeration. init() has
 * to run first, since it gives the chat code its way to the list and adds the handlers. A channel
 * made or deleted here is also told to the public group, where other devices listen for it.
 */
#include "sys/channelsManager/ChannelsManager.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/channelsManager/ChannelList.h"
#include "sys/channelsManager/ChannelModeration.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/errors/ErrorMessages.h"
#include "sys/php/PHP.h"
#include "sys/store/retryIfLost.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "type/WSMethodType.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"
#include "vo/chat/QuestionUserReactions.h"

namespace {
using Channel = ChannelsManager::Channel;

// ChannelList.cpp joins the same group and reads the uid from "cuid", so both names must stay in
// step with it.
void tellEverybody(const char* news, const QString& channelUID)
{
    WSClient::call_blackHoleToGroup(
        "public", "send", "mobile", news, {{"cuid", channelUID}, {"senderUID", Auth::uid()}});
}

// --- Settings ---

void announce(const QString& event, const Channel& channel)
{
    // The change is noted first, then told twice: once with the name of the event, for those who
    // watch a certain setting, and once with the channel itself.
    SinceAsked::onChanged(channel->uid());
    ChannelsManager::S_CHANNEL_SETTINGS_UPDATED.invoke(event, channel->uid());
    ChannelsManager::S_CHANNEL_UPDATED.invoke(channel);
}

void onUpdate(const ChannelUpdate& update)
{
    const Channel channel = ChannelsManager::getChannel(update.chatUID);
    if (!channel)
        return;
    // The record changes before announce(), so listeners read the new value. Other events return
    // early, because ChannelModeration invokes signals of its own and announce() must not follow.
    if (update.event == ChannelUpdate::BACKGROUND_CHANGED)
        channel->settings.background = update.value;
    else if (update.event == ChannelUpdate::MODE_CHANGED)
        channel->settings.mode = update.value;
    else if (update.event == ChannelUpdate::AVATAR_CHANGED)
        channel->setAvatar(update.value);
    else if (update.event == ChannelUpdate::TITLE_CHANGED)
        channel->setTitle(update.value);
    else
        return ChannelModeration::onUpdate(channel, update);
    announce(update.event, channel);
}

// Also with each connection: the answer for the open channel may have been lost.
void loadSettings()
{
    const Channel open = ChatManager::getCurrentChat();
    // Once dataReady is set, opening the chat or connecting again asks nothing more.
    if (!open || open->type() != ChatRoomType::CHANNEL || open->settings.dataReady)
        return;
    PHP::irc_getSettings(
        [uid = open->uid()](const PHPRespond& respond) {
            // Stands before the checks below, which would drop a lost answer. A retry begins from
            // the top, with whichever chat is open by then.
            retryIfLost(respond, &loadSettings);
            // Looked up again by uid: another chat may be open when the answer comes, and this one
            // may be gone.
            const Channel channel = ChatManager::getChatByUID(uid);
            if (!channel || respond.error || !respond.data.isObject())
                return;
            channel->settings.update(respond.data);
            // Empty values are not announced. Settings with a mode but no background give one
            // event, not two.
            if (!channel->settings.background.isEmpty())
                announce(ChannelUpdate::BACKGROUND_CHANGED, channel);
            if (!channel->settings.mode.isEmpty())
                announce(ChannelUpdate::MODE_CHANGED, channel);
        },
        open->uid());
}

PHP::Reply subscription(const QString& uid, bool subscribed, const ChannelsManager::Done& done)
{
    // Copies the uid, the flag and the callback, since the references end before the answer
    // arrives.
    return [=](const PHPRespond& respond) {
        if (respond.error)
            return done(false, ErrorMessages::getLocal(respond.errorMsg));
        const Channel channel = ChannelsManager::getChannel(uid);
        // The server's consent decides about success. A channel that is unknown here, or has no
        // channelData, still ends in done(true).
        if (channel && channel->channelData) {
            channel->channelData->subscribed = subscribed;
            SinceAsked::onChanged(uid);
            ChannelsManager::S_CHANNEL_UPDATED.invoke(channel);
        }
        done(true, "");
    };
}
}

void ChannelsManager::init()
{
    // Through these functions the chat code reaches the list. Its onMessage ignores the date and
    // only tells that the channel changed.
    ChatNeighbours::channels = {
        .add = &addNewChannel,
        .remove = &ChannelList::remove,
        .onMessage = [](const Channel& channel, const QDateTime&) { S_CHANNEL_UPDATED.invoke(channel); },
        .restore = &ChannelList::restore,
        .isFresh = &ChannelList::isFresh,
    };
    ChannelList::init();
    WSClient::S_CHANNEL_UPDATE.add(&onUpdate);
    ChatManager::S_CHAT_OPENED.add(&loadSettings);
    WS::S_CONNECTED.add(&loadSettings);
}

void ChannelsManager::startNewChannel(
    const QString& base64Title, const QString& mode, const QJsonObject& settings, Answer<bool> done)
{
    // The mark is made when the request leaves, not when the answer comes, so take() can tell what
    // changed in between.
    PHP::channelStart(
        [done, since = SinceAsked()](const PHPRespond& respond) {
            const Channel channel = KnownChats::take(respond, since);
            // The caller hears of the result before the notice or the new chat screen appears.
            done(channel != nullptr);
            if (!channel) {
                // The channel can be null without an error, when the answer gave none; the general
                // words serve for that case.
                ToastMessage::display(
                    respond.error ? ErrorMessages::getLocal(respond.errorMsg) : Lang::somethingWentWrong);
                return;
            }
            const auto screen = make<ChatScreenData>();
            screen->chatVO = channel;
            screen->chatUID = channel->uid();
            screen->backScreen = &Screens::RootScreen;
            MobileGui::showChatScreen(screen);
            // Told only after the server has made the channel, because those who hear of it will
            // ask the server for it.
            tellEverybody(WSMethodType::CHANNEL_CREATED, channel->uid());
        },
        base64Title, mode, settings);
}

void ChannelsManager::channelChangeTitle(const QString& uid, const QString& base64Title, Answer<bool> done)
{
    PHP::irc_changeTopic(
        [=](const PHPRespond& respond) {
            // An unreachable server gets words of its own, any other failure the general ones. The
            // title in the record is not set here; onUpdate() does that when TITLE_CHANGED comes.
            if (respond.error)
                ToastMessage::display(
                    respond.isUnreachable() ? Lang::alertProvideInternetConnection : Lang::failedUpdateChannelTitle);
            else if (const Channel channel = getChannel(uid))
                S_CHANNEL_UPDATED.invoke(channel);
            done(!respond.error);
        },
        uid, base64Title);
}

void ChannelsManager::updateChannelSettings(
    const QString& uid, const QString& key, const QJsonValue& value, Answer<bool> done)
{
    PHP::irc_updateSetting([done](const PHPRespond& respond) { done(!respond.error); }, uid, key, value);
}

void ChannelsManager::deleteChannel(const QString& uid, Done done)
{
    PHP::irc_remove(
        [=](const PHPRespond& respond) {
            if (respond.error) {
                // getLocal() may have no words for an error, and done() should still get some to
                // show.
                const QString words = ErrorMessages::getLocal(respond.errorMsg);
                return done(false, words.isEmpty() ? Lang::errorRemoveChannel : words);
            }
            // The order matters: the caller hears first, while the channel is still known, and
            // KnownChats::end() comes last.
            done(true, "");
            tellEverybody(WSMethodType::CHANNEL_CLOSED, uid);
            KnownChats::end(uid);
        },
        uid);
}

void ChannelsManager::subscribe(const QString& uid, Done done)
{
    PHP::irc_subscribe(subscription(uid, true, done), uid);
}

void ChannelsManager::unsubscribe(const QString& uid, Done done)
{
    PHP::irc_unsubscribe(subscription(uid, false, done), uid);
}

void ChannelsManager::channelTitleChanged(const QString& uid, const QString& title)
{
    WSClient::channel_notify_title_changed(uid, title);
}

void ChannelsManager::channelAvatarChanged(const QString& uid, const QString& avatar)
{
    WSClient::channel_notify_avatar_changed(uid, avatar);
}

void ChannelsManager::channelBackgroundChanged(const QString& uid, const QString& background)
{
    WSClient::channel_notify_background_changed(uid, background);
}

void ChannelsManager::getQuestionTopReactions(const QString& chatUID)
{
    if (chatUID.isEmpty())
        return;
    PHP::question_top_reactions(
        [chatUID](const PHPRespond& respond) {
            // A failure ends in the signal as well, with null and the chat's uid, so whoever waits
            // for this chat gets an end.
            if (respond.error || !Convert::isList(respond.data))
                return S_TOP_REACTIONS_LOADED_FROM_PHP.invoke(nullptr, chatUID);
            const Channel channel = getChannel(chatUID);
            const auto reactions = std::make_shared<Reactions>();
            const QJsonArray list = Convert::toList(respond.data);
            for (const QJsonValue& record : list) {
                const auto one = make<QuestionUserReactions>(record.toObject());
                // The owner's own reactions are left out: of three records, one of them his, two
                // go on. When the channel is unknown he can't be told apart, and all three stay.
                if (!channel || !channel->isOwner(one->uid))
                    reactions->push_back(one);
            }
            S_TOP_REACTIONS_LOADED_FROM_PHP.invoke(reactions, chatUID);
        },
        chatUID);
}
