#pragma once

#include "sys/promocodes/ReferralProgramData.h"
#include "sys/signals/Signal.h"

// Codes by which users bring others to the app. Everybody has one; who is new may enter somebody else's for some hours.
class ReferralProgram {
public:
    static void init();

    static void disable(); // for the rest of the run
    static bool isAvaliable();
    static void setRefCodes(const QString& codes); // the special ones, as the app's configuration lists them

    // --- The user's own code ---
    static const ReferralProgramData& myPromoData();
    static void update(); // ends in S_UPDATED, unless the programme is switched off
    static inline bool agreementAccepted = false; // as far as this session knows
    static void acceptAgreement();

    // --- Somebody else's ---
    static void promptEnterCode(); // after a first installation
    static void enterCode();
    static void checkEnterCodeAvaliability(); // ends in S_UPDATED if he may
    static bool canEnterCode();
    static void sendCode(const QString& code); // ends in S_CODE_SEND_RESULT, unless the programme is switched off
    // What a special code promises.
    static QString getPromocodeDescription(const QString& code = {});

    // Success, and why not
    static inline constinit Signal<bool, QString> S_UPDATED {"ReferralProgram.S_UPDATED"};
    static inline constinit Signal<bool, QString> S_CODE_SEND_RESULT {"ReferralProgram.S_CODE_SEND_RESULT"};
};
