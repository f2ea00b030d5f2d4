/*
 * Plays a signed-in user who goes through the settings, contacts, profiles and friends' codes,
 * mostly by touch, while the server holds, refuses or makes up replies. SetUp waits for the first
 * list and for the socket, so a test starts with a working connection. Many tests put an event
 * between two steps of the user, such as a late answer, a list read anew, a turned phone or a
 * call, and check that what he typed or looked at survives. Such an event is placed by first
 * waiting until the request has been counted by the server.
 */
#include "support/AppTest.h"

#include "Config.h"
#include "data/screenAction/customActions/ServerAction.h"
#include "screens/promocodes/PromocodeFields.h"
#include "sys/auth/Auth.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/php/PHP.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "sys/ws/WS.h"
#include "type/Screens.h"
#include "vo/users/ContactVO.h"
#include "vo/users/adds/UserBanRavloVO.h"

#include <QImage>

namespace {
class PeopleScreensTest : public AppTest {
protected:
    void SetUp() override
    {
        start();
        signIn();
        ASSERT_TRUE(until("Anna Keller"));
        ASSERT_TRUE(untilTrue([] { return WS::connected(); }));
        seconds(1);
    }

    // The order is that of the tabs from left to right, because openTab() reckons the position
    // from the value.
    enum Tab { Chats, Channels, Contacts, Payments, Settings };
    void openTab(Tab tab)
    {
        // The settings are listed anew once it is known whether there is an account.
        ASSERT_TRUE(untilTrue(&PayAPIManager::isSwissApiChecked));
        // The middle of one of five equal parts: at a width of 480, Settings (4) is tapped at 96 *
        // 4.5 = 432, half a bar above the lower edge.
        tap(stage().width() / 5 * (int(tab) + 0.5), stage().height() - Config::TOP_BAR_HEIGHT() / 2.0);
        seconds(1);
    }
    // Swaps width and height, so a second call restores the first position.
    void turn()
    {
        stage().resize(stage().size().transposed());
        seconds(0.5);
    }
    void scrollDown()
    {
        const double x = stage().width() / 2;
        // The finger moves up by 60% of the height, for instance from 640 to 160 on a stage 800
        // high.
        drag({x, stage().height() * 0.8}, {x, stage().height() * 0.2});
        seconds(1);
    }

    void openSearch()
    {
        openTab(Contacts);
        ASSERT_TRUE(until("Add new contact"));
        tap("Add new contact");
        ASSERT_TRUE(until("Continue"));
        seconds(1);
    }
    void searchFor(const QString& number)
    {
        // The field is found by its prompt, so it has to be empty when this is called.
        tap("Enter phone number");
        seconds(1);
        type(number);
        tap("Continue");
    }

    // As after a lost connection: the list makes new records and frees the old ones.
    void readContactsAnew()
    {
        // Only the signal is sent; the socket stays up. The callback of load() then tells when the
        // new list is there.
        WS::S_CONNECTED.invoke();
        bool isRead = false;
        ContactsManager::load([&isRead] { isRead = true; });
        ASSERT_TRUE(untilTrue([&isRead] { return isRead; }));
        seconds(0.5);
    }
};

// The list of contacts is asked for at once, and again with the connection.
class FirstMinuteTest : public PeopleScreensTest {
protected:
    void SetUp() override
    {
        // One hold for each of the two requests, told before the app starts in the inherited
        // SetUp. That SetUp still finds Anna Keller, so her name there does not depend on this
        // list.
        server.tell("hold contacts.get");
        server.tell("hold contacts.get");
        PeopleScreensTest::SetUp();
    }
};
}

TEST_F(PeopleScreensTest, namesThatTheServerRefusesAreNotKept)
{
    openTab(Settings);
    tap("Demo User");
    seconds(1);
    tap("Demo");
    seconds(0.5);
    type("x");
    tap("User");
    // It arrives while the form is half filled in, and must not put the old names back into the
    // fields.
    Auth::AUTH_DATA_UPDATED.invoke(); // another phone has changed something
    server.tell("fail profile.set prof.01 Refused");
    // Together with the line above, the change is refused, but the phone hears of it only after
    // the release.
    server.tell("hold profile.set");
    tap("Save changes");
    EXPECT_TRUE(untilTrue([this] { return server.callsOf("profile.set") == 1; }));
    pressKey("back"); // he doesn't wait for the answer
    ASSERT_TRUE(until("Settings"));
    seconds(1);
    // The new name is shown before the server has agreed; the refusal then brings the old one
    // back.
    EXPECT_FALSE(sees("Demo User"));
    server.tell("release");
    ASSERT_TRUE(until("Demo User"));

    tap("Demo User");
    seconds(1);
    tap("Demo");
    seconds(0.5);
    type("x");
    tap("Save changes");
    EXPECT_TRUE(until("Settings"));
    EXPECT_NE(Auth::getFirstName(), "Demo");
}

