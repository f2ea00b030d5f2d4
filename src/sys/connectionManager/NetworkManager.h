#pragma once

#include "sys/signals/Signal.h"

// Whether the servers can be reached now.
class NetworkManager {
public:
    static void init();
    static bool isConnected();

    // Seconds that the server's clock is ahead of the device; NaN until the server first answered.
    static double timeDifference();

    // At once when the network is gone, but on its return only when the server has answered.
    static inline constinit Signal<> S_CONNECTION_CHANGED {"NetworkManager.S_CONNECTION_CHANGED"};
};
