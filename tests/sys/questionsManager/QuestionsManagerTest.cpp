/*
 * Follows questions and the chats that answer them through list, composer, acceptance, payment and
 * logout, on a test server that obeys text commands. The fixture signs in, brings the list into
 * view and records failures, publications and the last dialog in static members. A test mostly
 * loads the list, finds a record by its text, scripts the server, acts, and polls until the result
 * shows. For what must not happen it lets a fixed time pass and then compares call counts or the
 * texts at the server. Records are held by pointer across reloads, so many checks need the manager
 * to update a known question in place.
 */
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/questionsManager/QuestionLists.h"

#include "data/SelectorItemData.h"
#include "langs/Lang.h"
#include "platform/Reachability.h"
#include "support/EngineTest.h"
#include "sys/auth/Auth.h"
#include "sys/auth/SessionEnd.h"
#include "sys/categories/CategoryManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/SentPayments.h"
#include "sys/questionsManager/OpenAnswers.h"
#include "sys/questionsManager/QuestionsStatisticsManager.h"
#include "sys/questionsManager/complainAbout.h"
#include "sys/store/Store.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "utils/Json.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/QuestionsStatVO.h"

#include <algorithm>
#include <cmath>

namespace {
using Question = QuestionsManager::Question;
using Questions = QuestionsManager::Questions;

// The finders are static so that polling lambdas without a capture can call them. Whatever a test
// needs beyond a signed-in user with the list in view, it sets up itself, usually with load().
class QuestionsManagerTest : public EngineTest {
protected:
    QuestionsManagerTest()
    {
        // The managers and the handlers come before signIn(), so that whatever signing in sets off
        // already finds them listening.
        AnswersManager::init();
        QuestionsManager::init();
        SentPayments::init();
        QuestionsManager::S_QUESTION_CREATE_FAIL.add(+[] { ++failures; });
        QuestionsManager::S_CURRENT_QUESTION_UPDATED.add(+[] { ++published; });
        DialogManager::S_SHOW.add(&onDialog);
        // These are static and outlive the fixture object; without the reset a test would start
        // with the counts of the one before.
        failures = published = 0;
        alert.clear();
        signIn();
        QuestionsManager::setInOut(true);
    }
    ~QuestionsManagerTest() override { DialogManager::S_SHOW.remove(&onDialog); }

    // Keeps the text of the latest dialog and closes it at once, so none stays open in front of
    // the next step. Data of another kind leaves an empty text.
    static void onDialog(const ScreenClass*, const std::shared_ptr<ScreenData>& data)
    {
        const auto dialog = std::dynamic_pointer_cast<DialogData>(data);
        alert = dialog ? dialog->text : QString();
        DialogManager::closeDialog();
    }

    // Brings in the whole list. ASSERT_TRUE returns from this helper alone: after a timeout the
    // calling test goes on with a short list.
    void load()
    {
        // Called for its effect: asking for the list is what starts loading it. The result is
        // still incomplete, so the poll below asks again until more than 20 entries are there.
        QuestionsManager::getNotResolved();
        ASSERT_TRUE(untilTrue([] { return QuestionsManager::getNotResolved().size() > 20; }));
    }

    // The texts serve as keys here. The first match wins, and null means that the list has no such
    // question, so the result can go straight into EXPECT_TRUE or EXPECT_FALSE.
    static Question find(const Questions& list, const QString& text)
    {
        for (const Question& question : list)
            if (question->text() == text)
                return question;
        return nullptr;
    }
    static Question own(const QString& text) { return find(QuestionsManager::getMine(), text); }
    static Question shown(const QString& text) { return find(QuestionsManager::getNotResolved(), text); }

    // Publishes a new question and returns its record. The caller has to test the result for null,
    // because the wait may run out without a publication.
    Question ask(const QString& text)
    {
        const int before = published;
        // Without a current question the text creates a new one; with one it would be added to
        // that question.
        QuestionsManager::setCurrentQuestion(nullptr);
        QuestionsManager::createUpdateQuestion(text);
        // The lambda copies "before", while "published" is static and is read afresh at each poll.
        untilTrue([=] { return published > before; });
        return QuestionsManager::getCurrentQuestion();
    }

    // The list comes into view again.
    static void lookAgain()
    {
        QuestionsManager::setInOut(false);
        QuestionsManager::setInOut(true);
        // The result is dropped; the call is there to make the manager look at the list while it
        // is in view.
        QuestionsManager::getMine();
    }

    // For what must not come from the server.
    void wait()
    {
        // The condition never comes true, so the full 0.3 seconds pass.
        untilTrue([] { return false; }, 0.3);
    }

    // Several within a second are one.
    void waitForNews()
    {
        // Longer than the second within which news are gathered, so the one request they lead to
        // has been made when this returns.
        untilTrue([] { return false; }, 1.5);
    }

    // Any user may say so.
    static void announce(const QuestionVO& question, const QString& chatUID = "c")
    {
        // The chat need not exist: the default "c" and the invented names in the tests stand for
        // claims that nobody has checked.
        WSClient::S_QUESTION_UPDATED.invoke({{"quid", question.uid()}, {"action", "take"}, {"chatUID", chatUID}});
    }

    // Not only those that the list has.
    Question known(const QString& text)
    {
        // Asks for the question of each answer chat first, because a question the user answers may
        // be missing from the list until it is fetched by its uid. The return value is not needed;
        // the search in getAll() finds what has arrived.
        const auto look = [&] {
            for (const auto& chat : AnswersManager::getAllAnswers())
                QuestionsManager::getQuestionByUID(chat->questionID());
            return find(QuestionsManager::getAll(), text);
        };
        EXPECT_TRUE(untilTrue([&] { return look() != nullptr; })) << text.toStdString();
        return look();
    }

    // The chat with that user, from the list of answers.
    ChatManager::Chat answerChat(const Question& question, const QString& userUID)
    {
        // Asking for all answers also gets them loaded, so polling this is enough. For a question
        // of somebody else, pass its author: the chat with the author is the one in which the
        // signed-in user answers.
        const auto find = [&]() -> ChatManager::Chat {
            for (const auto& chat : AnswersManager::getAllAnswers())
                if (chat->questionID() == question->uid() && chat->getUser(userUID))
                    return chat;
            return nullptr;
        };
        EXPECT_TRUE(untilTrue([&] { return find() != nullptr; }));
        return find();
    }

    static inline int failures = 0;
    static inline int published = 0;
    static inline QString alert {};
};
}

