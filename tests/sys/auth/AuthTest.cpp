/*
 * Drives login, refresh, profile changes and logout through Auth and compares what the session
 * tells with what is expected. The fixture gathers signals and alert texts in one list, which
 * expectNext() waits for, compares and empties, so the steps of a test must follow the order of
 * the events. Changes from another phone are made through PHP directly, past Auth, which then has
 * to learn of them by a refresh or a signal. OwnProfileTest puts profiles straight into AuthState
 * instead of signing in.
 */
#include "sys/auth/Auth.h"

#include "Config.h"
#include "data/UserBanData.h"
#include "platform/Application.h"
#include "platform/Background.h"
#include "platform/Clock.h"
#include "platform/KeyStore.h"
#include "platform/Pixels.h"
#include "platform/Settings.h"
#include "support/LocalServer.h"
#include "support/StageTest.h"
#include "sys/auth/AuthState.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/php/FakeApi.h"
#include "sys/php/PHP.h"
#include "sys/store/Store.h"
#include "sys/ws/WSClient.h"
#include "utils/Json.h"
#include "vo/company/EntryPointVO.h"
#include "vo/users/ContactVO.h"

#include <QDir>
#include <QJsonArray>
#include <QSemaphore>

// Everything that the session tells, in its order, as one list: signals and the texts of alerts.
class AuthTest : public StageTest {
protected:
    AuthTest()
    {
        note(Auth::S_AUTHORIZED, "authorized");
        note(Auth::S_NEED_AUTHORIZATION, "no session");
        note(Auth::S_LOGOUT, "user's logout");
        m_owner->noteFlag(Auth::S_GET_SMS_CODE_RESPOND, "code", events);
        m_owner->noteFlag(Auth::S_SMS_CODE_VERIFICATION_RESPOND, "login", events);
        // Each alert is closed as soon as its text is noted, so that an open dialog does not hold
        // back what comes next.
        DialogManager::S_SHOW.add(
            bound(m_owner.get(), [this](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
                events += std::dynamic_pointer_cast<DialogData>(data)->text;
                DialogManager::closeDialog();
            }));
    }

    // The app starts again with what lies on the device.
    void restart()
    {
        // Emptying the state first leaves Auth::init() with nothing but what is stored, as after a
        // real start.
        AuthState::get() = {};
        Auth::init();
    }

    // Goes the whole way of a login. Each step waits for its events before the next begins, since
    // a code can be sent only after one was requested, and the test starts with an empty list.
    void signIn()
    {
        restart();
        expectNext({"no session"});
        Auth::authorize_requestCode("41791234567");
        expectNext({"code ok", "Verification code has been sent to you via SMS"});
        Auth::authorize_sendCode("41791234567", LocalServer::code);
        expectNext({"login ok", "authorized"});
    }

    void expectNext(const QStringList& expected)
    {
        // Waits for the number of events only. Whatever comes later falls to the next
        // expectNext(), and after a timeout the comparison shows what is missing.
        untilTrue([&] { return events.size() >= expected.size(); });
        EXPECT_EQ(std::exchange(events, {}), expected);
    }

    static QString picture()
    {
        return "data:image/png;base64," + QString::fromLatin1(Pixels(8, 8, false, 0).toPng().toBase64());
    }

    QStringList events {};

private:
    struct Owner : Object {
        // The flag of the signal means an error, so false is noted as "code ok" and true as "code
        // failed".
        void noteFlag(Signal<bool>& signal, const char* name, QStringList& events)
        {
            signal.add(
                bound(this, [name, &events](bool error) { events += QString(name) + (error ? " failed" : " ok"); }));
        }
    };

    void note(Signal<>& signal, const char* name)
    {
        signal.add(bound(m_owner.get(), [this, name] { events += name; }));
    }

    // The handlers are bound to this object. It is declared after the list they write to and is
    // therefore destroyed before it.
    std::shared_ptr<Owner> m_owner = make<Owner>();
};

