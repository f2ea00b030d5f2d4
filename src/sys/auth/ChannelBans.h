#pragma once

#include <QString>

#include <memory>

class UserBanData;

// The channels that have banned the signed-in user, as Auth offers them.
class ChannelBans {
public:
    static void addBan(const QString& channelUid, const std::shared_ptr<UserBanData>& ban);
    static bool isBanned(const QString& chatUid);
    static std::shared_ptr<UserBanData> getBanData(const QString& chatUid);
    static void removeBan(const QString& chatUid);
};
