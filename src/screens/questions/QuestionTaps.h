#pragma once

#include <QString>

#include <memory>

class ChatVO;
class QuestionVO;
class ScreenClass;

// Where the rows of questions and answer chats lead. `zone`: the HitZoneType that was hit.
class QuestionTaps {
public:
    static void onQuestion(const std::shared_ptr<QuestionVO>& question, const QString& zone);
    static void onChat(const std::shared_ptr<ChatVO>& chat, const QString& zone, const ScreenClass& backScreen);

    static void ask(); // unless too many wait for an answer
    static void edit(const std::shared_ptr<QuestionVO>& question);
    static void showAnswers(const std::shared_ptr<QuestionVO>& question);
};
