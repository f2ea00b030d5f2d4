/*
 * Gathers what a live ban lacks and then signals it with S_SHOW_BAN_NOTIFICATION. newBan() asks
 * for the full record, and proceed() checks again whenever user data or a ban was updated. Once
 * all is there it loads the avatar, and onAvatar() signals the ban. reset() makes room for the
 * next one.
 */
#include "sys/usersManager/paidBan/PaidBanNotification.h"

#include "platform/Delayed.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "vo/users/adds/UserBanRavloVO.h"

namespace {
constexpr double longestWait = 30;
constexpr double showTime = 10; // longer than any strip shows it
}

void PaidBanNotification::construct()
{
    UsersManager::S_USERS_FULL_DATA.add(bind<&PaidBanNotification::proceed>(this));
    PaidBan::S_USER_BAN_UPDATED.add(bind<&PaidBanNotification::onBanUpdated>(this));
}

void PaidBanNotification::newBan(const std::shared_ptr<UserBanRavloVO>& ban)
{
    if (m_ban)
        return;
    m_ban = ban;
    // Without this limit, data that do not come would keep m_ban set and block later bans.
    Delayed::seconds(longestWait, bind<&PaidBanNotification::reset>(this));
    if (!ban->user())
        ban->setUser(UsersManager::getUserByBanObject(*ban));
    if (!ban->fullData)
        PaidBan::getBanFullData(ban->id);
    // Everything may be there already, and then no signal would call it.
    proceed();
}

void PaidBanNotification::onFullBan(const std::shared_ptr<UserBanRavloVO>& ban)
{
    if (m_ban && m_ban->id == ban->id)
        m_ban->update(ban);
}

void PaidBanNotification::onBanUpdated(const QString& uid)
{
    if (m_ban && m_ban->user_uid == uid)
        proceed();
}

void PaidBanNotification::proceed()
{
    // Both signals may come again while the picture loads; m_isComplete keeps it from being asked
    // for twice.
    if (!m_ban || m_isComplete || !m_ban->fullData || !m_ban->user() || m_ban->user()->getDisplayName().isEmpty())
        return;
    m_isComplete = true;
    m_avatarUrl = m_ban->user()->getAvatarURL();
    ImageManager::loadImage(m_avatarUrl, bind<&PaidBanNotification::onAvatar>(this));
}

void PaidBanNotification::onAvatar(const QString&, ImageUse& avatar, bool success)
{
    if (!m_ban)
        return;
    if (success)
        m_avatar = std::move(avatar);
    else
        ImageManager::cancelLoad(m_avatarUrl, bind<&PaidBanNotification::onAvatar>(this)); // it is told only once
    // The limit for waiting gives way to the time for showing: m_ban is now held for another 10
    // seconds, also when the picture failed.
    Delayed::cancel(bind<&PaidBanNotification::reset>(this));
    Delayed::seconds(showTime, bind<&PaidBanNotification::reset>(this));
    PaidBan::S_SHOW_BAN_NOTIFICATION.invoke(m_ban);
}

void PaidBanNotification::reset()
{
    Delayed::cancel(bind<&PaidBanNotification::reset>(this));
    ImageManager::cancelLoad(m_avatarUrl, bind<&PaidBanNotification::onAvatar>(this));
    m_ban = nullptr;
    m_isComplete = false;
    m_avatar.release();
}
