/*
 * Brings the app back through links, pushes and ordinary starts, and checks which screen opens and
 * which stored messages reach the database. The fixture signs in on an iPhone and leaves the app,
 * so each test starts with a return to it. Messages wait on the simulated phone until the app
 * takes them over. The database is opened by the tests themselves, since several of them depend on
 * messages coming before it is ready.
 */
#include "sys/notificationManager/PushNotificationsNative.h"

#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "platform/Application.h"
#include "platform/PushClient.h"
#include "platform/simulator/PhoneSide.h"
#include "support/MainScreens.h"
#include "support/StageTest.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/sqlite/SQLite.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"

namespace {
class PushNotificationsNativeTest : public StageTest {
protected:
    PushNotificationsNativeTest()
    {
        pose("ios");
        NativeExtensionController::init();
        PushNotificationsNative::init();
        Auth::not_recomendet_setAuth("kU7pR2sX9vB4nM1qZ8tC");
        // The return is handled once for each time the app is left, so without this a resume would
        // count as already handled.
        Application::onDeactivate().call();
    }
    ~PushNotificationsNativeTest() override
    {
        MobileGui::mte = nullptr;
        // The session is static and would reach the next test. The tests below use "web" for
        // nobody being signed in.
        Auth::not_recomendet_setAuth("web");
    }

    QString shown()
    {
        // A screen needs some frames to open. An empty result after this time means that nothing
        // was opened.
        seconds(0.5);
        return screens.shown();
    }

    void openDatabase()
    {
        SQLite::init();
        EXPECT_TRUE(untilTrue([] { return SQLite::isReady(); }));
    }

    static void keepMessage(int id, const QString& chat)
    {
        const QString text
            = R"({"id":%1,"chatUID":"%2","created":1700000000,"text":"x","userUid":"u2","messageFrom":"Ann"})";
        PhoneSide::current()->keepMessage(text.arg(id).arg(chat));
    }

    // Of the database.
    int messagesOf(const QString& chat)
    {
        // Tells a missing answer from an empty chat, whose count is 0.
        int count = -1;
        SQLite::call_getMessages([&](const SQLRespond& page) { count = int(page.data.size()); }, chat);
        EXPECT_TRUE(untilTrue([&] { return count >= 0; }));
        return count;
    }

    MainScreens screens {stage()};
};
}

TEST_F(PushNotificationsNativeTest, linksLeadToTheirScreens)
{
    struct Case {
        const char* link;
        const char* screen;
    };
    // What follows the id is ignored, so "conv/c7/more" opens c7. A "conv" without an id and a
    // foreign scheme stay on the first screen, while a user link opens a chat under the user's id.
    for (const Case& row : std::initializer_list<Case> {{"morvane://payments", "PaymentsScreen"},
             {"morvane://conv/c7/more", "ChatScreen c7"}, {"morvane://conv", "RootScreen"},
             {"morvane://conv/", "RootScreen"}, {"morvane://user/42", "ChatScreen 42"},
             {"https://conv/c7", "RootScreen"}}) {
        // Goes back first, so a row can not pass with the screen of the row before it.
        screens.show(Screens::RootScreen);
        seconds(0.5);
        NetworkManager::init(); // on line until the first ping fails
        Application::onInvoke().call("openUrl", {row.link});
        EXPECT_EQ(shown(), row.screen) << row.link;
    }
}

TEST_F(PushNotificationsNativeTest, aLinkWaitsForTheSession)
{
    Auth::not_recomendet_setAuth("web");
    Application::onInvoke().call("openUrl", {"morvane://conv/c7"});
    EXPECT_EQ(shown(), "");
    Auth::not_recomendet_setAuth("kU7pR2sX9vB4nM1qZ8tC");
    // The link was kept while there was no session. Handling it uses it up, which is why the
    // second call below returns false.
    EXPECT_TRUE(PushNotificationsNative::handleRemoteNotification());
    EXPECT_EQ(shown(), "ChatScreen c7");
    EXPECT_FALSE(PushNotificationsNative::handleRemoteNotification());
}

TEST_F(PushNotificationsNativeTest, theLoginScreenDropsALink)
{
    Auth::not_recomendet_setAuth("web");
    screens.show(Screens::AuthScreen);
    EXPECT_EQ(shown(), "AuthScreen");
    // It arrives while the login screen is open, so it is dropped instead of kept, and signing in
    // afterwards finds nothing to open.
    Application::onInvoke().call("openUrl", {"morvane://conv/c7"});
    Auth::not_recomendet_setAuth("kU7pR2sX9vB4nM1qZ8tC");
    screens.show(Screens::RootScreen);
    seconds(0.5);
    EXPECT_FALSE(PushNotificationsNative::handleRemoteNotification());
}

