/*
 * Checks that the history of calls follows what CallManager does and agrees with the log on the
 * server. After init() the history gets its items from calls alone: the tests place a call or let
 * packets of one arrive, then read the newest item and the number of missed ones. For calls placed
 * here they also count the call.set and call.upd requests by which the log is written.
 */
#include "sys/callManager/CallsHistoryManager.h"

#include "Config.h"
#include "support/EngineTest.h"
#include "sys/callManager/CallManager.h"
#include "sys/ws/WSClient.h"
#include "vo/CallVO.h"
#include "vo/CallsHistoryItemVO.h"

namespace {
class CallsHistoryManagerTest : public EngineTest {
protected:
    CallsHistoryManagerTest()
    {
        CallManager::init();
        CallsHistoryManager::init();
        signIn();
    }

    // Nothing is filled in and nothing is waited for, so the data has to bring its own id and
    // sender.
    static void arrive(const char* method, const QJsonObject& data)
    {
        WSClient::handlePacket({{"method", "blackHole"},
            {"data", QJsonObject {{"sender", "u2000"}, {"data", QJsonObject {{"method", method}, {"data", data}}}}}});
    }
    // The newest call stands first. The list must not be empty here.
    static QString newest() { return CallsHistoryManager::getAllCalls().front()->state(); }
};
}

TEST_F(CallsHistoryManagerTest, aMissedCallIsCountedUntilItIsSeen)
{
    const QJsonObject call {{"id", "call1"}, {"uid", "u2000"}, {"senderUID", "u2000"}};
    arrive("call_placed", call);
    arrive("call_cancel", call);
    EXPECT_EQ(newest(), "missed");
    EXPECT_EQ(CallsHistoryManager::getMissedNum(), 1);

    // One call is known already, but from this phone and not from the server, so the log still
    // counts as not loaded.
    EXPECT_FALSE(CallsHistoryManager::callsResponded());

    // The server's log comes although there is one call already.
    CallsHistoryManager::getCalls();
    EXPECT_TRUE(untilTrue([] { return CallsHistoryManager::getAllCalls().size() >= 40; }));
    // The missed call from above plus two that come with the server's log; the local one must
    // survive the merge.
    EXPECT_EQ(CallsHistoryManager::getMissedNum(), 3);
    const auto calls = CallsHistoryManager::getAllCalls();
    EXPECT_GT(calls.front()->sTime(), calls.back()->sTime());
    EXPECT_TRUE(CallsHistoryManager::callsResponded());
    CallsHistoryManager::markNewAsSeen();
    EXPECT_EQ(CallsHistoryManager::getNewMissedNum(), 0);
    EXPECT_EQ(CallsHistoryManager::getMissedNum(), 0);
}

TEST_F(CallsHistoryManagerTest, theCallerWritesTheServersLog)
{
    CallManager::place({.userUID = "u2006", .userName = "Olena"}); // refuses
    EXPECT_TRUE(untilTrue([] { return CallManager::getCallVO()->uid.isEmpty(); }));
    EXPECT_EQ(newest(), "start");
    EXPECT_TRUE(untilTrue([this] { return callsOf("call.upd") == 2; })) << "rejected, then ended here";
    EXPECT_EQ(callsOf("call.set"), 1);
}

TEST_F(CallsHistoryManagerTest, theServerHearsOfACallBeforeItsEnd)
{
    // The server keeps call.set waiting although the call is soon over. The updates have to wait
    // too, since they refer to an entry that isn't confirmed yet.
    server.tell("hold call.set");
    CallManager::place({.userUID = "u2006", .userName = "Olena"}); // refuses at once
    EXPECT_TRUE(untilTrue([] { return CallManager::getCallVO()->uid.isEmpty(); }));
    // This later request is answered, so the connection works, and the missing updates were really
    // held back by the app.
    CallsHistoryManager::getCalls();
    EXPECT_TRUE(untilTrue([] { return CallsHistoryManager::callsResponded(); }));
    EXPECT_EQ(callsOf("call.upd"), 0);
    server.tell("release");
    EXPECT_TRUE(untilTrue([this] { return callsOf("call.upd") == 2; }));
}

// The request for it hangs on the connection before.
TEST_F(CallsHistoryManagerTest, theLogIsAskedForAnewThoughARequestHangs)
{
    CallsHistoryManager::activate();
    CallsHistoryManager::getCalls();
    EXPECT_TRUE(untilTrue([] { return CallsHistoryManager::callsResponded(); }));
    server.tell("hold call.getAll");
    // The first getCalls() was request 1. Each dropped connection must lead to one more, though
    // the one before is never answered.
    for (const int calls : {2, 3}) {
        server.tell("drop");
        ASSERT_TRUE(untilTrue([&] { return callsOf("call.getAll") == calls; })) << calls;
    }
}
