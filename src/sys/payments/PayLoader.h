#pragma once

#include "sys/payments/PayRespond.h"
#include "sys/payments/PayServerConfig.h"

// Signs one request, sends it and reads the reply for its handler.
class PayLoader {
public:
    // The server's clock is ahead of the phone's by so many milliseconds.
    static void load(const PayRequest& request, const PayServerConfig& server, double timeDifference);
};
