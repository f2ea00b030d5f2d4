#pragma once

#include <QJsonObject>
#include <QString>

#include <memory>

class UserBanData;

// What changed in a channel.
struct ChannelUpdate {
    static constexpr const char* MODE_CHANGED = "eventModeChanged";
    static constexpr const char* MODERATOR_ADDED = "eventModeratorAdded";
    static constexpr const char* MODERATOR_REMOVED = "eventModeratorRemoved";
    static constexpr const char* BANNED = "eventBanned";
    static constexpr const char* UNBAN = "eventUnban";
    static constexpr const char* KICKED = "eventKicked";
    static constexpr const char* BACKGROUND_CHANGED = "eventBackgroundChanged";
    static constexpr const char* TITLE_CHANGED = "eventTitleChanged";
    static constexpr const char* AVATAR_CHANGED = "eventAvatarChanged";

    QString event {};
    QString chatUID {};
    QString value {}; // the new mode, background, title or avatar, or the user's uid
    QJsonObject moderator {}; // {uid, name, avatar}, when one was added
    std::shared_ptr<UserBanData> ban {}; // null when an own message was refused for a ban
};