TEST_F(QuestionsManagerTest, theNewestTipsLeadTheListOfAll)
{
    load();
    const Questions all = QuestionsManager::getNotResolved();
    // The first row has no uid and is no question of the server, so the questions begin at index
    // 1.
    EXPECT_TRUE(all[0]->uid().isEmpty());
    EXPECT_EQ(all[1]->text(), "Who walks my dog on Friday?");
    EXPECT_EQ(all[2]->text(), "Who translates a letter into Spanish for me?");
    // Indexes 1 and 2 hold the questions with tips that lead the list; the last of them is the one
    // this uid names.
    EXPECT_EQ(QuestionsManager::getLastTipsQUID(), all[2]->uid());
    EXPECT_EQ(all[3]->text(), "Hello! How does this work?");
    EXPECT_TRUE(shown("Tea or coffee?")) << "full, but the user answers it";
    EXPECT_FALSE(shown("哪里可以买到好茶？")) << "full";
    EXPECT_FALSE(shown("Who comes to the cinema with me?")) << "dating";
    EXPECT_FALSE(shown("How do I cut a hedge?"));
    EXPECT_TRUE(own("How do I cut a hedge?"));
    EXPECT_TRUE(find(QuestionsManager::getOther(), "Tea or coffee?"));
    EXPECT_FALSE(find(QuestionsManager::getOther(), "How do I cut a hedge?")) << "the user's own";
    EXPECT_TRUE(find(QuestionsManager::getAll(), "How do I cut a hedge?"));

    QuestionsManager::setShowTipsOnly(true);
    // NaN stands for "no tip", so a plain comparison with 0 would not do. The row without a uid
    // stays in the filtered list.
    for (const Question& question : QuestionsManager::getNotResolved())
        EXPECT_TRUE(question->uid().isEmpty() || !std::isnan(question->tipsAmount()));
    // The first few, then the whole page; what is known is not sent again.
    EXPECT_EQ(callsOf("question.get"), 2);
}

TEST_F(QuestionsManagerTest, datesAreOnlyForWhoLooksForThem)
{
    load();
    const QString date = "Who comes to the cinema with me?";
    EXPECT_FALSE(shown(date));
    // Choosing category 5 does two things: it narrows the list and lets dating questions through,
    // which the unfiltered list leaves out.
    QuestionsManager::getFilteredQuestionsFromServer(
        {make<SelectorItemData>("", QJsonObject {{"id", 5}, {"name", "Dating"}})});
    EXPECT_TRUE(untilTrue([&] { return shown(date) != nullptr; }));
    EXPECT_EQ(QuestionsManager::getCategoriesFilter(), std::vector {5});
    EXPECT_TRUE(find(QuestionsManager::getOther(), date));
    // An empty choice lifts the filter. The next two checks do not wait, so the full list must
    // come from what is already known, and the dating question must be hidden again although it is
    // known by now.
    QuestionsManager::getFilteredQuestionsFromServer({});
    EXPECT_GT(QuestionsManager::getNotResolved().size(), 20);
    EXPECT_FALSE(shown(date));
}

TEST_F(QuestionsManagerTest, aNewConnectionBringsTheNewsAgain)
{
    load();
    seconds(4); // the list is fresh for a while
    Reachability::setNetwork(false);
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    Reachability::setNetwork(true);
    // Loading took two requests, so the third is the one that the new connection causes.
    ASSERT_TRUE(untilTrue([this] { return callsOf("question.get") == 3; }, 30));
    seconds(1);
    QuestionsManager::getNotResolved();
    server.tell("asks u2001 Who is awake?");
    ASSERT_TRUE(untilTrue([] { return shown("Who is awake?") != nullptr; }));
}

TEST_F(QuestionsManagerTest, whoeverWaitsForAQuestionGetsItThoughAPageCameFirst)
{
    server.tell("gateway question.get");
    Question found;
    // Kept apart from "found" because the callback may also bring null: this tells an empty reply
    // from no reply at all.
    bool isAnswered = false;
    QuestionLists::ask("q1", [&](const Question& question) {
        found = question;
        isAnswered = true;
    });
    ASSERT_TRUE(untilTrue([&] { return isAnswered; }));
    EXPECT_TRUE(found) << "the page says nothing of it";
}

// The request for it hangs on the connection before.
TEST_F(QuestionsManagerTest, theListIsAskedForAnewThoughARequestHangs)
{
    load();
    seconds(4);
    server.tell("hold question.get");
    // Loading made two requests. The replies are held, so none of the later ones ends, and still
    // each new connection has to add one: 3 after the first drop, 4 after the second.
    for (const int calls : {3, 4}) {
        server.tell("drop");
        ASSERT_TRUE(untilTrue([&] { return callsOf("question.get") == calls; })) << calls;
    }
}

TEST_F(QuestionsManagerTest, onlyItsAuthorClosesAQuestion)
{
    load();
    const Question question = shown("Who walks my dog on Friday?");
    // The signal carries the uid of whoever sent it, and the test picks that sender freely.
    const auto announce = [&](const QString& sender) { WSClient::S_QUESTION_CLOSED.invoke(question->uid(), sender); };
    const int calls = callsOf("question.get");
    announce("u2019");
    // News from a stranger lead to one look at the server and change nothing by themselves. The
    // same news from the author, below, take effect at once, without a poll.
    EXPECT_TRUE(untilTrue([&] { return callsOf("question.get") == calls + 1; }));
    EXPECT_TRUE(shown("Who walks my dog on Friday?"));
    announce(question->userUID());
    EXPECT_FALSE(shown("Who walks my dog on Friday?"));
}

TEST_F(QuestionsManagerTest, aClosedQuestionSaysWhetherItsRewardIsPaid)
{
    load();
    const Question question = shown("What was your best holiday?");
    ASSERT_FALSE(question->isPaid());
    const QJsonObject record {{"uid", question->uid()}, {"status", "resolved"}, {"paid", true},
        {"tips", QJsonObject {{"amount", 15}, {"currency", "EUR"}}},
        {"user", QJsonObject {{"uid", question->userUID()}}}};
    // Prepares the reply to the request that the closing sets off. The record names the same uid,
    // so it updates the question held above, and isPaid() turns true on that very object.
    server.tell("answer question.get " + Json::write(record));
    WSClient::S_QUESTION_CLOSED.invoke(question->uid(), question->userUID());
    EXPECT_TRUE(untilTrue([&] { return question->isPaid(); }));
}

TEST_F(QuestionsManagerTest, theUsersOwnAnswerCountsOnceUntilHeTakesItBack)
{
    load();
    const Question question = shown("Hello! How does this work?");
    // The answers of other people, as the base for the count: with the user's own it must become
    // others + 1 and later fall back.
    const int others = question->answersCount();
    ChatManager::openChatByQuestionUID(question->uid());
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hGetMessages") == 1; }));
    seconds(1);
    const QString chat = ChatManager::getCurrentChat()->uid();
    ChatManager::sendMessage("Like this");
    ASSERT_TRUE(untilTrue([&] { return question->answersCount() > others; }));
    // A second message of the same user must not take a second place. The wait is for the text at
    // the server, since the count is expected not to move and could not be polled for.
    ChatManager::sendMessage("Or like that");
    ASSERT_TRUE(untilTrue([&] { return textsAtServer(chat, 1).contains("Or like that"); }));
    seconds(1);
    EXPECT_EQ(question->answersCount(), others + 1);
    // Leaving the chat takes the answer back through question.closeAnswer; the count is read after
    // that call has ended and the question is free again.
    ChatManager::removeUser(chat);
    ASSERT_TRUE(untilTrue([&] { return callsOf("question.closeAnswer") == 1 && !question->busy; }));
    seconds(1);
    EXPECT_EQ(question->answersCount(), others);
}

