#pragma once

#include "platform/Callback.h"

#include <QString>

// One connection to a WebSocket server. Not to be opened twice.
class IWebSocket : public Object {
public:
    Callback<> onOpen {};
    // Null for a message that is no text.
    Callback<QString> onMessage {};
    // The last event, with the failure or "".
    Callback<QString> onClosed {};

    virtual void connect() = 0;
    virtual bool isOpen() const = 0;
    virtual void sendUTF(const QString& text) = 0;
    // Says goodbye to the server; no event follows.
    virtual void close() = 0;
};
