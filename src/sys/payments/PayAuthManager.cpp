#include "sys/payments/PayAuthManager.h"

#include <QSet>

namespace {
QSet<QString>& authUsers()
{
    static auto* one = new QSet<QString>;
    return *one;
}
}

void PayAuthManager::activate(const QString& name) { authUsers().insert(name); }

void PayAuthManager::deactivate(const QString& name) { authUsers().remove(name); }

bool PayAuthManager::isActive() { return !authUsers().isEmpty(); }
