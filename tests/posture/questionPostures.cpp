/*
 * Brings up the screens and dialogs around questions: the lists, the form for asking, the answers
 * and the popups. Forms and dialogs are opened directly, while the openers for answers first wait
 * for the user's own questions, because the one to open is picked from that list.
 * openPublicAnswers() is the base for the folded question and the attachments, which rest and then
 * tap at a place worked out from the stage.
 */
#include "Posture.h"

#include "Config.h"
#include "MobileGui.h"
#include "langs/Lang.h"
#include "platform/Reachability.h"
#include "screens/questions/QuestionTaps.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/usersManager/UsersManager.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/screen/QuestionScreenData.h"

namespace {
// Used by askQuestion as it is, and by askQuestionOffline once the connection is gone.
void compose(Phone&)
{
    MobileGui::changeMainScreen(Screens::QuestionCreateUpdateScreen, make<QuestionScreenData>(Lang::askQuestions));
}

void browse(Phone& phone)
{
    MobileGui::changeMainScreen(Screens::EmergencyScreen, make<ScreenData>());
    phone.scrollToTop(); // the list comes back where it was left
}

// By the one button above the channels.
void browseAtHome(Phone& phone)
{
    // The Tab names in peoplePostures.cpp are local to that file; 1 stands for the channels there.
    phone.openTab(1);
    // Half a finger from the right edge and in the middle of the top bar. With a stage 400 wide, a
    // finger of 50, an offset of 20 and a bar of 60, that is (375, 50).
    phone.tap(phone.stage().width() - 0.5 * Config::FINGER_SIZE(),
        Config::APPLE_TOP_OFFSET() + Config::TOP_BAR_HEIGHT() / 2.0);
    phone.scrollToTop(); // the list comes back where it was left
}

void showAnswers(Phone& phone)
{
    // Refers to the function, not to a list, so each mine() asks anew and the wait notices
    // questions as they come.
    const auto& mine = QuestionsManager::getMine;
    // Two questions are needed, as the one at index 1 is used below.
    EXPECT_TRUE(phone.untilTrue([&mine] { return mine().size() > 1; }));
    AnswersManager::getAnswersByQuestionUID(mine()[1]->uid());
}

// In the one chat of all, from which the winner is chosen.
void openPublicAnswers(Phone& phone)
{
    const auto findOpen = [] {
        // Kept in a variable, so that the iterator found and end() belong to the same list.
        const auto mine = QuestionsManager::getMine();
        const auto found = std::ranges::find_if(mine,
            [](const auto& one) { return one->type() == QuestionsManager::TYPE_PUBLIC && one->answersCount() > 0; });
        return found == mine.end() ? nullptr : *found;
    };
    // Leaves the function on a time-out, so that showAnswers() is not called without a question.
    ASSERT_TRUE(phone.untilTrue([&] { return findOpen() != nullptr; }));
    QuestionTaps::showAnswers(findOpen());
    // The chat that was open before could satisfy the wait at once if its kind were not checked,
    // too.
    EXPECT_TRUE(phone.untilTrue([] {
        const auto chat = ChatManager::getCurrentChat();
        return chat && chat->isPublicQuestion() && !chat->messages().empty();
    }));
}

// Who reads the answers folds the question.
void foldQuestion(Phone& phone)
{
    openPublicAnswers(phone);
    phone.rest();
    // On a stage of 400 by 800 this is (200, 480), a little below the middle.
    phone.tap(phone.stage().width() / 2, 0.6 * phone.stage().height());
}

// Below the composer, which stays in sight.
void attachToAnswers(Phone& phone)
{
    openPublicAnswers(phone);
    phone.rest();
    // The same 1.1 fingers from the left as the attachments of an ordinary chat; the hint in the
    // text field gives the height.
    phone.tap(1.1 * Config::FINGER_SIZE(), phone.centre(Lang::typeMessage).y());
}

// With the buttons of who has asked.
void openAnswer(Phone& phone)
{
    EXPECT_TRUE(phone.untilTrue([] { return QuestionsManager::getMine().size() > 1; }));
    const auto mine = QuestionsManager::getMine();
    // Looks for a question with at least two answers; the wait above has only made sure that there
    // are two questions.
    const auto question = std::ranges::find_if(mine, [](const auto& one) { return one->answersCount() > 1; });
    // Has to come before the iterator is followed, which must not happen at the end of the list.
    ASSERT_NE(question, mine.end());
    const QString uid = (*question)->uid();
    // Loading brings its result later, so the chat is waited for by the uid of its question before
    // it is handed to the screen.
    AnswersManager::loadAnswersFromPHP(uid);
    EXPECT_TRUE(phone.untilTrue([&uid] { return AnswersManager::getChatByQuestionUID(uid) != nullptr; }));
    const auto data = make<ChatScreenData>();
    data->chatVO = AnswersManager::getChatByQuestionUID(uid);
    MobileGui::showChatScreen(data);
}

const Posture rows[] = {
    {"questions", &browse},
    {"homeQuestions", &browseAtHome},
    {"askQuestion", &compose},
    {"askQuestionOffline",
        [](Phone& phone) {
            Reachability::setNetwork(false);
            // The form is opened after the app itself has noticed the loss, so that the posture
            // shows it offline from the start.
            EXPECT_TRUE(phone.untilTrue([] { return !NetworkManager::isConnected(); })); // a desktop asks the bank
            compose(phone);
        },
        {{"is written over", "the form scrolls below the strip, which is dark"}}},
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
            // The title is read and put in capitals when the posture runs, not when the table is
            // built.
            DialogManager::showQuestionInfoDialog(
                UsersManager::getFullUserData("u2001"), {}, Lang::controlPanel.text().toUpper());
        },
        {{"ANNA KELLER\"", "capital letters need no room below their line"}}},
    {"answers", &showAnswers},
    {"answer", &openAnswer},
    {"publicAnswers", &openPublicAnswers},
    {"publicAnswersFolded", &foldQuestion},
    {"publicAnswersAttachments", &attachToAnswers},
    {"likes", [](Phone&) { DialogManager::showQuestionsReactionsDialog(Lang::topLikes, "q1", "c1"); }},
    {"questionAlert",
        [](Phone&) {
            DialogManager::alertQuestionInfo({.title = Lang::textWarning,
                .text = Lang::areYouSureQuitApplication,
                .buttons = {Lang::textOk, Lang::textCancel}});
        }},
};
}

INSTANTIATE_TEST_SUITE_P(question, PostureTest, PostureTest::all(rows), &PostureTest::nameOf);
