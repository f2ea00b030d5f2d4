/*
 * Keeps a start function and three lists of listeners in one record, made at first use and never
 * destroyed. Listeners can therefore join before provide() and stay when it is called again.
 * Without a start function start() does nothing and reports no failure.
 */
#include "platform/PushClient.h"

namespace {
struct Service {
    void (*start)(const QString& senderId) = nullptr;
    Listeners<QString> token {};
    Listeners<int, QString> failed {};
    Listeners<QJsonObject> resumed {};
};

Service& service()
{
    static auto* one = new Service;
    return *one;
}
}

Listeners<QString>& PushClient::onToken() { return service().token; }
Listeners<int, QString>& PushClient::onRegistrationFailed() { return service().failed; }
Listeners<QJsonObject>& PushClient::onResumed() { return service().resumed; }

bool PushClient::isSupported() { return service().start; }

void PushClient::start(const QString& senderId)
{
    if (isSupported())
        service().start(senderId);
}

void PushClient::provide(void (*start)(const QString& senderId)) { service().start = start; }
