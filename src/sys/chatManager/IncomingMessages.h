#pragma once

#include "sys/signals/Signal.h"

#include <QString>

#include <memory>

class ChatVO;

// Takes what the socket tells of messages: stores, shows, counts and announces it.
class IncomingMessages {
public:
    static void init();
    // The server's newest page of the open chat has come, perhaps before the list that names the last message.
    static void onPage(const std::shared_ptr<ChatVO>& chat);

    // Chat: the server does not take what had left already. It is the chat's draft again.
    static inline constinit Signal<QString> S_TEXT_REFUSED {"IncomingMessages.S_TEXT_REFUSED"};
};
