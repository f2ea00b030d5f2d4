#pragma once

#include "gui/list/ContextAction.h"

#include <vector>

class Object;

// What rows offer when they are swiped: each renderer hands on the answer for its kind of row.
class ContextCollectionBuilder {
public:
    using Actions = std::vector<ContextAction>;

    static Actions forChat(const Object& record);
    static Actions forQuestion(const Object& record);
    static Actions forChatUser(const Object& record);
    static Actions forChannelUser(const Object& record);
    static Actions forBannedUser(const Object& record);
};
