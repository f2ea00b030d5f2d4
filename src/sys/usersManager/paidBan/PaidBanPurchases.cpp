/*
 * Runs the purchases of bans, releases and protection one after the other. buy() puts a
 * PaidBanServerTask in the queue, of which only the first runs, and onPurchaseEnd() applies the
 * result, signals it, tells the user and starts the next. A failed task that is still open moves
 * to `unfinished`, and buying the same again continues it there instead of beginning a new one.
 * Both lists last for the session, and dropPurchases() empties them.
 */
#include "data/paidBan/PaidBanProtectionData.h"
#include "data/paidBan/serverTask/PaidBanProtectionRequestData.h"
#include "data/paidBan/serverTask/PaidBanRequestData.h"
#include "data/paidBan/serverTask/PaidBanServerTask.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/usersManager/paidBan/PaidBanParts.h"
#include "utils/findFirst.h"
#include "vo/users/adds/UserBanRavloVO.h"

namespace {
using BanTask = std::shared_ptr<PaidBanServerTask>;

constinit OfSession<std::vector<BanTask>> purchases; // the first one runs

// Both fields must match a task for it to count as watched, since a release and a protection may
// carry the same uid.
struct Awaited {
    PaidBan::Purchase purchase = PaidBan::BUY_BAN;
    QString requestId {};

    bool operator==(const Awaited&) const = default;
};

constinit OfSession<Awaited> awaited;

PaidBan::PurchaseSignal& signalOf(PaidBan::Purchase purchase)
{
    if (purchase == PaidBan::BUY_BAN)
        return PaidBan::S_BAN_SET_RESPONSE;
    return purchase == PaidBan::BUY_UNBAN ? PaidBan::S_BAN_REMOVE_RESPONSE : PaidBan::S_ADD_PROTECTOION_RESPONSE;
}

// Their payments got no answer yet, or the server does not know of them.
constinit OfSession<std::vector<BanTask>> unfinished;

// Until his next profile comes, he would be offered the same again.
void protectMe(int id, double end)
{
    const auto& me = Auth::myProfile();
    if (!me)
        return;
    const auto protection = make<PaidBanProtectionData>();
    protection->canceled = end;
    protection->id = id;
    protection->payer_uid = me->uid();
    me->setPaidPanProtection(protection);
    PaidBan::S_USER_BAN_UPDATED.invoke(me->uid());
}

void takeEffect(const PaidBanServerTask& task)
{
    // What a protection brings is also a ban record: its reqID and canceled serve as id and end. A
    // release needs only the ban that it was bought for.
    const auto& bought = task.result().bought;
    if (task.purchase == PaidBan::BUY_UNBAN)
        PaidBanParts::takeOff(*task.data);
    else if (task.purchase == PaidBan::BUY_PROTECTION)
        protectMe(bought->reqID, bought->canceled);
    else
        PaidBanParts::putOn(bought);
}

QString doneText(PaidBan::Purchase purchase)
{
    if (purchase == PaidBan::BUY_BAN)
        return Lang::userJailed;
    return purchase == PaidBan::BUY_UNBAN ? Lang::banRemoved : Lang::protectionAdded;
}

// The popup may have closed meanwhile: then nobody else tells how it went.
void tell(const PaidBanServerTask& task, bool isWatched)
{
    // The first two cases are told even if a popup is watching, because money may have gone. They
    // are the same in which the signal says that the user may not try again.
    const PaidBanServerTask::Result& result = task.result();
    if (result.isUnknown)
        alertWhenFree({.title = Lang::pendingPayment, .text = result.message});
    else if (!result.success && result.isPaid)
        alertWhenFree({.title = Lang::textError, .text = Lang::somethingWentWrong});
    else if (!isWatched)
        ToastMessage::display(result.success ? doneText(task.purchase) : result.message);
}

void onPurchaseEnd(const BanTask& task)
{
    const PaidBanServerTask::Result result = task->result();
    // Comes before the signal, so that a listener who calls getBans() is not handed the old list
    // at once. It is done after a failure too.
    if (task->purchase != PaidBan::BUY_PROTECTION)
        PaidBanParts::dropMyBans();
    if (result.success)
        takeEffect(*task);
    // Read before the signal, as a listener may call setAwaited() when he hears of the end.
    const bool isWatched = awaited() == Awaited {task->purchase, task->requestId};
    signalOf(task->purchase)
        .invoke({result.success, task->requestId, result.message, !result.isPaid && !result.isUnknown});
    tell(*task, isWatched);

    // Whoever heard of it may have bought again: that waits until here.
    const bool hasRun = !purchases().empty() && purchases().front() == task;
    std::erase(purchases(), task);
    // Taken out first and then perhaps put back, so a task that was continued and failed again
    // stands there only once.
    std::erase(unfinished(), task);
    if (!result.success && task->isOpen())
        unfinished().push_back(task);
    // A task continued with goOn() does not stand in the queue. Its end must not execute the front
    // one, which is already running.
    if (hasRun && !purchases().empty())
        purchases().front()->execute();
}

// Finds an earlier attempt at the same purchase: same kind, person, days and secrecy. Another
// reason does not make it a different one. Tasks that were settled meanwhile are still in the list
// but no longer open, so they are passed over.
BanTask unfinishedLike(PaidBan::Purchase purchase, const UserBanRavloVO& wanted)
{
    return findFirst(unfinished(), [&](const BanTask& task) {
        const UserBanRavloVO& old = *task->data;
        return task->purchase == purchase && old.user_uid == wanted.user_uid && old.days == wanted.days
            && old.incognito == wanted.incognito && task->isOpen();
    });
}

void buy(PaidBan::Purchase purchase, const QString& requestId, const std::shared_ptr<UserBanRavloVO>& wanted,
    const QString& wallet)
{
    if (const BanTask paid = unfinishedLike(purchase, *wanted))
        return paid->goOn(requestId);
    const auto task = make<PaidBanServerTask>(purchase, requestId, wanted, wallet, &onPurchaseEnd);
    purchases().push_back(task);
    // Size 1 means that nothing was running. A second purchase makes it 2 and waits until
    // onPurchaseEnd() has erased the first.
    if (purchases().size() == 1)
        task->execute();
}
}

