#include "sys/payments/PayAuthManager.h"

#include "sys/auth/inThisSession.h"

#include <QSet>

namespace {
// The password of the next user is none of the former one's business.
QSet<QString>& authUsers()
{
    static auto* users = new QSet<QString>;
    static int session = 0;
    if (std::exchange(session, endedSessions()) != endedSessions())
        users->clear();
    return *users;
}
}

void PayAuthManager::activate(const QString& name) { authUsers().insert(name); }

void PayAuthManager::deactivate(const QString& name) { authUsers().remove(name); }

bool PayAuthManager::isActive() { return !authUsers().isEmpty(); }

bool PayAuthManager::hasDependency(const QString& callerName) { return authUsers().contains(callerName); }
