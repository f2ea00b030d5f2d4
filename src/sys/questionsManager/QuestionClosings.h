#pragma once

#include "sys/questionsManager/QuestionsManager.h"

// How answers and questions end; QuestionsManager is its face.
class QuestionClosings {
public:
    // How the server's error begins when an answer had been closed already.
    static constexpr const char* CLOSED_BEFORE = "que..21";
    // For the user: a server's error begins with a code and a blank.
    static QString reasonOf(const QString& error);

    static void init();

    // An answer is being closed, and no longer counts; then it is open as before.
    static void begin(const QuestionsManager::Question& question);
    static void giveUp(const QString& questionUID, const QString& error);
};
