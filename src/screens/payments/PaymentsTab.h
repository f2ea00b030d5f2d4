#pragma once

#include "screens/base/BaseScreen.h"

// The base of what stands under the tabs of the payments screen.
class PaymentsTab : public BaseScreen {
public:
    // The sync button was tapped. False: the tab has nothing of its own to load, and the account is read anew.
    virtual bool imidiateSync() { return false; }
    // To the next tab; off while a swipe would close what the user is at.
    virtual bool swipeAllowed() const { return true; }

protected:
    // The ground. Each override calls it first.
    void drawView() override;
};
