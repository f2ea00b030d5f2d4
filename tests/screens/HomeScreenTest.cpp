/*
 * Drives the whole app from its home screen against a local server: tabs, search, the list of
 * chats, a change of language and the logout. The fixture's constructor signs a user in and
 * returns only when the socket is up and the list of chats has been answered, so a test begins on
 * the chats. Tests then act by taps and keys, let time pass with seconds() or until(), and look at
 * the texts on show. What the server does is changed by commands to server.tell(), which must come
 * before the request they are meant for.
 */
#include "support/EmptyScreen.h"
#include "support/LocalServer.h"
#include "support/StageTest.h"

#include "Config.h"
#include "MobileGui.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/HttpClient.h"
#include "platform/Reachability.h"
#include "screens/RootScreen.h"
#include "screens/base/ScreenFactory.h"
#include "screens/base/ScreenManager.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/store/Store.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"

#include <QDateTime>
#include <QImage>

#include <cmath>

namespace {
const QString phone = "41791234567";

// Grows over all tests of a process and is not set back, so receive() compares it with the value
// it had before.
int received = 0;
void onMessage() { ++received; }

// The home screen of a user who has just signed in, in the whole app.
class HomeScreenTest : public StageTest {
protected:
    HomeScreenTest()
    {
        pose("android", 320, {720, 1280});
        fillAddressBook();
        Clock::setManual(QDateTime::currentMSecsSinceEpoch());
        // A chat opens as an empty screen here, so tests can ask for its class name but not for
        // its content.
        ScreenFactory::add(Screens::ChatScreen, &ScreenFactory::makerOf<EmptyScreen>);
        const auto root = make<Sprite>();
        stage().addChild(root);
        MobileGui::create(root, &stage());
        WSClient::S_CHAT_MSG.add(&onMessage);
        EXPECT_TRUE(until("Request code"));
        // Stored before the sign-in builds the home screen, which therefore begins on the chats.
        Store::save(Store::VAR_ROOT_SCREEN_TAB, RootScreen::CHATS_SCREEN_ID);
        // The difference is NaN until it is known, and the request for a code waits for that.
        EXPECT_TRUE(untilTrue([] { return !std::isnan(NetworkManager::timeDifference()); }));
        Auth::authorize_requestCode(phone);
        EXPECT_TRUE(until("sent to you via SMS"));
        tap("OK");
        seconds(1);
        Auth::authorize_sendCode(phone, LocalServer::code);
        EXPECT_TRUE(until("Anna Keller"));
        // Names on show are not enough. Tests push messages, which needs the socket, and script
        // the answer to the next list, which the first request must not use up.
        EXPECT_TRUE(untilTrue([] { return WS::connected() && ChatManager::latestsResponded(); }));
        seconds(1);
    }

    static void fillAddressBook()
    {
        // Each line is a name, a tab and a number, from "Friend 10" with +41791112210 to "Friend
        // 39" with +41791112239. Counting from 10 keeps the numbers equally long, and thirty rows
        // make a list that can be scrolled.
        QByteArray book;
        for (int i = 10; i < 40; ++i)
            book += "Friend " + QByteArray::number(i) + "\t+417911122" + QByteArray::number(i) + "\n";
        Files::write(Device::documentsFolder() + "/contacts.txt", book);
    }

    // In the order of the bar from left to right, since tapTab() computes the place from the
    // value.
    enum Tab { Chats, Channels, Contacts, Payments, Settings };
    void tapTab(Tab tab)
    {
        // Five tabs share the width equally. At a width of 720 each has 144, so Contacts, with the
        // value 2, is tapped at 2.5 * 144 = 360.
        const double width = stage().width() / 5;
        tap(width * (int(tab) + 0.5), stage().height() - Config::TOP_BAR_HEIGHT() / 2.0);
    }
    void openTab(Tab tab)
    {
        tapTab(tab);
        seconds(1);
    }
    // Which tab is marked, and how.
    QImage bar()
    {
        // Lets a change made just before be drawn, or the picture would still show the old bar.
        frames();
        const int height = Config::TOP_BAR_HEIGHT();
        return stage().image().copy(0, int(stage().height()) - height, int(stage().width()), height);
    }
    void receive(const QString& text)
    {
        server.tell("say " + text);
        // The list of chats may show it before the message itself comes.
        EXPECT_TRUE(untilTrue([before = received] { return received > before; }));
    }
    static QString mainScreen() { return MobileGui::centerScreen->currentScreenClass()->name(); }