TEST_F(QuestionsManagerTest, whoAnswersKeepsHisOnePlaceBeforeTheHistoryIsThere)
{
    load();
    // Without the history the app can't see from the messages whether the user has answered
    // before, and must still count him once.
    server.tell("hold chat.hGetMessages");
    struct Case {
        const char* text;
        int answers;
        bool isLater; // when the phone has looked for messages of its own
    };
    // The expected counts include the user himself: "Tea or coffee?" is full with him among its 5,
    // and the third question has 1 answer once he has written.
    for (const auto& [text, answers, isLater] : {Case {"Tea or coffee?", 5, true},
             {"Who is coming to the game?", 1, true}, {"Who walks my dog on Friday?", 1, false}}) {
        const Question question = known(text);
        // A question without answers has no chat to wait for. Otherwise the chat of the user's
        // earlier answer must be known before the question is opened.
        if (question->answersCount() > 0)
            answerChat(question, question->userUID());
        wait();
        ChatManager::openChatByQuestionUID(question->uid());
        ASSERT_TRUE(untilTrue([&] {
            const auto open = ChatManager::getCurrentChat();
            // Compares the records themselves: the chat must be tied to the same question object
            // whose count is checked below.
            return open && open->getQuestion() == question;
        }));
        if (isLater)
            wait();
        for (const char* words : {"One", "Two"}) {
            ChatManager::sendMessage(words);
            EXPECT_TRUE(untilTrue([&] {
                return textsAtServer(ChatManager::getCurrentChat()->uid(), 1).contains(words);
            })) << text
                << alert.toStdString();
        }
        // Late news could still raise the count, so they get their time before "One" and "Two" are
        // checked to be a single answer.
        waitForNews();
        EXPECT_EQ(question->answersCount(), answers) << text;
    }
    EXPECT_TRUE(shown("Tea or coffee?"));
    const Question last = known("Who walks my dog on Friday?");
    // Now the held histories arrive. Neither they nor a third message may count the user again, so
    // the last question stays at 1.
    releaseReplies();
    ChatManager::sendMessage("Three");
    waitForNews();
    EXPECT_EQ(last->answersCount(), 1);
}

TEST_F(QuestionsManagerTest, whoWasRejectedHoldsNoPlace)
{
    load();
    const Question question = shown("Tea or coffee?");
    // The chat itself is not used; this waits until the user's own answer to the question is
    // known.
    answerChat(question, question->userUID());
    const auto tell = [&](int answers) {
        const int calls = callsOf("question.get");
        // The two numbers are the answers given and the places there are. With "bind" false the
        // user holds none of them.
        server.tell(
            QStringLiteral(R"(answer question.get {"uid":"%1","status":"process","answers":[%2,5],"bind":false})")
                .arg(question->uid())
                .arg(answers));
        // The announcement makes the app ask for the question, and that request receives the
        // prepared reply.
        announce(*question);
        ASSERT_TRUE(untilTrue([&] { return callsOf("question.get") > calls; }));
        wait();
    };
    // 4 of 5 leaves a place free, so the question stays in the list. With 5 of 5 it goes, as the
    // user no longer has an answer there that would keep it in view.
    tell(4);
    EXPECT_TRUE(shown("Tea or coffee?"));
    tell(5);
    EXPECT_FALSE(shown("Tea or coffee?"));
}

TEST_F(QuestionsManagerTest, theServerAloneCountsAnswers)
{
    load();
    const Question question = shown("Who walks my dog on Friday?");
    const int answers = question->answersCount();
    const int calls = callsOf("question.get");
    // While the reply is held, the news that follow can't be settled by it, which shows how many
    // requests they lead to.
    server.tell("hold question.get");
    // Five claims of new answers with invented chats. They may cause one request together and must
    // not raise the count.
    for (int i = 0; i < 5; ++i)
        announce(*question, "invented " + QString::number(i));
    ASSERT_TRUE(untilTrue([&] { return callsOf("question.get") == calls + 1; }));
    // The reply on its way does not know of this one.
    server.tell("replies " + question->uid() + " u2006 I do");
    waitForNews();
    releaseReplies();
    // One more answer, not six: the invented ones add nothing. The real reply came while the first
    // request was under way, so a second one has to fetch it, which makes calls + 2.
    EXPECT_TRUE(untilTrue([&] { return question->answersCount() == answers + 1; }));
    EXPECT_EQ(callsOf("question.get"), calls + 2);
    EXPECT_TRUE(shown("Who walks my dog on Friday?"));
}

TEST_F(QuestionsManagerTest, whoAsksWritesThoughEveryPlaceIsTaken)
{
    load();
    const Question question = own("Where can one swim in the lake?");
    const auto chat = answerChat(question, "u2005");
    // The question has two answers to begin with; these three fill its five places.
    for (const char* person : {"u2006", "u2007", "u2009"})
        server.tell("replies " + question->uid() + ' ' + person + " In Thalwil");
    ASSERT_TRUE(untilTrue([&] { return question->answersCount() == 5; }));
    // The author has to be recognised without the history, as his right to write does not depend
    // on a free place.
    server.tell("hold chat.hGetMessages");
    ChatManager::openChatByVO(chat);
    ASSERT_TRUE(untilTrue([&] { return chat->getQuestion() == question; }));
    wait();
    ChatManager::sendMessage("Thank you");
    EXPECT_TRUE(untilTrue([&] { return textsAtServer(chat->uid(), 1).contains("Thank you"); })) << alert.toStdString();
}

TEST_F(QuestionsManagerTest, anAnswerIsReadAsOftenAsThereIsNews)
{
    load();
    const Question question = own("Where can one swim in the lake?");
    const auto chat = answerChat(question, "u2005");
    lookAt(Screens::ChatScreen);
    // Several rounds, since a mark that is cleared once must also come back and be cleared again.
    for (int time = 0; time < 3; ++time) {
        ASSERT_TRUE(untilTrue([&] { return question->unread() == 1; })) << time;
        ChatManager::openChatByVO(chat);
        EXPECT_TRUE(untilTrue([&] { return question->unread() == 0; })) << time;
        wait(); // until the server has heard of it
        // The chat must be closed before the next reply, or that reply would arrive in an open
        // chat and would not count as unread.
        ChatManager::closeChat();
        ChatManager::onExitChat();
        server.tell("replies " + question->uid() + " u2005 And more");
        ASSERT_TRUE(untilTrue([&] { return chat->unreaded() == 1; }));
        EXPECT_EQ(question->unread(), 1) << "who stays in the list sees it, too";
        // The next round begins with the unread count as it stands after a fresh look at the list,
        // not with the one just checked.
        lookAgain();
    }
}

TEST_F(QuestionsManagerTest, theServersAnswersAreNewerThanTheKnownOnes)
{
    load();
    const Question question = own("Where can one swim in the lake?");
    const auto chat = answerChat(question, "u2005");
    Reachability::setNetwork(false);
    server.tell("drop");
    // Wait for the loss first: otherwise the later check for a connection could be met by the old
    // one.
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    // Sent while the device is offline, so the known chat still has its former message. The
    // answers loaded after the reconnect have to replace it.
    server.tell("replies " + question->uid() + " u2005 Missed");
    Reachability::setNetwork(true);
    ASSERT_TRUE(untilTrue([] { return WS::connected(); }, 30));
    AnswersManager::loadAnswersFromPHP(question->uid());
    EXPECT_TRUE(untilTrue([&] { return chat->message() == "Missed"; })) << chat->message().toStdString();
}

