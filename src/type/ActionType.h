#pragma once

class ActionType {
public:
    // In place of an error text: the chat screen goes back without a word of its own.
    static constexpr const char* CHAT_CLOSE_ON_ERROR = "ActionType:chatCloseOnError";
};
