#include "sys/questionsManager/QuestionsManager.h"

#include "sys/echo/notYet.h"

void QuestionsManager::setInOut(bool) { notYet("the group that hears of questions"); }

void QuestionsManager::refreshLangConsts() { echo("QuestionsManager", "refreshLangConsts"); }

bool QuestionsManager::checkForUnsatisfiedQuestions()
{
    notYet("the limit of questions");
    return false;
}

void QuestionsManager::showRules() { notYet("the rules of the question service"); }
