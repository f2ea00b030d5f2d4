#pragma once

#include "sys/signals/Signal.h"

#include <QJsonArray>

#include <vector>

class ChatVO;
class QuestionVO;
struct PHPRespond;

// The chats about questions, which the list of chats leaves out: those in which the user answers, and the answers that
// he got.
class AnswersManager {
public:
    using Chat = std::shared_ptr<ChatVO>;

    static void init();
    static void getAnswers(); // ends in S_ANSWERS
    static std::vector<Chat> getAllAnswers(); // loads what is missing or old
    static bool hasList(); // stored or from the server
    static inline constinit Signal<> S_ANSWERS {"AnswersManager.S_ANSWERS"};

    static Chat getAnswer(const QString& chatUID);
    static Chat getChatByQuestionUID(const QString& questionUID);
    // The first other chat about the question that has no complaint; null without one.
    static Chat getNextAnswer(const QString& questionUID, const QString& chatUID);

    // Those of the records, as they are by now.
    static std::vector<Chat> chatsOf(const QJsonArray& records);

    // Opens the user's answer to that question, or begins one.
    static void answer(const std::shared_ptr<QuestionVO>& question);

    // The server opens no chat about it: the user reads why.
    static void onRefused(const QString& questionUID, const QString& error);

    // Shows the answers to the user's own question in a dialog: first those that the device has.
    static void getAnswersByQuestionUID(const QString& questionUID);
    static void loadAnswersFromPHP(const QString& questionUID, const QString& hash = "");
    static inline constinit Signal<PHPRespond> S_ANSWERS_LOADED_FROM_PHP {"AnswersManager.S_ANSWERS_LOADED_FROM_PHP"};
    // Their number has changed; null when the question is not known.
    static inline constinit Signal<std::shared_ptr<QuestionVO>> S_QUESTION_ANSWERS {
        "AnswersManager.S_QUESTION_ANSWERS"};
};
