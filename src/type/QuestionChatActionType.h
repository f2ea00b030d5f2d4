#pragma once

// What the user chose on the card about the other party of a question's chat.
class QuestionChatActionType {
public:
    static constexpr int CLOSE_DIALOG = 0;
    static constexpr int STOP = 1;
    static constexpr int SPAM = 2;
    static constexpr int ABUSE = 3;
    static constexpr int BLOCK = 4;
    static constexpr int MORE_INFO = 5; // the rules
    static constexpr int TIPS = 6;
    static constexpr int SHOW_USER_INFO = 7;
    static constexpr int START_CHAT = 8;
    static constexpr int UNBLOCK = 9;
};
