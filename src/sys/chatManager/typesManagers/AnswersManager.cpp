#include "sys/chatManager/typesManagers/AnswersManager.h"

// The question service is still to come: there are no answers yet.

void AnswersManager::getAnswers()
{
    S_ANSWERS.invoke();
}

std::vector<std::shared_ptr<ChatVO>> AnswersManager::getAllAnswers()
{
    return {};
}
