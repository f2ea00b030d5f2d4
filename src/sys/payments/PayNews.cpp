/*
 * Fetches notices from the payments server and shows them as web view dialogs, one after the
 * other. poll asks for the list, onNews stores it, and showNext opens the front one once no other
 * dialog is open. An answer removes its notice, and the closing of the dialog then brings the
 * next. The list and its flags live in a state held by OfSession.
 */
#include "sys/payments/PayNews.h"

#include "MobileGui.h"
#include "platform/Delayed.h"
#include "sys/auth/OfSession.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayServer.h"
#include "sys/payments/PayState.h"
#include "type/Screens.h"
#include "vo/PaymentsNewsVO.h"

#include <QJsonArray>

namespace {
// Counted from the last reply, or from a poll made without a session.
constexpr double newsPause = 600; // seconds

struct PayNewsState {
    std::vector<std::shared_ptr<PaymentsNewsVO>> items {}; // the first one is shown, or next
    bool isOnShow = false;
    bool waits = false; // for the open dialog, whatever it is
};

constinit OfSession<PayNewsState> state;

void schedulePoll()
{
    // Cancelling first keeps a single poll pending. Outside the payments screens none is
    // scheduled, so the polling ends there.
    Delayed::cancel(&PayNews::poll);
    if (PayManager::isInsidePaymentsScreenNow())
        Delayed::seconds(newsPause, &PayNews::poll);
}

bool mayShowNews() { return PayManager::isInsidePaymentsScreenNow() && !PayState::isChoosingServer(); }

void showNext();

void showSoon()
{
    Delayed::cancel(&showNext);
    Delayed::frames(1, &showNext);
}

void onDialogClosed()
{
    DialogManager::S_CLOSE_DIALOG.remove(&onDialogClosed);
    state().isOnShow = false;
    // waits is set by an answer, or when another dialog was in the way. A notice closed without an
    // answer leaves it false, so nothing follows until a poll brings news.
    if (std::exchange(state().waits, false))
        showSoon();
}

// The choice of a server covers the payments screen alone: on another one he would go on without having accepted.
void refuse()
{
    PayManager::callLogout();
    if (PayAPIManager::needSelectAPI && MobileGui::mainScreenClass() != &Screens::PaymentsScreen)
        MobileGui::changeMainScreen(Screens::PaymentsScreen, nullptr, 1);
}

void onAnswer(qint32 id, const QString& answer)
{
    auto& items = state().items;
    // Searched by ID, as a poll may have replaced the list while the dialog was open and the front
    // one may be another by now.
    const auto answered = std::ranges::find(items, id, &PaymentsNewsVO::id);
    if (answered == items.end())
        return;
    // The notice stays in the list and the server is not told, as nothing was accepted.
    if ((*answered)->isRequiredConfirmation() && answer != QLatin1String("accept")) {
        refuse();
        return;
    }
    PayServer::call_postNews([](const PayRespond&) {}, QString::number(id));
    items.erase(answered);
    state().waits = true;
}

void showNext()
{
    PayNewsState& now = state();
    if (!mayShowNews() || now.items.empty() || now.isOnShow)
        return;
    // Needed in both cases below: to hear that somebody else's dialog has closed, or that the
    // notice itself has.
    DialogManager::S_CLOSE_DIALOG.add(&onDialogClosed);
    // Somebody may be typing his password.
    if (DialogManager::hasOpenedDialog) {
        now.waits = true;
        return;
    }
    now.isOnShow = true;
    const auto item = now.items.front();
    DialogManager::showWebViewDialog(
        item, [id = item->id()](int, const QString& answer, const QString&) { onAnswer(id, answer); });
}

void onNews(const PayRespond& respond)
{
    // Before the checks, so that a failed reply doesn't end the polling.
    schedulePoll();
    if (!PayState::settle(respond) || respond.error || !PayState::isOfCurrentServer(respond))
        return;
    // Replaced, not added to: a notice still unanswered and sent again would otherwise be listed
    // twice.
    state().items.clear();
    for (const QJsonValue& news : respond.data.toArray())
        state().items.push_back(make<PaymentsNewsVO>(news));
    showSoon();
}
}

void PayNews::poll()
{
    if (!PayAPIManager::configSeted() || PayState::isChoosingServer())
        return;
    if (!PayManager::hasSession())
        schedulePoll();
    else
        PayServer::call_getNews(&onNews);
}

void PayNews::onServerChosen()
{
    Delayed::cancel(&poll);
    poll();
}

void PayNews::stop()
{
    Delayed::cancel(&poll);
    Delayed::cancel(&showNext);
    state().items.clear();
    // isOnShow is left alone, as a notice may still be open; onDialogClosed resets it and, with
    // waits false, shows no other.
    state().waits = false;
}
