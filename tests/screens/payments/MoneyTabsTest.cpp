/*
 * Works through the tabs of the payments screen as a customer would, in the whole app and against
 * a test server that fails, holds, delays or loses answers on demand. `enter` starts the app,
 * signs in and logs in to the payments account; `open` then shows a tab, filled from the record of
 * an earlier operation. A call that needs the password opens a dialog and is sent again once the
 * password is given, so one transfer can count as two calls. What the tests guard is that money
 * leaves once, after the right confirmation, and that its owner learns what became of it.
 */
#include "MobileGui.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/simulator/TextFinder.h"
#include "screens/payments/PaymentsScreen.h"
#include "support/AppTest.h"
#include "sys/auth/Auth.h"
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
        openPayments();
    }
    // Also used to come back after the main screen was left. The empty news have to be told before
    // the login is tapped.
    void openPayments()
    {
        MobileGui::changeMainScreen(Screens::PaymentsScreen);
        ASSERT_TRUE(until("Login to Payments account"));
        haveNoNews();
        seconds(1);
        tap("Login to Payments account");
        ASSERT_TRUE(until("Customer Number"));
        seconds(1);
    }
    // An empty operation leaves `autofillData` unset, and the tab opens without values. Otherwise
    // the tab takes its fields from the record, as when somebody repeats an entry of the history.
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
    // Where a deposit is agreed to.
    void openBanksPage()
    {
        open(PaymentsScreen::TAB_DEPOSIT, {{"TYPE", "DEPOSIT"}, {"AMOUNT", "25"}, {"CURRENCY", "EUR"}});
        tap("Proceed");
        answerAlert("I AGREE");
        // The password is asked for on some visits and not on others, so a test may open this page
        // more than once.
        if (sees("Please enter Payments password"))
            givePassword();
        ASSERT_TRUE(until("CLOSE")) << texts().join(" | ").toStdString();
    }
    // The number of the first wallet in this currency, or an empty string if there is none. The
    // account has to be loaded, so this works after `enter` and not before. `balance` looks its
    // wallet up by this number and needs a currency that exists.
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
    // With the amount that was last taken from this wallet.
    void openWithdrawal(const QString& amount)
    {
        // The amount is kept under the number of the wallet. The record given to the tab has no
        // AMOUNT, which leaves this one to be shown.
        Auth::setItem(wallet("EUR"), amount);
        open(PaymentsScreen::TAB_WITHDRAWAL, {{"FROM", wallet("EUR")}, {"CURRENCY", "EUR"}});
    }
    // Questions for a commission are not among these. A withdrawal that had to wait for the
    // password counts twice, once refused and once repeated.
    int withdrawals() { return server.callsOf("europe/money/withdrawal"); }
    // The button does nothing while a commission is on its way.
    bool withdraw(int number)
    {
        return untilTrue([this, number] {
            if (withdrawals() < number)
                tap("Proceed");
            return withdrawals() >= number;
        });
    }
    void haveNoNews() { server.tell("answer europe/account/news []"); } // they would cover everything
    void givePassword()
    {
        ASSERT_TRUE(until("Please enter Payments password"));
        haveNoNews();
        seconds(1);
        type(password);
        seconds(0.5);
        answerAlert("OK");
    }
};

TEST_F(MoneyTabsTest, moneyGoesBackToItsSenderOnce)
{
    enter();
    // The sender becomes the receiver and the amount loses its sign. The message is escaped: %3C
    // is "<", %2F is "/" and %u00FC is "ü", which makes "<b>Tom</b> & Jürg" out of it. The tags
    // have to be seen as text.
    open(PaymentsScreen::TAB_SENDMONEY,
        {{"TYPE", "INCOMING TRANSFER"}, {"FROM", "+41790002000"}, {"TO", wallet("EUR")}, {"AMOUNT", "-12.50"},
            {"CURRENCY", "EUR"}, {"MESSAGE", "%3Cb%3ETom%3C%2Fb%3E%20%26%20J%u00FCrg"}});
    EXPECT_TRUE(sees("790002000") && sees("+41"));
    tap("SEND");
    ASSERT_TRUE(until("Confirm Transfer"));
    EXPECT_TRUE(sees("<b>Tom</b> & Jürg")) << "the words of the other side must not draw the confirmation";
    EXPECT_TRUE(sees("12.50") && !sees("-12.50"));

    // The first transfer stays without an answer while "SEND" is tapped again, and that tap must
    // not make a second call.
    server.tell("hold europe/money/send");
    answerAlert("CONFIRM");
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("europe/money/send") == 1; }));
    tap("SEND");
    seconds(1);
    EXPECT_EQ(server.callsOf("europe/money/send"), 1);
    server.tell("release");
    EXPECT_TRUE(until("Money transfered"));
    EXPECT_TRUE(untilTrue([] { return PayManager::currentScreen == PayManager::SCREEN_HISTORY; }));

    answerAlert("OK");
    givePassword();
    ASSERT_TRUE(until("Merchant transfer"));
    seconds(1);
    tap("Phone or wallet number");
    seconds(1);
    // The leading 0 stands for the country code, so this has to find +41790002000. The filter
    // hides the merchant's entry and keeps the transfer.
    type("0790002000"); // as people at home write it
    tap("DONE");
    EXPECT_TRUE(untilTrue([this] { return !sees("Merchant transfer"); }));
    EXPECT_TRUE(until("Outgoing Transfer"));
}

