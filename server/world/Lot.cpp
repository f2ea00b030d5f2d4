/*
 * Picks the state of the accounts by the last digits of a phone number; 133 is tested first, since
 * its last two digits, 33, would fall to the default.
 */
#include "world/Lot.h"

Lot Lot::of(qint64 phone)
{
    using enum Account;
    if (phone % 1000 == 133)
        return {.identification = true};
    switch (phone % 100) {
    case 1:
        return {None, None};
    case 2:
        return {Full, None};
    case 3:
        return {None, Full};
    case 4:
        return {Bare, Fresh};
    case 5:
        return {Limited, Full};
    case 6:
        return {OldPassword, Full};
    case 7:
        return {Blocked, NotApproved};
    default:
        return {};
    }
}
