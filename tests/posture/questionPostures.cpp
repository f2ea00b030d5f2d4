#include "Posture.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/usersManager/UsersManager.h"
#include "type/Screens.h"
#include "vo/screen/QuestionScreenData.h"

namespace {
void compose(Phone&)
{
    MobileGui::changeMainScreen(Screens::QuestionCreateUpdateScreen, make<QuestionScreenData>(Lang::askQuestions));
}

const Posture rows[] = {
    {"questions", [](Phone&) { MobileGui::changeMainScreen(Screens::EmergencyScreen, make<ScreenData>()); }},
    {"askQuestion", &compose},
    {"statistics", [](Phone&) { MobileGui::changeMainScreen(Screens::UserQuestionsStatScreen); }},

    {"extraTips", [](Phone&) { DialogManager::showExtraTipsPopup({}); }},
    {"secret", [](Phone&) { DialogManager::showSecretPopup(nullptr); }},
    {"languages", [](Phone&) { DialogManager::showLangPopup(); }},
    {"rulesInShort",
        [](Phone&) {
            DialogManager::showQuestionRulesDialog(nullptr, Lang::textRules, Lang::areYouSureQuitApplication);
        }},
    {"rules", [](Phone&) { DialogManager::showRavloRules(Lang::textRules); }},
    {"askerOfQuestion",
        [](Phone&) {
            DialogManager::showQuestionInfoDialog(
                UsersManager::getFullUserData("u2001"), {}, Lang::controlPanel.text().toUpper());
        }},
    {"answers", [](Phone&) { DialogManager::showQuestionsDialog(Lang::latestAnswer, "q1", {}); }},
    {"likes", [](Phone&) { DialogManager::showQuestionsReactionsDialog(Lang::topLikes, "q1", "c1"); }},
    {"questionAlert",
        [](Phone&) {
            DialogManager::alertQuestionInfo({.title = Lang::textWarning,
                .text = Lang::areYouSureQuitApplication,
                .buttons = {Lang::textOk, Lang::textCancel}});
        }},
};
}

INSTANTIATE_TEST_SUITE_P(question, PostureTest, testing::ValuesIn(rows), &PostureTest::nameOf);
