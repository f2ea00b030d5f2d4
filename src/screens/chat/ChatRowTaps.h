#pragma once

#include <memory>

class ChatVO;

// What the row of a chat offers besides opening it.
class ChatRowTaps {
public:
    static void showMenu(const std::shared_ptr<ChatVO>& chat); // after a long press
    static void askToLeave(const std::shared_ptr<ChatVO>& chat);
    static void call(const std::shared_ptr<ChatVO>& chat);
};
