/*
 * Opens the question composer, or only an alert when the limit of unanswered questions is reached.
 */
#include "data/screenAction/customActions/CreateRavloQuestionAction.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "type/Screens.h"
#include "vo/screen/QuestionScreenData.h"

void CreateRavloQuestionAction::execute()
{
    if (QuestionsManager::checkForUnsatisfiedQuestions()) {
        DialogManager::alert({.title = Lang::information, .text = Lang::limitQuestionExists});
        // Not disposed here, so the same action can be tried again later.
        return;
    }
    const auto screen = make<QuestionScreenData>(Lang::askQuestions);
    // Done before the change of screen, so that the screen receives data that is already complete.
    MobileGui::setBackToMainScreen(*screen);
    MobileGui::changeMainScreen(Screens::QuestionCreateUpdateScreen, screen);
    dispose();
}
