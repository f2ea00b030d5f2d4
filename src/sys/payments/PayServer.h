#pragma once

#include "sys/payments/PayRespond.h"
#include "sys/payments/PayServerConfig.h"

// The payments API: one function for each thing that a payments server does. The handler is called once, without a
// connection within the call, and never after the app's session has ended. False = nothing was sent, nobody will call.
//
// Only PayManager may send what changes something: it knows what waits for a password.
class PayServer {
public:
    // Whether the user has an account, and a session for it.
    static bool call_loginWithToken(PayHandler callBack, const QString& token);
    // The app's session key as the payments servers take it.
    static QString loginToken();
};