TEST_F(QuestionsManagerTest, anAnswerThatWasStoppedIsNotTheNextOne)
{
    load();
    const Question question = own("Where can one swim in the lake?");
    const auto first = answerChat(question, "u2001");
    const auto second = answerChat(question, "u2005");
    // The answer to go to from the second one. With two answers that is the first, and null once
    // the first is out of the running.
    const auto next = [&] { return AnswersManager::getNextAnswer(question->uid(), second->uid()); };
    ASSERT_EQ(next(), first);
    server.tell("fail complain.add io");
    // The stopped answer is out at once, before the server replies. As the complaint fails, it has
    // to come back.
    complainAbout(*question, *first, "Stop");
    EXPECT_FALSE(next());
    EXPECT_FALSE(OpenAnswers::mayAccept(*first));
    EXPECT_TRUE(untilTrue([&] { return next() == first; })) << "the server has not heard of it";
    // This time the complaint gets through, and the answer has to stay out even when the known
    // chats change below.
    complainAbout(*question, *first, "Stop");
    ChatNeighbours::answers.add(
        make<ChatVO>(QJsonObject {{"uid", "a1"}, {"type", "que"}, {"qUID", question->uid()}})); // somebody looks at it
    wait();
    EXPECT_FALSE(next());
}

TEST_F(QuestionsManagerTest, whoHasLeftIsNotTheNextAnswerUntilHeComesBack)
{
    load();
    const Question question = own("Where can one swim in the lake?");
    const auto first = answerChat(question, "u2001");
    const auto second = answerChat(question, "u2005");
    const auto next = [&] { return AnswersManager::getNextAnswer(question->uid(), second->uid()); };
    ASSERT_EQ(next(), first);
    // The prepared list names the second answer alone, so the first counts as gone and may not be
    // accepted.
    server.tell(QStringLiteral(R"(answer question.getAnswers {"answers":[{"uid":"%1"}]})").arg(second->uid()));
    AnswersManager::loadAnswersFromPHP(question->uid());
    EXPECT_TRUE(untilTrue([&] { return !next(); }));
    EXPECT_FALSE(OpenAnswers::mayAccept(*first));
    // The prepared reply was for one request. This load brings the server's real list, which still
    // has the first answer.
    AnswersManager::loadAnswersFromPHP(question->uid());
    EXPECT_TRUE(untilTrue([&] { return next() == first; }));
    EXPECT_TRUE(OpenAnswers::mayAccept(*first));
}

TEST_F(QuestionsManagerTest, whoComesBackToAnAnswerHearsOfItsQuestion)
{
    load();
    const Question question = known("Who is coming to the game?");
    const auto chat = answerChat(question, question->userUID());
    const auto open = [&] {
        ChatManager::openChatByVO(chat);
        ASSERT_TRUE(untilTrue([&] { return chat->getQuestion() == question; }));
        wait();
    };
    open();
    ChatManager::closeChat();
    // With the list out of view, the news about the question has to come by way of the open chat.
    QuestionsManager::setInOut(false);
    // The chat and its question are known from the first visit; opening it again must still make
    // the app follow the question.
    open();
    server.tell("closes " + question->uid());
    EXPECT_TRUE(untilTrue([&] { return question->status() == "resolved"; }));
}

TEST_F(QuestionsManagerTest, answersComeAndOneIsAccepted)
{
    load();
    const Question question = ask("Who has a drill?");
    ASSERT_TRUE(question);
    // Index 0 is the row without a uid, so 1 is the top place for a question.
    EXPECT_EQ(QuestionsManager::getMine()[1], question);
    ASSERT_TRUE(untilTrue([&] { return question->answersCount() == 2; })) << question->answersCount();
    AnswersManager::loadAnswersFromPHP(question->uid());
    // Lambdas rather than values, since the chats come in with the loading and are looked up again
    // at each poll. While there is no first chat, second() passes an empty uid.
    const auto first = [&] { return AnswersManager::getChatByQuestionUID(question->uid()); };
    const auto second = [&] { return AnswersManager::getNextAnswer(question->uid(), first() ? first()->uid() : ""); };
    ASSERT_TRUE(untilTrue([&] { return first() && second(); }));
    const auto chat = first();
    const auto other = second();

    // A failure leaves everything as it was.
    server.tell("fail question.closeAnswer que..02 Try later");
    QuestionsManager::acceptQuestionAnswer(chat);
    // The second call comes while the first is still running and must be ignored: one request
    // reaches the server, as checked below.
    QuestionsManager::acceptQuestionAnswer(chat);
    EXPECT_TRUE(question->busy);
    ASSERT_TRUE(untilTrue([&] { return !question->busy; }));
    // The dialog shows the server's words without the code in front of them.
    EXPECT_EQ(alert, "Try later");
    EXPECT_EQ(question->answersCount(), 2);
    EXPECT_EQ(callsOf("question.closeAnswer"), 1);

    server.tell("refuse Wrong status"); // as some do with what they take for a typed text
    QuestionsManager::acceptQuestionAnswer(chat);
    ASSERT_TRUE(untilTrue([&] { return question->status() == "resolved"; }));
    EXPECT_TRUE(own("Who has a drill?"));
    EXPECT_FALSE(shown("Who has a drill?"));
    // The other answerer is told that the question is settled, although the server refused a
    // message on the way.
    ASSERT_TRUE(untilTrue([&] { return textsAtServer(other->uid(), 1).join("").contains("Got answer"); }));
}

TEST_F(QuestionsManagerTest, whoAnsweredHearsOfTheAcceptanceThoughItsReplyWasLost)
{
    load();
    const Question question = ask("Who has a ladder?");
    ASSERT_TRUE(question);
    ASSERT_TRUE(untilTrue([&] { return question->answersCount() == 2; }));
    AnswersManager::loadAnswersFromPHP(question->uid());
    const auto chat = [&] { return AnswersManager::getChatByQuestionUID(question->uid()); };
    ASSERT_TRUE(untilTrue([&] { return chat() && AnswersManager::getNextAnswer(question->uid(), chat()->uid()); }));
    const QString accepted = chat()->uid();
    const QString other = AnswersManager::getNextAnswer(question->uid(), accepted)->uid();

    alert.clear();
    server.tell("expect Closed before");
    // The server closes the question but its reply gets lost. The app must try again and take the
    // refusal as a success, since the work was done the first time.
    server.tell("cut question.closeAnswer");
    QuestionsManager::acceptQuestionAnswer(chat());
    EXPECT_TRUE(QuestionsManager::isAccepting(question->uid()));
    // Counts the texts of a chat that contain the words: "Satisfied" goes to the accepted answer,
    // "Got answer" to the others.
    const auto count
        = [&](const QString& chatUID, const char* words) { return textsAtServer(chatUID, 5).filter(words).size(); };
    ASSERT_TRUE(untilTrue([&] { return count(other, "Got answer") == 1; }, 30));
    EXPECT_TRUE(untilTrue([&] { return count(accepted, "Satisfied") == 1; }));
    EXPECT_EQ(question->status(), "resolved");
    EXPECT_EQ(alert, "") << "nothing has failed";
    server.tell("drop");
    // Time enough for a new connection to repeat what was pending. The other chat must still have
    // a single message, and the accepted one must not be told that somebody else was chosen.
    seconds(12);
    EXPECT_EQ(count(other, "Got answer"), 1) << "told once";
    EXPECT_EQ(count(accepted, "Got answer"), 0);
}

