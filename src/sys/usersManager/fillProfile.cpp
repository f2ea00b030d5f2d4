#include "sys/usersManager/fillProfile.h"

#include "sys/usersManager/paidBan/PaidBan.h"
#include "vo/users/UserVO.h"

void fillProfile(UserVO& user, const QJsonObject& profile)
{
    const auto marks = [&user] { return std::pair(user.banRavloVO(), user.paidPanProtection() != nullptr); };
    const auto before = marks();
    user.setData(profile);
    if (marks() != before)
        PaidBan::S_USER_BAN_UPDATED.invoke(user.uid());
}
