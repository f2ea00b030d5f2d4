/*
 * Builds QuestionVO records from JSON and checks what they give back: tips, split texts, the
 * person asking and the chats with news. Texts go in encrypted with MESSAGE_KEY and come out
 * readable, so a test has to encrypt whatever it expects to read. The fixture signs a user in
 * before a test body runs.
 */
#include "vo/QuestionVO.h"

#include "sys/crypter/Crypter.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/RecordsTest.h"

#include <cmath>

class QuestionVOTest : public RecordsTest {};

// A record without an amount to pay counts as paid even if it says "paid":false, as there is
// nothing left to settle.
TEST_F(QuestionVOTest, tipsArePaidWhereThereAreNone)
{
    // A row holds the JSON, the expected amount and the expected paid state. NAN stands for no
    // tips: an amount of 0, an empty text and null all end there, while the text "10" is read as
    // the number 10.
    const std::tuple<const char*, double, bool> cases[] {
        {R"({"paid":false,"tips":{"amount":10,"currency":"chf"}})", 10, false},
        {R"({"paid":true,"tips":{"amount":"10"}})", 10, true}, {R"({"paid":false,"tips":{"amount":0}})", NAN, true},
        {R"({"paid":false,"tips":{"amount":"","currency":"chf"}})", NAN, true},
        {R"({"paid":false,"tips":null})", NAN, true}};
    for (const auto& [json, amount, isPaid] : cases) {
        const auto question = make<QuestionVO>(object(json));
        EXPECT_EQ(question->isPaid(), isPaid) << json;
        // NAN equals nothing, not even itself, so the missing amount needs a check of its own.
        EXPECT_TRUE(question->tipsAmount() == amount || (std::isnan(amount) && std::isnan(question->tipsAmount())))
            << json;
        // The currency goes with the amount: the row with an empty amount names chf and still has
        // to give a null currency.
        EXPECT_EQ(question->tipsCurrency().isNull(), std::isnan(amount) || !QString(json).contains("chf")) << json;
    }
}

TEST_F(QuestionVOTest, additionsFollowTheQuestion)
{
    const auto secret = [](const char* text) { return Crypter::crypt(text, QuestionsManager::MESSAGE_KEY()); };
    const QString bounds = QuestionsManager::MESSAGE_BOUNDS;
    // One text carries the question and its additions, parted by the bounds. The first part takes
    // its time from ctime, a later one from the digits before its colon. The last part, "soon",
    // has no colon and still makes a message, with an empty text.
    const auto question = make<QuestionVO>(QJsonObject {
        {"ctime", 100}, {"text", secret("Who?") + bounds + "1700000000:" + secret("And when?") + bounds + "soon"}});
    ASSERT_EQ(question->messages().size(), 3u);
    EXPECT_EQ(question->text(), "Who?");
    EXPECT_EQ(question->messages()[0].createdTime, 100);
    EXPECT_EQ(question->messages()[1].text, "And when?");
    EXPECT_EQ(question->messages()[1].createdTime, 1700000000);
    EXPECT_EQ(question->messages()[2].text, "");
}

TEST_F(QuestionVOTest, aPictureReadsAsThePayloadOfAMessage)
{
    const auto textOf = [](const char* text) {
        return make<QuestionVO>(QJsonObject {{"text", Crypter::crypt(text, QuestionsManager::MESSAGE_KEY())}})->text();
    };
    const QJsonObject picture = ChatSystemMsgVO::read(textOf(R"({"type":"file","title":"cat.jpg"})"));
    EXPECT_EQ(picture["title"].toString(), "cat.jpg");
    // Other JSON types, and plain text that merely begins with a bracket, must come through
    // unchanged.
    for (const char* text : {R"({"type":"money"})", "{ is this a bracket?"})
        EXPECT_EQ(textOf(text), text);
}

TEST_F(QuestionVOTest, holdsWhoAsksOnce)
{
    const QJsonObject data
        = object(R"({"uid":"q1","user":{"uid":"anna","name":"Anna"},"anonymous":2,"answers":[1,3]})");
    // The test keeps its own pointer to the user, so that the disposed flag can still be read
    // after the question lets go.
    const auto question = make<QuestionVO>(data);
    const auto anna = question->user();
    // Updating with the same user must not count as a second use, or the single release further
    // down would leave anna undisposed.
    question->update(data);
    EXPECT_EQ(question->title(), "Anna");
    EXPECT_FALSE(question->incognito());
    // The count stays between 0 and 3, the second number of answers: 7 becomes 3 and -1 becomes 0.
    for (const auto& [given, kept] : {std::pair {7, 3}, {-1, 0}}) {
        question->setUpdatedAnswersCount(given);
        EXPECT_EQ(question->answersCount(), kept);
    }
    question->dispose();
    question->dispose();
    EXPECT_TRUE(anna->disposed);
    EXPECT_EQ(question->title(), "");
    EXPECT_FALSE(make<QuestionVO>(object(R"({"user":{"uid":""}})"))->user());
}

TEST_F(QuestionVOTest, countsChatsWithNews)
{
    const auto question = make<QuestionVO>(object(R"({"unread":["c1"]})"));
    // Unread chats are kept by id, so reporting c2 twice still gives 2 together with c1.
    question->updateUnread("c2", true);
    question->updateUnread("c2", true);
    EXPECT_EQ(question->unread(), 2);
    question->updateUnread("c2", false);
    question->removeFromUnread("c1");
    EXPECT_EQ(question->unread(), 0);
}
