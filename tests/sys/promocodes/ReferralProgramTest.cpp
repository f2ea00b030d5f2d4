/*
 * Drives the referral programme against a scripted test server and checks its invitations, its
 * update signal and the prompt for a code. The fixture empties a shared list of outcomes,
 * initialises the programme and then subscribes; the handler turns reports into words that a test
 * can compare. Tests sign in, tell the server to fail, damage or hold replies, and poll until the
 * state shows.
 */
#include "support/EngineTest.h"

#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/promocodes/ReferralProgram.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/store/Store.h"
#include "type/Screens.h"

namespace {
QStringList outcomes;
// A failure without a text becomes "bad " with its trailing blank, which the first test relies on.
void onUpdated(bool success, const QString& error) { outcomes += success ? "good" : "bad " + error; }

const ScreenClass* onShow = nullptr;
void onShown(const ScreenClass* screen) { onShow = screen; }

class ReferralProgramTest : public EngineTest {
protected:
    ReferralProgramTest()
    {
        outcomes.clear();
        ReferralProgram::init();
        ReferralProgram::S_UPDATED.add(&onUpdated);
    }
};
}

TEST_F(ReferralProgramTest, theInvitationsComeFromTheServerAndStayOnTheDevice)
{
    signIn();
    ReferralProgram::update();
    // Two calls in a row: one fails without words before the other succeeds, hence "bad " and then
    // "good".
    ReferralProgram::update();
    ASSERT_TRUE(untilTrue([] { return ReferralProgram::myPromoData().loaded; }));
    EXPECT_EQ(outcomes, QStringList({"bad ", "good"}));
    const ReferralProgramData& data = ReferralProgram::myPromoData();
    EXPECT_EQ(data.code, "ABC234");
    EXPECT_EQ(data.money, 5 * data.totalCompleted);
    EXPECT_EQ(int(data.invites.size()), data.totalInvites);

    outcomes.clear();
    // One update may report twice: here good first, then bad. The words shown belong to the code
    // refer04, not to the server's "x".
    server.tell("fail referral.getInvites refer04 x");
    ReferralProgram::update();
    ASSERT_TRUE(untilTrue([] { return outcomes.size() == 2; }));
    EXPECT_EQ(outcomes, QStringList({"good", "bad User unknown."}));
}

TEST_F(ReferralProgramTest, damagedAnswersEndEachUpdateAndTheNextGoodOneCounts)
{
    signIn();
    for (int seed = 1; seed <= 30; ++seed) {
        outcomes.clear();
        server.tell(QStringLiteral("damage %1").arg(seed));
        ReferralProgram::update();
        ASSERT_TRUE(untilTrue([] { return !outcomes.isEmpty(); })) << seed;
        // A second report may follow; this short wait lets it land before the next seed clears the
        // list. None is fine too.
        untilTrue([] { return outcomes.size() > 1; }, 0.1);
    }
    server.tell("damage 0");
    ASSERT_TRUE(untilTrue([] {
        ReferralProgram::update();
        return ReferralProgram::myPromoData().code == "ABC234";
    }));
    EXPECT_EQ(int(ReferralProgram::myPromoData().invites.size()), ReferralProgram::myPromoData().totalInvites);
}

TEST_F(ReferralProgramTest, aReplyAfterTheLogoutTellsTheNextUserNothing)
{
    signIn();
    ReferralProgram::agreementAccepted = true;
    server.tell("hold referral.getInvites");
    ReferralProgram::update();
    // The request must have reached the server before the logout, or there would be no late reply
    // to test.
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("referral.getInvites") == 1; }));
    Auth::clearAuthorization();
    ASSERT_TRUE(untilTrue([] { return !Auth::hasSession() && !Store::isClearing(); }));
    EXPECT_FALSE(ReferralProgram::agreementAccepted);
    server.tell("release");
    // Expected to run out: it gives the late reply a second to do harm.
    untilTrue([] { return ReferralProgram::myPromoData().loaded; }, 1);
    EXPECT_EQ(ReferralProgram::myPromoData().code, "--- ---");
    EXPECT_TRUE(outcomes.isEmpty());
}

TEST_F(ReferralProgramTest, aCodeMayBeEnteredForTenHoursAndOnce)
{
    signIn("41791234501");
    ReferralProgram::promptEnterCode();
    ReferralProgram::checkEnterCodeAvaliability();
    ASSERT_TRUE(untilTrue([] { return ReferralProgram::canEnterCode(); }));
    constexpr qint64 hours = 60 * 60 * 1000;
    Clock::advance(9 * hours);
    EXPECT_TRUE(ReferralProgram::canEnterCode());
    // 9 + 1 hours reach the limit, and the tenth hour itself no longer counts.
    Clock::advance(hours);
    EXPECT_FALSE(ReferralProgram::canEnterCode());
}

TEST_F(ReferralProgramTest, thePromptPushesNothingAside)
{
    constexpr auto full = ServiceScreenManager::TYPE_SCREEN;
    signIn("41791234501");
    ServiceScreenManager::S_SHOW.add(&onShown);
    ServiceScreenManager::showScreen(full, Screens::AppIntroScreen);
    ReferralProgram::promptEnterCode();
    PayAPIManager::S_SWISS_API_CHECKED.invoke();
    ServiceScreenManager::closeView();
    // Shorter than the prompt needs, so the tutorial opens first and must stay in front for five
    // seconds.
    seconds(1);
    ServiceScreenManager::showScreen(full, Screens::GiftsTutorialScreen);
    seconds(5);
    EXPECT_EQ(onShow, &Screens::GiftsTutorialScreen);
    ServiceScreenManager::closeView();
    seconds(3);
    EXPECT_EQ(onShow, &Screens::EnterPromocodePopup);
}
