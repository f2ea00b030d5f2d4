#pragma once

#include "sys/signals/Signal.h"

#include <vector>

class ChatVO;
class QuestionVO;

// The chats about questions, which the list of chats leaves out.
class AnswersManager {
public:
    using Chat = std::shared_ptr<ChatVO>;

    static void init();
    static void getAnswers(); // ends in S_ANSWERS
    static std::vector<Chat> getAllAnswers();
    static inline constinit Signal<> S_ANSWERS {"AnswersManager.S_ANSWERS"};

    // Opens the user's answer to that question, or begins one.
    static void answer(const std::shared_ptr<QuestionVO>& question);
    // The first other chat about the question that has no complaint; null without one.
    static Chat getNextAnswer(const QString& questionUID, const QString& chatUID);
    static void getAnswersByQuestionUID(const QString& questionUID); // shows them in a dialog
};