TEST_F(PeopleScreensTest, anAvatarSentBeforeTheTabWasLeftIsShownOnceItHasArrived)
{
    openTab(Settings);
    const QString former = Auth::avatar();
    const auto picture = make<ImageBitmapData>("PeopleScreensTest.avatar", 8, 8);
    Auth::changeAvatar(ServerAction::jpegUrl(*picture), "of the former tab");
    // A new address alone is not enough: the picture behind it must be in the cache as well.
    EXPECT_TRUE(untilTrue(
        [&] { return Auth::avatar() != former && ImageManager::getImageFromCache(Auth::avatar()) != nullptr; }));
}

TEST_F(PeopleScreensTest, theSettingsFollowABanThatThePhoneHasMissed)
{
    openTab(Settings);
    scrollDown();
    ASSERT_TRUE(sees("Buy ban protection"));
    // The connection goes first, so that the news of the ban finds no phone to reach.
    server.tell("drop");
    server.tell("ban " + Auth::uid() + " 2");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    PaidBan::getBans(); // any answer of the server brings the socket back
    ASSERT_TRUE(until("Get out of jail"));

    // The record is changed without any signal, so the button stays on show although it is out of
    // date, and only the tap finds out.
    Auth::myProfile()->banRavloVO()->canceled = 1; // the phone lay on the table until then
    seconds(1);
    tap("Get out of jail");
    EXPECT_TRUE(until("Buy ban protection"));
}

TEST_F(PeopleScreensTest, theUserIsAskedBeforeHeIsLoggedOut)
{
    openTab(Settings);
    scrollDown();
    tap("Log out");
    EXPECT_TRUE(until("Are you sure"));
    seconds(1);
    tap("Cancel");
    seconds(1);
    EXPECT_TRUE(Auth::hasSession());
    tap("Log out");
    EXPECT_TRUE(until("Are you sure"));
    seconds(1);
    tap("Log out");
    EXPECT_TRUE(untilTrue([] { return !Auth::hasSession(); }));
}

TEST_F(PeopleScreensTest, aRowThatIsPressedStaysUntilItsTap)
{
    openTab(Settings);
    scrollDown();
    // Taken once and used for both halves of the tap, as the list is rebuilt while the finger is
    // down.
    const QPointF row = centre("Log out");
    press(row.x(), row.y());
    PaidBan::S_USER_BAN_UPDATED.invoke(Auth::uid()); // the settings are listed anew
    seconds(0.3);
    release(row.x(), row.y());
    EXPECT_TRUE(until("Are you sure"));
}

TEST_F(PeopleScreensTest, theAnswerToANumberChangedSinceIsDropped)
{
    openSearch();
    server.tell("hold profile.getUserByPhone");
    searchFor("41790002017");
    EXPECT_TRUE(untilTrue([this] { return server.callsOf("profile.getUserByPhone") == 1; }));
    seconds(1);
    tap("41790002017");
    seconds(1);
    pressKey("backspace");
    server.tell("release");
    // The result is ignored on purpose: this only gives a wrong answer up to a second to appear
    // before the checks.
    until("We found", 1);
    EXPECT_TRUE(sees("Continue"));
    EXPECT_FALSE(sees("We found"));
}

TEST_F(PeopleScreensTest, aProfileLeadsBackToWhoWasFoundAndAdded)
{
    openSearch();
    searchFor("0790002017"); // as people at home write it
    ASSERT_TRUE(until("Add to contacts"));
    seconds(1);
    // Holds for one request, so the second tap on the same button succeeds. The button must
    // therefore still work after an error.
    server.tell("fail memobook.addContact memo.01 Full");
    tap("Add to contacts");
    ASSERT_TRUE(until("memo.01"));
    seconds(1);
    tap("Ok");
    seconds(1);
    tap("Add to contacts");
    ASSERT_TRUE(until("has been added"));
    tap("+41790002017");
    ASSERT_TRUE(until("Block user"));
    seconds(1);

    tap("Block user");
    EXPECT_TRUE(until("Unblock user"));
    seconds(1); // until the server has told it twice
    // The user is blocked at this point, so both rounds bring a change: false lifts the block and
    // true sets it again, which leaves "Unblock user" there for the tap below.
    for (const bool isBlocked : {false, true}) {
        Auth::setBlocked("u2017", isBlocked); // by the user's other phone
        seconds(0.1);
        EXPECT_EQ(sees("Unblock user"), isBlocked);
        EXPECT_EQ(sees("Offline-Blocked"), isBlocked);
    }
    tap("Unblock user");
    EXPECT_TRUE(untilTrue([this] { return !sees("Unblock user"); }));

    pressKey("back");
    EXPECT_TRUE(until("already in your contacts"));
    EXPECT_TRUE(sees("+41790002017"));
}

