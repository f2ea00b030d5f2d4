/*
 * Looks up a person's presence afresh at each call, by uid.
 */
#include "data/ListUsersItemModel.h"

#include "sys/usersManager/UsersManager.h"

std::shared_ptr<OnlineStatus> ListUsersItemModel::onlineStatus() const { return UsersManager::isOnline(uid()); }
