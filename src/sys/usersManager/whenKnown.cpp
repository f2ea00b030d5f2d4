/*
 * Calls back at once for a user who is known. Otherwise it fetches his profile, stores it and
 * checks again before it calls.
 */
#include "sys/usersManager/whenKnown.h"

#include "langs/Lang.h"
#include "sys/errors/tellFailure.h"
#include "sys/php/PHP.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/usersManager/ProfileQueue.h"
#include "sys/usersManager/UsersManager.h"

namespace {
// A record alone may come from who has only been named.
bool isKnown(const QString& uid)
{
    const auto user = UsersManager::getFullUserData(uid);
    return user && (user->setted() || !user->phoneName().isEmpty());
}
}

void whenKnown(const QString& uid, const Answer<>& then)
{
    if (isKnown(uid))
        return then();
    // Captures copies, because the answer may come after whenKnown() has returned.
    const auto onProfile = [=](const PHPRespond& respond) {
        if (respond.error)
            return tellFailure(respond);
        // Has to come before the second check, which looks up the stored record.
        ProfileQueue::take(respond.data);
        if (!isKnown(uid))
            return ToastMessage::display(Lang::noUser);
        then();
    };
    PHP::user_getByUIDs(onProfile, {QJsonObject {{"uid", uid}, {"hash", QJsonValue()}}});
}
