#pragma once

#include "sys/payments/PayRespond.h"
#include "sys/payments/PayServerConfig.h"

// Signs one request, sends it and reads the reply for its handler.
class PayLoader {
public:
    // The server's clock is ahead of the phone's by so many milliseconds. The number names the transfer.
    static quint64 load(const PayRequest& request, const PayServerConfig& server, double timeDifference);
    // Ends a transfer that is still open: its handler is not called. A payment may be made all the same, and stays with
    // SentPayments.
    static void dispose(quint64 id);
};
