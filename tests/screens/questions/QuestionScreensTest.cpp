/*
 * Walks through the question screens by taps, typing and screen changes while the server is told
 * to hold, fail or release its replies. QuestionScreensTest begins on the list of questions and
 * checks what becomes of drafts, questions under way, scroll positions and the strip about the
 * rules when the user is refused, interrupted or comes back. ExtraTipsTest opens the popup for
 * tips directly and reads the outcome from QuestionsManager. Replies are awaited with until() or
 * untilTrue(), while seconds() lets a screen settle before the next tap, so steps should not be
 * reordered without their waits.
 */
#include "Config.h"
#include "MobileGui.h"
#include "data/screenAction/customActions/CreateRavloQuestionAction.h"
#include "gui/list/ContextCollectionBuilder.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "screens/questions/QuestionTaps.h"
#include "support/AppTest.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayState.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/questionsManager/complainAbout.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/screen/ScreenData.h"

#include <QDateTime>

#include <algorithm>
#include <cmath>

namespace {
class QuestionScreensTest : public AppTest {
protected:
    QuestionScreensTest()
    {
        start();
        signIn();
        EXPECT_TRUE(until("Anna Keller"));
        open();
        EXPECT_TRUE(until("Who walks my dog on Friday?"));
        seconds(1);
    }

    void open()
    {
        MobileGui::changeMainScreen(Screens::EmergencyScreen);
        seconds(1);
    }

    void openComposer()
    {
        // The strip moves the rows when it comes.
        EXPECT_TRUE(until("Get money! Read rules."));
        seconds(1);
        tap("Ask new question");
        seconds(1);
    }
    void write(const QString& text)
    {
        openComposer();
        tap("Type a message...");
        type(text);
    }
    void send()
    {
        // The button is hit by position, not by text: half a finger from the right and lower
        // edges. With a FINGER_SIZE of 80 the tap lands 40 from both.
        const int corner = Config::FINGER_SIZE() / 2;
        tap(stage().width() - corner, stage().height() - corner);
    }
    // And back, as after a call.
    void lookElsewhere()
    {
        ScreenData way;
        // The way back has to be stored before the switch to RootScreen, since backScreen and
        // backScreenData are what later brings the same screen up again.
        MobileGui::setBackToMainScreen(way);
        MobileGui::changeMainScreen(Screens::RootScreen);
        seconds(1);
        MobileGui::changeMainScreen(*way.backScreen, way.backScreenData, 1);
        seconds(1);
    }
};

class ExtraTipsTest : public AppTest {
protected:
    ExtraTipsTest()
    {
        start();
        const auto options = make<SystemOptionsVO>();
        options->currencyList = {"EUR", "RUB"};
        // The currencies are put straight into the payment state, so the popup can offer EUR and
        // RUB without a login to the payments.
        PayState::get().account.options = options;
    }
    // PayState is shared beyond this fixture; without the reset the next test would start with
    // these options.
    ~ExtraTipsTest() override { PayState::get().account.options = nullptr; }

    void open(const QString& amount)
    {
        DialogManager::showExtraTipsPopup({.amount = amount, .type = QuestionsManager::TYPE_PUBLIC});
        seconds(1);
    }
    void choose(const QString& text)
    {
        tap(text);
        seconds(1);
    }
};
}

TEST_F(QuestionScreensTest, aRefusedQuestionIsNotLost)
{
    write("Who am I?");
    // A secret question without tips is refused before anything is sent, which the count of 0
    // calls below proves. The text must then still be there to be sent once the mode is off.
    QuestionsManager::saveSecretMode(true);
    send();
    EXPECT_TRUE(until(Lang::textIncognitoTips));
    EXPECT_EQ(server.callsOf("question.create"), 0);
    tap("OK");
    EXPECT_TRUE(until("Who am I?")); // behind a notice at first
    QuestionsManager::saveSecretMode(false);
    send();
    // Answers come in one after another, so either number may be on the screen when it is looked
    // at.
    const auto hasAnswers = [this] { return sees("+1 answer") || sees("+2 answers"); };
    ASSERT_TRUE(untilTrue(hasAnswers));
    EXPECT_FALSE(QuestionsManager::getCurrentQuestion()->incognito());

    // Who looks at an answer comes back to his question, not to a new one.
    lookElsewhere();
    EXPECT_TRUE(sees("Who am I?") && hasAnswers());
}

