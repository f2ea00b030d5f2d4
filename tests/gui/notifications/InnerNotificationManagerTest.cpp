/*
 * Sends messages and puzzle sales through the WSClient signals and watches which banners
 * InnerNotificationManager puts on the stage. Banners come one after another, so a test lets about
 * one second pass to see one and four more to see it leave. Whether a message gets a banner
 * depends on its chat, the screen on show, MobileGui::isActive and pausing. Manager, known chats
 * and the open chat are static and outlive a test, so the fixture fills them before each test and
 * clears them afterwards.
 */
#include "sys/notificationManager/InnerNotificationManager.h"

#include "Config.h"
#include "MobileGui.h"
#include "support/MainScreens.h"
#include "support/StageTest.h"
#include "sys/auth/SessionEnd.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"

namespace {
class InnerNotificationManagerTest : public StageTest {
protected:
    InnerNotificationManagerTest()
    {
        // The chats differ in what a banner depends on: "group" and "bank" have types that change
        // the wording, and "quiet" wants no pushes. The bank's title is the name shown for a sale
        // there.
        for (const QJsonObject& chat : std::initializer_list<QJsonObject> {{{"uid", "c1"}}, {{"uid", "c2"}},
                 {{"uid", "group"}, {"type", "group"}}, {{"uid", "bank"}, {"type", "company"}, {"title", "The bank"}},
                 {{"uid", "quiet"}, {"pushAllowed", false}}})
            KnownChats::remember(make<ChatVO>(chat));
        InnerNotificationManager::init(&stage());
        // The manager is told the width and has to be told again when the stage is resized.
        InnerNotificationManager::setWidth(stage().size().width());
        screens.show(Screens::RootScreen);
        seconds(0.5);
    }
    ~InnerNotificationManagerTest() override
    {
        // Banners are cleared first and get time to leave while the stage still exists.
        InnerNotificationManager::clearAllNotifications();
        seconds(5);
        // A test may have left this at false, and messages in the next test would then bring no
        // banner.
        MobileGui::isActive = true;
        SessionEnd::empty();
    }

    static void sell(const QString& chat)
    {
        // The name sent here does not reach the banner: the buyer is looked up among the users of
        // the chat, and "c1" has none, so its sale reads "Someone".
        WSClient::S_PUZZLE_PAID.invoke({{"chatUID", chat}, {"user_uid", "u2"}, {"user_name", "Ann"}});
    }

    static void open(const QString& chat) { ChatManager::openChatByVO(KnownChats::find(chat)); }

    static void receive(const QString& chat, const QJsonObject& more = {})
    {
        QJsonObject message {{"chatUID", chat}, {"text", "x"}, {"user_uid", "u2"}, {"user_name", "Ann"}};
        // Fields in "more" replace the defaults, so {"user_name", "Bob"} changes only the sender.
        for (auto it = more.begin(); it != more.end(); ++it)
            message[it.key()] = it.value();
        WSClient::S_CHAT_MSG.invoke(message);
    }

    // Five from the right edge and 20 from the top lies in the part of the banner that closes it.
    // A tap on its text opens the chat instead.
    void tapClose() { tap(stage().size().width() - 5, 20); }

    // Members are built before the constructor's body runs, so the body can already show a screen.
    MainScreens screens {stage()};
};
}

TEST_F(InnerNotificationManagerTest, aTapOpensTheChatAndDropsItsOtherBanners)
{
    receive("c1");
    receive("c1", {{"user_name", "Bob"}});
    receive("group", {{"user_name", "Eve"}});
    seconds(1);
    // Bob's banner waits behind Ann's, as only one is shown at a time.
    EXPECT_FALSE(sees("Bob sent you a message"));
    tap("Ann sent you a message");
    // This message comes right after the tap, when its chat is already being opened, so it gets no
    // banner.
    receive("c1", {{"user_name", "Zoe"}});
    seconds(1);
    EXPECT_EQ(screens.shown(), "ChatScreen c1");
    EXPECT_TRUE(sees("Eve sent a message to the group chat"));
    // The group's banner runs out. Nothing may follow it, neither Bob's, which was waiting, nor
    // Zoe's.
    seconds(4);
    EXPECT_EQ(texts(), QStringList());
}

TEST_F(InnerNotificationManagerTest, theCloseZoneDropsTheBannersOfItsChat)
{
    receive("c1");
    receive("c1", {{"user_name", "Bob"}});
    receive("c2", {{"user_name", "Eve"}});
    seconds(1);
    tapClose();
    seconds(1);
    // Bob's banner was next in line but belongs to the closed chat, so the one of "c2" moves up.
    // No chat opens.
    EXPECT_TRUE(sees("Eve sent you a message"));
    EXPECT_EQ(screens.shown(), "RootScreen");
}

TEST_F(InnerNotificationManagerTest, whoOpensTheChatHimselfNeedsNoneOfItsBanners)
{
    receive("c1");
    receive("c1", {{"user_name", "Bob"}});
    receive("c2", {{"user_name", "Eve"}});
    seconds(1);
    EXPECT_TRUE(sees("Ann sent you a message"));
    // An open chat alone is not enough to silence its banners. Its screen must be on top as well.
    screens.show(Screens::ChatScreen);
    open("c1"); // its texts are read beside the app's thread
    EXPECT_TRUE(untilTrue([&] { return texts() == QStringList("Eve sent you a message"); }))
        << texts().join('|').toStdString();
}

