#pragma once

// Who belongs to a chat, as the other members change it.
class ChatMembers {
public:
    static void init();
};
