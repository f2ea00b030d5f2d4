#pragma once

#include "platform/Object.h"

#include <QString>

#include <limits>

// The ban of a user in a channel. Times are Unix seconds, NaN until known.
class UserBanData : public Object {
public:
    static constexpr const char* DURATION_PERMANENT = "durationPermanent";
    static constexpr const char* DURATION_MONTH = "durationMonth";
    static constexpr const char* DURATION_DAY = "durationDay";
    static constexpr const char* DURATION_HOUR = "durationHour";

    QString uid {}; // the banned user
    QString moderator {};
    QString reason {};
    QString duration {}; // as chosen by the moderator
    double banCreatedTime = std::numeric_limits<double>::quiet_NaN();
    double banEndTime = std::numeric_limits<double>::quiet_NaN(); // 0 = for ever

    // Minutes; NaN for ever.
    double getDurationTime() const;
    // "1 Day", "48 hours"; "" while a time is unknown.
    QString getDurationText() const;
};
