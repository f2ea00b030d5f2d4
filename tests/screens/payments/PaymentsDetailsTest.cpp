/*
 * Tests what lies behind the wallets: statements, descriptions, new wallets and transfers
 * protected by a code. Many cases leave a page while a request is held or slow, and then check
 * that neither the typed text nor the outcome is lost. The fixture only enters the wallets, so the
 * password prompt comes up within the tests themselves. Calls counted at the server show whether
 * something was asked again or sent twice.
 */
#include "screens/base/ScreenManager.h"
#include "screens/payments/PaymentsScreen.h"
#include "screens/payments/PaymentsTest.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayNews.h"
#include "vo/screen/PaymentsScreenData.h"

class PaymentsDetailsTest : public PaymentsTest {
protected:
    void SetUp() override { enterWallets(); }
    // Drags the list up until the server has had this many calls, counted from the start of the
    // test and not from here. It gives up after six drags, and the final comparison also fails if
    // one drag caused more calls than wanted.
    void pullUntil(const QString& path, int calls)
    {
        for (int i = 0; i < 6 && server.callsOf(path) < calls; ++i) {
            drag({200, 700}, {200, 150});
            seconds(1);
        }
        EXPECT_EQ(server.callsOf(path), calls);
    }
    // That opens the protected transfer.
    void typeCode()
    {
        // OK is left to the caller, who first tells the server how to treat the code.
        PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_HISTORY, nullptr);
        enterPassword("bank123");
        tapOnce("PENDING");
        tapOnce("Enter Security Code");
        type("4321");
        seconds(0.5);
    }
};

TEST_F(PaymentsDetailsTest, aStatementIsThereAgainAfterALookAtAnOperation)
{
    const QString statement = "europe/account/statement";
    tap("1234.56 EUR");
    enterPassword("bank123");
    ASSERT_TRUE(until("MERCHANT TRANSFER"));
    seconds(1);
    // The failed page is call number calls + 1 and its repetition calls + 2. After the look at the
    // operation the number must still be calls + 2.
    const int calls = server.callsOf(statement);
    server.tell("fail europe/account/statement 5000 Closed today");
    pullUntil(statement, calls + 1);
    ASSERT_TRUE(until("Closed today"));
    tapOnce("OK");
    pullUntil(statement, calls + 2);
    seconds(2);
    const QStringList before = texts();

    tap(200, 500);
    ASSERT_TRUE(until("Reference:"));
    seconds(1);
    back();
    // Compares all texts and their order, so a list that was built anew with fewer pages would
    // show.
    EXPECT_EQ(texts(), before);
    EXPECT_EQ(server.callsOf(statement), calls + 2);
}

TEST_F(PaymentsDetailsTest, whoRefusesTheTermsAtAWalletIsLedAwayFromIt)
{
    tap("1234.56 EUR");
    enterPassword("bank123");
    ASSERT_TRUE(until("Description: Every day"));
    server.tell("answer europe/account/news "
                "[{\"id\":8,\"header\":\"Terms\",\"body\":\"\",\"type\":\"Confirmation required\"}]");
    // Fetches the news at once instead of waiting for the next regular look.
    PayNews::poll();
    tapOnce("Cancel");
    EXPECT_TRUE(until("Login to Payments account"));
    // The wait of two seconds catches a wallet that comes back late, which a single look would
    // miss.
    EXPECT_FALSE(until("Every day", 2));
}

TEST_F(PaymentsDetailsTest, aWalletWaitsForNoOtherOne)
{
    const QString statement = "GET:europe/account/statement";
    server.tell("hold " + statement);
    tap("1234.56 EUR");
    // The request must have reached the server before the page is left, else nothing would be
    // held.
    ASSERT_TRUE(untilTrue([&] { return server.callsOf(statement) == 1; }));
    seconds(1);
    back();
    tapOnce("USD");
    ASSERT_TRUE(until("Please enter Payments password"));
    releaseReplies();
    back();
    EXPECT_FALSE(until("Please enter Payments password", 2)) << "one prompt is for both";
    EXPECT_FALSE(sees("Balance:"));

    // The next password is for what was asked before, too.
    tap(stage().width() - 30, 30);
    enterPassword("bank123");
    ASSERT_TRUE(until("Balance:"));
    seconds(2);
    // Both wallets get their replies after the password, but the page may show only the one that
    // is open now; the reply for the first must not take its place.
    EXPECT_TRUE(sees("USD"));
    EXPECT_FALSE(sees("1234.56 EUR"));
}

