/*
 * Draws rows about people and their chats, from contacts and members to conversations, questions
 * and stickers, and checks their words, the zones a tap hits and the work that drawing takes. The
 * fixture lays an active list over the whole stage; show() gives it rows, and zoneAt() taps a
 * point and asks the first row which zone was hit. answer() builds a chat around its last message,
 * whose text the caller has to encrypt beforehand. Several tests steer the rows through static
 * state, such as the open dialog of answers, the known chats or the clock, and call refresh()
 * where it changes after drawing.
 */
#include "Config.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ChannelBannedUserListRenderer.h"
#include "gui/list/renderers/ContactListRenderer.h"
#include "gui/list/renderers/ListChatUsers.h"
#include "gui/list/renderers/ListConversation.h"
#include "gui/list/renderers/ListItemStickers.h"
#include "gui/list/renderers/ListQuestionRenderer.h"
#include "platform/Clock.h"
#include "platform/simulator/TextFinder.h"
#include "support/StageTest.h"
#include "support/workOf.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/crypter/Crypter.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/usersManager/UsersManager.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/users/ChatUserlistModel.h"
#include "vo/users/PhonebookUserVO.h"

#include <QImage>

namespace {
// Serves both as the securityKey of the chats and to encrypt their messages. The two must agree,
// or a row could not read its text.
constexpr const char* key = "abcdefghijklmnopqrstuvwxyz012345";

class PeopleRowsTest : public StageTest {
protected:
    PeopleRowsTest()
    {
        stage().addChild(list->view());
        list->setWidthAndHeight(int(stage().width()), int(stage().height()));
        list->activate();
    }

    void show(const std::vector<std::shared_ptr<Object>>& rows, RendererClass renderer)
    {
        list->setData(rows, renderer);
        frames(2);
    }

    // Only row 0 is asked, so the point has to lie within the first row. An empty string means
    // that the tap met none of its zones.
    QString zoneAt(double x, double y)
    {
        tap(x, y);
        seconds(0.2);
        return list->getItemByNum(0)->getLastHitZone();
    }

    std::shared_ptr<List> list = make<List>("test");
};

// The text goes into the message as it is. The writer u1 is also among the users of the chat,
// which is where the row can find the name Anna.
std::shared_ptr<ChatVO> answer(const QString& text)
{
    const QJsonObject message {{"id", 5}, {"created", 1000}, {"text", text}, {"user_uid", "u1"}};
    return make<ChatVO>(QJsonObject {{"uid", "c1"}, {"type", "que"}, {"securityKey", key}, {"message", message},
        {"users", QJsonArray {QJsonObject {{"uid", "u1"}, {"name", "Anna"}}}}});
}
}

TEST_F(PeopleRowsTest, whoWasInvitedCanBeInvitedAgain)
{
    const auto entry = make<PhonebookUserVO>(QJsonObject {{"name", "Bob"}, {"phone", "41790000002"}});
    show({entry}, rendererOf<ContactListRenderer>);
    EXPECT_TRUE(sees("+41790000002"));
    const double right = list->width() - Config::FINGER_SIZE();
    EXPECT_TRUE(sees("Invite"));
    EXPECT_EQ(zoneAt(right, 20), "ib");
    EXPECT_EQ(zoneAt(20, 20), QString());
    entry->setInvited();
    list->refresh();
    EXPECT_TRUE(sees("Invited"));
    // The label has changed to "Invited", but the zone stays, so that the invitation can be
    // repeated.
    EXPECT_EQ(zoneAt(right, 20), "ib");
}

TEST_F(PeopleRowsTest, aLongQuestionTakesTwoLines)
{
    const QString text = "How do I get a red wine stain out of a white shirt? It is from yesterday, and I have already "
                         "washed it once with hot water.";
    // Questions are encrypted with one key common to them, not with the key of a chat.
    const auto question = make<QuestionVO>(
        QJsonObject {{"uid", "q1"}, {"text", Crypter::crypt(text, QuestionsManager::MESSAGE_KEY())}});
    // Lines break elsewhere at each width, so 300 widths are tried. The limit of 2.5 text heights
    // leaves room for two lines with their spacing, but not for three.
    for (int width = 300; width < 600; ++width) {
        list->setWidthAndHeight(width, 600);
        show({question}, rendererOf<ListQuestionRenderer>);
        const auto shown = TextFinder(stage()).find("How do I");
        ASSERT_TRUE(shown);
        EXPECT_LT(shown->box.height(), 2.5 * Config::fingers(0.24)) << width;
    }
}