TEST_F(AuthTest, aSessionOutlivesTheAppButNotTheLogout)
{
    const LocalServer server;
    pose("android");
    signIn();
    const QString device = Auth::devID();
    const QString uid = Auth::uid();
    EXPECT_EQ(device.size(), 64);
    EXPECT_GE(Auth::key().size(), 20);
    EXPECT_EQ(Auth::phone(), 41791234567);
    EXPECT_EQ(Auth::countryCode(), 41);
    Auth::setMyPhone("791234567");
    // A text without a number must not replace the phone set before: after the restart 791234567
    // is still there.
    Auth::setMyPhone("no number");

    restart();
    expectNext({"authorized"});
    EXPECT_EQ(Auth::uid(), uid);
    EXPECT_EQ(Auth::devID(), device);
    EXPECT_EQ(Auth::getMyPhone(), "791234567");
    // The restart also refreshes the profile. Its end is awaited so that the refresh does not run
    // into the logout below.
    EXPECT_TRUE(untilTrue([] { return !AuthState::get().refreshing; }));

    // Something has to lie in the store, or finding its directory empty after the logout would
    // prove nothing.
    Store::save("chats", "secret");
    Auth::clearAuthorization();
    // A second logout must be silent: the list below holds just one pair of events.
    Auth::clearAuthorization();
    expectNext({"user's logout", "no session"});
    EXPECT_EQ(Auth::key(), "web");
    EXPECT_TRUE(Auth::uid().isNull());
    EXPECT_TRUE(Auth::getItem("mv_tandem_profile").isNull());
    EXPECT_EQ(Auth::getMyPhone(), "");
    EXPECT_TRUE(QDir(Store::storeDirectory()).isEmpty());

    restart();
    expectNext({"no session"});
    // The device id belongs to the device and not to the session, so it survives the logout.
    EXPECT_EQ(Auth::devID(), device);
}

TEST_F(AuthTest, aNewPictureBringsNoOldNameBack)
{
    const LocalServer server;
    signIn();
    // Static, because the handlers capture nothing, and the + below turns one of them into a plain
    // function pointer.
    static int ends = 0;
    PHP::saveProfile(
        {}, "Eve", "Renamed", [] { ++ends; }, PHP::NAME); // as another phone of hers does it
    ASSERT_TRUE(untilTrue([] { return ends == 1; }));
    EXPECT_NE(Auth::getLastName(), "Renamed");
    Auth::S_PROFILE_CHANGE.add(+[] { ++ends; });
    // Auth still knows the old name here. If it were saved along with the picture, it would
    // overwrite the other phone's name, and the refresh below would not bring "Renamed".
    Auth::changeAvatar(picture(), "7");
    ASSERT_TRUE(untilTrue([] { return ends == 2; }));
    Auth::refresh();
    ASSERT_TRUE(untilTrue([] { return !AuthState::get().refreshing; }));
    EXPECT_EQ(Auth::getLastName(), "Renamed");
}

TEST_F(AuthTest, aNewPictureIsShownUntilAnotherPhoneSetsOne)
{
    const LocalServer server;
    signIn();
    // The notebook contact shows the user's own picture, so its URL tells whether a change gets
    // through to the contacts too.
    const auto notes = make<ContactVO>(QJsonObject {{"uid", Config::NOTEBOOK_USER_UID()}});
    const QString former = notes->avatarURL();
    Auth::changeAvatar(picture(), "7");
    EXPECT_TRUE(untilTrue([&] { return notes->avatarURL() != former; }));

    static QString later;
    static bool isSaved = false;
    // Two steps are needed: the upload answers with a text that names the picture, and
    // saveProfile() then makes it the avatar. The same text is looked for in the URLs below.
    PHP::changeUserAvatar(picture(), [](const PHPRespond& respond) {
        later = respond.data.toString();
        PHP::saveProfile(
            later, "Demo", "User", [] { isSaved = true; }, PHP::AVATAR);
    });
    ASSERT_TRUE(untilTrue([] { return isSaved; }));
    Auth::refresh();
    EXPECT_TRUE(untilTrue([] { return Auth::avatar().contains(later); }));
    EXPECT_TRUE(notes->avatarURL().contains(later));
}

TEST_F(AuthTest, aNameFromTheOtherPhoneIsThereWhenTheAppComesBack)
{
    const LocalServer server;
    signIn();
    static bool isSaved = false;
    PHP::saveProfile(
        {}, "Eve", "Elsewhere", [] { isSaved = true; }, PHP::NAME);
    ASSERT_TRUE(untilTrue([] { return isSaved; }));
    // Nothing here calls Auth::refresh(): coming back to the foreground has to be enough to fetch
    // the name.
    Application::onActivate().call();
    EXPECT_TRUE(untilTrue([] { return Auth::getLastName() == "Elsewhere"; }));
}

