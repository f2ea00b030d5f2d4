#include "sys/questionsManager/QuestionsManager.h"

#include "sys/echo/echo.h"

// The service is still to come: what others ask of it leaves a line in the log.

void QuestionsManager::setInOut(bool in)
{
    echo(QStringLiteral("QuestionsManager"), QStringLiteral("setInOut"), in ? QStringLiteral("in") : QStringLiteral("out"));
}

void QuestionsManager::refreshLangConsts()
{
    echo(QStringLiteral("QuestionsManager"), QStringLiteral("refreshLangConsts"));
}

bool QuestionsManager::checkForUnsatisfiedQuestions()
{
    return false;
}

void QuestionsManager::showRules()
{
    echo(QStringLiteral("QuestionsManager"), QStringLiteral("showRules"));
}
