/*
 * Lets PayManager read damaged answers and checks that no call hangs and that a good answer
 * afterwards is still understood. The test signs in, reads an account number and gives the
 * password while the answers are whole. Then 25 seeds times six calls make 150 rounds, which run
 * one after another through a single PayWait.
 */
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayTest.h"
#include "sys/payments/PayWait.h"

#include <functional>

// The bank damages its answers by numbered dice, so each run sees the same ones.
class DamagedAnswersTest : public PayTest {};

TEST_F(DamagedAnswersTest, eachCallEndsAndTheNextGoodAnswerCounts)
{
    using Call = std::function<bool(const QString&)>;
    signIn();
    enterPayments();
    errorsExpected = true;
    PayManager::callGetAccountInfo();
    ASSERT_TRUE(untilTrue([] { return PayManager::accountInfo() != nullptr; }));
    // Read before the damage begins: it is an argument of one call and the value to compare with
    // at the end.
    const QString wallet = PayManager::accountInfo()->accounts.at(0)->text("ACCOUNT_NUMBER");
    const Call calls[] = {
        [](const QString& callID) { return PayManager::callHistory(callID, 1); },
        [&](const QString& callID) { return PayManager::getWaletDetails(wallet, 1, callID); },
        [](const QString& callID) { return PayManager::callGetCards(callID, true); },
        [](const QString& callID) { return PayManager::callGetMoneyCards(callID); },
        [](const QString& callID) { return PayManager::callGetSendMoneyCommission(2, "EUR", callID); },
        [](const QString& callID) { return PayManager::callGetCurrencyTransferRate("EUR", "USD", 2, "EUR", callID); },
    };
    PayManager::callPass(password);
    ASSERT_TRUE(untilTrue([] { return !PayManager::isWaitingForPass(); }));
    const auto wait = make<PayWait>(nullptr, "_damaged");
    for (int seed = 1; seed <= 25; ++seed)
        for (const Call& call : calls) {
            server.tell(QStringLiteral("damage %1").arg(seed));
            ASSERT_TRUE(wait->start(call)) << seed;
            // A second request runs beside the awaited one, so it meets damaged answers too.
            PayManager::callGetAccountInfo();
            EXPECT_TRUE(untilTrue([&] { return !wait->isRunning(); })) << seed;
            // A dialog left by a bad answer would still be open in the next round.
            if (dialog())
                DialogManager::closeDialog();
        }

    server.tell("damage 0");
    // The plus below makes a plain function of the lambda, which can not capture, so the flag is
    // static and is reset by hand.
    static bool isRead;
    isRead = false;
    PayManager::S_ACCOUNT.add(+[] { isRead = true; });
    PayManager::callGetAccountInfo();
    ASSERT_TRUE(untilTrue([] { return isRead; }));
    EXPECT_EQ(PayManager::accountInfo()->accounts.at(0)->text("ACCOUNT_NUMBER"), wallet);
}
