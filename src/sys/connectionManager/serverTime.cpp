/*
 * Adds the server's lead to the device's time, or nothing while it is unknown.
 */
#include "sys/connectionManager/serverTime.h"

#include "sys/connectionManager/NetworkManager.h"

#include <cmath>

double serverTime(qint64 milliseconds)
{
    const double ahead = NetworkManager::timeDifference();
    return double(milliseconds) / 1000 + (std::isnan(ahead) ? 0 : ahead);
}
