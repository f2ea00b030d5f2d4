#pragma once

#include "sys/questionsManager/QuestionsManager.h"

// Accepts an answer, and sees to it that everybody who answered hears of it: what a lost reply or the app's sudden end
// interrupts goes on with the next connection.
class AcceptedAnswers {
public:
    static void init();

    // Says whether the bank pays the tips, once the server has accepted it; not when that is in a later run.
    static void accept(
        const std::shared_ptr<ChatVO>& chat, const QuestionsManager::Question& question, const Answer<bool>& then = {});
};
