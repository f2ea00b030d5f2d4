#pragma once

// Hears who comes into the open chat and who leaves it; ChatUsersCollection holds them.
class ChatPresence {
public:
    static void init();
};
