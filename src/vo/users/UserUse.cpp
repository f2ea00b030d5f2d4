#include "vo/users/UserUse.h"

#include "sys/usersManager/UsersManager.h"

UserUse::UserUse(std::shared_ptr<UserVO> user)
    : m_user(std::move(user))
{
    if (m_user)
        m_user->incUseCounter();
}

UserUse& UserUse::operator=(UserUse&& other) noexcept
{
    // The new use is taken already, so that a record given for itself lives on.
    const UserUse old(std::move(*this));
    m_user = std::move(other.m_user);
    return *this;
}

void UserUse::release()
{
    if (const auto user = std::exchange(m_user, nullptr))
        UsersManager::removeUser(user);
}
