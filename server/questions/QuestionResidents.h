#pragma once

#include "Bank.h"

// What the people of the server do with questions: answer those of others, and their own at the console's order.
class QuestionResidents {
public:
    static void hear(Bank& bank, const Question& question);
    static void answer(Bank& bank, const Question& question, const User& person, const QString& text);
    static void close(Bank& bank, Question& question);
};
