/*
 * Leaves showing the rules to the questions manager, then disposes itself.
 */
#include "data/screenAction/customActions/OpenRavloInfoAction.h"

#include "sys/questionsManager/QuestionsManager.h"

void OpenRavloInfoAction::execute()
{
    QuestionsManager::showRules();
    dispose();
}