    // An empty text only opens the field. A later type() adds to what stands there, so "an"
    // followed by "na" searches for "anna".
    void search(const QString& text)
    {
        tap(stage().width() - Config::FINGER_SIZE() / 2.0, Config::TOP_BAR_HEIGHT() / 2.0);
        seconds(0.5);
        type(text);
    }

    // As a member it is there before the constructor's body signs in, and it outlasts the test's
    // own body.
    LocalServer server;
};
}

TEST_F(HomeScreenTest, theBackKeyTogglesTheLastTwoTabs)
{
    EXPECT_TRUE(sees("Ravlo") && sees("Partner"));
    // No other tab has been opened yet, so there is none to go back to and the key asks about
    // quitting.
    pressKey("back");
    seconds(1);
    EXPECT_TRUE(sees("quit application"));
    tap("Cancel");
    seconds(1);

    openTab(Channels);
    EXPECT_TRUE(sees("Add new channel") && until("Market news"));
    openTab(Contacts);
    EXPECT_TRUE(sees("Add new contact"));
    // From the contacts the first press leads to the channels and the second to the contacts
    // again. A full history would have led on to the chats.
    for (const char* text : {"Add new channel", "Add new contact"}) {
        pressKey("back");
        seconds(1);
        EXPECT_TRUE(sees(text));
    }
}

TEST_F(HomeScreenTest, aSwitchOfLanguageReachesWhatIsOnShowAndWhatWasLeft)
{
    // Opened and left again, so that the switch also has to reach a tab that was built in the old
    // language and is out of sight.
    openTab(Channels);
    openTab(Contacts);
    EXPECT_TRUE(sees("(Me) "));
    const auto offered = LangManager::getAvailableLanguages();
    ASSERT_EQ(offered.size(), 2u);
    EXPECT_EQ(offered[0]->fullLink, "Deutsch");
    LangManager::selectLangByIndex(0, {});
    ASSERT_TRUE(until("Kontakte"));
    for (const char* text : {"Alle", "Kontakt hinzufügen", "Freunde", "(Ich) "})
        EXPECT_TRUE(sees(text)) << text;
    EXPECT_FALSE(sees("Add new contact") || sees("Friends"));
    search("");
    EXPECT_TRUE(sees("Suche"));
    openTab(Channels);
    EXPECT_TRUE(sees("Kanal erstellen"));
    openTab(Chats);
    EXPECT_TRUE(sees("Gestern"));
}

TEST_F(HomeScreenTest, whoIsJailedIsLedToTheWayOut)
{
    tap(stage().width() - 1.5 * Config::FINGER_SIZE(), Config::TOP_BAR_HEIGHT() / 2.0); // the questions
    seconds(1);
    server.tell("ban " + Auth::uid() + " 3");
    ASSERT_TRUE(until("3 days"));
    seconds(0.6);
    // The notice of the ban is itself what is tapped, and it leads to the user's own settings.
    tap("3 days");
    seconds(1);
    EXPECT_TRUE(sees("Settings")) << "not his own profile as a stranger's";
}

TEST_F(HomeScreenTest, aTabTappedWhileAnotherSlidesInIsIgnored)
{
    tapTab(Channels);
    // Five frames leave the channels still sliding. If the second tap were only put off, the
    // contacts would be on show a second later.
    frames(5);
    tapTab(Contacts);
    seconds(1);
    EXPECT_TRUE(sees("Add new channel"));
}

TEST_F(HomeScreenTest, aTabThatSlidesInUnderAnotherScreenTakesNoTaps)
{
    openTab(Contacts);
    tapTab(Chats);
    // The chats are still on their way when the other screen covers them. The wait that follows
    // lets both movements end.
    frames(5);
    MobileGui::changeMainScreen(Screens::ChatScreen);
    seconds(1.5);
    const auto above = MobileGui::centerScreen->currentScreen();
    EXPECT_EQ(mainScreen(), "ChatScreen");
    tap(360, 330); // where the first chat lies, unseen
    seconds(1);
    // Compares the objects, because another chat opened by the tap would have the same class name.
    EXPECT_EQ(MobileGui::centerScreen->currentScreen(), above);
}

