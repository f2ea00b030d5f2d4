#include "sys/connectionManager/serverTime.h"

#include "platform/Clock.h"
#include "sys/connectionManager/NetworkManager.h"

#include <cmath>

double serverTime()
{
    const double ahead = NetworkManager::timeDifference();
    return double(Clock::unixMilliseconds()) / 1000 + (std::isnan(ahead) ? 0 : ahead);
}
