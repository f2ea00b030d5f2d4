#include "sys/chatManager/typesManagers/AnswersManager.h"

#include "sys/echo/notYet.h"

void AnswersManager::init() {}

void AnswersManager::getAnswers()
{
    notYet("answers to questions");
    S_ANSWERS.invoke();
}

std::vector<AnswersManager::Chat> AnswersManager::getAllAnswers() { return {}; }

void AnswersManager::answer(const std::shared_ptr<QuestionVO>&) { notYet("answers to questions"); }

AnswersManager::Chat AnswersManager::getNextAnswer(const QString&, const QString&) { return nullptr; }

void AnswersManager::getAnswersByQuestionUID(const QString&) { notYet("answers to questions"); }