void PaidBan::setAwaited(Purchase purchase, const QString& requestId) { awaited() = {purchase, requestId}; }

void PaidBan::processBan(const PaidBanRequestData& request, const QString& requestId, const QString& wallet)
{
    const auto wanted = make<UserBanRavloVO>();
    wanted->user_uid = request.userUID;
    wanted->days = request.days;
    wanted->reason = request.reason;
    wanted->incognito = request.incognito;
    buy(BUY_BAN, requestId, wanted, wallet);
}

void PaidBan::processUnban(const std::shared_ptr<UserBanRavloVO>& ban, const QString& wallet)
{
    buy(BUY_UNBAN, ban->user_uid, ban, wallet);
}

void PaidBan::processAddProtection(const PaidBanProtectionRequestData& request, const QString& wallet)
{
    // A protection travels in a ban record as well, with only the person and the days filled in.
    const auto wanted = make<UserBanRavloVO>();
    wanted->user_uid = request.userUID;
    wanted->days = request.days;
    buy(BUY_PROTECTION, request.userUID, wanted, wallet);
}

void PaidBanParts::onRegisteredLate(PaidBan::Purchase purchase, int id, double end)
{
    dropMyBans();
    if (purchase == PaidBan::BUY_PROTECTION) // of the others everybody is told
        protectMe(id, end);
    ToastMessage::display(doneText(purchase));
}

void PaidBanParts::dropPurchases()
{
    // Each list is emptied before its tasks are disposed of, so the loop walks over its own copy
    // and whatever dispose() sets off finds the list empty.
    for (auto* tasks : {&purchases(), &unfinished()})
        for (const BanTask& task : std::exchange(*tasks, {}))
            task->dispose();
}