TEST_F(AuthTest, theOwnRecordBearsTheNewName)
{
    const LocalServer server;
    signIn();
    static bool isSaved = false;
    Auth::S_PROFILE_CHANGE.add(+[](const Auth::ProfileChange& change) { isSaved = change.success; });
    Auth::changeUsername("Eve", "Renamed", "7");
    ASSERT_TRUE(untilTrue([] { return isSaved; }));
    EXPECT_EQ(Auth::myProfile()->getDisplayName(), "Eve Renamed");
    // myProfile() has the new name as soon as the change is told, whereas username() may follow
    // later and is waited for.
    EXPECT_TRUE(untilTrue([] { return Auth::username() == "Eve Renamed"; })); // invoices bear it

    // On another phone
    PHP::saveProfile(
        {}, "Eve", "Again", [] { isSaved = false; }, PHP::NAME);
    // The flag works backwards here: the change above left it true, and the save for the other
    // phone sets it to false.
    ASSERT_TRUE(untilTrue([] { return !isSaved; }));
    Auth::refresh();
    ASSERT_TRUE(untilTrue([] { return !AuthState::get().refreshing; }));
    EXPECT_EQ(Auth::myProfile()->getDisplayName(), "Eve Again");
}

TEST_F(AuthTest, aProfileThatWasAskedForEarlierUndoesNoNews)
{
    LocalServer server;
    signIn();
    const char* const method = "auth.getCurrentUser";
    // The login may have asked for the profile already, so the wait below compares with the count
    // so far instead of with zero.
    const int calls = server.callsOf(method);
    // The profile's answer is held back until the block has been told, so it arrives last although
    // it was asked for first. Taking its list of blocks as the newest would lose u2001.
    server.tell("hold " + QString(method));
    Auth::refresh();
    ASSERT_TRUE(untilTrue([&] { return server.callsOf(method) > calls; }));
    static bool isBlocked = false;
    PHP::block_user([] { isBlocked = true; }, "u2001"); // on the user's other phone
    ASSERT_TRUE(untilTrue([] { return isBlocked; }));
    // Plays the message of the web socket, by which this phone learns of the block.
    WSClient::S_USER_BLOCK_STATUS.invoke("u2001", true);
    server.tell("release");
    ASSERT_TRUE(untilTrue([] { return !AuthState::get().refreshing; }));
    EXPECT_TRUE(Auth::blocked().contains("u2001"));
}

TEST_F(AuthTest, aDamagedProfileDoesNotEndTheSession)
{
    LocalServer server;
    signIn();
    const QString key = Auth::key();
    const QString uid = Auth::uid();
    // The first damaged reply has a key but no profile; the second has the whole profile but an
    // object in place of the key's text. Neither may change the key or the uid, or raise an alert.
    const QJsonObject whole {{"authKey", QJsonObject()}, {"profile", AuthState::get().reply["profile"]}};
    for (const QJsonObject& damaged : {QJsonObject {{"authKey", "other"}}, whole}) {
        server.tell("answer auth.getCurrentUser " + Json::write(damaged));
        Auth::updateAfterPhasePush();
        EXPECT_TRUE(untilTrue([] { return !AuthState::get().refreshing; }));
        EXPECT_EQ(events, QStringList());
        EXPECT_EQ(Auth::key(), key);
        EXPECT_EQ(Auth::uid(), uid);
    }
}

TEST_F(AuthTest, aFailedLoginLeavesNoSession)
{
    LocalServer server;
    server.tell("expect Wrong code");
    restart();
    expectNext({"no session"});
    Auth::authorize_requestCode("41791234567");
    expectNext({"code ok", "Verification code has been sent to you via SMS"});
    Auth::authorize_sendCode("41791234567", "000000");
    expectNext({"login failed", "Wrong code or device"});
    // After the real refusal come two half answers, a key without a profile and a profile without
    // a key. Each must fail with its own text, and the key must still be "web" at the end, as it
    // is without a session.
    server.tell("answer auth.checkCode {\"authKey\":\"0123456789012345678901234567\"}");
    Auth::authorize_sendCode("41791234567", "000000");
    expectNext({"login failed", "Server Error:  no profile data"});
    server.tell("answer auth.checkCode {\"profile\":{}}");
    Auth::authorize_sendCode("41791234567", "000000");
    expectNext({"login failed", "Server Error:  no auth key"});
    EXPECT_EQ(Auth::key(), "web");
}

