/*
 * Keeps a single pending way back and looks again every tenth of a second while a change is
 * running. An open password prompt drops the callback; the end of the change or of the waiting
 * time runs it.
 */
#include "screens/payments/leaveWhenChanged.h"

#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayPassPrompt.h"

namespace {
constexpr qint64 longest = 3000; // milliseconds
constexpr double betweenLooks = 0.1; // seconds

struct WayBack {
    Callback<> leave {};
    qint64 latest = 0;
};

WayBack& wayBack()
{
    static auto* one = new WayBack;
    return *one;
}

void look()
{
    // A new call of leaveWhenChanged() looks at once, so a look scheduled earlier must go, else
    // two chains would run side by side.
    Delayed::cancel(&look);
    if (PayPassPrompt::isOpen())
        wayBack() = {};
    else if (PayManager::isChanging() && Clock::now() < wayBack().latest)
        Delayed::seconds(betweenLooks, &look);
    else
        std::exchange(wayBack().leave, {})();
}
}

void leaveWhenChanged(const Callback<>& leave)
{
    if (wayBack().leave != leave) // who taps again waits no longer
        wayBack() = {leave, Clock::now() + longest};
    look();
}