TEST_F(MoneyTabsTest, aNumberIsPastedByTheKeyboardToo)
{
    enter();
    open(PaymentsScreen::TAB_SENDMONEY, {{"TO", "+41790002000"}, {"AMOUNT", "12.50"}, {"CURRENCY", "EUR"}});
    // The spaces and the leading 0 have to go: "079 000 20 17" becomes 790002017 in the field
    // beside the country code.
    Application::copyToClipboard("079 000 20 17");
    tap("790002000");
    seconds(1);
    stage().type(Qt::Key_V, Qt::ControlModifier, "\x16");
    ASSERT_TRUE(until("PASTE FROM CLIPBOARD"));
    answerAlert("PASTE FROM CLIPBOARD");
    EXPECT_TRUE(sees("790002017"));
}

// The number of an earlier transfer has a 0 behind its country code and is kept as long as nobody
// touches it. Once it is edited it is read anew: 0790002000 becomes 0790002001, the 0 is dropped,
// and the confirmation shows +41790002001.
TEST_F(MoneyTabsTest, theConfirmationShowsTheNumberThatGetsTheMoney)
{
    enter();
    open(PaymentsScreen::TAB_SENDMONEY,
        {{"TYPE", "OUTGOING TRANSFER"}, {"FROM", wallet("EUR")}, {"TO", "+410790002000"}, {"AMOUNT", "12.50"},
            {"CURRENCY", "EUR"}});
    tap("SEND");
    ASSERT_TRUE(until("Confirm Transfer"));
    EXPECT_TRUE(sees("+410790002000")) << "it goes where it went before";
    answerAlert("CANCEL");
    const QPointF number = centre("0790002000");
    tap(number.x() + 90, number.y()); // behind it
    seconds(1);
    pressKey("backspace");
    type("1");
    tap("DONE");
    seconds(1);
    tap("SEND");
    ASSERT_TRUE(until("Confirm Transfer"));
    EXPECT_TRUE(sees("+41790002001"));
}

TEST_F(MoneyTabsTest, theFeeIsSeenOnAPhoneHeldSidewaysAlsoAboveAMessage)
{
    pose("android", 320, {720, 1280});
    enter();
    // Opens the confirmation upright, turns the phone and returns how much of the summary is cut
    // off at its top. `box` is the part that is seen, `whole` the full text. Without a message the
    // end of the summary, with the fee, has to be in sight. With one the cut has to be the same
    // within 2 pixels, so the message may not push the fee away.
    const auto hiddenAbove = [this](const QString& message) {
        stage().resize({720, 1280});
        open(PaymentsScreen::TAB_SENDMONEY,
            {{"TYPE", "OUTGOING TRANSFER"}, {"FROM", wallet("EUR")}, {"TO", "+41790002000"}, {"AMOUNT", "12.50"},
                {"CURRENCY", "EUR"}, {"MESSAGE", message}});
        tap("SEND");
        EXPECT_TRUE(until("Confirm Transfer"));
        stage().resize({1280, 800});
        seconds(1);
        const auto summary = TextFinder(stage()).find("Commission").value_or(TextFinder::Found());
        answerAlert("CANCEL");
        EXPECT_TRUE(!message.isEmpty() || summary.box.bottom() == summary.whole.bottom());
        return summary.box.top() - summary.whole.top();
    };
    const double hidden = hiddenAbove("");
    EXPECT_GT(hidden, 0);
    EXPECT_NEAR(hiddenAbove("Thank you"), hidden, 2);
}

