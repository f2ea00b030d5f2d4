/*
 * Builds call records from JSON and checks whose name they show, which encrypted data they open
 * and how they hold the other party. The fixture signs in as "me", because the "data" field is
 * encrypted with a uid as its key and has to match the user signed in.
 */
#include "vo/CallsHistoryItemVO.h"

#include "langs/Lang.h"
#include "sys/auth/AuthState.h"
#include "sys/crypter/Crypter.h"
#include "sys/echo/EchoParser.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {
class CallsHistoryItemVOTest : public testing::Test {
protected:
    CallsHistoryItemVOTest() { AuthState::get().uid = "me"; }

    static std::shared_ptr<CallsHistoryItemVO> support(const QString& data, const QString& uid)
    {
        return make<CallsHistoryItemVO>(QJsonObject {{"data", Crypter::cryptAES(data, uid)}, {"users", anna}});
    }

    static inline const QJsonArray anna {QJsonObject {{"uid", "u1"}, {"name", "Anna"}}};
};
}

TEST_F(CallsHistoryItemVOTest, aCallToTheSupportIsNamedAfterItsDoor)
{
    const auto call = support(R"({"pid": 30, "pidTitle": "Help"})", "me");
    EXPECT_EQ(call->pid(), 30);
    EXPECT_EQ(call->title(), "Help");
    // An empty pidTitle gives way to the name in "users".
    EXPECT_EQ(support(R"({"pid": 30, "pidTitle": ""})", "me")->title(), "Anna");
    EXPECT_EQ(make<CallsHistoryItemVO>()->title(), Lang::unknownName.text());
}

TEST_F(CallsHistoryItemVOTest, anotherUsersDataStayClosed)
{
    const auto call = support(R"({"pid": 30})", "you");
    EXPECT_EQ(call->pid(), 0);
    EXPECT_EQ(call->title(), "Anna");
    // The failed read must also leave a line in the log.
    EXPECT_TRUE(EchoParser::stock().contains("| CallsHistoryItemVO | fillData |"));
}

TEST_F(CallsHistoryItemVOTest, theOtherPartyIsHeldOnce)
{
    const auto call = make<CallsHistoryItemVO>(QJsonObject {{"sTime", 5}, {"users", anna}});
    const auto user = call->user();
    // Setting the user already held must not dispose it on the way.
    call->setUser(user);
    EXPECT_FALSE(user->disposed);
    call->dispose();
    EXPECT_TRUE(user->disposed);
    EXPECT_EQ(call->userUID(), "");
    EXPECT_TRUE(std::isnan(call->sTime()));
}