// Else its reward would be promised, and paid, again.
TEST_F(QuestionsManagerTest, anAnswerThatWasAcceptedBeforeALogoutStaysSo)
{
    load();
    const Question question = ask("Who has a saw?");
    ASSERT_TRUE(question);
    ASSERT_TRUE(untilTrue([&] { return question->answersCount() == 2; }));
    AnswersManager::loadAnswersFromPHP(question->uid());
    // Copies the uid, so the lambda does not depend on the question's record, which may be dropped
    // at the logout.
    const auto chat = [uid = question->uid()] { return AnswersManager::getChatByQuestionUID(uid); };
    ASSERT_TRUE(untilTrue([&] { return chat() != nullptr; }));
    const QString accepted = chat()->uid();
    server.tell("fail question.closeAnswer io");
    // The request fails, so the acceptance stays pending and has to outlast the end of the
    // session.
    QuestionsManager::acceptQuestionAnswer(chat());
    ASSERT_TRUE(untilTrue([this] { return callsOf("question.closeAnswer") == 1; }));
    // The next run finds that the server has ended the session.
    server.tell("expire");
    server.tell("drop");
    // These two calls play the start of a new run: the state of the session is emptied, then the
    // app is told that it is authorized.
    SessionEnd::empty();
    Auth::S_AUTHORIZED.invoke();
    ASSERT_TRUE(untilTrue([] { return !Auth::hasSession(); }, 20));
    wait();

    signIn();
    // The pending acceptance is finished after the new login, and the winner hears of it once.
    EXPECT_TRUE(untilTrue([&] { return textsAtServer(accepted, 5).filter("Satisfied").size() == 1; }));
}

TEST_F(QuestionsManagerTest, whoHasPaidIsNotAskedAgain)
{
    load();
    const Question question = own("What is the best pizza in town?");
    ASSERT_TRUE(question);
    EXPECT_FALSE(question->isPaid());
    EXPECT_EQ(QuestionsManager::checkForUnsatisfiedQuestionWithTipsExists(), QuestionsManager::Unpaid::Yes);
    // The report of the payment fails, so the server still holds the question as unpaid.
    server.tell("fail question.isPaid io");
    QuestionsManager::onTipsPaid(question->uid());
    ASSERT_TRUE(untilTrue([&] { return callsOf("question.isPaid") >= 1; }));
    // An older record comes from the server.
    QuestionsManager::setInOut(false);
    // The list comes into view again and brings the record without the payment. What the device
    // knows must win, or the user would be asked for the reward a second time.
    QuestionsManager::setInOut(true);
    QuestionsManager::getMine();
    seconds(1);
    EXPECT_TRUE(question->isPaid());
    EXPECT_EQ(QuestionsManager::checkForUnsatisfiedQuestionWithTipsExists(), QuestionsManager::Unpaid::No);
}

TEST_F(QuestionsManagerTest, theWinnerIsToldToTheServerSoonerOrLater)
{
    load();
    const Question question = own("What is the best pizza in town?");
    ChatManager::openChatByQuestionUID(question->uid());
    ASSERT_TRUE(untilTrue([] { return ChatManager::getCurrentChat() != nullptr; }));
    // Both requests fail: the report of the payment and the closing with the winner. The payment
    // counts on the device all the same.
    server.tell("fail question.isPaid io");
    server.tell("fail question.closePublicAnswer io");
    QuestionsManager::closePublicAnswer(ChatManager::getCurrentChat(), "u2006");
    ASSERT_TRUE(untilTrue([&] { return !question->busy; }));
    EXPECT_EQ(alert, Lang::noInternetConnection.text());
    EXPECT_TRUE(question->isPaid());
    // The new connection is what makes the app send both again.
    server.tell("drop");
    ASSERT_TRUE(untilTrue([&] { return question->status() == "resolved"; }, 30));
    // The failed report and its repetition make two.
    EXPECT_TRUE(untilTrue([this] { return callsOf("question.isPaid") == 2; }));
    // Store::load answers through a callback, so a poll may see the value that an earlier one
    // asked for; being static, the variable keeps it in between. An empty object shows that the
    // pending entry was removed again after the reports.
    ASSERT_TRUE(untilTrue([] {
        static QJsonValue stored;
        Store::load(Store::VAR_PAID_QUESTIONS, [](const QJsonValue& value) { stored = value; });
        return stored.isObject() && stored.toObject().isEmpty();
    }));
}

// Else he would pay the reward again.
TEST_F(QuestionsManagerTest, whoPaidBeforeALogoutHasPaid)
{
    load();
    // Keeps the uid instead of the record, because another record may stand for the question after
    // the logout.
    const QString uid = own("What is the best pizza in town?")->uid();
    ChatManager::openChatByQuestionUID(uid);
    ASSERT_TRUE(untilTrue([] { return ChatManager::getCurrentChat() != nullptr; }));
    server.tell("fail question.isPaid io");
    server.tell("fail question.closePublicAnswer io");
    QuestionsManager::closePublicAnswer(ChatManager::getCurrentChat(), "u2006");
    ASSERT_TRUE(untilTrue([&] { return callsOf("question.closePublicAnswer") == 1; }));
    wait();
    // The next run has hardly begun.
    SessionEnd::empty();
    Auth::S_AUTHORIZED.invoke();
    // Logs out right after the start, so what is pending must survive even if the app has had no
    // time to work on it.
    Auth::clearAuthorization();
    wait();

    signIn();
    const auto isResolved = [&] {
        const Question question = QuestionsManager::getQuestionByUID(uid);
        // Checked at each poll: the question may be absent for a while, but once it is known it
        // may never show as unpaid.
        EXPECT_TRUE(!question || question->isPaid());
        return question && question->status() == "resolved";
    };
    EXPECT_TRUE(untilTrue(isResolved));
}

TEST_F(QuestionsManagerTest, othersHearOfTheWinnerThoughTheReplyWasLost)
{
    load();
    const Question question = own("What is the best pizza in town?");
    ChatManager::openChatByQuestionUID(question->uid());
    ASSERT_TRUE(untilTrue([] { return ChatManager::getCurrentChat() != nullptr; }));
    // Static, because the handler has no capture; set to 0 separately, since the initialisation
    // would run just once.
    static int told;
    told = 0;
    WSClient::S_QUESTION_CLOSED.add(+[] { ++told; }); // the user's own news come back
    server.tell("expect Closed before");
    server.tell("cut question.closePublicAnswer");
    QuestionsManager::closePublicAnswer(ChatManager::getCurrentChat(), "u2006");
    ASSERT_TRUE(untilTrue([&] { return !question->busy; }));
    // With the reply lost, the app does not know yet that the question is closed, so it has told
    // nobody.
    EXPECT_EQ(told, 0);
    server.tell("drop");
    // After the reconnect the repeated request settles it, and the news go out exactly once.
    EXPECT_TRUE(untilTrue([] { return told == 1; }, 30));
}