TEST_F(PaymentsDetailsTest, whoIsLedAwayWhileWritingIsNotStuckAndLosesNothing)
{
    tap("1234.56 EUR");
    enterPassword("bank123");
    tapOnce("Description: Every day");
    ASSERT_TRUE(until("Edit description"));
    seconds(1);
    type(" at noon");
    // The screen's data carries the unfinished text. Handing the same object back below is what
    // brings the editor up again.
    const auto data = MobileGui::centerScreen->currentScreen()->data();
    MobileGui::changeMainScreen(Screens::RootScreen); // as an incoming call does
    seconds(1);
    EXPECT_FALSE(sees("Edit description"));
    // The editor must not leave the screen below it inactive when it is closed from outside.
    EXPECT_TRUE(MobileGui::centerScreen->currentScreen()->isActivated());
    MobileGui::changeMainScreen(Screens::PaymentsWalletDetailsScreen, data);
    EXPECT_TRUE(until("Every day at noon"));
    // With "Description: " in front it is the wallet's own text, without it the one in the editor.
    // Only the editor may have the new words.
    EXPECT_FALSE(sees("Description: Every day at noon")) << "nobody has said OK";
}

TEST_F(PaymentsDetailsTest, aDescriptionIsOneLineAndChangesTheWallet)
{
    tap("1234.56 EUR");
    enterPassword("bank123");
    tapOnce("Description: Every day");
    type("gone");
    for (int i = 0; i < 2 && sees("Edit description"); ++i)
        back(); // first it closes the keyboard, if there is one
    // The old text is found again, so leaving the editor has thrown "gone" away.
    tapOnce("Description: Every day");
    // What is typed is added at the end and the line break becomes a space: "Every day" turns into
    // "Every day food and rent".
    type(" food\nand rent");
    seconds(0.5);
    tap(445, 810); // the tick
    seconds(1);
    EXPECT_TRUE(sees("Description: Every day food and rent"));
    back();
    EXPECT_TRUE(until("Every day food and rent"));
}

TEST_F(PaymentsDetailsTest, aProtectedTransferIsAcceptedByItsCode)
{
    PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_HISTORY, nullptr);
    enterPassword("bank123");
    tapOnce("PENDING");
    // The first code is refused and its message has to be closed before the next try; the second
    // is the right one.
    for (const QString code : {"1111", "4321"}) {
        tapOnce("Enter Security Code");
        type(code);
        seconds(0.5);
        tap("OK");
        seconds(1);
        if (code == "1111")
            tapOnce("OK");
    }
    tapOnce("OK"); // it is done
    EXPECT_TRUE(until("Send Back"));
    EXPECT_TRUE(sees("Completed"));
    back();
    EXPECT_FALSE(sees("PENDING")) << "the history must follow";
}

TEST_F(PaymentsDetailsTest, aCodeThatWasAcceptedWithoutAnAnswerIsNotWantedAgain)
{
    typeCode();
    // The open screen's data is the operation itself, and its UID makes up the address, so only
    // the answer to this code is cut off.
    const auto operation = std::dynamic_pointer_cast<PayRecord>(MobileGui::centerScreen->currentScreen()->data());
    server.tell("cut POST:europe/money/history/" + operation->text("UID"));
    tap("OK");
    tapOnce("OK"); // nobody has answered
    // The page has to find out by itself that the transfer is finished, for the answer never came.
    EXPECT_TRUE(until("Send Back"));
    back();
    ASSERT_TRUE(until("HISTORY"));
    EXPECT_FALSE(sees("PENDING"));
}

