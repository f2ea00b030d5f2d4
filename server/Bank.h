#pragma once

#include "Cipher.h"
#include "Faults.h"
#include "Options.h"
#include "Wire.h"
#include "socket/Sockets.h"
#include "world/World.h"

// All parts of the server that its methods work with.
struct Bank {
    explicit Bank(const Options& options)
        : options(options)
    {
    }

    const Options options;
    const Cipher cipher {options.base62};
    World world {options, cipher};
    Wire wire {world};
    Faults faults {};
    Sockets sockets {*this};
    QMap<QString, QString> codes {}; // login codes by phone
};
