#pragma once

#include "platform/Settings.h"
#include "sys/signals/Signal.h"

class ChatVO;
class QuestionVO;

// The question service.
class QuestionsManager {
public:
    using Question = std::shared_ptr<QuestionVO>;

    // Between the parts of a question's text: the question and each addition.
    static constexpr const char* MESSAGE_BOUNDS = "~#$bkw#2d~UPD:";
    // Texts of questions are enciphered with it; all users have the same.
    static QString MESSAGE_KEY() { return Settings::text("MESSAGE_KEY", "100200300queans"); }

    // Joins the group that hears of new and changed questions, or leaves it.
    static void setInOut(bool in);
    static void refreshLangConsts(); // after a change of language

    // Null when it is not known; it then comes by S_QUESTION_NEW, if the server is to be asked.
    static Question getQuestionByUID(const QString& uid, bool needServerCall = true);
    static inline constinit Signal<Question> S_QUESTION {"QuestionsManager.S_QUESTION"}; // a known one has changed
    static inline constinit Signal<Question> S_QUESTION_NEW {"QuestionsManager.S_QUESTION_NEW"};
    static inline constinit Signal<QString> S_QUESTION_CLOSED {"QuestionsManager.S_QUESTION_CLOSED"}; // its uid

    // Answers
    static void acceptQuestionAnswer(const std::shared_ptr<ChatVO>& chat);
    static void closePublicAnswer(const std::shared_ptr<ChatVO>& chat, const QString& winnerUID, const QString& status);
    struct Complaint {
        QString questionUID {};
        QString chatUID {};
        QString chatKey {};
        QString reason {}; // "Stop", "Spam", "Abuse" or "Block"
        QString type = "que"; // or "chat", about who answers
        bool incognito = false;
        bool withTips = false;
    };
    static void complain(const Complaint& complaint);

    // The question that the composer works on
    static double getTipsAmount(); // NaN = none
    static QString getTipsCurrency();
    static bool getQuestionSecretMode();
    static QString getQuestionTypeLabel();
    static QString getQuestionLanguagesString();
    static void setFirstQuestionTimeOut(int seconds);

    // The user's own questions that wait for an answer have reached their limit.
    static bool checkForUnsatisfiedQuestions();
    static void showRules();

    // While the user goes through his answers, their rows can be thrown away.
    static inline bool answersDialogOpened = false;
};
