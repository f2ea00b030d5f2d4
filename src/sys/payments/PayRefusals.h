#pragma once

#include "sys/payments/PayRespond.h"

// Requests that a server refuses until something is done first. Each goes out again by itself when it is done, and is
// given up when it is not: the sender hears of both by the signals of PayManager.
class PayRefusals {
public:
    // What reads waits in any number; of what changes something only the latest, so that nothing is paid that the user
    // has forgotten.
    static void keep(PayNeeds needs, const PayRequest& request);
    static void sendAgain(PayNeeds done);
    static void sendAgain(const PayRequest& request);

    // Nobody does it now. What reads still goes out when it is done later.
    static void giveUp(PayNeeds needs);
    // The same, where the user has no part in it: he is told what was not paid.
    static void giveUpAndTell(PayNeeds needs);
    static void giveUp(const QString& callID);
    static void giveUpAll();

    // For a request that does not wait.
    static void tellGivenUp(const PayRequest& request);
};
