#pragma once

// The kinds of chats, and what lists of chats are filtered by.
class ChatRoomType {
public:
    static constexpr const char* PRIVATE = "private";
    static constexpr const char* GROUP = "group";
    static constexpr const char* COMPANY = "company"; // its support
    static constexpr const char* QUESTION = "que"; // an answer to a question
    static constexpr const char* CHANNEL = "public";
    static constexpr const char* ALL = "all"; // a filter
};
