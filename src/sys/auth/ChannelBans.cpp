/*
 * Keeps the bans by channel in AuthState, whose reset() empties them with the session.
 */
#include "sys/auth/ChannelBans.h"

#include "data/UserBanData.h"
#include "sys/auth/AuthState.h"
#include "sys/connectionManager/serverTime.h"

namespace {
auto& bans() { return AuthState::get().bans; }
}

void ChannelBans::addBan(const QString& channelUid, const std::shared_ptr<UserBanData>& ban)
{
    bans()[channelUid] = ban;
}

// A ban that has run out is removed on being asked about: with an end of 1000 it still holds at
// 1000 and is gone at 1001.
bool ChannelBans::isBanned(const QString& chatUid)
{
    const auto ban = getBanData(chatUid);
    // 0 and an unknown end are bans for ever.
    if (ban && ban->banEndTime > 0 && ban->banEndTime < serverTime())
        removeBan(chatUid);
    return getBanData(chatUid) != nullptr;
}

std::shared_ptr<UserBanData> ChannelBans::getBanData(const QString& chatUid)
{
    const auto found = bans().find(chatUid);
    return found == bans().end() ? nullptr : found->second;
}

void ChannelBans::removeBan(const QString& chatUid) { bans().erase(chatUid); }
