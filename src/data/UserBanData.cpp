/*
 * Turns the moderator's choice into minutes, and the two times of a ban into words. The two
 * methods read different fields, so neither needs the other's to be set.
 */
#include "data/UserBanData.h"

#include "langs/Lang.h"
#include "utils/Convert.h"

#include <cmath>

namespace {
constexpr int hourMinutes = 60;
constexpr int dayHours = 24;
constexpr int monthHours = 30 * dayHours;
}

double UserBanData::getDurationTime() const
{
    // A month counts as 30 days: 30 * 24 * 60 = 43200 minutes.
    if (duration == DURATION_MONTH)
        return monthHours * hourMinutes;
    if (duration == DURATION_DAY)
        return dayHours * hourMinutes;
    return duration == DURATION_HOUR ? hourMinutes : std::numeric_limits<double>::quiet_NaN();
}

QString UserBanData::getDurationText() const
{
    const double hours = (banEndTime - banCreatedTime) / 3600;
    // NaN equals nothing, so without this check an unknown time would run through to the last
    // line.
    if (std::isnan(hours))
        return "";
    if (hours == 0)
        return Lang::textPermanent;
    if (hours == 1)
        return "1 " + Lang::textHour;
    if (hours == dayHours)
        return "1 " + Lang::textDay;
    if (hours == monthHours)
        return "1 " + Lang::textMonth;
    return Convert::numberText(hours) + ' ' + Lang::textHours;
}
