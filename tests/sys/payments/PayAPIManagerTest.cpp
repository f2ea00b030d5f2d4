#include "sys/payments/PayAPIManager.h"
#include "support/AppTest.h"

class PayAPIManagerTest : public AppTest {};

// Whoever starts in a tunnel would have neither referral programme nor ban protection for the whole run.
TEST_F(PayAPIManagerTest, whatCouldNotBeLoadedComesWithTheNextConnection)
{
    server.tell("fail config.get core.01 Away");
    start();
    signIn();
    ASSERT_TRUE(untilTrue([] { return PayAPIManager::configSeted(); }));
    server.tell("drop");
    EXPECT_TRUE(untilTrue([this] { return server.callsOf("config.get") >= 2; }));
}
