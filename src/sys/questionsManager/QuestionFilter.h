#pragma once

#include "sys/questionsManager/QuestionsManager.h"

// What the user wants to see of all questions: some categories, or tips only.
class QuestionFilter {
public:
    static constexpr int DATING = 5; // the category that only those see who ask for it

    static void clearCategories();

    static bool hasCategories(); // then tips don't count
    static bool fitsCategories(const QuestionVO& question);
    static bool fitsTips(const QuestionVO& question);
    // Some categories are for those only who ask for them.
    static bool isHidden(const QuestionVO& question);
    static bool isHidden(const QStringList& categories);

    // Brings the newest two with tips to the front.
    static void promoteTips(QuestionsManager::Questions& newestFirst);
    static void promoteNone();
};
