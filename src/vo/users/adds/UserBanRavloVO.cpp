/*
 * Copies a fuller or newer ban into the shared record, and tells whether the ban is over.
 */
#include "vo/users/adds/UserBanRavloVO.h"

#include "platform/Clock.h"

void UserBanRavloVO::update(const std::shared_ptr<UserBanRavloVO>& other)
{
    // A full record refuses updates. `fullData` is copied too, so a full source closes this one.
    if (fullData || !other)
        return;
    incognito = other->incognito;
    reason = other->reason;
    id = other->id;
    amount = other->amount;
    canceled = other->canceled;
    created = other->created;
    days = other->days;
    payer_uid = other->payer_uid;
    status = other->status;
    updated = other->updated;
    user_uid = other->user_uid;
    fullData = other->fullData;
    // A known payer survives a source without one.
    if (other->payer)
        payer = other->payer;
}

// `update()` leaves `m_expired` alone, so a later end does not revive the ban.
bool UserBanRavloVO::isExpired()
{
    // Without an end the comparison is false.
    m_expired |= canceled * 1000 < double(Clock::unixMilliseconds());
    return m_expired;
}

QString UserBanRavloVO::avatarURL() const { return m_user ? m_user->getAvatarURL() : QString(); }

QString UserBanRavloVO::payerName() const { return payer ? payer->getDisplayName() : QString(); }

void UserBanRavloVO::dispose()
{
    payer = nullptr;
    m_user.release();
}
