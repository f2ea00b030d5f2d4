#pragma once

#include "Cipher.h"
#include "Faults.h"
#include "Options.h"
#include "Wire.h"
#include "bans/PaidBans.h"
#include "calls/CallLog.h"
#include "calls/Talks.h"
#include "media/MediaServer.h"
#include "pay/Payments.h"
#include "questions/Questions.h"
#include "socket/Sockets.h"
#include "world/World.h"

// All parts of the server that its methods work with.
struct Bank {
    explicit Bank(const Options& options);

    const Options options;
    const Cipher cipher {options.base62};
    Journal journal {options.data};
    World world {options, cipher, journal};
    PaidBans paidBans {*this, journal};
    Questions questions {*this, journal};
    CallLog callLog {*this, journal};
    Wire wire {world, paidBans};
    Faults faults {};
    Payments payments {*this};
    Sockets sockets {*this};
    Talks talks {*this};
    MediaServer media {};
    QMap<QString, QString> codes {}; // login codes by phone
    QMap<QString, int> calls {}; // how often each method was called
};
