/*
 * Makes ids from the clock that rise with each call.
 */
#include "sys/payments/payCallID.h"

#include "platform/Clock.h"

QString payCallID(const char* suffix)
{
    static qint64 last = 0;
    // With last at 1000 and the clock still at 1000, 1001 results.
    last = std::max(last + 1, Clock::unixMilliseconds());
    return QString::number(last) + QLatin1String(suffix);
}
