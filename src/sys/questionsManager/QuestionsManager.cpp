#include "sys/questionsManager/QuestionsManager.h"

#include "sys/echo/notYet.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

#include <limits>

void QuestionsManager::setInOut(bool) { notYet("the group that hears of questions"); }

void QuestionsManager::refreshLangConsts() { echo("QuestionsManager", "refreshLangConsts"); }

QuestionsManager::Question QuestionsManager::getQuestionByUID(const QString&, bool) { return nullptr; }

void QuestionsManager::acceptQuestionAnswer(const std::shared_ptr<ChatVO>&) {}

void QuestionsManager::closePublicAnswer(const std::shared_ptr<ChatVO>&, const QString&, const QString&) {}

void QuestionsManager::complain(const Complaint&) {}

double QuestionsManager::getTipsAmount() { return std::numeric_limits<double>::quiet_NaN(); }

QString QuestionsManager::getTipsCurrency() { return {}; }

bool QuestionsManager::getQuestionSecretMode() { return false; }

QString QuestionsManager::getQuestionTypeLabel() { return {}; }

QString QuestionsManager::getQuestionLanguagesString() { return {}; }

void QuestionsManager::setFirstQuestionTimeOut(int) {}

bool QuestionsManager::checkForUnsatisfiedQuestions()
{
    notYet("the limit of questions");
    return false;
}

void QuestionsManager::showRules() { notYet("the rules of the question service"); }
