/*
 * Checks what the app knows of other people while the connection, the server and the phone itself
 * change: who is online, banned, blocked or marked as a toad, and under which name and picture.
 * Most tests give the server a command and wait until the managers show its effect. Where the
 * order or number of notices matters, they are collected in static lists or counters, because the
 * listeners are plain functions without captures.
 */
#include "platform/Application.h"
#include "platform/Clock.h"
#include "support/EngineTest.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/FreshProfiles.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/users/adds/UserBanRavloVO.h"

#include <algorithm>

namespace {
class PresenceTest : public EngineTest {
protected:
    PresenceTest()
    {
        signIn();
        UsersManager::S_ONLINE_CHANGED.add(&onChange);
        UsersManager::S_OFFLINE_ALL.add(+[] { story += "all offline"; });
    }

    static void onChange(const std::shared_ptr<OnlineStatus>& user, const QString& method)
    {
        story += user->uid + ' ' + method;
    }

    static bool isOnline(const QString& uid)
    {
        const auto status = UsersManager::isOnline(uid);
        // No status at all, as for a user nobody registered, counts as offline.
        return status && status->online;
    }

    static inline QStringList story {};
};
}

TEST_F(PresenceTest, followsTheWatchedUsers)
{
    // The twelve are u2000 to u2011; online are u2000, u2003, u2006 and u2009, which makes the
    // four entries below. They share one request to the server.
    for (int i = 0; i < 12; ++i)
        UsersManager::registrateUserUID("u" + QString::number(2000 + i));
    ASSERT_TRUE(untilTrue([] { return isOnline("u2000"); }));
    EXPECT_EQ(story.size(), 4); // every third one
    EXPECT_EQ(server.log().count("WS usersOnline"), 1);
    EXPECT_FALSE(isOnline("u2001"));
    EXPECT_EQ(UsersManager::isOnline("u2015"), nullptr);

    story.clear();
    // Nobody watches u2015, so this must leave no trace in the story.
    server.tell("online u2015 off");
    server.tell("online u2001 on");
    ASSERT_TRUE(untilTrue([] { return isOnline("u2001"); }));
    // Telling the same state twice is no change. The wait for the "off" that follows makes sure
    // this one has been handled before the story is compared.
    server.tell("online u2001 on");
    server.tell("online u2001 off");
    ASSERT_TRUE(untilTrue([] { return !isOnline("u2001"); }));
    EXPECT_EQ(story, QStringList({"u2001 methodOnlineStatus", "u2001 methodOfflineStatus"}));

    story.clear();
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    // The four who were online are told one by one, and the general notice comes once besides.
    EXPECT_EQ(story.filter("methodDisconnected").size(), 4);
    EXPECT_EQ(story.count("all offline"), 1);
    // After the reconnect the states must come again without anyone registering anew.
    ASSERT_TRUE(untilTrue([] { return isOnline("u2000"); }, 30));
}

TEST_F(PresenceTest, whoIsFreedWhileThePhoneIsAwayLeavesTheJail)
{
    PaidBan::init();
    const auto isInJail = [](const QString& uid) {
        // One's own profile is kept apart from the other users, so both paths are checked.
        const auto user = uid == Auth::uid() ? Auth::myProfile() : UsersManager::getFullUserData(uid);
        return user && user->banRavloVO();
    };
    const UserUse anna(UsersManager::getUserByContactObject({{"uid", "u2001"}}));
    ASSERT_TRUE(untilTrue([&] { return anna->setted(); }));
    const QStringList people {"u2001", Auth::uid()};
    for (const QString& uid : people)
        server.tell("ban " + uid + " 3");
    ASSERT_TRUE(untilTrue([&] { return std::ranges::all_of(people, isInJail); }));
    // The bans are lifted while the phone is away, so the app has to find out about them
    // afterwards.
    server.tell("away 1");
    for (const QString& uid : people)
        server.tell("unban " + uid);
    EXPECT_TRUE(untilTrue([&] { return std::ranges::none_of(people, isInJail); }, 40));
}

