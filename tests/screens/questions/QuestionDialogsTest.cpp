/*
 * Runs the app through AppTest against a server steered by server.tell(), and checks the dialogs
 * around questions: the asker's card, the stored answers, alerts with links, the ban notice and
 * the line breaks of labels. The fixture signs in and loads the user's questions first, because
 * tests find a question's uid by its text through own(). Dialog callbacks append to choices, so
 * comparing the whole vector reveals a doubled report as well as a missing one. Failures must be
 * told to the server before the step that is to meet them.
 */
#include "MobileGui.h"
#include "data/screenAction/customActions/CallChatInfoAction.h"
#include "langs/Lang.h"
#include "screens/questions/TextCell.h"
#include "support/AppTest.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/questionsManager/QuestionsStatisticsManager.h"
#include "sys/questionsManager/complainAbout.h"
#include "sys/store/Store.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "utils/findFirst.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/QuestionsStatVO.h"
#include "vo/users/UserVO.h"

#include <algorithm>

namespace {
class QuestionDialogsTest : public AppTest {
protected:
    QuestionDialogsTest()
    {
        start();
        signIn();
        EXPECT_TRUE(until("Anna Keller"));
        // The result is dropped here; the wait below polls the same list until the pizza question
        // is in it, so tests can call own() at once.
        QuestionsManager::getMine();
        EXPECT_TRUE(untilTrue([this] { return !own("What is the best pizza in town?").isNull(); }));
    }

    // Needs the exact text and gives a null string while no question has it, which is what the
    // constructor's isNull() waits on.
    QString own(const QString& text) const
    {
        for (const auto& question : QuestionsManager::getMine())
            if (question->text() == text)
                return question->uid();
        return {};
    }

    void openCard()
    {
        const auto user = make<UserVO>();
        // The tag in the name must come out as plain text: the card is expected to show TOM
        // <B>FORD, upper-cased but not parsed.
        user->setDataFromContactObject({{"uid", "u2000"}, {"name", "Tom <b>Ford"}});
        DialogManager::showQuestionInfoDialog(
            user, [this](int choice) { choices.push_back(choice); }, "Control panel");
        seconds(1);
    }

    std::vector<int> choices {};
};
}

TEST_F(QuestionDialogsTest, theCardTellsOneChoice)
{
    openCard();
    EXPECT_TRUE(sees("TOM <B>FORD"));
    EXPECT_TRUE(until("SINCE"));
    tap("Complain Spam");
    seconds(1);
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
    openCard();
    pressKey("back");
    seconds(1);
    // Two cards were closed, one by a button and one by back, yet a single entry is expected; a
    // second would mean that a choice was told twice or that back counted as one.
    EXPECT_EQ(choices, std::vector {2});

    // The statistics are his, not the user's own with their amounts.
    openCard();
    tap("Show statistics");
    EXPECT_TRUE(until("Right answers"));
    EXPECT_FALSE(sees("Total earnings:"));
}

TEST_F(QuestionDialogsTest, theCardOfAPublicQuestionIsAboutWhoAsked)
{
    Store::save(Store::VAR_DO_NOT_SHOW_QUESTION_RULES, true); // they would lie above it
    std::shared_ptr<QuestionVO> question;
    ASSERT_TRUE(untilTrue([&] {
        question = findFirst(QuestionsManager::getNotResolved(),
            [](const auto& each) { return each->text() == "What was your best holiday?"; });
        return question != nullptr;
    }));
    AnswersManager::answer(question);
    ASSERT_TRUE(until("By train to the sea"));
    seconds(1);
    make<CallChatInfoAction>()->execute();
    seconds(1);
    tap("Start private chat");
    EXPECT_TRUE(untilTrue([&] {
        const auto chat = ChatManager::getCurrentChat();
        // The partner must be the asker himself, not somebody who answered in the public chat. The
        // chat is tested first since there may be none while screens change.
        return chat && chat->type() == ChatRoomType::PRIVATE && chat->partner()->uid() == question->userUID();
    }));
}

