/*
 * Starts the parts of the question service, connects them with the chats and leaves the group when
 * the session ends. It also supplies the addresses of the terms and rules and opens the dialog
 * with the rules.
 */
#include "sys/questionsManager/QuestionsManager.h"

#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/questionsManager/FirstQuestion.h"
#include "sys/questionsManager/QuestionClosings.h"
#include "sys/questionsManager/QuestionDraft.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/questionsManager/QuestionNews.h"

namespace {
// The socket is still open: the group hears that he goes.
void onSessionEnd()
{
    FirstQuestion::cancel();
    QuestionLists::leave();
}
}

void QuestionsManager::init()
{
    // The chat code calls questions through this table instead of including their headers. It is
    // filled before the parts below start, so that it is complete if one of them already touches a
    // chat.
    ChatNeighbours::questions = {
        .find = &QuestionLists::find,
        .ask = &QuestionLists::ask,
        .chatAbout = &AnswersManager::getChatByQuestionUID,
        .onRefused = &AnswersManager::onRefused,
        .closeAnswer = &closeAnswer,
        .onOpened = [] { setInOut(true); },
        .onRead = &QuestionLists::setRead,
        .onUnread = &QuestionLists::setUnread,
        .onAnswer = &QuestionNews::onAnswer,
    };
    QuestionLists::init();
    QuestionClosings::init();
    QuestionDraft::init();
    Auth::S_NEED_AUTHORIZATION.add(&onSessionEnd);
}

QString QuestionsManager::URL_TERMS()
{
    return Settings::text("URL_QUESTION_TERMS", "https://localhost:8443/terms/questions.pdf");
}

QString QuestionsManager::URL_RULES()
{
    return Settings::text("URL_QUESTION_RULES", "https://localhost:8443/terms/questions");
}

void QuestionsManager::showRules() { DialogManager::showRavloRules(Lang::textRules); }