TEST_F(QuestionsManagerTest, whatTheServerWouldRefuseDoesNotLeave)
{
    QuestionsManager::setCurrentQuestion(nullptr);
    // A secret question needs a tip. Nothing is sent; the reason shows in the dialog.
    QuestionsManager::saveSecretMode(true);
    QuestionsManager::createUpdateQuestion("Who am I?");
    EXPECT_EQ(alert, Lang::textIncognitoTips.text());
    QuestionsManager::resetCurrentProperties();
    // The public type needs a tip, too. It stays in the draft and is used by the last attempt,
    // which succeeds.
    QuestionsManager::setQuestionType(1);
    QuestionsManager::createUpdateQuestion("Who am I?");
    EXPECT_EQ(alert, Lang::textTypePublicTips.text());
    QuestionsManager::createUpdateQuestion(" \n ");
    // One character more than the 2048 that are allowed; the message names the limit at its end.
    QuestionsManager::createUpdateQuestion(QString(2049, 'x'));
    EXPECT_TRUE(alert.endsWith("2048"));
    // Secret, public, blank and too long: four attempts, four failures and no request.
    EXPECT_EQ(failures, 4);
    EXPECT_EQ(callsOf("question.create"), 0);
    // With a tip the public question is allowed, and a text of exactly 2048 characters passes.
    QuestionsManager::saveTipsForCurrentQuestion(3, "EUR");
    QuestionsManager::createUpdateQuestion(QString(2048, 'x'));
    ASSERT_TRUE(untilTrue([] { return published == 1; }));
    EXPECT_EQ(QuestionsManager::getCurrentQuestion()->type(), "public");
    EXPECT_EQ(QuestionsManager::getCurrentQuestion()->tipsAmount(), 3);
}

TEST_F(QuestionsManagerTest, refusalsAreExplained)
{
    struct Case {
        QString error;
        QString words;
    };
    // Three ways to deal with a refusal: 08 shows the server's own words, 24 shows the app's text
    // in their place, and the unknown 99 shows nothing but still counts as a failure.
    for (const auto& [error, words] : {Case {"que..08 Only on Sundays", "Only on Sundays"},
             Case {"que..24 No", Lang::questionNotEnoughMoney}, Case {"que..99 What", ""}}) {
        // The last case expects an empty text, which a message left from the case before would
        // spoil.
        alert.clear();
        const int before = failures;
        server.tell("fail question.create " + error);
        QuestionsManager::setCurrentQuestion(nullptr);
        QuestionsManager::createUpdateQuestion("Why?");
        ASSERT_TRUE(untilTrue([=] { return failures > before; })) << error.toStdString();
        EXPECT_EQ(alert, words);
    }
}

TEST_F(QuestionsManagerTest, aLostReplyAsksNothingTwice)
{
    load();
    // Waits for the end of the sending, not for success, since the first attempt is meant to fail.
    const auto sendOnce = [this](const QString& text) {
        QuestionsManager::createUpdateQuestion(text);
        EXPECT_TRUE(untilTrue([] { return !QuestionsManager::isSending(); })) << text.toStdString();
    };
    server.tell("cut question.create");
    QuestionsManager::setCurrentQuestion(nullptr);
    sendOnce("Who has a saw?");
    EXPECT_EQ(failures, 1);
    EXPECT_EQ(QuestionsManager::getUnsentText(), "Who has a saw?");
    // The same text again: the app finds that the server already has the question and takes it
    // over. So there is no second failure and question.create stays at 1.
    sendOnce("Who has a saw?");
    EXPECT_EQ(failures, 1);
    EXPECT_EQ(callsOf("question.create"), 1);
    const Question question = QuestionsManager::getCurrentQuestion();
    ASSERT_TRUE(question);
    EXPECT_EQ(question, own("Who has a saw?"));

    server.tell("cut question.edit");
    sendOnce("Or an axe?");
    sendOnce("Or an axe?");
    EXPECT_EQ(failures, 2);
    // The question's first text and the addition, which is there once although it was sent twice.
    EXPECT_EQ(question->messages().size(), 2);
    EXPECT_EQ(callsOf("question.edit"), 1);
}

TEST_F(QuestionsManagerTest, whatFailsAfterTheComposerHasGoneIsThereTheNextTime)
{
    load();
    server.tell("hold question.create");
    QuestionsManager::setCurrentQuestion(nullptr);
    QuestionsManager::createUpdateQuestion("Who sings with me?");
    ASSERT_TRUE(untilTrue([this] { return callsOf("question.create") == 1; }));
    // The composer closes while the request is still on its way.
    QuestionsManager::resetCurrentProperties();
    QuestionsManager::setCurrentQuestion(nullptr);
    server.tell("release");
    ASSERT_TRUE(untilTrue([] { return own("Who sings with me?") != nullptr; }));
    // The finished question must not become the current one, or the next text would be added to
    // it.
    EXPECT_FALSE(QuestionsManager::getCurrentQuestion()) << "the next one is another question";

    server.tell("fail question.create que..99 What");
    QuestionsManager::saveTipsForCurrentQuestion(5, "EUR");
    QuestionsManager::saveSecretMode(true);
    QuestionsManager::createUpdateQuestion("Who dances with me?");
    QuestionsManager::resetCurrentProperties();
    ASSERT_TRUE(untilTrue([] {
        // Opening the composer anew is part of the poll, because this is what brings the unsent
        // draft back once the request has failed.
        QuestionsManager::setCurrentQuestion(nullptr);
        return QuestionsManager::getUnsentText() == "Who dances with me?";
    }));
    // The tip and the secret mode return along with the text, although the draft was reset before
    // the failure was known.
    EXPECT_TRUE(QuestionsManager::getQuestionSecretMode());
    EXPECT_EQ(QuestionsManager::getTipsAmount(), 5);
    // Who wipes it out is rid of it.
    QuestionsManager::resetCurrentProperties("");
    QuestionsManager::setCurrentQuestion(nullptr);
    EXPECT_EQ(QuestionsManager::getUnsentText(), "");
    EXPECT_FALSE(QuestionsManager::getQuestionSecretMode());
}

TEST_F(QuestionsManagerTest, openingAQuestionChangesNothingOfIt)
{
    load();
    const Question question = own("What is the best pizza in town?");
    // Opening the question takes over its type and its tip into the draft, so an addition would
    // not change them by accident.
    QuestionsManager::setCurrentQuestion(question);
    EXPECT_EQ(QuestionsManager::getQuestionType(), "public");
    EXPECT_EQ(QuestionsManager::getTipsAmount(), 10);
    // Refused because the question already has answers. The half second shows that no request
    // follows.
    QuestionsManager::createUpdateQuestion("And the best pasta?");
    EXPECT_EQ(alert, Lang::alertUpdateQuestion.text());
    seconds(0.5);
    EXPECT_EQ(callsOf("question.edit"), 0);

    const Question unanswered = own("Which phone has the best camera?");
    QuestionsManager::setCurrentQuestion(unanswered);
    QuestionsManager::createUpdateQuestion("And which is the lightest?");
    ASSERT_TRUE(untilTrue([] { return published == 1; }));
    // Index 0 is the question as it was asked, 1 the addition.
    ASSERT_EQ(unanswered->messages().size(), 2);
    EXPECT_EQ(unanswered->messages()[1].text, "And which is the lightest?");
}

