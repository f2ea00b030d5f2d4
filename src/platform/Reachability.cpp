/*
 * Holds one flag, true until told otherwise, and calls the listeners only when it flips. The new
 * value is stored first, so a listener that asks hasNetwork() gets it.
 */
#include "platform/Reachability.h"

#include "platform/Application.h"

namespace {
struct Link {
    bool there = true;
    Listeners<> change {};
};

Link& link()
{
    static auto* one = new Link;
    return *one;
}
}

bool Reachability::hasNetwork() { return link().there; }

Listeners<>& Reachability::onChange() { return link().change; }

void Reachability::setNetwork(bool there)
{
    if (there == link().there)
        return;
    link().there = there;
    Application::guarded([] { onChange().call(); });
}
