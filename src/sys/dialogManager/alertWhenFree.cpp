/*
 * Queues dialogs that may not push an open one aside and shows them in order of arrival, one per
 * closing, once neither a dialog nor an overlay is in the way.
 */
#include "sys/dialogManager/alertWhenFree.h"

#include "platform/Delayed.h"
#include "sys/auth/inThisSession.h"
#include "sys/overlays/Overlays.h"

#include <deque>

namespace {
constexpr int untilClosed = 2; // frames: the signal comes while the dialog still closes

std::deque<Answer<>>& waitingDialogs()
{
    static auto* dialogs = new std::deque<Answer<>>;
    return *dialogs;
}

bool isFree() { return !DialogManager::hasOpenedDialog && !Overlays::coverAll(); }

void showWaitingDialog()
{
    auto& dialogs = waitingDialogs();
    // Asked again each round: a dialog just shown sets the mark, and the rest stay queued.
    while (!dialogs.empty() && isFree()) {
        // Removed before the call, because show() may itself queue another.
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
    if (isFree()) {
        show();
        return;
    }
    DialogManager::S_CLOSE_DIALOG.add(&onDialogGone);
    Overlays::S_COVER.add(&onDialogGone);
    waitingDialogs().push_back(inThisSession([show] { show(); }));
}
