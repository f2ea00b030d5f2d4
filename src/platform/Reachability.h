#pragma once

#include "platform/Listeners.h"

// The phone's own word on its network link. A desktop has none to ask: there only the servers can tell.
class Reachability {
public:
    static bool hasNetwork();
    static Listeners<>& onChange();

    // The simulator's switch.
    static void setNetwork(bool there);
};
