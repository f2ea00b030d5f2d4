#pragma once

#include "sys/signals/Signal.h"

#include <QString>

#include <memory>
#include <vector>

class ChatUserVO;

// Who is in the open chat right now.
class ChatUsersCollection {
public:
    static const std::vector<std::shared_ptr<ChatUserVO>>& users();
    static bool isKnown(); // the server has said who is there, or has had the time to
    static void expect(); // the server has heard that the user is there
    static void set(const std::vector<std::shared_ptr<ChatUserVO>>& users); // nobody else is there
    static void add(const std::shared_ptr<ChatUserVO>& user); // or takes the place of the one with this uid
    static void remove(const QString& uid);
    static void clear();

    static inline constinit Signal<> S_USERLIST_CHANGED {"ChatUsersCollection.S_USERLIST_CHANGED"};
};
