/*
 * Holds the reasons for a paid ban in one shared list, and finds a label by its id.
 */
#include "data/paidBan/PaidBanReasons.h"

#include "langs/Lang.h"

const std::vector<std::shared_ptr<PaidBanReason>>& PaidBanReasons::getReasons()
{
    // Built at the first call and not freed, so the returned reference holds until the program
    // ends. The order is that of display, not of the ids: 16 stands between 12 and 14, and 13
    // comes last.
    static const auto& reasons = *new std::vector {
        make<PaidBanReason>(1, Lang::banReason1),
        make<PaidBanReason>(2, Lang::banReason2),
        make<PaidBanReason>(3, Lang::banReason3),
        make<PaidBanReason>(4, Lang::banReason4),
        make<PaidBanReason>(5, Lang::banReason5),
        make<PaidBanReason>(6, Lang::banReason6),
        make<PaidBanReason>(7, Lang::banReason7),
        make<PaidBanReason>(8, Lang::banReason8),
        make<PaidBanReason>(9, Lang::banReason9),
        make<PaidBanReason>(10, Lang::banReason10),
        make<PaidBanReason>(11, Lang::banReason11),
        make<PaidBanReason>(12, Lang::banReason12),
        make<PaidBanReason>(16, Lang::banReason16),
        make<PaidBanReason>(14, Lang::banReason14),
        make<PaidBanReason>(15, Lang::banReason15),
        make<PaidBanReason>(13, Lang::banReason13),
    };
    return reasons;
}

QString PaidBanReasons::getReason(qint32 id)
{
    // Searches by id, since a position in the list says nothing about it.
    for (const auto& reason : getReasons())
        if (reason->id == id)
            return reason->label;
    return {};
}
