/*
 * Fills the record and signals only if it now holds another ban object, or has gained or lost
 * protection. A ban known to be over is dropped before comparing, so it causes no false news.
 */
#include "sys/usersManager/fillProfile.h"

#include "sys/usersManager/paidBan/PaidBanParts.h"
#include "vo/users/UserVO.h"
#include "vo/users/adds/UserBanRavloVO.h"

void fillProfile(UserVO& user, const QJsonObject& profile)
{
    const auto marks = [&user] { return std::pair(user.banRavloVO(), user.paidPanProtection() != nullptr); };
    const auto before = marks();
    user.setData(profile);
    // It was on its way when he was freed.
    if (const auto ban = user.banRavloVO(); ban && PaidBanParts::wasTakenOff(*ban))
        user.setBanRavloVO(nullptr);
    if (marks() != before)
        PaidBan::S_USER_BAN_UPDATED.invoke(user.uid());
}