TEST_F(QuestionScreensTest, whoThrowsAllAnswersAwayIsRidOfHisPromise)
{
    write("Who has a ladder?");
    // The promise is saved before sending so that it belongs to the question when its answers
    // arrive; it is what keeps the trash from closing it.
    QuestionsManager::saveTipsForCurrentQuestion(10, "EUR");
    send();
    ASSERT_TRUE(until("+2 answers"));
    const auto question = QuestionsManager::getCurrentQuestion();
    // The icon is hit by position too: half a finger from the right edge, at half the height of
    // the top bar.
    const auto tapTrash = [this] { tap(stage().width() - Config::FINGER_SIZE() / 2, Config::TOP_BAR_HEIGHT() / 2); };
    tapTrash();
    seconds(1);
    EXPECT_TRUE(sees("Who has a ladder?"));
    EXPECT_EQ(server.callsOf("question.close"), 0) << "who answers relies on the reward";
    // The list offers no action either as long as there are answers to a question with a reward;
    // after the last one is thrown away it offers exactly one.
    EXPECT_TRUE(ContextCollectionBuilder::forQuestion(*question).empty());

    AnswersManager::loadAnswersFromPHP(question->uid());
    // Starts from two answers: the first pass waits for a count of 1, the second for 0. Waiting
    // for the count before going on keeps the next pass from complaining about the same answer
    // again.
    for (int left = 1; left >= 0; --left) {
        ASSERT_TRUE(untilTrue([&] { return AnswersManager::getNextAnswer(question->uid(), "") != nullptr; }));
        complainAbout(*question, *AnswersManager::getNextAnswer(question->uid(), ""), "Stop");
        ASSERT_TRUE(untilTrue([&] { return question->answersCount() == left; }));
    }
    open();
    EXPECT_EQ(ContextCollectionBuilder::forQuestion(*question).size(), 1u);
    tap("Mine");
    ASSERT_TRUE(until("Who has a ladder?"));
    seconds(1);
    tap("Who has a ladder?");
    ASSERT_TRUE(until("Extra tips"));
    seconds(1);
    tapTrash();
    EXPECT_TRUE(untilTrue([&] { return question->status() == "removed"; }));
}

TEST_F(QuestionScreensTest, aQuestionOnItsWayStaysAsItLeft)
{
    write("Who sees my name?");
    // Holding the reply keeps the question on its way for as long as the test needs; the wait for
    // one call makes sure that it has really left.
    server.tell("hold question.create");
    send();
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("question.create") == 1; }));
    tap("Secret mode:");
    seconds(1);
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
    // The tap opened no dialog, so the mode is now changed behind the screen. The question left
    // without it and must still show Off after the release.
    QuestionsManager::saveSecretMode(true);
    server.tell("release");
    ASSERT_TRUE(until("+1 answer"));
    EXPECT_TRUE(sees("Off"));
    EXPECT_FALSE(QuestionsManager::getQuestionSecretMode()) << "an addition would say so";
}

TEST_F(QuestionScreensTest, whatDidNotLeaveIsThereTheNextTime)
{
    server.tell("fail question.create io");
    write("Is anybody there?");
    send();
    // The failed text is first kept as unsent and then shown in the field again. Both are awaited
    // before leaving, so the reopened composer is tested with a text already saved.
    ASSERT_TRUE(untilTrue([] { return !QuestionsManager::getUnsentText().isEmpty(); }));
    ASSERT_TRUE(until("Is anybody there?"));
    MobileGui::changeMainScreen(Screens::RootScreen);
    seconds(1);
    open();
    openComposer();
    EXPECT_TRUE(sees("Is anybody there?"));
}

TEST_F(QuestionScreensTest, whoIsInterruptedGoesOnWhereHeWas)
{
    write("Who knows a plumber");
    // The kind is changed as well as the text, so that the return has to restore both.
    tap("Private");
    seconds(1);
    tap("Public");
    seconds(1);
    lookElsewhere();
    EXPECT_TRUE(sees("Who knows a plumber") && sees("Public"));
    // Back is a decision to leave and drops the draft, unlike a change of screen from outside,
    // which keeps it.
    pressKey("back");
    seconds(1);
    openComposer();
    EXPECT_FALSE(sees("Who knows a plumber")) << "he had left it himself";

    tap("Type a message...");
    type("Who sells a bike");
    MobileGui::changeMainScreen(Screens::RootScreen);
    seconds(1);
    // Opens the composer afresh instead of through a stored way back; the draft has to be found
    // all the same.
    make<CreateRavloQuestionAction>()->execute();
    seconds(1);
    EXPECT_TRUE(sees("Who sells a bike")) << "nothing led back";
}

