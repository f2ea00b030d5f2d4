/*
 * Names are held in a set, not counted: one activated twice still takes a single deactivate, and
 * isActive() holds until the last name is gone.
 */
#include "sys/payments/PayAuthManager.h"

#include "sys/auth/OfSession.h"

#include <QSet>

namespace {
constinit OfSession<QSet<QString>> authUsers;
}

void PayAuthManager::activate(const QString& name) { authUsers().insert(name); }

void PayAuthManager::deactivate(const QString& name) { authUsers().remove(name); }

bool PayAuthManager::isActive() { return !authUsers().isEmpty(); }

bool PayAuthManager::hasDependency(const QString& callerName) { return authUsers().contains(callerName); }
