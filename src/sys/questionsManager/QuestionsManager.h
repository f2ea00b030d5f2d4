#pragma once

#include "platform/Settings.h"

// The question service.
class QuestionsManager {
public:
    // Between the parts of a question's text: the question and each addition.
    static constexpr const char* MESSAGE_BOUNDS = "~#$bkw#2d~UPD:";
    // Texts of questions are enciphered with it; all users have the same.
    static QString MESSAGE_KEY() { return Settings::text("MESSAGE_KEY", "100200300queans"); }

    // Joins the group that hears of new and changed questions, or leaves it.
    static void setInOut(bool in);
    static void refreshLangConsts(); // after a change of language

    // The user's own questions that wait for an answer have reached their limit.
    static bool checkForUnsatisfiedQuestions();
    static void showRules();

    // While the user goes through his answers, their rows can be thrown away.
    static inline bool answersDialogOpened = false;
};