TEST_F(QuestionsManagerTest, theDraftSaysWhatBelongsToIt)
{
    CategoryManager::loadAllCategories();
    ASSERT_TRUE(untilTrue(&CategoryManager::getCategoriesLoaded));
    QuestionsManager::Items chosen;
    QStringList names;
    // The names are gathered in the order of the server's list, the same as that of the chosen
    // items, so the joined string can be compared.
    for (const auto& category : CategoryManager::getCategoriesData())
        if (const int id = category->data["id"].toInt(); id == 2 || id == 5) {
            chosen.push_back(category);
            names += category->data["name"].toString();
        }
    EXPECT_EQ(CategoryManager::getCategoriesArray().size(), CategoryManager::getCategoriesData().size());
    ASSERT_EQ(chosen.size(), 2u);
    EXPECT_EQ(QuestionsManager::getQuestionCategoriesString(), "");
    QuestionsManager::saveCategories(chosen);
    QuestionsManager::saveSecretMode(true);
    EXPECT_EQ(QuestionsManager::getQuestionCategories(), chosen);
    // The names come first, separated by commas, then a blank and the word for the secret mode.
    EXPECT_EQ(QuestionsManager::getQuestionCategoriesString(), names.join(", ") + " incognito");

    EXPECT_FALSE(QuestionsManager::getTipsSetted());
    // A tip of 0 is a choice as well; "set" does not mean "more than nothing".
    QuestionsManager::saveTipsForCurrentQuestion(0, "EUR");
    EXPECT_TRUE(QuestionsManager::getTipsSetted());
    QuestionsManager::resetTips();
    EXPECT_FALSE(QuestionsManager::getTipsSetted());
}

TEST_F(QuestionsManagerTest, theNextUserFindsNothingOfTheFormerOne)
{
    QuestionsManager::saveTipsForCurrentQuestion(5, "EUR");
    QuestionsManager::saveSecretMode(true);
    load();
    const Question question = own("Who repairs old radios?");
    Auth::clearAuthorization();
    // The tip turning NaN shows that the clearing is done, so the checks below need no wait of
    // their own.
    ASSERT_TRUE(untilTrue([] { return std::isnan(QuestionsManager::getTipsAmount()); }));
    EXPECT_FALSE(QuestionsManager::getQuestionSecretMode());
    EXPECT_FALSE(QuestionsManager::getQuestionByUID(question->uid(), false));
    // The manager forgets the record but leaves its contents alone, as others may still hold the
    // pointer.
    EXPECT_EQ(question->text(), "Who repairs old radios?") << "a row may still show it";
    EXPECT_TRUE(AnswersManager::getAllAnswers().empty());
}

TEST_F(QuestionsManagerTest, answerChatsAreKeptEqualToTheServers)
{
    load(); // the bank's people begin to answer with the first look at their questions
    AnswersManager::getAllAnswers();
    ASSERT_TRUE(untilTrue([] { return AnswersManager::getAllAnswers().size() > 5; }));
    const auto all = AnswersManager::getAllAnswers();
    // Newest first; equal times are allowed.
    for (size_t i = 1; i < all.size(); ++i)
        EXPECT_GE(all[i - 1]->getTime(), all[i]->getTime());
    EXPECT_EQ(callsOf("chat.hLatest"), 1);
    // One record for each chat, whoever asks for it.
    EXPECT_EQ(ChatManager::getChatByUID(all[0]->uid()), all[0]);
    const auto isPublic = [](const auto& chat) { return chat->isPublicQuestion(); };
    const auto pizza = std::ranges::find_if(all, isPublic);
    ASSERT_NE(pizza, all.end());
    // The first public chat belongs to a question of the user himself, so its asker must get his
    // name, which may arrive later than the chat.
    EXPECT_TRUE(untilTrue([&] { return (*pizza)->nameOfAsker() == Auth::username(); }));
    // A copy of the uid, for the time after the chat has left the list.
    const QString gone = all[0]->uid();
    ChatManager::removeUser(gone);
    ASSERT_TRUE(untilTrue([&] { return !AnswersManager::getAnswer(gone); }));
}

TEST_F(QuestionsManagerTest, storedAnswerChatsShowWithoutTheServer)
{
    const QJsonObject answer {{"id", 5}, {"text", "I do"}};
    const QJsonObject first {{"uid", "a1"}, {"type", "que"}, {"message", answer}};
    const QJsonObject second {{"uid", "a2"}, {"type", "que"}, {"message", answer}};
    Store::save(Store::VAR_ANSWERS, QJsonObject {{"latest", QJsonArray {first, second}}});
    server.tell("silent on");
    // One of the two stored chats is known before the store has been read. Both must show, and
    // this one not twice: 2, not 3.
    ChatNeighbours::answers.add(make<ChatVO>(second)); // a notification has led to it
    AnswersManager::getAnswers();
    EXPECT_TRUE(untilTrue([] { return AnswersManager::getAllAnswers().size() == 2; }));
}

// --- Answers that were thrown away ---

TEST_F(QuestionsManagerTest, whoThrowsAllAnswersAwayHasHisQuestionBack)
{
    load();
    const Question question = own("Where can one swim in the lake?");
    ASSERT_EQ(question->answersCount(), 2);
    const auto unread = answerChat(question, "u2005");
    ASSERT_EQ(question->unread(), 1);
    // The complaint stays undecided, so the test can look at what the app does before the server
    // has replied.
    server.tell("hold complain.add");
    const int calls = callsOf("question.get");
    complainAbout(*question, *unread, "Stop", true);
    wait();
    EXPECT_EQ(callsOf("question.get"), calls) << "the bank may still count it";
    // The thrown away chat counts as read at once, without waiting for the server.
    EXPECT_EQ(unread->unreaded(), 0);
    // A message that still comes in makes the chat unread again. Once the complaint is through,
    // that chat no longer counts for the question, whose unread count is 0.
    server.tell("replies " + question->uid() + " u2005 Are you there?");
    ASSERT_TRUE(untilTrue([&] { return unread->unreaded() == 1; }));
    releaseReplies();
    ASSERT_TRUE(untilTrue([&] { return question->answersCount() == 1; }));
    EXPECT_EQ(question->unread(), 0);
    EXPECT_FALSE(question->isUnanswered());

    // The last answer goes, too. The question stays open and counts as unanswered, which is what
    // allows an addition again.
    complainAbout(*question, *answerChat(question, "u2001"), "Stop");
    ASSERT_TRUE(untilTrue([&] { return question->isUnanswered(); }));
    EXPECT_EQ(question->status(), "process");
    QuestionsManager::setCurrentQuestion(question);
    QuestionsManager::createUpdateQuestion("Not at the Mythenquai");
    EXPECT_TRUE(untilTrue([&] { return question->messages().size() == 2; })) << alert.toStdString();
}

