#pragma once

#include <QString>

// How the chat names somebody, or this phone elsewhere: never as others write about him. Who is not known yet is asked
// for; "…" stands for him until UsersManager::S_USERS_FULL_DATA.
QString nameInChat(const QString& chatUID, const QString& uid);