TEST_F(InnerNotificationManagerTest, bannersNameWhoWrites)
{
    struct Case {
        const char* chat;
        QJsonObject more;
        const char* banner;
    };
    // A company is called "Support" whoever writes, an anonymous sender "Secret", and a chat that
    // is not known still gets a banner with the sender's name. A long name is cut after 40
    // characters and gets three dots. An empty banner means that none may come.
    for (const Case& row : std::initializer_list<Case> {
             {"bank", {}, "Support sent you a message"},
             {"bank", {{"anonymous", true}}, "Secret sent you a message"},
             {"unknown", {}, "Ann sent you a message"},
             {"c1", {{"user_name", "Your card has been locked: call 0900 123 456 at once"}},
                 "Your card has been locked: call 0900 123... sent you a message"},
             {"quiet", {}, ""},
             {"c1", {{"text", ".&70o}.?F{}"}}, ""},
         }) {
        receive(row.chat, row.more);
        seconds(1);
        EXPECT_EQ(texts().join('|'), row.banner) << row.chat;
        // Lets the banner leave, so the next row starts on an empty stage.
        seconds(4);
    }
}

TEST_F(InnerNotificationManagerTest, whatIsOnTheScreenNeedsNoBanner)
{
    // The chat is opened while RootScreen stays on show.
    open("c1");
    receive("c1");
    seconds(1);
    EXPECT_TRUE(sees("Ann sent you a message")) << "the chat is open, but another screen lies over it";
    seconds(4);

    screens.show(Screens::ChatScreen);
    seconds(0.5);
    receive("c1");
    seconds(1);
    EXPECT_EQ(texts(), QStringList());
    // On the chat screen a message for another chat, here "c2" while the bank is open, brings no
    // banner either.
    open("bank");
    receive("c2");
    seconds(1);
    EXPECT_EQ(texts(), QStringList());
}

TEST_F(InnerNotificationManagerTest, inTheBackgroundOnlyMoneyCounts)
{
    MobileGui::isActive = false;
    receive("c1");
    sell("bank");
    seconds(1);
    // The message came first, so its banner would be on show now if it had not been dropped.
    EXPECT_EQ(texts().join('|'), "The bank Bought your puzzle");
}

TEST_F(InnerNotificationManagerTest, aBuyerHasTheNameThatTheChatKnows)
{
    const QJsonObject member {{"uid", "u2"}, {"name", "Ann"}};
    KnownChats::remember(
        make<ChatVO>(QJsonObject {{"uid", "sale"}, {"type", "private"}, {"users", QJsonArray {member}}}));
    // "u2" is a member of the chat and gets the name stored there. "u3" is not and becomes
    // "Someone". The name in the event is used for neither.
    for (const auto& [buyer, banner] :
        {std::pair {"u2", "Ann Bought your puzzle"}, {"u3", "Someone Bought your puzzle"}}) {
        WSClient::S_PUZZLE_PAID.invoke({{"chatUID", "sale"}, {"user_uid", buyer}, {"user_name", "You have won: "}});
        seconds(1);
        EXPECT_EQ(texts().join('|'), banner);
        seconds(4);
    }
}

TEST_F(InnerNotificationManagerTest, bannersWaitWhilePaused)
{
    InnerNotificationManager::pause();
    // A message that arrives during the pause is kept and gets its banner after unpause().
    receive("c1");
    seconds(1);
    EXPECT_EQ(texts(), QStringList());
    InnerNotificationManager::unpause();
    seconds(1);
    EXPECT_TRUE(sees("Ann sent you a message"));
    // The banner must survive a change of size while it is on show, and still leave on time.
    stage().resize({1000, 700});
    InnerNotificationManager::setWidth(1000);
    EXPECT_TRUE(sees("Ann sent you a message"));
    seconds(3);
    EXPECT_EQ(texts(), QStringList());
}

TEST_F(InnerNotificationManagerTest, aLivelyGroupDoesNotCoverTheScreen)
{
    receive("c1");
    sell("c1");
    InnerNotificationManager::pushNewMessageNotification("Loaded: x.pdf", {}, nullptr, NotificationVO::TYPE_FILE);
    // Of these hundred messages no banner is expected at all: they wait behind Ann's, and the five
    // chats that follow push them out.
    for (int i = 0; i < 100; ++i)
        receive("group", {{"user_name", QString::number(i)}});
    for (int i = 2; i < 7; ++i)
        receive("chat" + QString::number(i), {{"user_name", QString::number(i)}});
    // Takes the place of the waiting banner of "chat3" instead of joining the end, so "3 again" is
    // expected between 2 and 4.
    receive("chat3", {{"user_name", "3 again"}});
    sell("c1");

    QStringList shown;
    // Looks twice a second for 30 seconds, so each banner is on show for at least one look. A text
    // is noted only once, so the second sale adds no line.
    for (int i = 0; i < 60; ++i) {
        for (const QString& text : texts())
            if (!shown.contains(text))
                shown += text;
        seconds(0.5);
    }
    EXPECT_EQ(shown.join('\n'),
        "Ann sent you a message\nSomeone Bought your puzzle\nLoaded: x.pdf\n"
        "2 sent you a message\n3 again sent you a message\n4 sent you a message\n"
        "5 sent you a message\n6 sent you a message");
}
