#pragma once

#include "sys/signals/Signal.h"

// Codes by which users bring others to the app.
class ReferralProgram {
public:
    static void init();

    static void disable(); // for the rest of the run
    static bool isAvaliable();
    static void setRefCodes(const QString& codes); // the special ones, as the app's configuration lists them

    static void promptEnterCode(); // after a first installation
    static void enterCode();
    static void checkEnterCodeAvaliability(); // ends in S_UPDATED
    static bool canEnterCode();
    static void sendCode(const QString& code); // ends in S_CODE_SEND_RESULT
    static void update(); // ends in S_UPDATED

    // Success, and why not
    static inline constinit Signal<bool, QString> S_UPDATED {"ReferralProgram.S_UPDATED"};
    static inline constinit Signal<bool, QString> S_CODE_SEND_RESULT {"ReferralProgram.S_CODE_SEND_RESULT"};
};
