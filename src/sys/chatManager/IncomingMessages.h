#pragma once

// Takes what the socket tells of messages: stores, shows, counts and announces it.
class IncomingMessages {
public:
    static void init();
    static void clear(); // with the session
};