TEST_F(AuthTest, aDeadServerIsAskedFourTimes)
{
    // Held by a pointer so that the server can be ended in the middle of the test.
    auto server = std::make_unique<LocalServer>();
    NetworkManager::init();
    // The time difference is NaN until the server's time is known. Waiting for it makes sure that
    // the requests counted below are those of the login alone.
    ASSERT_TRUE(untilTrue([] { return !std::isnan(NetworkManager::timeDifference()); }));
    server.reset();
    int requests = 0;
    const auto owner = make<Sprite>();
    // Each failed attempt is told once, so the first one and three repeats make 4.
    PHP::S_ERROR.add(bound(owner.get(), [&] { ++requests; }));
    Auth::authorize_requestCode("41791234567");
    expectNext({"code failed", "Server under maintenance, please retry a bit later."});
    EXPECT_EQ(requests, 4);
}

TEST_F(AuthTest, aGatewaysPageBringsNoMoreMessagesWithCodes)
{
    LocalServer server;
    NetworkManager::init();
    ASSERT_TRUE(untilTrue([] { return !std::isnan(NetworkManager::timeDifference()); }));
    server.tell("nonsense on");
    Auth::authorize_requestCode("41791234567");
    expectNext({"code failed", "Server under maintenance, please retry a bit later."});
    // A page that is no proper answer leaves open whether the request was carried out. A repeat
    // could send the user another message with a code, so one call must be all.
    EXPECT_EQ(server.callsOf("auth.requestCode"), 1);
}

