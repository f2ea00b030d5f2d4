#pragma once

#include "screens/base/BaseScreen.h"

class PaymentsPage;

// The base of what stands under the tabs of the payments screen.
class PaymentsTab : public BaseScreen {
public:
    // The sync button was tapped. False: the tab has nothing of its own to load, and the account is read anew.
    virtual bool imidiateSync() { return false; }
    // To the next tab; off while a swipe would close the page that the user is at.
    bool swipeAllowed() const;
    // The way back closes the page first; false when none was open.
    bool destroyWebView();

protected:
    virtual std::shared_ptr<PaymentsPage> page() const { return nullptr; }
    // The ground. Each override calls it first.
    void drawView() override;
};
