/*
 * Turns one invite of the server's reply into times, a status and a user, and picks the icon for
 * that status.
 */
#include "sys/promocodes/ReferralProgramInviteData.h"

#include "sys/usersManager/UsersManager.h"
#include "utils/Convert.h"

ReferralProgramInviteData::ReferralProgramInviteData(const QJsonObject& invite)
    : created(Convert::toNumber(invite["created"]))
    , updated(Convert::toNumber(invite["updated"]))
    , status(Convert::toText(invite["status"]))
{
    // Without a user object the invite has no user, and avatarURL() is empty.
    if (invite["user"].isObject())
        m_user = UserUse(UsersManager::getUserByContactObject(invite["user"].toObject()));
}

IconId ReferralProgramInviteData::statusIcon() const
{
    // Compared exactly, capitals included; an empty or unknown status shows as pending.
    if (status == QLatin1String(STATUS_COMPLETED))
        return IconId::StatusCompleteIcon;
    return status == QLatin1String(STATUS_REJECTED) ? IconId::StatusRejectcon : IconId::StatusPendingIcon;
}