// Going back from the password gives the transfer up. The count equals the visit, so no earlier
// transfer was sent along with the new one. The password that is given later, for the history,
// must not send either of them.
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

    // Typing 0 behind 100 makes 1000, and "Proceed" follows before the new rate is there. The
    // wallet holds 1234.56, so 1134.56 would remain of the old amount and 234.56 of the new one.
    // The first tap may show the new figures, and it takes a second one to get to the agreement.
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
    // Subtracting a negative y moves down: the point is 150 to the left of the caption and 45
    // below it.
    const QPointF amount = centre("Currency") - QPointF(150, -45);
    tap(amount.x(), amount.y());
    seconds(1);
    type("30");
    seconds(1);
    tap("DONE");
    seconds(1);
    ASSERT_TRUE(withdraw(1));
    givePassword();
    EXPECT_TRUE(until("Transaction successfully completed"));
    answerAlert("OK");

    server.tell("hold europe/money/withdrawal");
    // The first withdrawal took two calls because of the password, so the next one is the third.
    // While its answer is held, an unrelated alert opens and closes, and this must not make the
    // button send again.
    ASSERT_TRUE(withdraw(3));
    DialogManager::alert({.title = "Something else"});
    answerAlert("OK");
    tap("Proceed");
    seconds(1);
    server.tell("release");
    EXPECT_TRUE(until("Transaction successfully completed"));
    EXPECT_EQ(withdrawals(), 3);
}

TEST_F(MoneyTabsTest, aSumWithMoreThanCentsDoesNotLeave)
{
    enter();
    // Five decimals are no amount of money. The tab has to say so before any withdrawal is called,
    // instead of rounding the sum.
    openWithdrawal("1.23450"); // who types "1.234,50" finds this
    tap("Proceed");
    EXPECT_TRUE(until("Please enter amount"));
    EXPECT_EQ(withdrawals(), 0);
}

TEST_F(MoneyTabsTest, aWithdrawalToACardWaitsUntilItsCommissionIsSeen)
{
    pose("desktop", 0, {480, 1200}); // the keypad leaves the button free
    enter();
    Auth::setItem(wallet("EUR"), "20");
    open(PaymentsScreen::TAB_WITHDRAWAL,
        {{"FROM", wallet("EUR")}, {"CURRENCY", "EUR"}, {"DESCRIPTION", "To the prepaid card 1234"}});
    givePassword();
    ASSERT_TRUE(until("Commission: 0.20 EUR"));
    const auto questions = [this] { return server.callsOf("europe/money/withdrawal/commission"); };
    const int before = questions();
    // 20 becomes 200, and "Proceed" is tapped while 0.20 is still the commission of the old
    // amount. That tap may cause one new question and no withdrawal.
    tap("20");
    seconds(1);
    type("0");
    tap("Proceed");
    seconds(2);
    EXPECT_EQ(withdrawals(), 0);
    EXPECT_EQ(questions(), before + 1);
    EXPECT_TRUE(withdraw(1));
}

TEST_F(MoneyTabsTest, whoLeftThePaymentsHearsWhatBecameOfHisWithdrawal)
{
    enter();
    openWithdrawal("150");
    ASSERT_TRUE(withdraw(1));
    givePassword();
    ASSERT_TRUE(until("Close")) << "a large one is confirmed on a page";
    tap("Close");
    seconds(1);

    // Leaves the payments between the call and its answer, so the answer finds no tab that could
    // show it. `number` goes on from the calls before: the first withdrawal made two, hence 3 and
    // then 4.
    const auto leaveDuring = [this](int number) {
        server.tell("hold europe/money/withdrawal");
        ASSERT_TRUE(withdraw(number));
        MobileGui::changeMainScreen(Screens::RootScreen);
        seconds(1);
        server.tell("release");
    };
    leaveDuring(3);
    ASSERT_TRUE(until("150 EUR")) << "nobody can confirm it";
    EXPECT_FALSE(sees("You cancelled payment")) << "he did not";
    answerAlert("OK");

    openPayments();
    openWithdrawal("20");
    // Told before the hold inside `leaveDuring`, so the fourth call is both refused and held, and
    // the refusal comes on the main screen.
    server.tell("fail europe/money/withdrawal 3003 Not enough money");
    leaveDuring(4);
    EXPECT_TRUE(until("Not enough money"));
}