TEST_F(PresenceTest, friendsHaveNewNamesAndPicturesWhenTheAppComesBack)
{
    FreshProfiles::init();
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2001"});
    const auto anna = chat->partner();
    ASSERT_TRUE(untilTrue([&] { return anna->userVO()->setted(); }));
    const QString former = chat->avatarURL();
    ChatManager::openChatByVO(chat);
    const auto isAnnas = [&](const auto& message) { return message->userUID() == "u2001"; };
    ASSERT_TRUE(untilTrue([&] { return std::ranges::any_of(chat->messages(), isAnnas); }));
    const auto message = *std::ranges::find_if(chat->messages(), isAnnas);
    // Taken before the renaming, since a message that is already loaded must change its picture
    // too.
    const QString formerBeside = message->avatarForChat();
    server.tell("rename u2001 Anna Rossi");
    // Stands in for the return of the app to the foreground, which sets off the new look at the
    // profiles.
    Application::onActivate().call();
    EXPECT_TRUE(untilTrue([&] { return chat->title() == "Anna Rossi"; }));
    EXPECT_NE(chat->avatarURL(), former);
    EXPECT_TRUE(untilTrue([&] { return message->avatarForChat() != formerBeside; }));
}

TEST_F(PresenceTest, toadsLastUntilTheirEnd)
{
    static int news;
    // The static counter outlives the test, so it is set back here.
    news = 0;
    UsersManager::S_TOAD_UPDATED.add(+[] { ++news; });
    const double now = double(Clock::unixMilliseconds()) / 1000;
    const auto mark = [](const QString& uid, double till) {
        WSClient::S_USER_TOAD.invoke({{"uid", uid}, {"till", till}});
    };
    mark("u1", now + 1000);
    // The same user with the same end once more: four marks, but three pieces of news.
    mark("u1", now + 1000);
    mark("u2", now - 1000);
    // Without an end the mark still holds, whereas the one for u2 is already over when it comes.
    WSClient::S_USER_TOAD.invoke({{"uid", "u3"}});
    EXPECT_EQ(news, 3);
    EXPECT_TRUE(UsersManager::checkForToad("u1"));
    EXPECT_FALSE(UsersManager::checkForToad("u2"));
    EXPECT_TRUE(UsersManager::checkForToad("u3"));
    EXPECT_FALSE(UsersManager::checkForToad("u4"));
}

TEST_F(PresenceTest, toadsThatDidNotComeAreAskedForAgain)
{
    const auto asked = [this] { return callsOf("profile.latestToads"); };
    ASSERT_TRUE(untilTrue([&] { return asked() == 1; }));
    server.tell("fail profile.latestToads io");
    server.tell("drop");
    // Sign-in asked once, the request after the reconnect fails, and the repeat makes three.
    EXPECT_TRUE(untilTrue([&] { return asked() == 3; }, 40));
}

TEST_F(PresenceTest, blockingIsReportedWhenTheServerHasDoneIt)
{
    server.tell("expect Not blocked");
    static QStringList changes;
    changes.clear();
    // The uid and the number of the status are joined into one string, which the wait below looks
    // for.
    UsersManager::USER_BLOCK_CHANGED.add(
        +[](const QString& uid, UserBlockStatusType status) { changes += uid + QString::number(int(status)); });
    // The server's notice may come after the answer to the next step, and tell of the one before once more.
    const auto change = [this](UserBlockStatusType wanted, UserBlockStatusType told) {
        changes.clear();
        UsersManager::changeUserBlock("u2003", wanted);
        return untilTrue([told] { return changes.contains("u2003" + QString::number(int(told))); });
    };
    EXPECT_TRUE(change(UserBlockStatusType::BLOCK, UserBlockStatusType::BLOCK));
    EXPECT_TRUE(change(UserBlockStatusType::UNBLOCK, UserBlockStatusType::UNBLOCK));
    // Unblocking someone who is not blocked still has to bring an answer, but one that tells of no
    // change.
    EXPECT_TRUE(change(UserBlockStatusType::UNBLOCK, UserBlockStatusType::NO_CHANGE)) << "he was not blocked any more";
}
