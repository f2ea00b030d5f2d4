#pragma once

#include "vo/users/UserUse.h"

// One paid ban of one user in the question service. Several lists and the user's record share it. Times are
// Unix seconds.
class UserBanRavloVO : public Object {
public:
    static constexpr double unset = std::numeric_limits<double>::quiet_NaN();

    bool incognito = false; // the payer stays hidden
    qint32 reason = -1; // of PaidBanReasons
    double id = unset;
    qint32 amount = 0;
    double canceled = unset; // the end of the ban
    double created = unset;
    qint32 days = 0;
    QString payer_uid {};
    QString status {};
    double updated = unset;
    QString user_uid {};
    bool fullData = false; // of the full record, which nothing replaces
    std::shared_ptr<UserVO> payer {}; // not counted in
    QString payHash {};
    qint32 reqID = 0;
    double toldAt = unset; // when the phone heard of it as news, in its own milliseconds

    // The banned user, once somebody has attached his record.
    const std::shared_ptr<UserVO>& user() const { return m_user.get(); }
    void setUser(const std::shared_ptr<UserVO>& user) { m_user = UserUse(user); }

    // All but the user, unless this record is full.
    void update(const std::shared_ptr<UserBanRavloVO>& other);
    // Once over, it stays over.
    bool isExpired();

    QString avatarURL() const; // of the banned user
    QString payerName() const;

    void dispose();

private:
    UserUse m_user {};
    bool m_expired = false;
};
