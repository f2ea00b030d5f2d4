#pragma once

#include "Config.h"

// The payments server in use.
class PayConfig {
public:
    static inline int EP_PAYMENTS = Config::EP_PAYMENTS; // the entry point of its support
};