TEST_F(MoneyTabsTest, aTransferThatWasGivenUpIsNotToBeConfirmedLater)
{
    enter();
    open(PaymentsScreen::TAB_SENDMONEY,
        {{"TYPE", "OUTGOING TRANSFER"}, {"FROM", wallet("EUR")}, {"TO", "+41790002000"}, {"AMOUNT", "12.50"},
            {"CURRENCY", "EUR"}});
    // With this answer the app asks for the password and keeps the question for the commission
    // waiting. The transfer is given up, and then another call needs the password too. Giving it
    // repeats the old question as well, hence two calls, but its answer must not open the
    // confirmation any more.
    server.tell("fail europe/money/send/commission 2010 Password");
    tap("SEND");
    ASSERT_TRUE(until("Please enter Payments password"));
    seconds(1);
    pressKey("back");
    seconds(1);
    server.tell("fail europe/account 2010 Password");
    PayManager::callGetAccountInfo();
    givePassword();
    EXPECT_TRUE(untilTrue([this] { return server.callsOf("europe/money/send/commission") == 2; }));
    seconds(1);
    EXPECT_FALSE(sees("Confirm Transfer"));
}

TEST_F(MoneyTabsTest, aTransferWithoutAnAnswerIsNotOfferedAgain)
{
    enter();
    open(PaymentsScreen::TAB_SENDMONEY,
        {{"TYPE", "OUTGOING TRANSFER"}, {"FROM", wallet("EUR")}, {"TO", "+41790002000"}, {"AMOUNT", "12.50"},
            {"CURRENCY", "EUR"}});
    const double before = balance("EUR");
    tap("SEND");
    ASSERT_TRUE(until("Confirm Transfer"));
    // The transfer is made and its answer is lost. The history has to come up instead of the
    // filled form, from which the same money could be sent twice.
    server.tell("cut europe/money/send");
    answerAlert("CONFIRM");
    EXPECT_TRUE(until("Server cannot respond"));
    EXPECT_TRUE(untilTrue([] { return PayManager::currentScreen == PayManager::SCREEN_HISTORY; }));
    EXPECT_TRUE(untilTrue([&] { return balance("EUR") < before; })) << "it was sent all the same";
}

TEST_F(MoneyTabsTest, theHistoryShowsWhatASlowBankMakes)
{
    enter();
    open(PaymentsScreen::TAB_SENDMONEY,
        {{"TYPE", "OUTGOING TRANSFER"}, {"FROM", wallet("EUR")}, {"TO", "+41790002000"}, {"AMOUNT", "12.50"},
            {"CURRENCY", "EUR"}});
    tap("SEND");
    ASSERT_TRUE(until("Confirm Transfer"));
    // The bank makes the transfer after the app has stopped waiting. The history is open by then
    // and has to go on looking, so the success is given up to 60 seconds to appear.
    server.tell("late 8 PUT:europe/money/send");
    answerAlert("CONFIRM");
    ASSERT_TRUE(until("Server cannot respond"));
    answerAlert("OK");
    givePassword();
    ASSERT_TRUE(until("Money transfered", 60));
    answerAlert("OK");
    EXPECT_TRUE(until("-12"));
}

TEST_F(MoneyTabsTest, instructionsThatDidNotComeAreNoPendingPayment)
{
    enter();
    open(PaymentsScreen::TAB_DEPOSIT, {{"TYPE", "DEPOSIT"}, {"AMOUNT", "50"}, {"CURRENCY", "EUR"}});
    tap("Bank Transfer");
    seconds(1);
    // A bank transfer has only asked for instructions here and no money has moved, so the lost
    // answer is a plain failure.
    server.tell("cut PUT:europe/money/deposit");
    tap("Proceed");
    ASSERT_TRUE(until("Server cannot respond")) << texts().join(" | ").toStdString();
    EXPECT_FALSE(sees("Pending payment"));
}

