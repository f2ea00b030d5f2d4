#include "sys/payments/PayConfig.h"

#include "Config.h"

PayServerConfig& PayConfig::current()
{
    static auto* one = new PayServerConfig {.EP_PAYMENTS = Config::EP_PAYMENTS};
    return *one;
}
