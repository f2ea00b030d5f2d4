#include "sys/chatManager/typesManagers/AnswersManager.h"

#include "sys/echo/notYet.h"

void AnswersManager::getAnswers()
{
    notYet("answers to questions");
    S_ANSWERS.invoke();
}

std::vector<std::shared_ptr<ChatVO>> AnswersManager::getAllAnswers() { return {}; }
