#include "sys/dialogManager/alertWhenFree.h"

#include "platform/Delayed.h"
#include "sys/auth/inThisSession.h"

#include <deque>

namespace {
constexpr int untilClosed = 2; // frames: the signal comes while the dialog still closes

std::deque<Answer<>>& waitingAlerts()
{
    static auto* alerts = new std::deque<Answer<>>;
    return *alerts;
}

void showWaitingAlert()
{
    auto& alerts = waitingAlerts();
    while (!alerts.empty() && !DialogManager::hasOpenedDialog) {
        const Answer<> show = alerts.front();
        alerts.pop_front();
        show();
    }
}

void onDialogGone() { Delayed::frames(untilClosed, &showWaitingAlert); }
}

void alertWhenFree(const DialogManager::Alert& alert)
{
    if (!DialogManager::hasOpenedDialog) {
        DialogManager::alert(alert);
        return;
    }
    DialogManager::S_CLOSE_DIALOG.add(&onDialogGone);
    waitingAlerts().push_back(inThisSession([alert] { DialogManager::alert(alert); }));
}
