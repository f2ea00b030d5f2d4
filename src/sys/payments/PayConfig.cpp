/*
 * Holds the one mutable record of the current server, created on first use and kept until the
 * process ends.
 */
#include "sys/payments/PayConfig.h"

#include "Config.h"
#include "platform/Settings.h"

PayServerConfig& PayConfig::current()
{
    static auto* one = new PayServerConfig {.EP_PAYMENTS = Config::EP_PAYMENTS};
    return *one;
}

QString PayConfig::SUPPORT_EMAIL() { return Settings::text("PAYMENTS_SUPPORT_EMAIL", "payments@example.com"); }
