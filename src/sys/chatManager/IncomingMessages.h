#pragma once

#include "sys/signals/Signal.h"

#include <QString>

// Takes what the socket tells of messages: stores, shows, counts and announces it.
class IncomingMessages {
public:
    static void init();

    // Chat, text: the server has no place for an answer that had left already.
    static inline constinit Signal<QString, QString> S_NO_PLACE {"IncomingMessages.S_NO_PLACE"};
};