TEST_F(QuestionScreensTest, whatIsPublishedDuringACallIsNotWrittenAnew)
{
    write("Who has a ladder?");
    server.tell("hold question.create");
    send();
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("question.create") == 1; }));
    ScreenData way;
    MobileGui::setBackToMainScreen(way);
    MobileGui::changeMainScreen(Screens::RootScreen);
    seconds(1);
    server.tell("release");
    // Publishing must be complete while another screen is shown, so this waits for the question to
    // appear among the user's own before going back.
    ASSERT_TRUE(untilTrue([] {
        const auto own = QuestionsManager::getMine();
        return std::ranges::any_of(own, [](const auto& each) { return each->text() == "Who has a ladder?"; });
    }));
    MobileGui::changeMainScreen(*way.backScreen, way.backScreenData, 1);
    seconds(1);
    // The stored way was made for a draft but must now lead to the published question, with no
    // unsent text left that could be sent a second time.
    EXPECT_TRUE(QuestionsManager::getCurrentQuestion());
    EXPECT_EQ(QuestionsManager::getUnsentText(), "");

    MobileGui::changeMainScreen(Screens::RootScreen);
    seconds(1);
    make<CreateRavloQuestionAction>()->execute();
    seconds(1);
    // A new start after that is empty: neither the published question nor its text may be taken up
    // again.
    EXPECT_FALSE(QuestionsManager::getCurrentQuestion() || sees("Who has a ladder?"));
}

TEST_F(QuestionScreensTest, eachQuestionKeepsWhatIsWrittenForIt)
{
    const auto own = QuestionsManager::getMine();
    // An iterator into own, which therefore has to live as long as compose() is used. The
    // assertion below keeps a missing question from being dereferenced.
    const auto unanswered = std::ranges::find_if(own, [](const auto& each) { return each->answersCount() == 0; });
    ASSERT_NE(unanswered, own.end());
    const auto compose = [&](bool isNew) {
        isNew ? QuestionTaps::ask() : QuestionTaps::edit(*unanswered);
        seconds(1);
    };
    // Both drafts are written before either is read; if they shared one place, the second would
    // overwrite the first and the checks below would fail.
    for (const bool isNew : {true, false}) {
        compose(isNew);
        tap("Type a message...");
        type(isNew ? "Who sells a bike" : "It is a blue one");
        MobileGui::changeMainScreen(Screens::RootScreen);
        seconds(1);
    }
    compose(true);
    EXPECT_TRUE(sees("Who sells a bike"));
    compose(false);
    EXPECT_TRUE(sees("It is a blue one"));
    pressKey("back"); // to the new one
    seconds(1);
    EXPECT_TRUE(sees("Who sells a bike") && !sees("It is a blue one"));
}

TEST_F(QuestionScreensTest, whatWasClosedMeanwhileLeadsBack)
{
    // The question is still listed when tapped, but the server calls it closed. The user gets the
    // reason, lands on the list again, and the stale entry is gone.
    server.tell("fail question.answer que..07 Closed");
    tap("Who walks my dog on Friday?");
    EXPECT_TRUE(until(Lang::questionResolved));
    ASSERT_TRUE(until("Ask new question"));
    EXPECT_FALSE(sees("Who walks my dog on Friday?"));
}

TEST_F(QuestionScreensTest, aReplyWithoutAChatIsExplainedOnce)
{
    // The reply succeeds but holds no chat. Only the message about the data format may appear, not
    // the general one on top of it.
    server.tell(R"(answer question.answer {"latest": 1})");
    tap("Who walks my dog on Friday?");
    EXPECT_TRUE(until("Server Error: Wrong data format"));
    EXPECT_FALSE(sees(Lang::somethingWentWrong));
    tap("Ok");
    EXPECT_TRUE(until("Ask new question"));
}

TEST_F(QuestionScreensTest, eachListKeepsItsPlace)
{
    // Another list takes the strip away.
    ASSERT_TRUE(until("Get money! Read rules."));
    tap("Mine");
    seconds(1);
    tap("All");
    seconds(1);
    const double middle = stage().width() / 2;
    // Each drag moves the list by 30% of the height, for example from 800 to 500 on a stage of
    // 1000. The limit of 8 ends the search if the question never appears, and the pause lets the
    // list come to rest before it is measured.
    for (int i = 0; i < 8 && !sees("Tea or coffee?"); ++i) {
        drag({middle, stage().height() * 0.8}, {middle, stage().height() * 0.5});
        seconds(2);
    }
    ASSERT_TRUE(sees("Tea or coffee?"));
    const double y = centre("Tea or coffee?").y();
    tap("Log");
    ASSERT_TRUE(until("Tea, of course."));
    tap("All");
    seconds(0.5);
    EXPECT_NEAR(centre("Tea or coffee?").y(), y, 1);
    // Nor do news move what is read.
    const auto count = [] { return QuestionsManager::getNotResolved().size(); };
    const auto before = count();
    server.tell("asks u2003 Is this new?");
    // Without this wait the position would be compared before the new question arrived, and the
    // check would prove nothing.
    ASSERT_TRUE(untilTrue([&] { return count() > before; }));
    seconds(1);
    EXPECT_NEAR(centre("Tea or coffee?").y(), y, 1);
    // Also for the next screen of its kind.
    drag({middle, y}, {middle, y - Config::FINGER_SIZE()});
    seconds(2);
    const double last = centre("Tea or coffee?").y();
    // If the drag had not moved the list, the comparison after reopening could pass with the old
    // position.
    ASSERT_NE(last, y);
    pressKey("back");
    seconds(1);
    open();
    EXPECT_NEAR(centre("Tea or coffee?").y(), last, 1);
}

