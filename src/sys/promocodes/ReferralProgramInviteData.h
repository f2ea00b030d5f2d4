#pragma once

#include "sys/assets/IconId.h"
#include "vo/users/UserUse.h"

// Somebody whom the user has brought to the app.
class ReferralProgramInviteData : public Object {
public:
    static constexpr const char* STATUS_COMPLETED = "completed";
    static constexpr const char* STATUS_REJECTED = "rejected";

    explicit ReferralProgramInviteData(const QJsonObject& invite = {});

    const std::shared_ptr<UserVO>& user() const { return m_user.get(); }
    QString avatarURL() const { return m_user ? m_user->getAvatarURL() : QString(); }

    double created = std::numeric_limits<double>::quiet_NaN();
    double updated = std::numeric_limits<double>::quiet_NaN();
    QString status {}; // any other one is pending
    IconId statusIcon() const;

private:
    UserUse m_user {};
};
