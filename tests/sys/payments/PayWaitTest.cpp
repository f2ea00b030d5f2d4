/*
 * Follows one PayWait through a request whose password is first refused and later given. The wait
 * reports each change to a callback, which notes whether it was running then, and PayTest's fates
 * tell what became of the request behind it.
 */
#include "sys/payments/PayWait.h"

#include "sys/payments/PayTest.h"

class PayWaitTest : public PayTest {};

TEST_F(PayWaitTest, lastsFromWhatWasSentToItsEnd)
{
    signIn();
    enterPayments();
    QStringList steps;
    std::shared_ptr<PayWait> wait;
    const auto owner = make<PayRecord>();
    // The callback reads wait, which is set only once make has returned; nothing may call it
    // earlier.
    wait = make<PayWait>(bound(owner.get(), [&] { steps += wait->isRunning() ? "begins" : "ends"; }));
    EXPECT_FALSE(wait->start([](const QString&) { return false; }));
    steps.clear();

    const auto ask = [&] { wait->start([](const QString& callID) { return PayManager::callHistory(callID, 1); }); };
    ask();
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    EXPECT_EQ(steps, QStringList("begins"));
    answer(0);
    EXPECT_EQ(steps, QStringList({"begins", "ends"}));

    // What only reads is answered after the next password, whoever is asked for it.
    PayManager::callHistory({}, 2);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    answer(1, password);
    // Two steps are there already, so four mean that the wait has begun and ended once more.
    ASSERT_TRUE(untilTrue([&] { return steps.size() == 4; }));
    EXPECT_EQ(steps.mid(2), QStringList({"begins", "ends"}));
    // One ID throughout: the refused password gave the request up, the next one sent it again.
    EXPECT_EQ(fateOf(wait->callID()), QStringList({"given up", "sent again", "answered"}));
}
