#include "data/paidBan/serverTask/PaidBanProtectionRequestData.h"
#include "data/paidBan/serverTask/PaidBanRequestData.h"
#include "data/paidBan/serverTask/PaidBanServerTask.h"
#include "sys/usersManager/paidBan/PaidBanParts.h"
#include "vo/users/adds/UserBanRavloVO.h"

namespace {
using BanTask = std::shared_ptr<PaidBanServerTask>;

// The first one runs.
std::vector<BanTask>& purchases()
{
    static auto* queue = new std::vector<BanTask>;
    return *queue;
}

PaidBan::PurchaseSignal& signalOf(PaidBan::Purchase purchase)
{
    if (purchase == PaidBan::BUY_BAN)
        return PaidBan::S_BAN_SET_RESPONSE;
    return purchase == PaidBan::BUY_UNBAN ? PaidBan::S_BAN_REMOVE_RESPONSE : PaidBan::S_ADD_PROTECTOION_RESPONSE;
}

void onPurchaseEnd(const BanTask& task)
{
    const PaidBanServerTask::Result& result = task->result();
    if (task->purchase != PaidBan::BUY_PROTECTION)
        PaidBanParts::dropMyBans();
    if (result.success && result.ban)
        PaidBanParts::putOn(result.ban);
    if (result.success && task->purchase == PaidBan::BUY_UNBAN)
        PaidBanParts::takeOff(*task->data, true);
    signalOf(task->purchase).invoke({result.success, task->requestId, result.message, !result.isPaid});

    // Whoever heard of it may have bought again: that waits until here.
    const bool hasRun = !purchases().empty() && purchases().front() == task;
    std::erase(purchases(), task);
    if (hasRun && !purchases().empty())
        purchases().front()->execute();
}

void buy(PaidBan::Purchase purchase, const QString& requestId, const std::shared_ptr<UserBanRavloVO>& wanted,
    const QString& wallet)
{
    const auto task = make<PaidBanServerTask>(purchase, requestId, wanted, wallet, &onPurchaseEnd);
    purchases().push_back(task);
    if (purchases().size() == 1)
        task->execute();
}
}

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
    const auto wanted = make<UserBanRavloVO>();
    wanted->user_uid = request.userUID;
    wanted->days = request.days;
    buy(BUY_PROTECTION, request.userUID, wanted, wallet);
}

void PaidBanParts::dropPurchases()
{
    for (const BanTask& task : std::exchange(purchases(), {}))
        task->dispose();
}