// The bank's page takes the money, and its end has not come yet.
TEST_F(MoneyTabsTest, whoLeavesThePageOfHisDepositHearsThatItWasMade)
{
    enter();
    const auto depositAndLeave = [this](bool isSlow, const std::function<void()>& leave) {
        openBanksPage();
        // Puts a completed deposit of this moment into the history. The time fills both places
        // marked %1, so the entry gets a UID of its own as well as a fresh date.
        const auto make = [this] {
            server.tell(QStringLiteral(R"(answer GET:europe/money/history {"data":[{"UID":"D%1","TYPE":"DEPOSIT",)"
                                       R"("STATUS":"COMPLETED","AMOUNT":"25.00","CURRENCY":"EUR","CREATED_TS":%1}]})")
                            .arg(Clock::unixMilliseconds() / 1000));
        };
        const auto questions = [this] { return server.callsOf("GET:europe/money/history"); };
        const int before = questions();
        const int looks = server.callsOf("GET:europe/account");
        if (!isSlow)
            make();
        leave();
        ASSERT_TRUE(untilTrue([&] { return questions() > before; }));
        // The first look at the history found nothing here, so the app has to ask again by itself.
        if (isSlow)
            make();
        EXPECT_TRUE(until("Transaction successfully completed", 20));
        EXPECT_TRUE(untilTrue([&] { return server.callsOf("GET:europe/account") > looks; }));
        answerAlert("OK");
    };
    depositAndLeave(false, [this] { open(PaymentsScreen::TAB_HOME); });
    depositAndLeave(false, [this] { pressKey("back"); });
    // This one comes last because it leaves the payments screen, where `openBanksPage` opens its
    // tab.
    depositAndLeave(true, [] { MobileGui::changeMainScreen(Screens::RootScreen); });
}

TEST_F(MoneyTabsTest, whoLogsOutFromTheBanksPageIsForgotten)
{
    enter();
    openBanksPage();
    // Counted before the logout, so a question that is still sent during it or in the 20 seconds
    // after it is noticed.
    const int before = server.callsOf("GET:europe/money/history");
    Auth::clearAuthorization();
    ASSERT_TRUE(untilTrue([] { return MobileGui::mainScreenClass() == &Screens::AuthScreen; }));
    seconds(20);
    EXPECT_EQ(server.callsOf("GET:europe/money/history"), before);
}

TEST_F(MoneyTabsTest, ownCardsOutliveAQuestionForThePassword)
{
    enter();
    open(PaymentsScreen::TAB_DEPOSIT, {{"AMOUNT", "50"}, {"CURRENCY", "EUR"}});
    tap("My Cards");
    givePassword();
    // The cards are loaded already when another call asks for the password. Logging in anew must
    // not empty the list that the tab offers.
    server.tell("fail europe/account 2010 Password");
    PayManager::callGetAccountInfo();
    givePassword();
    seconds(1);
    tap("Choose...");
    EXPECT_TRUE(until("4111 11** **** 1111"));
}

TEST_F(MoneyTabsTest, cardsThatCouldNotBeReadAreNotMissing)
{
    enter();
    openWithdrawal("20");
    // A list that could not be read is not an empty one, so no new card may be offered. The next
    // tap on "Choose..." asks again, this time with the password.
    server.tell("fail europe/account/cards 3003 Out of order");
    tap("Prepaid Card");
    ASSERT_TRUE(until("Out of order"));
    answerAlert("OK");
    EXPECT_FALSE(sees("Issue New Prepaid Card"));
    tap("Choose...");
    givePassword();
    seconds(1);
    tap("Choose...");
    EXPECT_TRUE(until(".... 1234"));
}

TEST_F(MoneyTabsTest, aTransferFollowsTheBalanceOfItsWallet)
{
    enter();
    open(PaymentsScreen::TAB_INTERNALTRANSFER,
        {{"FROM", wallet("EUR")}, {"TO", wallet("USD")}, {"AMOUNT", "100"}, {"CURRENCY", "EUR"}});
    ASSERT_TRUE(until("-100.00 EUR = 1134.56 EUR"));
    PayManager::callExternalTransfer({{"from", wallet("EUR")}, {"to", "+41790002000"}, {"to_type", "phone"},
        {"amount", "12.50"}, {"currency", "EUR"}});
    ASSERT_TRUE(untilTrue([this] { return balance("EUR") < 1234; }));
    answerAlert("OK");
    // Computed from the balance that the server reports and not from 1234.56 - 12.50, because a
    // fee may have been taken too. The open tab has to follow without being touched.
    const QString rest = QString::number(balance("EUR") - 100, 'f', 2);
    EXPECT_TRUE(until("-100.00 EUR = " + rest + " EUR")) << texts().join(" | ").toStdString();
    EXPECT_TRUE(sees(QString::number(balance("EUR"), 'f', 2) + "  EUR"));
}
