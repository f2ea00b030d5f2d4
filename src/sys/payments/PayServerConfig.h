#pragma once

#include <QString>

// One of the payments servers, as the app reaches it.
struct PayServerConfig {
    QString PAY_API_URL {}; // ends in "/"
    QString PAY_CLIENT_ID {};
    QString PAY_CLIENT_SECRET {};
    QString TIMESTAMP_API {};
    QString PAY_SESSION_ID {}; // percent-encoded; "" without a session
    double TIMESTAMP_DIFF = 0; // seconds that its clock is ahead of the device
    int EP_PAYMENTS = 0; // the entry point of its support
    QString QEN_LINK {}; // where an account is opened
    QString FAQ_URL {};
    QString TERMS_URL {};
};
