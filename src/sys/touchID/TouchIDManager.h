#pragma once

#include "platform/Callback.h"
#include "sys/signals/Signal.h"
#include "sys/touchID/VOTouchItem.h"

#include <QString>

struct StatusEvent;

// Unlocks the payment password by fingerprint, on an iPhone that can: see MobileGui::touchIDManager. Each payments
// server has a password and a choice of its own.
class TouchIDManager : public Object {
public:
    bool isTouchIDAvailable() const { return m_isAvailable; }
    bool useTouchID() const; // the user wants it
    QString secret() const; // the password accepted last

    // Asks for the finger; then 1 and the password, or 0. False when it can't: ask for the password.
    bool getSecretFrom(const Answer<int, QString>& caller);
    // Asks for the finger whatever the user has chosen; nobody is told of the password.
    void doPayPass();
    void changePassTouchID(const QString& secret, const QString& server); // which has accepted this one
    // The same, and it is unlocked by finger from now on, or the user may be asked whether it shall be.
    void saveTouchID(const QString& secret, bool mayAsk = true);
    void switchOnOff(bool isOn);
    // Set by who has switched it on: the password that is accepted now is unlocked without a question.
    bool waite_on_switcher = false;
    void clear(); // password and choice

    void extensionStatusHandler(StatusEvent& event);

    static inline constinit Signal<> S_NO_ASK_TOUCH_ID {"_NO_ASK_TOUCH_ID"}; // useTouchID() may have changed

protected:
    void construct() override;

private:
    void putIntoKeyStore();
    void offer();
    void offerSoon();
    void onOfferAnswered(int button);
    void answer(int code, const QString& secret = {});
    void endPause() { m_isPaused = false; }

    bool m_isAvailable = false;
    bool m_isPaused = false; // a finger has just given a password that may be wrong: ask by hand
    bool m_mayAddAgain = false;
    VOTouchItem m_item {}; // in the phone's key store
    Answer<int, QString> m_caller {};
};
