#pragma once

#include "platform/Callback.h"
#include "sys/signals/Signal.h"

#include <QJsonObject>

#include <memory>
#include <vector>

class ChatUserVO;
class ChatVO;
class QuestionUserReactions;
class UserBanData;

// The public channels: who reads, writes and rules them. Settings are asked of the server; what others change comes as
// an event, when the channel's record has changed already.
class ChannelsManager {
public:
    using Channel = std::shared_ptr<ChatVO>;
    using Channels = std::vector<Channel>;

    static void init();

    // --- The list: ChannelList.cpp ---
    // S_CHANNELS follows: at once when there is a list, and when the server has a newer one.
    static void getChannels();
    // The row that adds a channel, which has no uid; then the subscribed ones, then the others, by last activity.
    static Channels getAllChannels();
    static bool isListHeld(); // stored or from the server
    static Channel getChannel(const QString& uid); // null when unknown
    static void addNewChannel(const Channel& channel);
    // Whoever shows channels hears of new and closed ones: the channels' tab and the chat screen.
    static void listenChannelsChanges();
    static void stopListenChannelsChanges();
    static void setInOut(bool in);

    static inline constinit Signal<> S_CHANNELS {"ChannelsManager.S_CHANNELS"};
    static inline constinit Signal<Channel> S_CHANNEL_UPDATED {"ChannelsManager.S_CHANNEL_UPDATED"};

    // --- Settings ---
    using Done = Answer<bool, QString>; // success, else the words to show
    // Opens it when it is made; a failure shows a notice, as in channelChangeTitle().
    static void startNewChannel(
        const QString& base64Title, const QString& mode, const QJsonObject& settings, Answer<bool> done = {});
    static void channelChangeTitle(const QString& uid, const QString& base64Title, Answer<bool> done);
    // "mode", "info", "back", "cover", "categories", "languages", as the server keeps them.
    static void updateChannelSettings(
        const QString& uid, const QString& key, const QJsonValue& value, Answer<bool> done);
    static void updateChannelMode(const QString& uid, const QString& mode);
    static void deleteChannel(const QString& uid, Done done);
    static void subscribe(const QString& uid, Done done);
    static void unsubscribe(const QString& uid, Done done);

    // Tells the members, after the server has taken the change.
    static void channelTitleChanged(const QString& uid, const QString& title);
    static void channelAvatarChanged(const QString& uid, const QString& avatar);
    static void channelBackgroundChanged(const QString& uid, const QString& background);

    // Event, channel: the events are those of ChannelUpdate.
    static inline constinit Signal<QString, QString> S_CHANNEL_SETTINGS_UPDATED {
        "ChannelsManager.S_CHANNEL_SETTINGS_UPDATED"};

    // --- Moderation, in ChannelModeration.cpp: lists change when the server's event comes ---
    static void addModerator(const QString& channelUID, const QString& userUID);
    static void removeModerator(const QString& channelUID, const QString& userUID);
    static void kickUser(const QString& channelUID, const QString& userUID);
    static void banUser(const QString& channelUID, const QString& userUID, const UserBanData& ban);
    static void unbanUser(const QString& channelUID, const QString& userUID);
    static void getBannedUsers(const QString& channelUID); // ends in S_BANS_LIST_UPDATE, or in a notice

    // Besides the events of ChannelUpdate: the signed-in user himself has won or lost the role.
    static constexpr const char* ADDED_TO_MODERATORS = "eventAddedToModerators";
    static constexpr const char* REMOVED_FROM_MODERATORS = "eventRemovedFromModerators";
    static inline constinit Signal<QString, QString> S_CHANNEL_MODERATORS_UPDATED {
        "ChannelsManager.S_CHANNEL_MODERATORS_UPDATED"};
    // Channel, who is banned in it. Null: the bans have changed, ask again.
    using Members = std::vector<std::shared_ptr<ChatUserVO>>;
    static inline constinit Signal<QString, std::shared_ptr<Members>> S_BANS_LIST_UPDATE {
        "ChannelsManager.S_BANS_LIST_UPDATE"};

    // --- Questions asked in public ---
    static void getQuestionTopReactions(const QString& chatUID);
    using Reactions = std::vector<std::shared_ptr<QuestionUserReactions>>;
    static inline constinit Signal<std::shared_ptr<Reactions>, QString> S_TOP_REACTIONS_LOADED_FROM_PHP {
        "ChannelsManager.S_TOP_REACTIONS_LOADED_FROM_PHP"}; // null after a failure; the chat
};