TEST_F(PeopleScreensTest, aNameGivenToSomebodyStaysWhileTheUserLooksAtHisProfile)
{
    openSearch();
    // A user without any name, so that the screen offers to give him one.
    server.tell(R"(answer profile.getUserByPhone {"uid":"u7777","username":"","name":""})");
    searchFor("41790007777");
    ASSERT_TRUE(until("Name not set"));
    seconds(1);
    // What opens the name for editing has no text of its own and is hit 1.6 fingers to the right
    // of the middle of this one.
    tap(centre("Name not set").x() + 1.6 * Config::FINGER_SIZE(), centre("Name not set").y());
    seconds(1);
    type("Karl");
    tap("Confirm");
    ASSERT_TRUE(until("Karl"));
    seconds(1);
    tap("Karl");
    ASSERT_TRUE(until("Block user"));
    seconds(1);
    pressKey("back");
    EXPECT_TRUE(until("Karl"));
    seconds(1);
    server.tell("answer memobook.addContact true");
    tap("Add to contacts");
    EXPECT_TRUE(until("Karl  has been added"));
}

TEST_F(PeopleScreensTest, aContactIsKnownByHisNumberHoweverItIsWritten)
{
    openSearch();
    // The bank's list of contacts has no numbers; the second time the phone has learned this one.
    for (const char* number : {"41790002001", "079 000 20 01"}) {
        // Both forms mean one number: without its blanks and with 41 in place of the leading 0,
        // 079 000 20 01 is 41790002001.
        searchFor(number);
        EXPECT_TRUE(until("already in your contacts")) << number;
        EXPECT_FALSE(sees("Add to contacts"));
        seconds(1);
        pressKey("back");
        ASSERT_TRUE(until("Add new contact"));
        seconds(1);
        openSearch();
    }
}

TEST_F(FirstMinuteTest, aContactIsKnownByHisNumberOnceTheListHasCome)
{
    openSearch();
    searchFor("790002001");
    // While the list is held, the contact must not be recognised yet.
    EXPECT_FALSE(until("Anna Keller", 1));
    server.tell("release");
    EXPECT_TRUE(until("already in your contacts"));
}

TEST_F(PeopleScreensTest, whoIsOnShowStaysWhenTheContactsAreReadAnew)
{
    openSearch();
    searchFor("41790002017");
    ASSERT_TRUE(until("Add to contacts"));
    seconds(1);
    tap("Add to contacts");
    ASSERT_TRUE(until("has been added"));
    // The person found is on show while the record behind him may be replaced; opening his profile
    // afterwards must still work.
    readContactsAnew();
    tap("+41790002017");
    ASSERT_TRUE(until("Block user"));

    pressKey("back");
    ASSERT_TRUE(until("already in your contacts"));
    seconds(1);
    pressKey("back");
    seconds(1);
    openTab(Contacts);
    tap(ContactsManager::getContacts()->at(1)->name());
    ASSERT_TRUE(until("Block user"));
    seconds(1);
    // Puts another screen over the profile, so that the list is read anew while the profile lies
    // beneath and has to come back intact.
    tap("Ravlo statistics");
    seconds(1);
    PHP::addUserToMemo({}, "u2018", ""); // an unchanged list would not be sent
    seconds(0.5);
    readContactsAnew();
    pressKey("back");
    EXPECT_TRUE(until("Block user"));
}

TEST_F(PeopleScreensTest, whoIsAddedTooLateIsNoContactOfTheNextUser)
{
    openSearch();
    searchFor("41790002017");
    ASSERT_TRUE(until("Add to contacts"));
    seconds(1);
    server.tell("hold memobook.addContact");
    tap("Add to contacts");
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("memobook.addContact") == 1; }));
    Auth::clearAuthorization();
    // The list must be gone before the held reply is let through; otherwise the last check could
    // not tell whether the reply had made a new one.
    ASSERT_TRUE(untilTrue([] { return !ContactsManager::getContacts(); }));
    releaseReplies();
    EXPECT_FALSE(ContactsManager::getContacts());
}

