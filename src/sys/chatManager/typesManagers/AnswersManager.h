#pragma once

#include "sys/signals/Signal.h"

#include <vector>

class ChatVO;

// The chats about questions, which the list of chats leaves out.
class AnswersManager {
public:
    static void getAnswers(); // ends in S_ANSWERS
    static std::vector<std::shared_ptr<ChatVO>> getAllAnswers();
    static inline constinit Signal<> S_ANSWERS {"AnswersManager.S_ANSWERS"};
};