TEST_F(PeopleRowsTest, noQuestionTakesLong)
{
    // The joiner U+200D ties 40001 signs into a single letter, which offers no place to cut inside
    // it.
    const QString joined = QString::fromUtf8("👨") + QString::fromUtf8("\u200D👩").repeated(40'000);
    // The opposite case: after 75 visible characters come 1900 spaces without width, and at each
    // of them the line could be broken.
    const QString unseen
        = QString("Who can see all of this? ").repeated(3) + QString(1900, QChar(0x200B)) + "Nobody can.";
    for (const QString& text : {joined, unseen}) {
        const auto question = make<QuestionVO>(
            QJsonObject {{"uid", "q1"}, {"text", Crypter::crypt(text, QuestionsManager::MESSAGE_KEY())}});
        // The question is made before the measurement, so only setting the row and drawing it
        // count.
        EXPECT_LT(workOf([&] { show({question}, rendererOf<ListQuestionRenderer>); }), 5);
    }
}

TEST_F(PeopleRowsTest, answersCanBeThrownAwayOnlyInTheirDialog)
{
    const double right = list->width() - Config::FINGER_SIZE() / 2.0;
    // The flag is not part of the row. It has to be set before the row is drawn, and a change of
    // it needs the refresh() below to take effect.
    QuestionsManager::answersDialogOpened = true;
    show({answer(Crypter::crypt("Try the second one", key))}, rendererOf<ListConversation>);
    EXPECT_TRUE(sees("Anna"));
    EXPECT_TRUE(sees("Try the second one"));
    EXPECT_EQ(zoneAt(right, 20), "delete");
    QuestionsManager::answersDialogOpened = false;
    list->refresh();
    EXPECT_EQ(zoneAt(right, 20), QString());
}

TEST_F(PeopleRowsTest, aLockedMessageStaysSecret)
{
    // The text is encrypted twice, inside with the pin and outside with the key of the chat, and
    // the "!" stands in front of both. The row has the outer key only, so the code must not
    // appear.
    show({answer("!" + Crypter::crypt(Crypter::cryptAES("the code is 1234", "pin"), key))},
        rendererOf<ListConversation>);
    EXPECT_TRUE(sees("Anna"));
    EXPECT_FALSE(texts().join(' ').contains("1234"));
}

TEST_F(PeopleRowsTest, nothingShowsOfTheSecondLine)
{
    list->setWidthAndHeight(300, 600);
    // Draws a text whose end is one long word that does not fit in the first line, and returns a
    // copy, since the next call changes the stage. Two texts that differ only in that word must
    // give equal pictures, or something of the second line was visible.
    const auto pictureOf = [&](const QString& start, const QString& end) {
        show({answer(Crypter::crypt(start + end.repeated(8), key))}, rendererOf<ListConversation>);
        return stage().image().copy();
    };
    const QString english = "Our good old friend ";
    EXPECT_EQ(pictureOf(english, "ÅÅ"), pictureOf(english, "oo")) << "a ring above the letters";
    const QString hebrew = "בוקר טוב לך ידידי היקר ";
    EXPECT_EQ(pictureOf(hebrew, "שש"), pictureOf(hebrew, "וו")) << "the end in place of the beginning";
}

TEST_F(PeopleRowsTest, aNoticeNamesItsWriterOnce)
{
    const QString notice
        = ChatSystemMsgVO::write({{"type", "chatSystem"}, {"method", "userAdd"}, {"additionalData", R"(["u2"])"}});
    const QJsonObject message {
        {"id", 5}, {"created", 1000}, {"text", Crypter::crypt(notice, key)}, {"user_uid", "u1"}, {"user_name", "Anna"}};
    show({make<ChatVO>(QJsonObject {{"uid", "c1"}, {"type", "group"}, {"securityKey", key}, {"message", message},
             {"users", QJsonArray {QJsonObject {{"uid", "u1"}, {"name", "Anna"}}}}})},
        rendererOf<ListConversation>);
    EXPECT_TRUE(texts().join('\n').contains("added")) << texts().join('\n').toStdString();
    // In a group a message can be led by its writer's name and a colon. A notice already names the
    // writer in its own words, so no colon may appear.
    EXPECT_FALSE(texts().join('\n').contains(": "));
}

// The server gives its chat no title, and its last message may be the winner's card.
TEST_F(PeopleRowsTest, aPublicQuestionBearsItsAskersName)
{
    const QString card = R"(.&70o}.?F{"type":"chatSystem","method":"methodTipsPaid","additionalData":{"type":7}})";
    const auto chat = make<ChatVO>(QJsonObject {{"uid", "c1"}, {"type", "public"}, {"qUID", "q1"}, {"securityKey", key},
        {"message", QJsonObject {{"id", 5}, {"created", 1000}, {"text", Crypter::crypt(card, key)}}}});
    show({chat}, rendererOf<ListConversation>);
    // The chat knows just the uid of its question so far, so a general word stands as the title.
    // With setQuestion() the asker becomes known, and his name replaces it.
    EXPECT_TRUE(sees("Question"));
    EXPECT_TRUE(sees("Reward for answer"));
    const auto question
        = make<QuestionVO>(QJsonObject {{"uid", "q1"}, {"user", QJsonObject {{"uid", "u1"}, {"name", "Anna"}}}});
    chat->setQuestion(question);
    list->refresh();
    EXPECT_TRUE(sees("Anna"));
}

TEST_F(PeopleRowsTest, theSupportGreetsBeforeTheFirstWord)
{
    // The chat has no message at all, and the greeting takes the place of the last one.
    show({make<ChatVO>(QJsonObject {{"type", "company"}, {"pointID", 133}, {"title", "Support"}})},
        rendererOf<ListConversation>);
    EXPECT_TRUE(sees("Hello! How may I help you?"));
}

TEST_F(PeopleRowsTest, whoWritesInSecretHasNoNameAmongTheMembers)
{
    const QJsonObject anna {{"uid", "u1"}, {"name", "Anna"}, {"anonym", 1}};
    KnownChats::take(QJsonObject {{"uid", "c2"}, {"type", "private"}, {"users", QJsonArray {anna}}}, {});
    const auto member = make<ChatUserlistModel>();
    member->contact = UsersManager::getUserByChatUserObject(anna);
    show({member}, rendererOf<ListChatUsers>);
    EXPECT_TRUE(sees("Anna"));
    // Secrecy belongs to a chat, not to the contact. Without chatUid the row shows the contact's
    // name; with it, the entry of the same user in c2 counts, where anonym is 1.
    member->chatUid = "c2";
    list->refresh();
    EXPECT_TRUE(sees("Secret"));
    EXPECT_FALSE(sees("Anna"));
    // Known chats are static, so c2 is taken out again and does not reach other tests.
    KnownChats::end("c2");
}

TEST_F(PeopleRowsTest, aBanThatEndsTodayNamesTheTimeAlone)
{
    const QDateTime noon(QDate(2024, 5, 7), QTime(12, 0));
    Clock::setManual(noon.toMSecsSinceEpoch());
    // The clock stands at noon of 7 May. An end at 23:59 is still today and needs no date, one
    // minute later it is the next day and does, and an end of 0 means a ban for good.
    const std::pair<QDateTime, const char*> ends[] = {
        {QDateTime(QDate(2024, 5, 7), QTime(23, 59)), "Banned till: 23:59"},
        {QDateTime(QDate(2024, 5, 8), QTime(0, 0)), "Banned till: 08.05.2024 00:00"},
        {QDateTime::fromSecsSinceEpoch(0), "Permanent ban"},
    };
    for (const auto& [end, text] : ends) {
        const auto user = make<ChatUserVO>(QJsonObject {{"uid", "u1"}, {"name", "Anna"}});
        user->banData = make<UserBanData>();
        // The end of a ban is counted in seconds, unlike the clock above, which is set in
        // milliseconds.
        user->banData->banEndTime = double(end.toSecsSinceEpoch());
        show({user}, rendererOf<ChannelBannedUserListRenderer>);
        EXPECT_TRUE(sees(text)) << text << ": " << texts().join('|').toStdString();
    }
}

TEST_F(PeopleRowsTest, cellsOfAShortRowStayInTheirColumns)
{
    const int side = int(1.8 * Config::FINGER_SIZE());
    const auto sticker = make<Sticker>(0, 1); // without a picture
    show({make<StickerRow>(std::vector {sticker, sticker}, 3)}, rendererOf<ListItemStickers>);
    // The row is centred by its three columns although only two are filled. With a width of 480
    // and cells of 100 it begins at 90; centred by its two stickers, it would begin at 140 and
    // leave the columns of fuller rows.
    const double left = (list->width() - 3 * side) / 2.0;
    EXPECT_EQ(zoneAt(left + 5, 20), "0");
    EXPECT_EQ(zoneAt(left + side + 5, 20), "1");
    // The third column is empty and must not answer a tap, while the filled ones report their
    // number, counted from 0.
    EXPECT_EQ(zoneAt(left + 2 * side + 5, 20), QString());
}
