/*
 * Applies the server's events about moderators, bans and kicks to a channel, and sends the
 * requests that lead to them. A request changes no record here: the change is made when the event
 * reaches onUpdate(), which finds its handler in a table. The handlers pass the news on by signals
 * and show a notice when it concerns the signed-in user. The list of banned users takes another
 * way: it is asked for over PHP and goes out whole in S_BANS_LIST_UPDATE.
 */
#include "sys/channelsManager/ChannelModeration.h"

#include "data/UserBanData.h"
#include "data/readBanInfo.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/SinceAsked.h"
#include "sys/errors/tellFailure.h"
#include "sys/php/PHP.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/WSClient.h"
#include "type/ActionType.h"
#include "utils/Convert.h"
#include "utils/isolated.h"
#include "vo/ChatVO.h"

namespace {
using Channel = ChannelsManager::Channel;

// An event without a user must not count as one's own, even if Auth::uid() were empty too.
bool isMe(const QString& uid) { return !uid.isEmpty() && uid == Auth::uid(); }

// Compares the shared pointers, not the uids: the channel must be the very object that is open.
bool isOpen(const Channel& channel) { return channel == ChatManager::getCurrentChat(); }

// The role has changed; the signed-in user hears of his own.
void tellRole(
    const Channel& channel, const QString& event, const QString& userUID, const QString& ownEvent, const QString& words)
{
    // Noted before the signals go out, so whoever reacts to them by asking the server does so
    // after the mark.
    SinceAsked::onChanged(channel->uid());
    ChannelsManager::S_CHANNEL_MODERATORS_UPDATED.invoke(event, channel->uid());
    if (!isMe(userUID))
        return;
    // The signal comes twice for one's own role: first with the general event, then with the
    // personal one. A listener that handles both must expect that.
    ChannelsManager::S_CHANNEL_MODERATORS_UPDATED.invoke(ownEvent, channel->uid());
    ToastMessage::display(words + " :" + isolated(channel->title()));
}

void onModeratorAdded(const Channel& channel, const ChannelUpdate& update)
{
    // A member who is present keeps his object, so whoever holds it sees the new role. Otherwise
    // one is built from the record in the event, and the role is written over whatever that record
    // says.
    if (const auto member = channel->getUser(update.value)) {
        member->setRole(ChatUserVO::ROLE_MODERATOR);
    } else {
        QJsonObject data = update.moderator;
        data["role"] = ChatUserVO::ROLE_MODERATOR;
        channel->addUser(make<ChatUserVO>(data));
    }
    tellRole(channel, update.event, update.value, ChannelsManager::ADDED_TO_MODERATORS, Lang::youPromotedToModerator);
}

void onModeratorRemoved(const Channel& channel, const ChannelUpdate& update)
{
    // Only his record tells that somebody is there in secret.
    const auto member = channel->getUser(update.value);
    // A member in secret mode loses the role and keeps his record; anybody else leaves the
    // channel's users together with the role.
    if (member && member->secretMode())
        member->setRole({});
    else
        channel->removeUser(update.value);
    tellRole(
        channel, update.event, update.value, ChannelsManager::REMOVED_FROM_MODERATORS, Lang::youNotLongerModerator);
}

void onBanned(const Channel& channel, const ChannelUpdate& update)
{
    // The missing ban must be tested first, because the next condition reads update.ban->uid.
    if (!update.ban) {
        // A message was refused: its chat tells why.
        if (isOpen(channel))
            ChatManager::activateChat();
    } else if (isMe(update.ban->uid)) {
        ToastMessage::display(Lang::youBanned);
        // The ban is known to Auth before the signal, so a listener that looks there finds it.
        Auth::addBan(channel->uid(), update.ban);
        ChatManager::S_BANNED_IN_CHAT.invoke(channel->uid(), update.ban);
    } else {
        ChannelsManager::S_BANS_LIST_UPDATE.invoke(channel->uid(), nullptr);
    }
}

void onUnbanned(const Channel& channel, const ChannelUpdate& update)
{
    if (!isMe(update.value))
        return ChannelsManager::S_BANS_LIST_UPDATE.invoke(channel->uid(), nullptr);
    ToastMessage::display(Lang::youUnbanned);
    // Taken away before the signal and before the chat is activated again, so neither still meets
    // the old ban.
    Auth::removeBan(channel->uid());
    ChatManager::S_UNBANNED_IN_CHAT.invoke(channel->uid());
    // Until now the server kept its messages to itself.
    if (isOpen(channel))
        ChatManager::activateChat();
}

void onKicked(const Channel& channel, const ChannelUpdate& update)
{
    if (!isMe(update.value))
        return;
    ToastMessage::display(Lang::youKickedFromChannel);
    // The notice is shown whichever chat is open, but only the channel in question may be closed.
    if (!isOpen(channel))
        return;
    ChatManager::closeChat();
    ChatManager::S_ERROR_CANT_OPEN_CHAT.invoke(ActionType::CHAT_CLOSE_ON_ERROR);
}

std::shared_ptr<ChatUserVO> banned(const QJsonObject& entry)
{
    const auto user = make<ChatUserVO>(entry);
    // An entry without a banInfo object still gives a user, only without the banned flag and the
    // ban's data.
    if (const QJsonValue info = entry["banInfo"]; info.isObject()) {
        user->banned = true;
        user->banData = readBanInfo(user->uid(), info);
    }
    return user;
}
}

