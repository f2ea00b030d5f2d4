#pragma once

#include "platform/HttpClient.h"
#include "sys/payments/PayServerConfig.h"

// What a payments server wants with every request: who asks, when, and that nobody has changed it.
class PaySignature {
public:
    // The request's own fields and the five of the signature. The time is the server's, in milliseconds.
    static HttpClient::Fields sign(const QByteArray& method, const QString& url, HttpClient::Fields fields,
        const PayServerConfig& server, qint64 time, const QString& nonce);
};
