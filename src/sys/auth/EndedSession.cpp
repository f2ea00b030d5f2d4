/*
 * Keeps the key of a left session in the key store until a logout request gets an answer other
 * than a network error, and tries again when the connection returns.
 */
#include "sys/auth/EndedSession.h"

#include "platform/KeyStore.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/php/PHP.h"
#include "sys/store/FreshRequest.h"

namespace {
void send(const FreshRequest::Answered& answered)
{
    const QByteArray key = KeyStore::get(EndedSession::KEPT);
    if (key.isEmpty())
        return answered(FreshRequest::End::Answered);
    PHP::auth_logout(
        [=](const PHPRespond& respond) {
            // A refusal by the server counts as heard too. The comparison spares a newer key,
            // stored by tellServer() while this request was running; the end is then reported as
            // Lost.
            if (!respond.isNetworkError() && KeyStore::get(EndedSession::KEPT) == key)
                KeyStore::remove(EndedSession::KEPT);
            answered(
                KeyStore::get(EndedSession::KEPT).isEmpty() ? FreshRequest::End::Answered : FreshRequest::End::Lost);
        },
        QString::fromUtf8(key));
}

FreshRequest& request()
{
    static auto* one = new FreshRequest(&send);
    return *one;
}

void onConnectionChanged()
{
    if (NetworkManager::isConnected() && !KeyStore::get(EndedSession::KEPT).isEmpty())
        request().renew();
}
}

void EndedSession::init() { NetworkManager::S_CONNECTION_CHANGED.add(&onConnectionChanged); }

void EndedSession::tellServer(const QString& sessionKey)
{
    KeyStore::set(KEPT, sessionKey.toUtf8());
    request().renew();
}
