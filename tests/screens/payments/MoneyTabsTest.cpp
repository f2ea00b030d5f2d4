#include "MobileGui.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "screens/payments/PaymentsScreen.h"
#include "support/AppTest.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayManager.h"
#include "type/Screens.h"
#include "vo/screen/PaymentsScreenData.h"

#include <QDateTime>

namespace {
const QString password = QStringLiteral("bank123");
}

class MoneyTabsTest : public AppTest {
protected:
    // The payments servers refuse a phone whose clock is wrong.
    MoneyTabsTest() { Clock::setManual(QDateTime::currentMSecsSinceEpoch()); }

    void enter()
    {
        start();
        signIn();
        MobileGui::changeMainScreen(Screens::PaymentsScreen);
        ASSERT_TRUE(until("Login to Payments account"));
        seconds(1);
        tap("Login to Payments account");
        ASSERT_TRUE(until("Customer Number"));
        seconds(1);
    }
    void open(const char* tab, const QJsonObject& operation = {})
    {
        const auto data = make<PaymentsScreenData>();
        if (!operation.isEmpty()) {
            data->autofillData = make<PaymentsAutofill>();
            data->autofillData->operation = make<PayRecord>(operation);
        }
        PaymentsScreen::showInnerScreen(tab, data);
        seconds(2);
    }
    QString wallet(const QString& currency)
    {
        for (const auto& wallet : PayManager::accountInfo()->accounts)
            if (wallet->text("CURRENCY") == currency)
                return wallet->text("ACCOUNT_NUMBER");
        return {};
    }
    double balance(const QString& currency)
    {
        return PayManager::accountInfo()->wallet(wallet(currency))->number("BALANCE");
    }
    void answerAlert(const QString& button)
    {
        seconds(1);
        tap(button);
        seconds(1);
    }
    void givePassword()
    {
        ASSERT_TRUE(until("Please enter Payments password"));
        server.tell("answer europe/account/news []"); // they would cover everything
        seconds(1);
        type(password);
        seconds(0.5);
        answerAlert("OK");
    }
};

TEST_F(MoneyTabsTest, moneyGoesBackToItsSenderOnce)
{
    enter();
    open(PaymentsScreen::TAB_SENDMONEY,
        {{"TYPE", "INCOMING TRANSFER"}, {"FROM", "+41790002000"}, {"TO", wallet("EUR")}, {"AMOUNT", "-12.50"},
            {"CURRENCY", "EUR"}, {"MESSAGE", "%3Cb%3ETom%3C%2Fb%3E%20%26%20J%u00FCrg"}});
    EXPECT_TRUE(sees("790002000") && sees("+41"));
    tap("SEND");
    ASSERT_TRUE(until("Confirm Transfer"));
    EXPECT_TRUE(sees("<b>Tom</b> & Jürg")) << "the words of the other side must not draw the confirmation";
    EXPECT_TRUE(sees("12.50") && !sees("-12.50"));

    server.tell("hold europe/money/send");
    answerAlert("CONFIRM");
    tap("SEND");
    seconds(1);
    EXPECT_EQ(server.callsOf("europe/money/send"), 1);
    server.tell("release");
    EXPECT_TRUE(until("Money transfered"));
    EXPECT_TRUE(untilTrue([] { return PayManager::currentScreen == PayManager::SCREEN_HISTORY; }));
}

TEST_F(MoneyTabsTest, aTransferWithoutThePasswordIsForgottenAndMayBeTriedAgain)
{
    enter();
    open(PaymentsScreen::TAB_SENDMONEY,
        {{"TYPE", "OUTGOING TRANSFER"}, {"FROM", wallet("EUR")}, {"TO", "+41790002000"}, {"AMOUNT", "500"},
            {"CURRENCY", "EUR"}});
    for (int visit = 1; visit <= 2; ++visit) {
        tap("SEND");
        ASSERT_TRUE(until("Confirm Transfer")) << visit;
        answerAlert("CONFIRM");
        ASSERT_TRUE(until("Please enter Payments password"));
        seconds(1);
        pressKey("back");
        seconds(1);
        EXPECT_EQ(server.callsOf("europe/money/send"), visit);
    }
    PaymentsScreen::S_SHOW_HISTORY.invoke();
    givePassword();
    seconds(1);
    EXPECT_EQ(server.callsOf("europe/money/send"), 2) << "nobody wants it any more";
}

TEST_F(MoneyTabsTest, theRateIsThatOfTheAmountOnTheScreen)
{
    pose("desktop", 0, {480, 1200}); // the keypad leaves the button free
    enter();
    open(PaymentsScreen::TAB_INTERNALTRANSFER,
        {{"FROM", wallet("EUR")}, {"TO", wallet("USD")}, {"AMOUNT", "100"}, {"CURRENCY", "EUR"}});
    ASSERT_TRUE(until("-100.00 EUR = 1134.56 EUR"));

    tap("100");
    seconds(1);
    type("0");
    tap("Proceed");
    ASSERT_TRUE(until("-1000.00 EUR = 234.56 EUR"));
    EXPECT_FALSE(sees("I AGREE")) << "nobody has seen this rate yet";
    seconds(1);
    tap("Proceed");
    answerAlert("I AGREE");
    givePassword();
    ASSERT_TRUE(until("Money transfered"));
    EXPECT_TRUE(untilTrue([this] { return balance("EUR") == 234.56; }));
}

TEST_F(MoneyTabsTest, aWithdrawalLeavesOnceWhateverDialogsComeAndGo)
{
    enter();
    open(PaymentsScreen::TAB_WITHDRAWAL);
    const QPointF wallets = centre("Debit Account") + QPointF(0, 45);
    tap(wallets.x(), wallets.y());
    answerAlert("EUR");
    const QPointF amount = centre("Currency") - QPointF(150, -45);
    tap(amount.x(), amount.y());
    seconds(1);
    type("30");
    seconds(1);
    tap("DONE");
    seconds(1);
    // While the commission is on its way the button does nothing.
    for (int i = 0; i < 5 && !until("Please enter Payments password", 2); ++i)
        tap("Proceed");
    givePassword();
    EXPECT_TRUE(until("Transaction successfully completed"));
    answerAlert("OK");

    server.tell("hold europe/money/withdrawal");
    tap("Proceed");
    seconds(1);
    DialogManager::alert({.title = "Something else"});
    answerAlert("OK");
    tap("Proceed");
    seconds(1);
    EXPECT_EQ(server.callsOf("europe/money/withdrawal"), 3);
    server.tell("release");
    EXPECT_TRUE(until("Transaction successfully completed"));
}
