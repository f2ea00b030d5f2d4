#pragma once

#include "sys/signals/Signal.h"

#include <QJsonValue>

// The one WebSocket of the session: opens with it, presents its key, is replaced when silent, ends at logout.
class WS {
public:
    static void init();

    // The server has accepted the session key.
    static bool connected();

    // False when the packet did not leave; nothing is queued. Call the senders of WSClient instead.
    static bool send(const QString& method, const QJsonValue& data);

    static inline constinit Signal<> S_START_CONNECTING {"WS.S_START_CONNECTING"};
    static inline constinit Signal<> S_CONNECTED {"WS.S_CONNECTED"};
    static inline constinit Signal<> S_DISCONNECTED {"WS.S_DISCONNECTED"};
};
