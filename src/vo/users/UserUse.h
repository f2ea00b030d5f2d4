#pragma once

#include "vo/users/UserVO.h"

// One holder's share in the record of a user, given back exactly once.
//
//     m_user = UserUse(UsersManager::getUserByContactObject(contact));
class UserUse {
public:
    UserUse() = default;
    explicit UserUse(std::shared_ptr<UserVO> user);
    UserUse(UserUse&& other) noexcept = default;
    UserUse& operator=(UserUse&& other) noexcept;
    ~UserUse() { release(); }

    void release();

    explicit operator bool() const { return m_user != nullptr; }
    const std::shared_ptr<UserVO>& get() const { return m_user; }
    UserVO* operator->() const { return m_user.get(); }

private:
    std::shared_ptr<UserVO> m_user {};
};
