#pragma once

#include "sys/signals/Signal.h"

#include <QString>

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
    };
    static inline constinit Signal<End> S_ENDED {"PayPassPrompt.S_ENDED"};

    // Does nothing while one is open; false when none can open now.
    static bool open();
    static bool isOpen(); // until S_ENDED, also while the password is being checked

    // Asks for the old password and a new one: the server wants it changed.
    static void openChange();
};