TEST_F(HomeScreenTest, aListWithoutRowsKeepsItsPicture)
{
    // The whole list of chats comes by the same call.
    ASSERT_TRUE(untilTrue([] { return ChatManager::latestsResponded() && !HttpClient::isBusy(); }, 30));
    // Scripted only when the start's own requests are done, or one of them would take the empty
    // answer. The tap just below the top bar then has the list loaded again.
    server.tell(R"(answer chat.hLatest {"latest":[],"hash":"none"})");
    tap(stage().width() / 2, Config::TOP_BAR_HEIGHT() * 1.5);
    EXPECT_TRUE(until("You have no chats yet"));
    // Leaving and coming back must not lose the picture that stands in for the rows.
    openTab(Channels);
    openTab(Chats);
    EXPECT_TRUE(until("You have no chats yet"));
}

TEST_F(HomeScreenTest, paymentsRefusedWithoutConnectionLeaveTheTabMarked)
{
    // Should the payments open after all, they would do so as an empty screen, and mainScreen()
    // would give them away.
    ScreenFactory::add(Screens::PaymentsScreen, &ScreenFactory::makerOf<EmptyScreen>);
    const QImage before = bar();
    Reachability::setNetwork(false);
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !NetworkManager::isConnected(); }));
    tapTab(Payments);
    seconds(1);
    tap("OK");
    seconds(1);
    // The pictures must match to the pixel, so the mark has to be on the same tab as before the
    // refusal.
    EXPECT_EQ(bar(), before);
    EXPECT_EQ(mainScreen(), "RootScreen");
}

TEST_F(HomeScreenTest, aMessageMarksTheChatsUntilTheyAreOnShow)
{
    const QImage before = bar();
    receive("Good morning");
    EXPECT_TRUE(sees("Good morning"));
    EXPECT_EQ(bar(), before) << "the user sees it";
    openTab(Channels);
    // A reference of its own, since the marked tab already makes this bar differ from the first
    // picture.
    const QImage channels = bar();
    receive("Still there?");
    EXPECT_NE(bar(), channels);
    openTab(Chats);
    EXPECT_TRUE(sees("Still there?"));
    EXPECT_EQ(bar(), before);
    openTab(Channels);
    receive("Hello?");
    // Back leads to the chats as a tap on their tab does, and must take the mark away just the
    // same.
    pressKey("back");
    seconds(1);
    EXPECT_EQ(bar(), before);
}

TEST_F(HomeScreenTest, nobodyIsToldThatHeHasNoAnswersBeforeTheyAreKnown)
{
    // From here no answer comes, so an empty list means only that nothing is known yet.
    server.tell("silent on");
    tap("Ravlo");
    seconds(1);
    openTab(Channels);
    openTab(Chats);
    seconds(2);
    EXPECT_FALSE(sees("You have no chats yet"));
}

TEST_F(HomeScreenTest, eachTabKeepsItsFilterAndPlace)
{
    ASSERT_TRUE(untilTrue(&PayAPIManager::isSwissApiChecked));
    tap("Help");
    seconds(1);
    EXPECT_TRUE(sees("My Account") && !sees("Anna Keller"));
    openTab(Contacts);
    // Moves the list up by 400, which takes "Add new contact" out of sight. That row serves below
    // as the sign of whether the list is at its top.
    drag({300, 900}, {300, 500});
    seconds(2);
    EXPECT_FALSE(sees("Add new contact"));
    openTab(Chats);
    EXPECT_TRUE(sees("My Account"));
    openTab(Contacts);
    EXPECT_FALSE(sees("Add new contact"));
    tap("Tandem");
    seconds(1);
    EXPECT_TRUE(sees("Add new contact")) << "another filter begins at its top";
}