TEST_F(QuestionDialogsTest, storedAnswersStayWhenNewOnesFail)
{
    const QString uid = own("Where can one swim in the lake?");
    AnswersManager::getAnswersByQuestionUID(uid);
    ASSERT_TRUE(until("But mind the boats."));
    DialogManager::closeDialog();
    seconds(1);
    EXPECT_FALSE(QuestionsManager::answersDialogOpened);

    const QString news = "And the swans!";
    server.tell("replies " + uid + " u2005 " + news);
    // The new answer must be stored before the next loading is made to fail, or the later tap on
    // it would have nothing to find.
    ASSERT_TRUE(untilTrue([&] {
        return std::ranges::any_of(
            AnswersManager::getAllAnswers(), [&](const auto& chat) { return chat->message() == news; });
    }));
    server.tell("fail question.getAnswers que..02 Try later");
    AnswersManager::getAnswersByQuestionUID(uid);
    ASSERT_TRUE(until(Lang::errorAnswersLoading));
    server.tell("drop");
    EXPECT_TRUE(untilTrue([&] { return !sees(Lang::errorAnswersLoading); }, 30)) << "the connection is back";
    seconds(0.5);
    tap(news);
    EXPECT_TRUE(until("Everywhere!"));
    EXPECT_EQ(MobileGui::mainScreenClass(), &Screens::ChatScreen);
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
}

TEST_F(QuestionDialogsTest, aLateFailureClosesOnlyTheAnswers)
{
    const QString uid = own("Where can one swim in the lake?");
    // The complaint is told to fail and to be slow, so its failure arrives only after the test has
    // gone on to its next step.
    const auto throwAway = [&] {
        server.tell("fail complain.add io");
        server.tell("slow 500");
        const auto chat = AnswersManager::getChatByQuestionUID(uid);
        complainAbout(*QuestionsManager::getQuestionByUID(uid), *chat, "Stop");
    };
    AnswersManager::getAnswersByQuestionUID(uid);
    ASSERT_TRUE(until("But mind the boats."));
    throwAway();
    ASSERT_TRUE(until(Lang::noInternetConnection));
    DialogManager::closeDialog();
    seconds(1);

    throwAway();
    // The alert is opened while the complaint is still pending. It must outlast the failure, whose
    // notice shows only once the alert is closed.
    DialogManager::alert({.text = "Half a form"});
    seconds(2);
    EXPECT_TRUE(sees("Half a form"));
    DialogManager::closeDialog();
    EXPECT_TRUE(until(Lang::noInternetConnection));
}

TEST_F(QuestionDialogsTest, linksOfTheAlertTellOnce)
{
    const auto open = [this] {
        DialogManager::alertQuestionInfo(
            {.title = "Answer", .text = "What now?", .buttons = {"Accept"}, .callback = [this](int choice) {
                 choices.push_back(choice);
             }});
        seconds(1);
    };
    open();
    tap("Stop this chat");
    tap("Stop this chat");
    EXPECT_TRUE(DialogManager::hasOpenedDialog);
    tap("Accept");
    seconds(1);
    open();
    tap("Tips");
    seconds(1);
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
    // Four taps leave two entries: the first alert adds one although it was tapped three times,
    // the second adds one for Tips.
    EXPECT_EQ(choices, (std::vector {3, 4}));
}

TEST_F(QuestionDialogsTest, aBanShowsUntilItEnds)
{
    const auto tell = [](const QString& hash, int banned) {
        QuestionsStatisticsManager::getMyStat(true)->setData({{"hash", hash},
            {"stat",
                QJsonObject {{"banned", banned}, {"banReason", ""}, {"rating", 12.5},
                    {"money", QJsonObject {{"received", 1234.05}}}}}});
        QuestionsStatisticsManager::S_MY_STAT.invoke();
    };
    tell("h1", 1);
    MobileGui::changeMainScreen(Screens::UserQuestionsStatScreen);
    seconds(2);
    EXPECT_TRUE(sees("Banned"));
    // The empty banReason is shown as this text.
    EXPECT_TRUE(sees("No reason"));
    // The rating 12.5 is expected with two decimals, hence .50; the money, 1234.05, could not give
    // that ending.
    EXPECT_TRUE(sees(".50"));
    tell("h2", 0);
    seconds(0.5);
    EXPECT_FALSE(sees("Banned"));
    EXPECT_FALSE(sees("Reason for ban:"));
}

TEST(TextCellTest, labelsBreakNearTheirMiddle)
{
    // The break goes to the space nearest the middle. The third label has 24 characters and spaces
    // at 6, 10 and 16, so 10 is closest to 12; in "aa bb cc" the space at 5 beats the one at 2,
    // the middle being 4. A single word stays whole.
    for (const auto& [label, lines] :
        {std::pair<QString, QString> {"Right answers", "Right\nanswers"}, {"Answers", "Answers"},
            {"aaaaaa bbb ccccc ddddddd", "aaaaaa bbb\nccccc ddddddd"}, {"aa bb cc", "aa bb\ncc"}})
        EXPECT_EQ(TextCell::broken(label), lines);
}