void ChannelModeration::onUpdate(const Channel& channel, const ChannelUpdate& update)
{
    // The first match wins, and an event that is not in the table is passed over.
    // ChannelsManager.cpp sends everything here that is not a change of background, mode, avatar
    // or title, so a new event needs a row in this table or a branch there.
    constexpr std::pair<const char*, void (*)(const Channel&, const ChannelUpdate&)> events[] = {
        {ChannelUpdate::MODERATOR_ADDED, &onModeratorAdded},
        {ChannelUpdate::MODERATOR_REMOVED, &onModeratorRemoved},
        {ChannelUpdate::BANNED, &onBanned},
        {ChannelUpdate::UNBAN, &onUnbanned},
        {ChannelUpdate::KICKED, &onKicked},
    };
    for (const auto& [event, handle] : events)
        if (update.event == event)
            return handle(channel, update);
}

void ChannelsManager::updateChannelMode(const QString& uid, const QString& mode)
{
    // The result tells only whether the request went out. Whether the server agreed shows later,
    // when its event comes; the same holds for the requests below.
    tellUnlessSent(WSClient::channel_change_mode(uid, mode));
}

void ChannelsManager::addModerator(const QString& channelUID, const QString& userUID)
{
    tellUnlessSent(WSClient::channel_add_moderator(channelUID, userUID));
}

void ChannelsManager::removeModerator(const QString& channelUID, const QString& userUID)
{
    tellUnlessSent(WSClient::channel_remove_moderator(channelUID, userUID));
}

void ChannelsManager::kickUser(const QString& channelUID, const QString& userUID)
{
    tellUnlessSent(WSClient::channel_user_kick(channelUID, userUID));
}

void ChannelsManager::banUser(const QString& channelUID, const QString& userUID, const UserBanData& ban)
{
    tellUnlessSent(WSClient::channel_user_ban(channelUID, userUID, ban.reason, ban.getDurationTime()));
}

void ChannelsManager::unbanUser(const QString& channelUID, const QString& userUID)
{
    tellUnlessSent(WSClient::channel_user_unban(channelUID, userUID));
}

void ChannelsManager::getBannedUsers(const QString& channelUID)
{
    PHP::irc_getBans(
        [channelUID](const PHPRespond& respond) {
            if (respond.error)
                return tellFailure(respond);
            if (!Convert::isList(respond.data))
                return;
            // An empty list is an answer too: the signal then carries an empty vector, whereas
            // null tells listeners to ask again.
            const auto users = std::make_shared<Members>();
            const QJsonArray list = Convert::toList(respond.data);
            for (const QJsonValue& entry : list)
                users->push_back(banned(entry.toObject()));
            S_BANS_LIST_UPDATE.invoke(channelUID, users);
        },
        channelUID);
}
