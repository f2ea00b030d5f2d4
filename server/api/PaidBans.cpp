/*
 * Sells bans, protection from them and the buyout of a ban. Each purchase takes two calls: the
 * first places an order and returns what the app needs to pay, the second names the payment and
 * puts the purchase into force. In between the order lies in the bank's paidBans and must have
 * received its operation, or registered() refuses it. Conflicts between ban and protection are
 * checked when ordering.
 */
#include "api/Areas.h"

#include <QJsonArray>

namespace {
// The limit holds for protection as well, since both take their length from days().
constexpr int longestBan = 365;

QJsonValue getPrice(Call&) { return PaidBans::prices(); }

// The payer's record comes with a ban.
QJsonObject show(Call& call, const PaidBan& ban)
{
    QJsonObject result = call.bank.paidBans.show(ban);
    result["users"] = call.bank.wire.people({ban.payer});
    return result;
}

QJsonValue listOf(Call& call, const QString& payer)
{
    // A missing, zero or negative limit means 1000.
    const qint64 limit = call.number("limit") > 0 ? call.number("limit") : 1000;
    QJsonArray bans;
    // An empty payer stands for everybody; that is how getAll() differs from getMine().
    for (const PaidBan* ban : call.bank.paidBans.bans())
        if ((payer.isEmpty() || ban->payer == payer) && bans.size() < limit)
            bans.append(show(call, *ban));
    return QJsonObject {{"bans", bans}};
}

QJsonValue getMine(Call& call) { return listOf(call, call.me().uid); }

QJsonValue getAll(Call& call) { return listOf(call, {}); }

QJsonValue getOne(Call& call)
{
    const PaidBan* ban = call.bank.paidBans.find(call.text("id"));
    // find() may also return a buyout or a protection; for those, as for an unknown id, the answer
    // is false.
    return ban && ban->kind == PaidBan::ban ? QJsonValue(show(call, *ban)) : false;
}

int days(const Call& call)
{
    const qint64 count = call.number("days");
    if (count < 1 || count > longestBan)
        throw Refusal {"pban.05 Wrong number of days"};
    return int(count);
}

// What the app pays for next.
QJsonValue orderOf(Call& call, const PaidBan& purchase)
{
    QJsonObject result = show(call, purchase);
    result["payHash"] = purchase.hash;
    // The uid of a purchase is a number kept as text, but the app gets it as a number.
    result["reqID"] = purchase.uid.toInt();
    return result;
}

QJsonValue setBan(Call& call)
{
    PaidBans& bans = call.bank.paidBans;
    const QString uid = call.user("uid").uid;
    // Neither a protected user nor one who is banned already can be banned, so bans do not add up.
    if (bans.inForce(uid, PaidBan::protection))
        throw Refusal {"pban.03 This user is protected"};
    if (bans.inForce(uid, PaidBan::ban))
        throw Refusal {"pban.04 This user is banned already"};
    // days() throws while the arguments are put together, so a wrong count leaves no order behind.
    return orderOf(call,
        bans.order({.user = uid,
            .payer = call.me().uid,
            .days = days(call),
            .reason = call.text("reason"),
            .incognito = call.flag("incognito")}));
}

QJsonValue removeBan(Call& call)
{
    constexpr qint64 day = 24 * 3600;
    const QString uid = call.user("uid").uid;
    const PaidBan* ban = call.bank.paidBans.inForce(uid, PaidBan::ban);
    if (!ban)
        throw Refusal {"pban.02 No ban"};
    // Days that have begun count in full. With 90,000 seconds left, (90,000 + 86,399) / 86,400
    // gives 2; with exactly 86,400 left it gives 1.
    const int left = int((ban->canceled - World::now() + day - 1) / day);
    // The buyout remembers the very ban it is for, and registerBuyout() finds it by this uid.
    const PaidBan& purchase = call.bank.paidBans.order(
        {.kind = PaidBan::buyout, .user = uid, .payer = call.me().uid, .days = left, .target = ban->uid});
    return orderOf(call, purchase);
}

QJsonValue setProtection(Call& call)
{
    const QString uid = call.user("uid").uid;
    if (call.bank.paidBans.inForce(uid, PaidBan::ban))
        throw Refusal {"pban.04 This user is banned"};
    return orderOf(call,
        call.bank.paidBans.order(
            {.kind = PaidBan::protection, .user = uid, .payer = call.me().uid, .days = days(call)}));
}

// The purchase whose payment the app names. An app that missed the answer asks again.
PaidBan& registered(Call& call, const char* kind)
{
    PaidBan* purchase = call.bank.paidBans.find(call.text("id"));
    // Kind and payer must fit, too, so nobody can register the purchase of another user or a
    // protection as a ban.
    if (!purchase || purchase->kind != kind || purchase->payer != call.me().uid)
        throw Refusal {"pban.02 No such purchase"};
    // The test for empty is needed: an unpaid purchase has no operation, and a missing trid would
    // be equal to it.
    if (purchase->operation.isEmpty() || purchase->operation != call.text("trid"))
        throw Refusal {"pban.06 It is not paid"};
    // Starts a purchase once. When the app asks again the status has moved on, and the same
    // purchase is returned unchanged.
    if (purchase->status == PaidBan::ordered)
        call.bank.paidBans.start(*purchase);
    return *purchase;
}

QJsonValue registerBan(Call& call)
{
    const PaidBan& ban = registered(call, PaidBan::ban);
    return QJsonObject {{"status", "paid"}, {"info", show(call, ban)}};
}

QJsonValue registerBuyout(Call& call)
{
    PaidBan* ban = call.bank.paidBans.find(registered(call, PaidBan::buyout).target);
    // The ban may be over by now, be it by itself or by an earlier call of this method; then there
    // is nothing left to end.
    if (ban && ban->status == PaidBan::paid)
        call.bank.paidBans.end(*ban);
    return QJsonObject {{"status", "buyout"}};
}

QJsonValue registerProtection(Call& call)
{
    registered(call, PaidBan::protection);
    return true;
}
}

Methods Areas::paidBans()
{
    return {
        {"paidBan.getPrice", getPrice},
        {"paidBan.getBan", getMine},
        {"paidBan.getTopBans", getAll},
        {"paidBan.getBanByID", getOne},
        {"paidBan.setBan", setBan},
        {"paidBan.removeBan", removeBan},
        {"paidBan.setProtection", setProtection},
        {"paidBan.registerSetBanPaid", registerBan},
        {"paidBan.registerRemoveBanPaid", registerBuyout},
        {"paidBan.registerSetProtectionPaid", registerProtection},
    };
}
