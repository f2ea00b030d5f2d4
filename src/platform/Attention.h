#pragma once

#include "platform/Listeners.h"

// A message or a call has come for somebody who may look at another window. A phone's system tells him itself.
class Attention {
public:
    static void ask() { onAsked().call(); }
    static Listeners<>& onAsked()
    {
        static auto* all = new Listeners<>;
        return *all;
    }
};