TEST_F(QuestionScreensTest, theWayToTheRulesIsClosedForGood)
{
    const QString text = "Get money! Read rules.";
    ASSERT_TRUE(until(text));
    seconds(1);
    // Aims at the mark that closes the strip: half a finger from the right edge and a tenth of a
    // finger above the centre of the text.
    tap(stage().width() - Config::FINGER_SIZE() / 2.0, centre(text).y() - Config::fingers(0.1));
    seconds(1);
    EXPECT_FALSE(sees(text));
    MobileGui::changeMainScreen(Screens::RootScreen);
    seconds(1);
    open();
    // The strip comes some time after the screen, so looking at once would find it missing even if
    // it were about to return.
    seconds(2);
    EXPECT_FALSE(sees(text));
}

TEST_F(ExtraTipsTest, nothingIsPromisedUntilTheUserConfirms)
{
    open("1");
    EXPECT_TRUE(sees("3")) << "the least for a public question";
    choose("EUR");
    pressKey("back");
    seconds(1);
    // NaN stands for no tips at all; a chosen currency alone must not turn into a promise.
    EXPECT_TRUE(std::isnan(QuestionsManager::getTipsAmount()));
    open("50");
    choose("EUR");
    choose("RUB");
    // Changing to RUB replaces the 50 by 180 in the popup, but Cancel leaves nothing of it behind.
    EXPECT_TRUE(sees("180"));
    choose("Cancel");
    EXPECT_TRUE(std::isnan(QuestionsManager::getTipsAmount()));
    open("50");
    choose("OK");
    EXPECT_EQ(QuestionsManager::getTipsAmount(), 50);
    // No currency was tapped in this popup, so the RUB of the cancelled one must not have
    // lingered.
    EXPECT_EQ(QuestionsManager::getTipsCurrency(), "EUR");
}

TEST_F(ExtraTipsTest, onlyANumberIsAnAmount)
{
    using Case = std::pair<const char*, double>;
    // NAN marks input that gives no amount: leading zeros, a lone point, a third decimal. The 0
    // follows 7.12 on purpose of the check, as the amount stored just before must then be gone.
    for (const auto& [typed, amount] : {Case {"007", NAN}, {".", NAN}, {"7.123", NAN}, {"7.12", 7.12}, {"0", NAN}}) {
        open({});
        choose("Amount");
        type(typed);
        choose("OK");
        // NaN is not equal even to itself, so the expected absence of an amount needs a branch of
        // its own.
        EXPECT_TRUE(std::isnan(amount) ? std::isnan(QuestionsManager::getTipsAmount())
                                       : QuestionsManager::getTipsAmount() == amount)
            << typed << ' ' << QuestionsManager::getTipsAmount();
        // Wrong input keeps the popup open for correction. A 0 closes it like a valid amount, but
        // leaves no tips.
        EXPECT_EQ(DialogManager::hasOpenedDialog, std::isnan(amount) && QString(typed) != "0") << typed;
        DialogManager::closeDialog();
        seconds(1);
    }
}

TEST_F(ExtraTipsTest, anAccountThatCouldNotBeAskedForIsNoMissingOne)
{
    Clock::setManual(QDateTime::currentMSecsSinceEpoch()); // the payments compare it with theirs
    server.tell("fail europe/login 5000 The house is closed");
    signIn("795550209"); // without promises of tips
    ASSERT_TRUE(untilTrue(&PayAPIManager::hasErrorGettingMainAPI));
    // The sign-in also starts the question whether older tips are unpaid. Its answer has to be
    // known before the tap, or that would decide what the tap shows.
    ASSERT_TRUE(untilTrue([] {
        return QuestionsManager::checkForUnsatisfiedQuestionWithTipsExists() != QuestionsManager::Unpaid::Unknown;
    }));
    MobileGui::changeMainScreen(Screens::QuestionCreateUpdateScreen);
    seconds(1);
    // The login is told to fail again for the attempt that the first tap sets off. Nothing is told
    // before the second tap, which therefore gets through to the popup.
    server.tell("fail europe/login 5000 The house is closed");
    choose(Lang::extraTipsBody);
    EXPECT_TRUE(until(Lang::pleaseTryLater));
    choose(Lang::extraTipsBody);
    EXPECT_TRUE(until(Lang::addExtraTips));
}
