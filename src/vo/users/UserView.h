#pragma once

#include "vo/users/UserUse.h"

// The base of what lists and screens show of a user: one use of his record, and what belongs to the place.
// After dispose() everything reads as "" or 0.
class UserView : public Object {
public:
    const std::shared_ptr<UserVO>& userVO() const { return m_user.get(); }
    const QString& uid() const { return record().uid(); }
    const QString& type() const { return record().type(); }
    bool isNotebook() const { return record().isNotebook(); }
    int payRating() const { return record().payRating(); }
    quint32 orbifynID() const { return record().orbifynID(); }

    virtual QString name() const { return record().getDisplayName(); }
    virtual QString orbifynName() const { return record().login(); }
    virtual QString avatarURL() const { return record().getAvatarURL(); }

    virtual void dispose() { m_user.release(); }

protected:
    UserView() = default;
    explicit UserView(const std::shared_ptr<UserVO>& user)
        : m_user(user)
    {
    }
    const UserVO& record() const;

    UserUse m_user {};
};