TEST_F(AuthTest, aSilentServerIsAskedOnce)
{
    auto server = std::make_unique<LocalServer>();
    server->tell("expect Wrong code"); // nobody has asked for one
    NetworkManager::init();
    ASSERT_TRUE(untilTrue([] { return !std::isnan(NetworkManager::timeDifference()); }));
    server->tell("hold auth.checkCode");
    Auth::authorize_sendCode("41791234567", LocalServer::code);
    ASSERT_TRUE(untilTrue([&] { return server->callsOf("auth.checkCode") == 1; }));
    int requests = 0;
    const auto owner = make<Sprite>();
    PHP::S_ERROR.add(bound(owner.get(), [&] { ++requests; }));
    // The request already lies at the server when 30 seconds pass, and only then does the
    // connection break. Such a late failure is not followed by a repeat, unlike that of a dead
    // server, so one error is counted.
    Clock::advance(30'000);
    server.reset();
    expectNext({"login failed", "Server under maintenance, please retry a bit later."});
    EXPECT_EQ(requests, 1);
}

TEST_F(AuthTest, aLoginWaitsUntilTheLastSessionIsWipedAway)
{
    LocalServer server;
    signIn();
    Auth::authorize_requestCode("41791234567");
    // The login made the first call, so this request is the second.
    ASSERT_TRUE(untilTrue([&] { return server.callsOf("auth.requestCode") == 2; }));
    untilTrue([] { return false; }, 0.5); // its answer is no news within a session
    const auto isEmpty = std::make_shared<QSemaphore>();
    // Occupies the background queue named after the store's directory, for at most 20 seconds, so
    // that the wiping after the logout has to wait behind it. The semaphore is shared because the
    // job may outlive the test's own variables.
    Background::run(Store::storeDirectory(), [isEmpty] { return isEmpty->tryAcquire(1, 20'000); });
    Auth::clearAuthorization("");
    Auth::authorize_sendCode("41791234567", LocalServer::code);
    // A condition that never holds makes this a plain pause, during which the login must not get
    // through.
    untilTrue([] { return false; }, 0.5);
    // This comes while the login is waiting. It must neither cancel the login nor add an alert or
    // another "no session" to the list below.
    Auth::clearAuthorization("Session expired"); // the web socket still has the old key
    isEmpty->release();
    expectNext({"no session", "login ok", "authorized"});
    EXPECT_GE(Auth::key().size(), 20);
    // The stored key has to be the new one: a wipe that ran after the login would have removed it
    // and left only the key in memory.
    EXPECT_EQ(Auth::getItem("mv_tandem_authKey"), Auth::key());
    Auth::clearAuthorization("");
    expectNext({"no session"});
}

TEST_F(AuthTest, whatComesLateDoesNotReviveTheSession)
{
    LocalServer server;
    signIn();
    server.tell("slow 300");
    // This refresh is still under way when the session ends, and the push status follows after the
    // end. Neither may bring the session back, and the pause below gives the slowed answer time to
    // arrive.
    Auth::updateAfterPhasePush();
    Auth::clearAuthorization("");
    WSClient::S_PUSH_GLOBAL_STATUS.invoke(false);
    expectNext({"no session"});
    untilTrue([] { return false; }, 1);
    EXPECT_EQ(Auth::key(), "web");
    EXPECT_TRUE(Auth::getItem("mv_tandem_profile").isNull());
}

// The profile, without a server
class OwnProfileTest : public AuthTest {
protected:
    OwnProfileTest() { AuthState::get() = {}; }

    // Lays the given fields over a small valid profile, so that a test names just what it changes.
    // The phone is written as a double because it does not fit into a 32-bit int.
    static void apply(const QJsonObject& more, bool fromServer = true)
    {
        QJsonObject profile {{"uid", "u1"}, {"name", "Demo User"}, {"phone", 41791234567.0}, {"type", "user"}};
        for (auto it = more.begin(); it != more.end(); ++it)
            profile[it.key()] = it.value();
        AuthState::get().apply({{"authKey", "key"}, {"profile", profile}}, fromServer);
    }

    static QList<int> phases()
    {
        QList<int> ids;
        for (const auto& phase : Auth::getPhases())
            ids += phase->id;
        return ids;
    }
};

TEST_F(OwnProfileTest, theIdentificationIsOfferedOnce)
{
    const QJsonObject a {{"ep", 1}, {"vi", 1}, {"status", 2}};
    const QJsonObject b {{"ep", 2}, {"vi", 0}, {"status", 1}};
    const QJsonObject c {{"ep", 3}};
    apply({{"phase", QJsonArray {a, b, c}}}, false);
    EXPECT_EQ(phases(), (QList {1, 2, 3}));
    EXPECT_EQ(events.size(), 0);
    // The same phases, now from the server: phase 3, which has neither vi nor status, drops out
    // and one dialog opens. Before, with fromServer false, all three were kept and nothing was
    // offered.
    apply({{"phase", QJsonArray {a, b, c}}});
    EXPECT_EQ(phases(), (QList {1, 2}));
    EXPECT_EQ(events.size(), 1);
    EXPECT_TRUE(Auth::isDialogOpened());
    // The 7 is no object; reading it must do no harm to phase 1 before it.
    apply({{"phase", QJsonArray {a, 7, c}}}, false);
    EXPECT_EQ(phases(), QList {1});
}

TEST_F(OwnProfileTest, anotherDialogOnlyDelaysTheOffer)
{
    AuthState::get().listen();
    DialogManager::hasOpenedDialog = true;
    apply({{"phase", QJsonArray {QJsonObject {{"ep", 1}, {"vi", 1}, {"status", 1}}}}});
    EXPECT_EQ(events.size(), 0);
    EXPECT_FALSE(Auth::isDialogOpened()); // or no banner would show any more
    DialogManager::closeDialog();
    // The offer need not come in the moment of closing; it has a few frames to appear.
    frames(3);
    EXPECT_EQ(events.size(), 1);
}

TEST_F(OwnProfileTest, anAvatarWithoutItsIdIsNotSet)
{
    const FakeApi api; // answers without data
    apply({{"orbifyn", QJsonObject {{"avatar", "old"}}}});
    // The optional tells "not answered yet" from "answered with a failure", which a plain bool
    // could not.
    static std::optional<bool> isSet;
    Auth::S_PROFILE_CHANGE.add(+[](const Auth::ProfileChange& change) { isSet = change.success; });
    Auth::changeAvatar("data:image/jpeg;base64,", "7");
    ASSERT_TRUE(untilTrue([] { return isSet.has_value(); }));
    EXPECT_FALSE(*isSet);
    EXPECT_EQ(Auth::avatar(), "old");
}

TEST_F(OwnProfileTest, theLogoutSaysWhoLeaves)
{
    const FakeApi api;
    apply({});
    Auth::clearAuthorization();
    ASSERT_TRUE(untilTrue([&] { return !api.requests.isEmpty(); }));
    // The logout clears the profile, yet its request must still carry the name, so the name has to
    // be taken before it is gone.
    EXPECT_TRUE(api.requests.last().header("User-Agent").endsWith("user=Demo User"));
}

TEST_F(OwnProfileTest, avatarsComeInTheSizeAskedFor)
{
    Settings::set("URL_IMAGE", "https://Pictures.example/imageserver/img/");
    for (const auto& [avatar, large] : {
             // A picture of the own image server gets the configured base and the size asked for:
             // 60_3 becomes 240_3, and the host is compared regardless of case. In the second row
             // the address is first taken out of the uid parameter. A files.get address gives way
             // to avatar_large, while a foreign or empty address stays as it is.
             std::pair {"http://pictures.example/imageserver/img/abc/60_3/image.jpg",
                 "https://Pictures.example/imageserver/img/abc/240_3/image.jpg"},
             {"https://x/?method=img.get&uid=http://pictures.example/imageserver/img/Ab",
                 "https://Pictures.example/imageserver/img/Ab/240_3/image.jpg"},
             {"https://x/?method=files.get&uid=5", "large"},
             {"https://elsewhere/a.jpg", "https://elsewhere/a.jpg"},
             {"", ""},
         }) {
        apply({{"orbifyn", QJsonObject {{"avatar", avatar}, {"avatar_large", "large"}}}});
        EXPECT_EQ(Auth::getLargeAvatar(240), large) << avatar;
    }
}

TEST_F(OwnProfileTest, blocksAndRatingAreKeptForTheNextStart)
{
    apply({{"blocks", QJsonObject {{"1", "u5"}}}, {"showRating", 1}}); // of the server's list the first has gone
    EXPECT_EQ(Auth::blocked(), QStringList("u5"));
    // From here on the state hears the signals of the web socket invoked below.
    AuthState::get().listen();
    WSClient::S_USER_BLOCK_STATUS.invoke("u6", true);
    // The repeated block must not enter u6 twice: the stored list is exactly ["u6"].
    WSClient::S_USER_BLOCK_STATUS.invoke("u6", true);
    Auth::setBlocked("u5", false);
    // This update is about u2, not the own uid u1, so the rating stays shown until the next one.
    WSClient::S_USER_PROFILE_UPDATE.invoke({{"userUID", "u2"}, {"payRating", -1}});
    EXPECT_TRUE(Auth::showRating());
    WSClient::S_USER_PROFILE_UPDATE.invoke({{"userUID", "u1"}, {"payRating", -1}});
    EXPECT_FALSE(Auth::showRating());
    const QJsonValue stored = Json::parse(Auth::getItem("mv_tandem_profile"))["profile"];
    EXPECT_EQ(stored["blocks"], QJsonValue(QJsonArray {"u6"}));
    EXPECT_EQ(stored["showRating"], QJsonValue(0));
}

TEST_F(OwnProfileTest, theCommunityNameIsShownWhenItSaysMore)
{
    // The name in the profile is "Demo User". The same text in one half alone says nothing more,
    // but split into "Demo" and "User" it counts, and so does a different name such as "Zoë".
    for (const auto& [first, last, has] : {std::tuple {"", "Demo User", false}, {"Demo User", "", false},
             {"", "", false}, {"Demo", "User", true}, {"Zoë", "", true}}) {
        apply({{"orbifyn", QJsonObject {{"firstname", first}, {"lastname", last}}}});
        EXPECT_EQ(Auth::hasOrbifynName(), has) << first << "," << last;
    }
    EXPECT_EQ(Auth::getOrbifynName(), "Zoë");
}

TEST_F(OwnProfileTest, bansEndWithTheirTime)
{
    const double now = double(Clock::unixMilliseconds()) / 1000;
    // Times are in seconds. A ban whose end lies a second back is over, while 0 and NaN mean that
    // no end is set and keep the ban in force.
    for (const auto& [end, banned] : {std::pair {now - 1, false}, {now + 1, true}, {0., true}, {std::nan(""), true}}) {
        const auto ban = make<UserBanData>();
        ban->banEndTime = end;
        Auth::addBan("c1", ban);
        EXPECT_EQ(Auth::isBanned("c1"), banned) << end;
        EXPECT_EQ(Auth::getBanData("c1") != nullptr, banned) << end;
    }
}
