/*
 * Carries out the calls of admins on other users. Each handler gets its user from judged(), which
 * refuses a caller who is not among the admins of the options, and then saves the change to the
 * world.
 */
#include "api/Areas.h"

namespace {
User& judged(Call& call, const char* name)
{
    if (!call.bank.options.admins.contains(call.me().uid))
        throw Refusal {"admin04 No access"};
    return call.user(name);
}

// Both ban methods end here and differ only in the field that names the user.
QJsonValue ban(Call& call, User& user)
{
    user.banReason = call.text("reason");
    call.bank.world.save(user);
    return true;
}

QJsonValue banForNow(Call& call) { return ban(call, judged(call, "uUID")); }

QJsonValue banForEver(Call& call) { return ban(call, judged(call, "uid")); }

QJsonValue changeRating(Call& call)
{
    User& user = judged(call, "uUID");
    user.payRating = 0;
    call.bank.world.save(user);
    return true;
}
}

Methods Areas::administration()
{
    return {
        {"adminRavlo.ban", banForNow},
        {"ban.byUser", banForEver},
        {"adminRavlo.changeRating", changeRating},
    };
}
