/*
 * Looks only at records already held and starts no request; an empty display name counts as none.
 */
#include "sys/usersManager/nameOfUser.h"

#include "sys/usersManager/UsersManager.h"

QString nameOfUser(const QString& uid, const QString& otherwise)
{
    const auto user = UsersManager::getFullUserData(uid);
    const QString name = user ? user->getDisplayName() : QString();
    return name.isEmpty() ? otherwise : name;
}
