/*
 * Checks that there is one record for a user, however he becomes known, and that missing profiles
 * are fetched in batches. A fake API keeps the requests and gives a prepared answer, so the tests
 * can count how many users were asked for at a time. Records are handed out by the manager and
 * kept in use through holders, while the end of a session disposes them.
 */
#include "sys/usersManager/UsersManager.h"

#include "platform/Settings.h"
#include "support/StageTest.h"
#include "sys/auth/Auth.h"
#include "sys/auth/SessionEnd.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/php/FakeApi.h"
#include "sys/php/PHP.h"
#include "sys/ws/WS.h"
#include "utils/Json.h"
#include "vo/users/UserUse.h"

namespace {
class UsersManagerTest : public StageTest {
protected:
    UsersManagerTest()
    {
        Auth::not_recomendet_setAuth("session");
        NetworkManager::init();
        UsersManager::init();
        UsersManager::S_USER.add(&onUser);
        UsersManager::S_USER_UPDATED.add(&onUpdate);
    }

    static void onUser() { story += "new "; }
    static void onUpdate() { story += "updated "; }

    // How many users each request for profiles named.
    QList<int> batches() const
    {
        QList<int> sizes;
        // Other calls go through the same fake, so those without a list of users are passed over.
        for (const auto& request : api.requests)
            if (const QJsonObject call = request.parameters(); call.contains("users"))
                sizes += call["users"].toArray().size();
        return sizes;
    }

    FakeApi api {};
    static inline QString story {};
};
}

TEST_F(UsersManagerTest, allSourcesLeadToOneRecord)
{
    const auto user = UsersManager::getUserByContactObject({{"uid", "u1"}, {"username", "anna"}});
    EXPECT_EQ(UsersManager::getUserByChatUserObject({{"uid", "u1"}, {"gender", "female"}}), user);
    EXPECT_EQ(UsersManager::getUserByContactObject({{"uid", "u1"}, {"gender", "male"}}), user);
    EXPECT_EQ(UsersManager::getUserByQuestionObject({{"user", QJsonObject {{"uid", "u1"}}}}), user);
    // A user without a uid gets no record, and so adds nothing to the story.
    EXPECT_EQ(UsersManager::getUserByQuestionObject({{"user", QJsonObject()}}), nullptr);
    // One record is created and one of the later sources reports an update; finding the record
    // again is silent.
    EXPECT_EQ(story, "new updated ");
}

TEST_F(UsersManagerTest, aLateHolderDoesNotTakeTheRecordOfTheNextSession)
{
    UserUse old(UsersManager::getUserByContactObject({{"uid", "u1"}}));
    const auto oldRecord = old.get();
    SessionEnd::come();
    EXPECT_TRUE(oldRecord->disposed);
    // The old holder can still be read after the end of the session, but its record is blank.
    EXPECT_EQ(old->uid(), "");

    const UserUse now(UsersManager::getUserByContactObject({{"uid", "u1"}}));
    EXPECT_NE(now.get(), oldRecord);
    // Both the record and the uid are given: u1 now stands for a newer record, so removing the old
    // one must leave it in place.
    UsersManager::removeUser(oldRecord, "u1");
    EXPECT_EQ(UsersManager::getFullUserData("u1"), now.get());
}

TEST_F(UsersManagerTest, profilesComeInBatches)
{
    api.answer = R"({"status": {"error": false}, "data": [{"uid": "u7", "hash": "h", "username": "anna"}]})";
    for (int i = 0; i < 120; ++i)
        UsersManager::getUserByContactObject({{"uid", "u" + QString::number(i)}});
    EXPECT_TRUE(untilTrue([&] { return batches().size() == 3; }));
    // No request names more than 50, so 120 users make 50, 50 and 20.
    EXPECT_EQ(batches(), QList<int>({50, 50, 20}));
    // The fake gives the same answer to each request, and it fills u7 alone.
    EXPECT_TRUE(untilTrue([&] { return UsersManager::getFullUserData("u7")->hash() == "h"; }));
    EXPECT_EQ(UsersManager::getFullUserData("u7")->login(), "anna");
}

TEST_F(UsersManagerTest, whoWasAskedForStaysKnownWhenNobodyHoldsHimAnyMore)
{
    api.answer = R"({"status": {"error": false}, "data": [{"uid": "u7", "hash": "h", "username": "anna"}]})";
    {
        const UserUse member(UsersManager::getUserByContactObject({{"uid", "u7"}}));
        ASSERT_TRUE(untilTrue([&] { return member->hash() == "h"; }));
    }
    const auto known = UsersManager::getFullUserData("u7", true);
    ASSERT_TRUE(known);
    EXPECT_EQ(known->login(), "anna");
}

TEST_F(UsersManagerTest, whoBecomesKnownByAnAnswerIsAskedForOnce)
{
    // This listener makes u2 known while the answer for u1 is being handled. That must lead to one
    // more request with u2 alone, and u1 must not be asked for again.
    UsersManager::S_USERS_FULL_DATA.add(+[] { UsersManager::getUserByContactObject({{"uid", "u2"}}); });
    UsersManager::getUserByContactObject({{"uid", "u1"}});
    EXPECT_TRUE(untilTrue([&] { return batches().size() == 2; }));
    // Gives a needless third request a second to appear; the result is judged by the next line.
    untilTrue([&] { return batches().size() > 2; }, 1);
    EXPECT_EQ(batches(), QList<int>({1, 1}));
}

TEST_F(UsersManagerTest, afterAFailureProfilesAreAskedForAnew)
{
    const QString address = Settings::text("URL_PHP_CORE_SERVER");
    // Sends the request to a local port where no server is expected, so that it fails on the
    // network and never reaches the fake.
    Settings::set("URL_PHP_CORE_SERVER", "http://127.0.0.1:1/");
    bool failed = false;
    const auto owner = make<Sprite>();
    // Bound to the owner, the listener ends with this test, as it refers to a local variable.
    PHP::S_ERROR.add(bound(owner.get(), [&] { failed = true; }));
    UsersManager::getUserByContactObject({{"uid", "u1"}});
    ASSERT_TRUE(untilTrue([&] { return failed; }));
    frames(3);
    // The address must be right again before the connection is announced, since that sets off the
    // new request.
    Settings::set("URL_PHP_CORE_SERVER", address);
    // The phone's own network was there all the time.
    WS::S_CONNECTED.invoke();
    // One batch of one: the failed attempt went elsewhere and is not among the requests of the
    // fake.
    EXPECT_TRUE(untilTrue([&] { return batches() == QList<int>({1}); }));
}
