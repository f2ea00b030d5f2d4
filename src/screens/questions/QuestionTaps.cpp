/*
 * Decides what a tap on a question or an answer chat does, from the zone that was hit and the
 * state of the question. It keeps no state: onQuestion deals with the special rows and zones
 * first, then separates the user's own questions from those he can answer. The managers and
 * MobileGui do the rest.
 */
#include "screens/questions/QuestionTaps.h"

#include "MobileGui.h"
#include "data/screenAction/customActions/CreateRavloQuestionAction.h"
#include "langs/Lang.h"
#include "screens/chat/ChatRowTaps.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "type/HitZoneType.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/screen/QuestionScreenData.h"

namespace {
using Question = std::shared_ptr<QuestionVO>;

// The callback holds the question itself, so it outlives a list that is refilled while the dialog
// is open.
void askToClose(const Question& question)
{
    DialogManager::alert({
        .title = Lang::confirm,
        .text = Lang::alertConfirmDeleteQuestion,
        .buttons = {Lang::textDelete.text().toUpper(), Lang::textCancel.text().toUpper()},
        .callback = ifAgreed([question] {
            QuestionsManager::close(question->uid());
            // Its row is pale from now on.
            QuestionsManager::S_QUESTION.invoke(question);
        }),
    });
}

// Unanswered ones can still be edited. The last branch is for a question that counts as answered
// but has no answers to show.
void openOwn(const Question& question)
{
    if (question->isUnanswered())
        QuestionTaps::edit(question);
    else if (question->answersCount() > 0)
        QuestionTaps::showAnswers(question);
    else // a public one may have no chat
        AnswersManager::getAnswersByQuestionUID(question->uid());
}
}

void QuestionTaps::onQuestion(const Question& question, const QString& zone)
{
    // The order matters: a question without a uid is the row that invites to ask, and one being
    // removed ignores even its delete and tips zones.
    if (question->uid().isEmpty())
        zone == HitZoneType::QUESTION_INFO ? QuestionsManager::showRules() : ask();
    else if (question->isRemoving)
        return;
    else if (zone == HitZoneType::DELETE)
        askToClose(question);
    else if (zone == HitZoneType::TIPS)
        DialogManager::alert({.title = Lang::information,
            .text
            = Convert::numberText(question->tipsAmount()) + ' ' + question->tipsCurrency() + Lang::textAdditionalTips});
    else if (question->isMine())
        openOwn(question);
    else
        AnswersManager::answer(question);
}

void QuestionTaps::onChat(const std::shared_ptr<ChatVO>& chat, const QString& zone, const ScreenClass& backScreen)
{
    if (zone == HitZoneType::DELETE)
        return ChatRowTaps::askToLeave(chat);
    const auto screen = make<ChatScreenData>();
    screen->chatVO = chat;
    screen->chatUID = chat->uid();
    // Tells the chat which screen to return to. It is an address, so the class must outlive the
    // chat's data.
    screen->backScreen = &backScreen;
    MobileGui::showChatScreen(screen);
}

void QuestionTaps::ask() { make<CreateRavloQuestionAction>()->execute(); }

void QuestionTaps::edit(const Question& question)
{
    const auto screen = make<QuestionScreenData>(Lang::editQuestions, question);
    MobileGui::setBackToMainScreen(*screen);
    MobileGui::changeMainScreen(Screens::QuestionCreateUpdateScreen, screen);
}

// Those to a public question lie in one chat.
void QuestionTaps::showAnswers(const Question& question)
{
    // Other types have a chat for each answer, hence a list by uid.
    if (question->type() == QuestionsManager::TYPE_PUBLIC)
        AnswersManager::answer(question);
    else
        AnswersManager::getAnswersByQuestionUID(question->uid());
}
