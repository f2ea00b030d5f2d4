#include "sys/dialogManager/alertWhenFree.h"

#include "platform/Delayed.h"
#include "sys/auth/inThisSession.h"

#include <deque>

namespace {
constexpr int untilClosed = 2; // frames: the signal comes while the dialog still closes

std::deque<Answer<>>& waitingDialogs()
{
    static auto* dialogs = new std::deque<Answer<>>;
    return *dialogs;
}

void showWaitingDialog()
{
    auto& dialogs = waitingDialogs();
    while (!dialogs.empty() && !DialogManager::hasOpenedDialog) {
        const Answer<> show = dialogs.front();
        dialogs.pop_front();
        show();
    }
}

void onDialogGone() { Delayed::frames(untilClosed, &showWaitingDialog); }
}

void alertWhenFree(const DialogManager::Alert& alert)
{
    showWhenFree([alert] { DialogManager::alert(alert); });
}

void showWhenFree(const Answer<>& show)
{
    if (!DialogManager::hasOpenedDialog) {
        show();
        return;
    }
    DialogManager::S_CLOSE_DIALOG.add(&onDialogGone);
    waitingDialogs().push_back(inThisSession([show] { show(); }));
}