TEST_F(HomeScreenTest, aChatOpensOrIsDeletedWhenTheUserIsSure)
{
    // The news that a start brings would close the row's menu.
    untilTrue([] { return false; }, 1);
    // Pulls the row 400 to the left to uncover its button and stops at the question. The caller
    // decides with "Cancel" or a second "Delete".
    const auto swipe = [this] {
        const double y = centre("Partner").y();
        drag({600, y}, {200, y});
        seconds(1);
        tap("Delete");
        seconds(1);
        EXPECT_TRUE(sees("Are you sure you want to delete this chat?"));
    };
    swipe();
    tap("Cancel");
    seconds(1);
    EXPECT_TRUE(sees("Partner"));
    swipe();
    tap("Delete");
    // Counts both names together: a sum of one means that a single row has gone and its neighbour
    // is still there.
    EXPECT_TRUE(
        untilTrue([this] { return texts().filter("Partner").size() + texts().filter("Anna Keller").size() == 1; }));
    seconds(1);

    tap("Björn Åkesson");
    seconds(1);
    EXPECT_EQ(mainScreen(), "ChatScreen");
}

TEST_F(HomeScreenTest, searchFindsFriendsAtOnceAndStrangersOnTheServer)
{
    openTab(Contacts);
    server.tell(R"(answer search.all [{"uid": "x1", "name": "Johanna Stranger"}])");
    search("an");
    // Both names contain "an" and are found on the device, with no wait for the server.
    EXPECT_TRUE(sees("Anna Keller") && sees("Daniel Weber") && sees("Friends") && !sees("Partner"));
    type("na");
    EXPECT_FALSE(sees("Daniel Weber"));
    EXPECT_TRUE(until("Johanna Stranger"));
    EXPECT_TRUE(sees("Other"));
    // Four presses remove the four letters of "anna", and its results have to go with them.
    for (int i = 0; i < 4; ++i)
        pressKey("backspace");
    EXPECT_FALSE(sees("Anna Keller"));
    type("zz");
    seconds(2);
    EXPECT_FALSE(sees(Lang::textContactsNull)) << "he has some";
    // Leaving the tab ends the search, so the filters and the first row are back on return.
    openTab(Chats);
    openTab(Contacts);
    EXPECT_TRUE(sees("Tandem") && sees("Add new contact"));
}

TEST_F(HomeScreenTest, anAnswerToAnOlderSearchIsDropped)
{
    openTab(Contacts);
    server.tell(R"(answer search.all [{"uid": "x1", "name": "Annabel Late"}])");
    server.tell("slow 1000");
    search("anna");
    // The text may change only after the first request has gone out. Otherwise "anna" might never
    // be asked for, and no late answer would exist to be dropped.
    ASSERT_TRUE(untilTrue([this] { return server.log().contains("search.all"); }));
    type(" k");
    seconds(0.5);
    EXPECT_FALSE(until("Annabel Late", 2));
    EXPECT_TRUE(sees("Anna Keller"));
}

TEST_F(HomeScreenTest, strangersComeWithoutMovingTheFriendsFoundBefore)
{
    openTab(Contacts);
    server.tell("hold search.all");
    search("friend");
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("search.all") == 1; }));
    const double middle = stage().width() / 2;
    drag({middle, stage().height() * 0.4}, {middle, stage().height() * 0.1});
    seconds(2);
    // Makes sure that the list has really moved, since at its top an insertion would prove little.
    ASSERT_FALSE(sees("Friend 10"));
    // The third row on show. The space in the filter leaves out the heading "Friends", and the
    // capital letter leaves out the typed "friend".
    const QString found = texts().filter("Friend ").value(2);
    const double y = centre(found).y();
    server.tell("release");
    seconds(1);
    // The strangers are in by now. The row may be off by one unit at most.
    EXPECT_NEAR(centre(found).y(), y, 1);
}

TEST_F(HomeScreenTest, logoutLeavesNothingOfTheSession)
{
    openTab(Channels);
    Auth::clearAuthorization();
    EXPECT_TRUE(until("Request code"));
    seconds(1);
    EXPECT_EQ(mainScreen(), "AuthScreen");
    EXPECT_FALSE(MobileGui::centerScreen->getScreenByClass(Screens::RootScreen));
    // The value comes by a callback, and an empty one is the expected result, so waiting needs a
    // start value that differs from it. The callback writes to this local, which is why the test
    // waits for it before it ends.
    QJsonValue tab = "unanswered";
    Store::load(Store::VAR_ROOT_SCREEN_TAB, [&tab](const QJsonValue& value) { tab = value; });
    EXPECT_TRUE(untilTrue([&tab] { return tab != "unanswered"; }));
    EXPECT_TRUE(tab.isNull() || tab.isUndefined());
}