TEST_F(PeopleScreensTest, aFriendsCodeIsTypedInSmallLettersAndJudgedByTheServer)
{
    server.tell("expect Unknown promo code");
    ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, Screens::EnterPromocodePopup);
    ASSERT_TRUE(until("Please input invite code"));
    seconds(1);
    const QPointF second = centre(PromocodeFields::prompt());
    // The first field lies to the left of the second. Both points are kept, since a prompt is no
    // guide once something has been typed.
    const QPointF first(second.x() - Config::fingers(1.5) - 3 * Config::MARGIN(), second.y());
    const auto typeInto = [this](QPointF field, const QString& code) {
        tap(field.x(), field.y());
        seconds(0.5);
        pressKey("end");
        // Three presses from the end empty a field of up to three characters.
        for (int i = 0; i < 3; ++i)
            pressKey("backspace");
        type(code);
        seconds(0.5);
    };
    // The digits 0 and 1 are dropped and the rest becomes capitals: ABC fills the first field and
    // ZZ runs over into the second.
    typeInto(first, "a0b1czz");
    EXPECT_TRUE(sees("ABC") && sees("ZZ"));
    tap("Send");
    EXPECT_TRUE(until("Unknown promo code"));
    seconds(1);

    typeInto(first, "abc");
    typeInto(second, "def");
    EXPECT_TRUE(until("Enter this code and get"));
    tap("Send");
    EXPECT_TRUE(until("Referral code accepted"));
    seconds(1);
    tap("Close");
    seconds(1);
    EXPECT_FALSE(ServiceScreenManager::hasOpenedDialog);
}

TEST_F(PeopleScreensTest, whatIsSaidOfAFriendsCodeStaysInTheMiddleOfATurnedPhone)
{
    server.tell("expect Unknown promo code");
    ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, Screens::EnterPromocodeScreen);
    ASSERT_TRUE(until(PromocodeFields::prompt()));
    seconds(1);
    const auto send = [this](const QString& code) {
        tap(PromocodeFields::prompt());
        seconds(0.5);
        type(code);
        seconds(0.5);
        tap("Send");
    };
    const auto expectInTheMiddle = [this](const char* text) {
        ASSERT_TRUE(until(text)) << text;
        for (int i = 0; i < 2; ++i) {
            // Turned once and then back again; position and width are read anew each time.
            turn();
            EXPECT_NEAR(centre(text).x(), stage().width() / 2, 2) << text;
        }
    };
    send("zz1");
    send("zz2");
    expectInTheMiddle("Unknown promo code");
}

TEST_F(PeopleScreensTest, thePlateOfAPrisonerIsAsWideAsATurnedPhone)
{
    openTab(Contacts);
    ASSERT_TRUE(until("Олена Шевченко"));
    tap("Олена Шевченко");
    ASSERT_TRUE(until("by "));
    seconds(1);
    turn();
    scrollDown();
    const auto colourAt = [this](double x) { return stage().image().pixel(int(x), int(centre("by ").y())); };
    // Two points at the same height, one near the right edge and one beside the text, have the
    // same colour if the plate reaches across the turned stage.
    EXPECT_EQ(colourAt(stage().width() - 80), colourAt(centre("by ").x() + 60));
}

TEST_F(PeopleScreensTest, aCallTakesNeitherAHalfTypedNameNorANumberAway)
{
    // Returns right after the caller hangs up, so the tests wait for the former screen themselves.
    const auto isCalledAway = [this] {
        server.tell("call u2006");
        ASSERT_TRUE(until("Incoming Call..."));
        seconds(1);
        server.tell("hangup");
    };
    openTab(Settings);
    tap("Demo User");
    seconds(1);
    tap("Demo");
    seconds(0.5);
    // The cursor goes behind the name, so that "crit" turns Demo into Democrit.
    pressKey("end");
    type("crit");
    isCalledAway();
    EXPECT_TRUE(until("Democrit"));
    EXPECT_TRUE(sees("User"));
    seconds(1);
    pressKey("back");
    ASSERT_TRUE(until("Settings"));
    seconds(1);
    tap("Demo User");
    seconds(1);
    EXPECT_FALSE(sees("Democrit")) << "who left by himself begins anew";
    pressKey("back");
    seconds(1);

    openSearch();
    tap("Enter phone number");
    seconds(1);
    type("4179");
    isCalledAway();
    // until() waits for the screen to return, and only then is the half-typed number looked for.
    EXPECT_TRUE(until("Continue") && sees("4179"));
}