TEST_F(PaymentsDetailsTest, whoLeavesAProtectedTransferHearsThatItWasAccepted)
{
    typeCode();
    // The reply is slow enough for leaving the page after half a second. The delay ends afterwards
    // so that the history comes quickly.
    server.tell("slow 2000");
    tap("OK");
    seconds(0.5);
    back();
    server.tell("slow 0");
    ASSERT_TRUE(until("PENDING"));
    // This closes the notice that the transfer was accepted, which now appears over the history.
    tapOnce("OK");
    EXPECT_FALSE(sees("PENDING")) << texts().join(" | ").toStdString();
}

TEST_F(PaymentsDetailsTest, whoLeavesANewWalletHearsWhyThereIsNone)
{
    orderWallet();
    server.tell("hold PUT:europe/account/wallet");
    // Together with the line above, the refusal is ready but held back until the page has been
    // left.
    server.tell("fail PUT:europe/account/wallet 5000 Closed today");
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("PUT:europe/account/wallet") == 2; }));
    back();
    EXPECT_FALSE(sees("Closed today"));
    server.tell("release");
    EXPECT_TRUE(until("Closed today"));
}

TEST_F(PaymentsDetailsTest, whoCanNotBeAskedForThePasswordHearsThatThereIsNoNewWallet)
{
    const auto data = make<ScreenData>();
    data->backScreen = &Screens::PaymentsScreen;
    MobileGui::changeMainScreen(Screens::PaymentsCreateWalletScreen, data);
    tapOnce("Choose...");
    tapOnce("CHF");
    server.tell("hold PUT:europe/account/wallet");
    tap("Create");
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("PUT:europe/account/wallet") == 1; }));
    // On this screen the prompt for the password can not come up. The refused request must end
    // with a message instead of waiting for ever.
    MobileGui::changeMainScreen(Screens::RootScreen);
    ASSERT_TRUE(until("Chats"));
    server.tell("release");
    EXPECT_TRUE(until("Cancelled"));
}

TEST_F(PaymentsDetailsTest, aCallTakesNoHalfFilledFormAway)
{
    // The caller must have typed "For the summer" into the open form. The text has to be hidden
    // during the call and there again after it, without a tap.
    const auto takeCall = [this] {
        server.tell("call u2006");
        ASSERT_TRUE(until("Incoming Call..."));
        seconds(1);
        EXPECT_FALSE(sees("For the summer"));
        readNoNews();
        server.tell("hangup");
        ASSERT_TRUE(until("For the summer"));
    };
    const auto data = make<ScreenData>();
    data->backScreen = &Screens::PaymentsScreen;
    MobileGui::changeMainScreen(Screens::PaymentsCreateWalletScreen, data);
    tapOnce("Choose...");
    tapOnce("CHF");
    tapOnce("Add your description...");
    seconds(2);
    type("For the summer");
    takeCall();
    EXPECT_TRUE(until("CHF"));

    readNoNews();
    // The same once more with the form for sending money, which is a tab and not a screen of its
    // own.
    PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_SENDMONEY, make<PaymentsScreenData>());
    seconds(2);
    tapOnce("Add your description...");
    seconds(2);
    type("For the summer");
    takeCall();
}

TEST_F(PaymentsDetailsTest, aWalletIsMadeOnceWhateverThePromptWentThrough)
{
    const auto data = make<ScreenData>();
    data->backScreen = &Screens::PaymentsScreen;
    MobileGui::changeMainScreen(Screens::PaymentsCreateWalletScreen, data);
    tapOnce("Choose...");
    EXPECT_FALSE(sees("USD")) << "there is one already";
    tapOnce("CHF");
    tap("Create");
    ASSERT_TRUE(until("Please enter Payments password"));
    seconds(1);
    // Giving up the prompt ends the first attempt. Its request must not wait for a later password,
    // or two wallets would be made.
    back();
    ASSERT_TRUE(sees("CHF")) << "the form stays";
    tap("Create");
    enterPassword("bank123");
    ASSERT_TRUE(until("Wallet has been created"));
    EXPECT_EQ(server.callsOf("PUT:europe/account/wallet"), 3) << "refused, refused, and once after the password";
    tapOnce("OK");
    ASSERT_TRUE(until("Customer Number"));
    // The accounts may be read again only after the page is shown, so they are asked for until the
    // new wallet is among them.
    EXPECT_TRUE(untilTrue([] { return PayManager::accountInfo()->accounts.size() == 4; }));
}
