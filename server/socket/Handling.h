#pragma once

#include "socket/Packet.h"

// The packets of each area, every area in a file of its own.
struct Handling {
    static Handlers messages();
    static Handlers presence();
    static Handlers relays();
    static Handlers moderation();
};
