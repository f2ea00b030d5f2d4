/*
 * Checks what StatManager reports about a user and when it stops. The two signals stand in for the
 * app's screens and buttons, and FakeApi keeps the requests, which actions() deciphers into texts
 * such as "button Send". Reporting goes on for ten minutes from a stored first start, or for a new
 * user until logout. Its end shows in the marker vanishing from the store and in later events
 * leaving no request.
 */
#include "sys/stat/StatManager.h"

#include "Config.h"
#include "platform/Clock.h"
#include "platform/Settings.h"
#include "support/StageTest.h"
#include "sys/auth/Auth.h"
#include "sys/auth/AuthState.h"
#include "sys/auth/SessionEnd.h"
#include "sys/crypter/Crypter.h"
#include "sys/php/FakeApi.h"
#include "sys/store/Store.h"
#include "utils/Digest.h"
#include "utils/Json.h"

namespace {
class StatManagerTest : public StageTest {
protected:
    StatManagerTest() { Settings::set("URL_PHP_STAT_SERVER", Config::URL_PHP_LOG_SERVER()); }

    // What the makers read.
    QStringList actions()
    {
        QStringList actions;
        for (const FakeApi::Request& request : api.requests) {
            // Has to match the key used for sending, or the records do not parse and the
            // comparison fails.
            const QString key = Digest::md5("Pem7xuro Hiqa2lod Zet4uvin Kowm9abe");
            const QJsonValue record = Json::parse(Crypter::decrypt(request.fields().value("data"), key));
            actions += record["type"].toString() + ' ' + record["action"].toString();
        }
        return actions;
    }

    bool isMarkerGone()
    {
        bool isGone = false;
        // A missing entry is reported through the error flag, which is what this waits for.
        Store::load("firstExecutionTS", [&](const QJsonValue&, bool error) { isGone = error; });
        return untilTrue([&] { return isGone; }, 2);
    }

    FakeApi api {};
    Signal<QString> screens {};
    Signal<QString> buttons {};
};
}

TEST_F(StatManagerTest, aRestartGoesOnUntilTheTenMinutesAreOver)
{
    // 590,000 of the 600,000 milliseconds are over, so 10 seconds of reporting remain.
    Store::save("firstExecutionTS", Clock::unixMilliseconds() - 590'000);
    // Comes before init and must not be reported; the list below has no AuthScreen.
    screens.invoke("[class AuthScreen]");
    StatManager::init({screens, {&buttons}});
    ASSERT_TRUE(untilTrue([this] { return !api.requests.isEmpty(); }));
    screens.invoke("[class RootScreen]");
    buttons.invoke("Send");
    buttons.invoke("Ok");
    const QStringList all {"action start", "screen RootScreen", "button Send", "button Ok"};
    EXPECT_TRUE(untilTrue([&] { return actions() == all; })) << actions().join(", ").toStdString();

    // Well beyond the 10 seconds left, so the button after it comes too late.
    seconds(20);
    buttons.invoke("Late");
    EXPECT_TRUE(isMarkerGone());
    EXPECT_EQ(actions(), all);
    // The listeners must be gone too, not merely silent.
    EXPECT_EQ(screens.callBacksCount() + buttons.callBacksCount(), 0);
}

TEST_F(StatManagerTest, aNewUserIsFollowedUntilHeLeaves)
{
    AuthState::get().newUser = true;
    StatManager::init({screens, {&buttons}});
    screens.invoke("[class RootScreen]");
    // Logout comes before the end of the session, so that it can still be reported as the last
    // action.
    Auth::S_LOGOUT.invoke();
    SessionEnd::come();
    buttons.invoke("Late");
    const QStringList all {"action start", "screen RootScreen", "action logout"};
    EXPECT_TRUE(untilTrue([&] { return actions() == all; })) << actions().join(", ").toStdString();
    EXPECT_TRUE(isMarkerGone());
}
