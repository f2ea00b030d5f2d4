#pragma once

#include "sys/payments/PayRespond.h"
#include "sys/signals/Signal.h"

// The one prompt for the payment password, opened when the server wants it: by fingerprint where that is in use,
// else by a dialog. It asks again after a wrong password, and tells everybody how it ended. Inside the payments
// screens it always may open, elsewhere while PayAuthManager allows it.
class PayPassPrompt {
public:
    enum class End {
        Accepted,
        Dismissed,
        Forgotten,
        Refused, // wrong and not tried again, or wrong too often
        Barred, // the account is closed to the user, who has been told
    };
    static inline constinit Signal<End> S_ENDED {"PayPassPrompt.S_ENDED"};

    // Does nothing while one is open; false when none can open now.
    static bool open();
    static bool isOpen(); // until S_ENDED, also while the password is being checked
    // As if it had been typed into the prompt: a wrong one is asked for again there.
    static void check(const QString& password);
    // The session is over; the dialog closes and nobody is told.
    static void cancel();
    // It closes when nobody may have the password asked for any more.
    static void endUnwanted();
    // PayManager hands over how the server likes the password.
    static void onChecked(const PayRespond& respond, bool accepted);
    static void onGivenUp(); // it could not even be checked

    // Asks for the old password and a new one, until the server takes them: it wants the password changed.
    static void openChange();
};
