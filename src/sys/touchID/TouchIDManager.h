#pragma once

#include "platform/Callback.h"
#include "sys/signals/Signal.h"

#include <QString>

struct StatusEvent;

// Unlocks the payment password by fingerprint, on an iPhone that can: see MobileGui::touchIDManager.
class TouchIDManager : public Object {
public:
    bool isTouchIDAvailable() const { return false; }
    bool useTouchID() const { return false; } // the user wants it
    QString secret() const { return {}; } // the password accepted last

    // Asks for the finger; then 1 and the password, or 0. False when it can't: ask for the password.
    bool getSecretFrom(Answer<int, QString>) { return false; }
    void changePassTouchID(const QString&) {} // the server has accepted this one
    void saveTouchID(const QString&, bool = true) {} // and the user may be asked whether to unlock it by finger
    void switchOnOff(bool) {}
    void clear(bool = true) {}

    void extensionStatusHandler(StatusEvent&) {}

    static inline constinit Signal<> S_NO_ASK_TOUCH_ID {"_NO_ASK_TOUCH_ID"}; // useTouchID() may have changed
};
