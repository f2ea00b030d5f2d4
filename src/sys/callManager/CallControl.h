#pragma once

#include "platform/Callback.h"

class CallVO;

// The stages of the one call, for all who move it on: the user (CallManager), the other party (CallRelay) and the
// phone's own views (WebRTCChannel).
class CallControl {
public:
    static CallVO* current(); // null while no call is in progress
    static bool isRinging(const char* type); // the current call, not answered yet
    static CallVO& begin(const QString& id, const QString& uid, const char* type);

    // False when a listener has ended the call. The history reads the record meanwhile, so it must be whole.
    static bool announce(const char* status);

    static void ring(); // also when it rings already: it is shown anew
    static void stopRepeating(); // the other party's phone rings
    static void talk();
    static void askAgain(); // whoever has answered, but refused camera or microphone
    static void showAgain();
    static void identify(); // the user has agreed
    static void onPing();
    static void onReconnected();

    static void end(); // says nothing to the other party, and leads back to where the user was
    static void endFor(const QString& reason); // that the user would not know
    // Above the screen to which the call's end has led.
    static void tell(const QString& words, const QString& title = {});
    static bool hasJustEnded(const QString& id);
    static void onSessionEnd(); // leads nowhere
};
