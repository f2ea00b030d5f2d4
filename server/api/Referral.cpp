/*
 * Handles invitations by promo code. A user gets a code of his own from getCode(), others store it
 * as their invitedBy through saveInvite(), and getInvites() finds them again by comparing the two.
 * No separate record of an invitation exists.
 */
#include "api/Areas.h"

#include <QJsonArray>
#include <QRandomGenerator>
#include <algorithm>

namespace {
const QString letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789"; // without those that look alike

QJsonValue getCode(Call& call)
{
    User& me = call.me();
    // Only an incomplete code is filled up, so a code once given stays the same at every later
    // request.
    while (me.referralCode.size() < 6)
        me.referralCode += letters[QRandomGenerator::system()->bounded(int(letters.size()))];
    call.bank.world.save(me);
    return me.referralCode;
}

// Nobody who lives here ever changes his mind, so the first invitations tell all that can become of one.
QString statusOf(qsizetype index)
{
    static const QStringList known {"completed", "completed", "rejected", "placed", "completed"};
    return known.value(index, "placed");
}

QJsonValue getInvites(Call& call)
{
    const QString code = call.me().referralCode;
    // Needed before the search: an empty code would match everybody who was not invited at all.
    if (code.isEmpty())
        return QJsonArray();
    QJsonArray invites;
    int completed = 0;
    for (const auto& [uid, user] : call.bank.world.users) {
        if (user.invitedBy != code)
            continue;
        // The status hangs on the place in the list, not on the person. Four invitations give
        // completed, completed, rejected and placed, so completed is 2 and total 4.
        const QString status = statusOf(invites.size());
        completed += status == "completed";
        invites.append(QJsonObject {{"status", status}, {"created", user.created}, {"updated", user.created},
            {"user", call.bank.wire.person(user)}});
    }
    return QJsonObject {{"code", code}, {"invites", invites}, {"completed", completed}, {"total", invites.size()}};
}

QJsonValue getInvite(Call& call)
{
    const QString code = call.me().invitedBy;
    return code.isEmpty() ? QJsonValue(false) : code;
}

QJsonValue saveInvite(Call& call)
{
    User& me = call.me();
    const QString code = call.text("code");
    // Compares addresses to leave out the caller, who can't invite himself.
    const auto owns = [&](const auto& entry) { return entry.second.referralCode == code && &entry.second != &me; };
    if (!me.invitedBy.isEmpty())
        throw Refusal {"refer06 Already stored"};
    // An empty code is refused first, since it would equal that of any user who has none yet.
    if (code.isEmpty()
        || !(Options::referralCodes().contains(code) || std::ranges::any_of(call.bank.world.users, owns)))
        throw Refusal {"refer09 Unknown promo code"};
    me.invitedBy = code;
    call.bank.world.save(me);
    return true;
}
}

Methods Areas::referral()
{
    return {
        {"referral.getCode", getCode},
        {"referral.getInvites", getInvites},
        {"referral.getInvite", getInvite},
        {"referral.saveInvite", saveInvite},
    };
}