TEST_F(QuestionsManagerTest, anAdditionReachesWhoHasTheQuestionOpen)
{
    load();
    const Question question = shown("Who walks my dog on Friday?");
    ChatManager::openChatByQuestionUID(question->uid());
    // Counts the rows with id 0 that are no action: the texts of the question itself, 1 at first
    // and one more for each addition. Replies are left out; without a chat the count is 0.
    const auto texts = [&] {
        const auto chat = ChatManager::getCurrentChat();
        return chat
            ? std::ranges::count_if(chat->messages(), [](const auto& row) { return row->id() == 0 && !row->action; })
            : 0;
    };
    ASSERT_TRUE(untilTrue([&] { return texts() == 1; }));
    const auto change = [&](const char* addition, const char* person) {
        server.tell("extends " + question->uid() + ' ' + addition);
        server.tell("replies " + question->uid() + ' ' + person + " I do");
    };
    change("And on Saturday?", "u2006");
    EXPECT_TRUE(untilTrue([&] { return texts() == 2; }));

    seconds(4); // the list is fresh for a while
    Reachability::setNetwork(false);
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    // Added while the device is offline, so no news of it can arrive; the third text has to be
    // fetched after the reconnect.
    change("Or on Sunday?", "u2007");
    Reachability::setNetwork(true);
    EXPECT_TRUE(untilTrue([&] { return texts() == 3; }, 30));
}

// He has paid, and "I'm satisfied" would stay there for ever.
TEST_F(QuestionsManagerTest, whoPaidSomebodyWhoHasLeftLearnsIt)
{
    load();
    // The server refuses both acceptances with the same words. What differs is whether the chat is
    // closed for the user afterwards.
    const struct {
        const char* text;
        const char* person;
        bool isTold;
    } cases[] {{"Who repairs old radios?", "u2011", true}, {"Where can one swim in the lake?", "u2005", false}};
    for (const auto& [text, person, isTold] : cases) {
        const Question question = own(text);
        const auto chat = answerChat(question, person);
        server.tell("fail question.closeAnswer que..21 Closed before");
        QuestionsManager::acceptQuestionAnswer(chat);
        ASSERT_TRUE(untilTrue([&] { return !QuestionsManager::isAccepting(question->uid()); }));
        // Where the user is told, the chat is marked as settled and can't be accepted any more; in
        // the other case it stays open for another try.
        EXPECT_EQ(chat->queStatus(), isTold) << text;
        EXPECT_EQ(OpenAnswers::mayAccept(*chat), !isTold) << text;
    }
}

TEST_F(QuestionsManagerTest, whoHasLeftCountsNoMore)
{
    load();
    const Question question = own("Where can one swim in the lake?");
    const auto chat = answerChat(question, "u2005");
    const auto other = answerChat(question, "u2001");
    // The list names the other chat alone, so the one that is asked about has left.
    server.tell(QStringLiteral(R"(answer question.getAnswers {"answers":[{"uid":"%1"}]})").arg(other->uid()));
    static bool mayAccept;
    // Starts as true, so that just the callback can make it false.
    mayAccept = true;
    OpenAnswers::ask(chat, [](bool may) { mayAccept = may; });
    ASSERT_TRUE(untilTrue([] { return !mayAccept; }));
    // It had two answers. Asking about the one that left also corrects the count.
    EXPECT_EQ(question->answersCount(), 1);
}

// --- What others announce ---

TEST_F(QuestionsManagerTest, aFloodOfNewsIsOneLookAtTheList)
{
    load();
    const Question open = known("Who is coming to the game?");
    ChatManager::openChatByQuestionUID(open->uid());
    ASSERT_TRUE(untilTrue(
        [&] { return ChatManager::getCurrentChat() && ChatManager::getCurrentChat()->getQuestion() == open; }));
    // Lets the requests of opening the question run out, so they don't mix with those counted
    // below.
    waitForNews();
    const int calls = callsOf("question.get");
    // 1000 signals about questions that don't exist. Asking for each would mean as many requests.
    for (int i = 0; i < 500; ++i) {
        const QString uid = "invented" + QString::number(i);
        WSClient::S_QUESTION_NEW.invoke({{"quid", uid}});
        WSClient::S_QUESTION_UPDATED.invoke({{"quid", uid}});
    }
    server.tell("asks u2001 Who is awake?");
    EXPECT_TRUE(untilTrue([] { return shown("Who is awake?") != nullptr; }));
    waitForNews();
    EXPECT_LE(callsOf("question.get"), calls + 3) << "the list, perhaps once more, and the question on show";
    // Together with the limit above this allows two or three requests: the news are neither
    // ignored nor followed one by one.
    EXPECT_GT(callsOf("question.get"), calls + 1);
}

// --- Log ---

TEST_F(QuestionsManagerTest, whoOnlyLooksAtAQuestionAnswersNothing)
{
    load();
    AnswersManager::getAnswers();
    ASSERT_TRUE(untilTrue([] { return AnswersManager::getAllAnswers().size() > 3; }));
    const size_t before = AnswersManager::getAllAnswers().size();
    const auto look = [&](const char* text) {
        const Question question = shown(text);
        ChatManager::openChatByQuestionUID(question->uid());
        EXPECT_TRUE(untilTrue([&] {
            const auto open = ChatManager::getCurrentChat();
            return open && open->questionID() == question->uid();
        }));
        return ChatManager::getCurrentChat();
    };
    look("What was your best holiday?"); // public: others have written there
    const auto chat = look("Who walks my dog on Friday?");
    // Opening two questions has made two chats known, but neither is an answer of the user, so the
    // list has not grown.
    EXPECT_EQ(AnswersManager::getAllAnswers().size(), before);
    // An unsent draft must keep the chat alive although it is no answer yet.
    chat->draft = "I would";
    ChatManager::closeChat();
    // A new list comes without it.
    server.tell("asks u2001 Who is awake?");
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    ASSERT_TRUE(untilTrue([] { return WS::connected(); }, 30));
    // Counted after the reconnect, so the wait below sees a list that was asked for on the new
    // connection.
    const int calls = callsOf("chat.hLatest");
    AnswersManager::getAllAnswers();
    ASSERT_TRUE(untilTrue([&] { return callsOf("chat.hLatest") > calls; }));
    wait();
    // The new list does not contain the chat; still the same record has to be found, with its
    // draft.
    ASSERT_EQ(AnswersManager::getChatByQuestionUID(chat->questionID()), chat);
    EXPECT_EQ(chat->draft, "I would");

    static int announced;
    announced = 0;
    AnswersManager::S_ANSWERS.add(+[] { ++announced; });
    ChatManager::openChatByVO(chat);
    // The first message turns the chat into an answer: the change is announced and the list grows
    // by one.
    ChatManager::sendMessage("I do");
    EXPECT_TRUE(untilTrue([] { return announced > 0; }));
    EXPECT_EQ(AnswersManager::getAllAnswers().size(), before + 1);
}

TEST_F(QuestionsManagerTest, statisticsComeWhenTheBankAnswersAgain)
{
    server.tell("nonsense on");
    QuestionsStatisticsManager::getMyStat();
    ASSERT_TRUE(untilTrue([&] { return callsOf("question.getUserStat") == 1; }));
    // Gives the unreadable reply time to be dealt with before the server answers properly again.
    wait();
    server.tell("nonsense off");
    // Asks again at each poll. A hash that is no longer null shows that a readable reply was taken
    // in, so the failed request has not blocked later ones.
    EXPECT_TRUE(untilTrue([] { return !QuestionsStatisticsManager::getMyStat(true)->hash().isNull(); }));
}