TEST_F(PushNotificationsNativeTest, storedMessagesLeadToTheirChatOnceItIsKnown)
{
    for (int id : {1, 2, 3})
        keepMessage(id, "c1");
    // The push names no chat, so the chat has to be found from the three messages.
    PushClient::onResumed().call({{"type", "text"}});
    openDatabase();
    EXPECT_EQ(messagesOf("c1"), 3);
    // The messages are saved by now, but c1 is not a known chat yet, so no screen opens.
    EXPECT_EQ(shown(), "");
    // The chat must be known before S_LATEST fires, because the signal is what makes the waiting
    // screen open.
    KnownChats::remember(make<ChatVO>(QJsonObject {{"uid", "c1"}}));
    ChatManager::S_LATEST.invoke();
    EXPECT_TRUE(untilTrue([this] { return screens.shown() == "ChatScreen c1"; }));
    // The phone has nothing left to hand over, so the messages can not be saved a second time.
    EXPECT_EQ(MobileGui::mte->messagesFromNotifications(), "null");
}

TEST_F(PushNotificationsNativeTest, messagesWaitForTheDatabaseHoweverOftenTheAppIsLeft)
{
    // In the round with 0 the app is opened and left with nothing new. That must not lose message
    // 1, so two messages are expected at the end.
    for (int id : {1, 0, 2}) {
        if (id > 0)
            keepMessage(id, "c1");
        Application::onInvoke().call("standard", {});
        frames(2);
        Application::onDeactivate().call();
    }
    openDatabase();
    EXPECT_EQ(messagesOf("c1"), 2);
}

TEST_F(PushNotificationsNativeTest, messagesOfSeveralChatsLeadHome)
{
    openDatabase();
    keepMessage(1, "c1");
    keepMessage(2, "c2");
    // Two chats have messages and the push names neither, so the first screen opens instead of a
    // guess.
    PushClient::onResumed().call({{"type", "text"}});
    EXPECT_TRUE(untilTrue([this] { return screens.shown() == "RootScreen"; }));
}

TEST_F(PushNotificationsNativeTest, messagesSavedLaterLeaveTheChosenChatOpen)
{
    Auth::not_recomendet_setAuth("web");
    keepMessage(1, "c1");
    keepMessage(2, "c2");
    PushClient::onResumed().call({{"type", "text"}, {"chatUID", "c1"}});
    Auth::not_recomendet_setAuth("kU7pR2sX9vB4nM1qZ8tC");
    EXPECT_TRUE(PushNotificationsNative::handleRemoteNotification());
    // Only now are the messages of both chats saved. Unlike in the test above, the push named c1,
    // so the save must not lead the user home.
    openDatabase();
    EXPECT_EQ(messagesOf("c2"), 1);
    EXPECT_EQ(shown(), "ChatScreen c1");
}

TEST_F(PushNotificationsNativeTest, messagesThatComeWhileNobodyIsSignedInAreDropped)
{
    Auth::not_recomendet_setAuth("web");
    Auth::setExpired(true);
    keepMessage(1, "c1");
    Application::onInvoke().call("standard", {});
    frames(2);
    // The messages were taken from the phone although nobody may see them, so they can not turn up
    // after the next login.
    EXPECT_EQ(MobileGui::mte->messagesFromNotifications(), "null");
    Auth::setExpired(false);
    openDatabase();
    EXPECT_EQ(messagesOf("c1"), 0);
}

TEST_F(PushNotificationsNativeTest, anOrdinaryStartOpensNoChat)
{
    openDatabase();
    keepMessage(9, "c9");
    Application::onInvoke().call("standard", {});
    frames(2);
    // The message is saved even though an ordinary start opens no chat for it.
    EXPECT_EQ(messagesOf("c9"), 1);
    // The launch was handled already.
    PushClient::onResumed().call({{"type", "text"}, {"chatUID", "c9"}});
    EXPECT_EQ(shown(), "");

    // Leaving the app makes the next resume count again; the same push now opens its chat.
    Application::onDeactivate().call();
    PushClient::onResumed().call({{"type", "text"}, {"chatUID", "c9"}});
    EXPECT_EQ(shown(), "ChatScreen c9");
}
