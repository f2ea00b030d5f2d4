/*
 * Builds a new ban record from one reply; the uid comes from the caller, and the end of the ban is
 * read from the reply's "canceled" entry.
 */
#include "data/readBanInfo.h"

#include "data/UserBanData.h"
#include "utils/Convert.h"

#include <QJsonValue>

std::shared_ptr<UserBanData> readBanInfo(const QString& userUID, const QJsonValue& info)
{
    const auto ban = make<UserBanData>();
    ban->uid = userUID;
    ban->moderator = Convert::toText(info["moderator"]);
    ban->reason = Convert::toText(info["reason"]);
    ban->banCreatedTime = Convert::toNumber(info["created"]);
    ban->banEndTime = Convert::toNumber(info["canceled"]);
    return ban;
}
