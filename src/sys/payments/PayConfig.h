#pragma once

#include "sys/payments/PayServerConfig.h"

// The payments server in use.
class PayConfig {
public:
    static constexpr const char* VERSION = "002";

    static const QString& PAY_API_URL() { return current().PAY_API_URL; } // "" while no server was chosen
    static const QString& PAY_SESSION_ID() { return current().PAY_SESSION_ID; }
    static int EP_PAYMENTS() { return current().EP_PAYMENTS; }
    static const QString& FAQ_URL() { return current().FAQ_URL; }
    static const QString& TERMS_URL() { return current().TERMS_URL; }
    static QString SUPPORT_EMAIL(); // of both servers

    // Who sees the button that sends money in a chat.
    static constexpr const char* SHOWING_TYPE_COMPANY = "company"; // members of one company
    static constexpr const char* SHOWING_TYPE_EXCEPT_CODE_1 = "exceptCode1"; // all but phones with the calling code 1
    static constexpr const char* SHOW_BUTTON_IN_CHAT = SHOWING_TYPE_EXCEPT_CODE_1;

    // For the payments core, which alone writes into it.
    static PayServerConfig& current();
};
