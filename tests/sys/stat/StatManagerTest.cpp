#include "sys/stat/StatManager.h"

#include "Config.h"
#include "platform/Clock.h"
#include "platform/Settings.h"
#include "support/StageTest.h"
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
            const QString key = Digest::md5("Pem7xuro Hiqa2lod Zet4uvin Kowm9abe");
            const QJsonValue record = Json::parse(Crypter::decrypt(request.fields().value("data"), key));
            actions += record["type"].toString() + ' ' + record["action"].toString();
        }
        return actions;
    }

    FakeApi api {};
};
}

TEST_F(StatManagerTest, aRestartGoesOnUntilTheTenMinutesAreOver)
{
    Store::save("firstExecutionTS", Clock::unixMilliseconds() - 590'000);
    StatManager::screen("[class AuthScreen]");
    StatManager::init();
    ASSERT_TRUE(untilTrue([this] { return !api.requests.isEmpty(); }));
    StatManager::screen("[class RootScreen]");
    StatManager::button("Send");
    StatManager::button("Ok");
    const QStringList all {"action start", "screen RootScreen", "button Send", "button Ok"};
    EXPECT_TRUE(untilTrue([&] { return actions() == all; })) << actions().join(", ").toStdString();

    seconds(20);
    StatManager::button("Late");
    bool isGone = false;
    Store::load("firstExecutionTS", [&](const QJsonValue&, bool error) { isGone = error; });
    EXPECT_TRUE(untilTrue([&] { return isGone; }));
    EXPECT_EQ(actions(), all);
}
