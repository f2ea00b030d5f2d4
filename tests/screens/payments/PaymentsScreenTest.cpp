/*
 * Follows the payments from the choice of the bank through password, history and transfer, and
 * checks that they get over a lost connection, failed replies, messages, calls and a change of the
 * bank or the user. enterPayments stops where the bank is chosen, enterWallets goes on to the
 * wallets. PayManager and PayAPIManager hold the current screen, bank and kept choice in static
 * state, which outlives the screens; many tests check that a detour neither loses nor spoils it.
 */
#include "screens/payments/PaymentsScreen.h"
#include "Config.h"
#include "langs/Lang.h"
#include "platform/Reachability.h"
#include "screens/payments/PaymentsTest.h"
#include "support/spins.h"
#include "sys/auth/Auth.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayReadiness.h"
#include "sys/softKeyboard/Keyboard.h"
#include "vo/screen/PaymentsScreenData.h"

class PaymentsScreenTest : public PaymentsTest {
protected:
    // And come back.
    void askForHelp()
    {
        readNoNews();
        tap(505, 52);
        ASSERT_TRUE(until("Payments support"));
        seconds(1);
        back();
    }
};

TEST_F(PaymentsScreenTest, theHistoryComesPageByPageAfterThePassword)
{
    enterPayments();
    logInTo("Login to Payments account");
    ASSERT_TRUE(until("Customer Number: 100234"));
    EXPECT_TRUE(until("1234.56 EUR"));
    EXPECT_TRUE(untilTrue([this] { return server.callsOf("europe/account/news") == 1; }));

    // Another screen is set as the current one on purpose: the tab that is asked for must win.
    PayManager::currentScreen = PayManager::SCREEN_SEND_MONEY;
    PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_HISTORY, nullptr);
    enterPassword("wrong123");
    ASSERT_TRUE(until("Password is invalid"));
    seconds(1);
    tap("TRY AGAIN");
    enterPassword("bank123");
    ASSERT_TRUE(until("PENDING"));
    // One call was refused for want of a password and one followed the right password. The wrong
    // password in between must not send a third.
    EXPECT_EQ(server.callsOf("europe/money/history"), 2) << "the refused request must go out again, once";

    seconds(1);
    // Returns false if six drags were not enough or if more calls were made than wanted. The
    // numbers go on from the two above: the third call fails, the fourth repeats it.
    const auto pullUntil = [this](int calls) {
        for (int i = 0; i < 6 && server.callsOf("europe/money/history") < calls; ++i) {
            drag({200, 700}, {200, 150});
            seconds(1);
        }
        return server.callsOf("europe/money/history") == calls;
    };
    server.tell("fail europe/money/history 5000 Closed today");
    EXPECT_TRUE(pullUntil(3));
    ASSERT_TRUE(until("Closed today"));
    seconds(1);
    tap("OK");
    seconds(1);
    EXPECT_TRUE(pullUntil(4)) << "a page that failed must be asked for again";
    EXPECT_FALSE(until("Closed today", 1));
}

TEST_F(PaymentsScreenTest, aHistoryWithoutOperationsSaysSo)
{
    pose("android", 320, {720, 1280});
    enterWallets();
    // A reply without an error, but with no pages at all, must end in the text and not in further
    // waiting.
    server.tell(R"(answer europe/money/history {"data":[],"page_count":0})");
    PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_HISTORY, nullptr);
    EXPECT_TRUE(until(Lang::TEXT_NO_TRANSACTIONS));
}

// What has been paid since the first page moves the others down.
TEST_F(PaymentsScreenTest, noOperationStandsTwiceInTheHistory)
{
    pose("android", 320, {720, 1280});
    enterWallets();
    // The UID is made from the amount, so equal amounts on two pages are the same operation. Two
    // pages are announced, which makes the list ask for the second one.
    const auto answerPage = [this](const char* first, const char* second) {
        const auto operation = [](const QString& amount) {
            return QStringLiteral(R"({"UID":"u%1","TYPE":"OUTGOING TRANSFER","STATUS":"COMPLETED","AMOUNT":"-%1",)"
                                  R"("CURRENCY":"EUR","FROM":"1","TO":"2","CREATED_TS":1,"UPDATED_TS":1})")
                .arg(amount);
        };
        server.tell("answer europe/money/history {\"page_count\":2,\"data\":[" + operation(first) + ','
            + operation(second) + "]}");
    };
    answerPage("11.11", "22.22");
    PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_HISTORY, nullptr);
    ASSERT_TRUE(until("-22"));
    seconds(1);
    // As if something had been paid in between: 22.22 was the last of the first page and is now
    // the first of the second.
    answerPage("22.22", "33.33");
    for (int i = 0; i < 6 && !sees("-33"); ++i) {
        drag({200, 1000}, {200, 500});
        seconds(1);
    }
    ASSERT_TRUE(sees("-33"));
    // Counts whole texts that equal "-22", which relies on the cents being drawn as a text of
    // their own.
    EXPECT_EQ(texts().count("-22"), 1);
}

TEST_F(PaymentsScreenTest, theHistoryComesWithTheConnection)
{
    pose("android", 320, {720, 1280});
    enterWallets();
    Reachability::setNetwork(false);
    ASSERT_TRUE(until(Lang::alertProvideInternetConnection));
    seconds(1);
    tap("OK");
    seconds(1);
    PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_HISTORY, nullptr);
    ASSERT_TRUE(until(Lang::noInternetConnection));
    seconds(1);
    // More than one request may have failed and brought its message, but after three of them there
    // must be an end.
    for (int i = 0; i < 3 && sees(Lang::noInternetConnection); ++i) {
        tap("OK");
        seconds(1);
    }
    EXPECT_FALSE(sees(Lang::noInternetConnection)) << "it comes back for ever";
    // Nothing is tapped after this; the request has to go out by itself when the network is back.
    Reachability::setNetwork(true);
    enterPassword("bank123");
    EXPECT_TRUE(until("PENDING"));
}

TEST_F(PaymentsScreenTest, withoutOneClickThePasswordComesBeforeTheTabs)
{
    enterPayments();
    // The second round shows that a refused prompt leaves nothing behind that would open the tabs
    // without a password.
    for (int i = 0; i < 2; ++i) {
        logInTo("Login to Swiss Bank");
        ASSERT_TRUE(until("Please enter Payments password"));
        seconds(1);
        back();
        EXPECT_FALSE(sees("Customer Number")) << "visit " << i;
        // The first step back closed the prompt, this one leaves the payments, so that
        // openPayments starts at the choice again.
        back();
        openPayments();
    }
    logInTo("Login to Swiss Bank");
    enterPassword("bank123");
    EXPECT_TRUE(until("Customer Number"));
}

TEST_F(PaymentsScreenTest, whoAgreesWithoutAConnectionIsTold)
{
    pose("android", 320, {720, 1280});
    enterWallets();
    MobileGui::changeMainScreen(Screens::PaymentsSettingsScreen);
    tapOnce("Log out");
    // The connection goes between the question and the consent, so it is the consent that fails.
    Reachability::setNetwork(false);
    tap("LOG OUT");
    EXPECT_TRUE(until(Lang::noInternetConnection));
}

TEST_F(PaymentsScreenTest, aLoginThatFailsEndsTheWaiting)
{
    enterPayments();
    ASSERT_TRUE(until("Login to Payments account"));
    server.tell("forget");
    server.tell("fail europe/login 5000 The house is closed");
    logInTo("Login to Payments account");
    ASSERT_TRUE(until("The house is closed"));
    seconds(1);
    tap("OK");
    seconds(1);
    // After the message no spinner may be left, or the page would look busy for ever.
    EXPECT_FALSE(spins(stage()));
}

TEST_F(PaymentsScreenTest, thePaymentsComeWhenTheBankIsBack)
{
    enterPayments();
    ASSERT_TRUE(until("Login to Payments account"));
    server.tell("away 6");
    logInTo("Login to Payments account");
    ASSERT_TRUE(until(Lang::noInternetConnection));
    // Closes each message that comes up while the bank is away. The login is not tapped again, so
    // the payments must come by their own repeated attempts.
    ASSERT_TRUE(untilTrue(
        [this] {
            if (sees("OK"))
                tap("OK");
            return sees("Customer Number");
        },
        60))
        << texts().join(" | ").toStdString();
    EXPECT_FALSE(sees(Lang::noInternetConnection));
}

// What the payments need before they can begin, and does not come.
struct MissingPart {
    const char* name;
    // Orders for the test server, one on each line.
    QString orders;
    QString phone = "791234567";
};

// GoogleTest finds this by the type of the parameter and prints the name instead of the bytes of
// the struct.
void PrintTo(const MissingPart& part, std::ostream* out) { *out << part.name; }

class PayReadinessTest : public PaymentsTest, public testing::WithParamInterface<MissingPart> {
protected:
    // The list of parts below has just one entry with this phone number, the one named noAccount.
    bool hasAccount() const { return GetParam().phone != "790000003"; }
    void endWaiting()
    {
        // Gives the spinner time to appear. Without this the wait would be over before the work
        // has begun.
        seconds(0.5);
        EXPECT_TRUE(untilTrue([this] { return !spins(stage()); }, 15)) << texts().join(" | ").toStdString();
        // The message may follow shortly after the spinner has gone. Not each part brings one, so
        // its absence is no failure.
        seconds(1);
        if (sees("The house is closed"))
            tapOnce("OK");
    }
};

TEST_P(PayReadinessTest, thePaymentsComeWithTheNextSync)
{
    enterPayments(GetParam().phone);
    if (!hasAccount()) {
        // The bank is named in the data, so the page opens without the choice.
        const auto data = make<PaymentsScreenData>();
        data->destinationAPI = PayAPIManager::EUROPE_API_NAME;
        MobileGui::changeMainScreen(Screens::PaymentsScreen, data);
        endWaiting();
        EXPECT_TRUE(sees("Open Account")) << texts().join(" | ").toStdString();
        return;
    }
    ASSERT_TRUE(until("Login to Payments account"));
    // Told only now, so that the choice itself is reached undisturbed and what fails is what comes
    // after it.
    server.tell(GetParam().orders);
    logInTo("Login to Payments account");
    endWaiting();
    // The button in the upper right corner has no text. Its place is reckoned in fingers, to fit
    // any density of the screen.
    tap(stage().width() - Config::DOUBLE_MARGIN() - Config::fingers(0.2), Config::fingers(0.42));
    EXPECT_TRUE(until("Customer Number"));
    EXPECT_TRUE(untilTrue(&PayReadiness::isReady));
}

TEST_P(PayReadinessTest, theOneClickPageOffersToRetry)
{
    start();
    signIn(GetParam().phone);
    // The main bank may be selected only after it is known whether the user has an account there.
    ASSERT_TRUE(untilTrue(&PayAPIManager::mainAPIAccountExistanceChecked));
    PayAPIManager::selectMainAPI();
    server.tell(GetParam().orders);
    readNoNews();
    MobileGui::changeMainScreen(Screens::PaymentsSettingsOneClickScreen);
    endWaiting();
    if (!hasAccount()) {
        EXPECT_TRUE(until("Register"));
        return;
    }
    // Each try does one step: it closes a message, or taps the middle of the page to retry if
    // there is neither the content nor a spinner. While it spins nothing is tapped, so no attempt
    // is doubled.
    ASSERT_TRUE(untilTrue([this] {
        if (sees("The house is closed")) // late, as from a slow server
            tap("OK");
        else if (!sees("Below you can adjust") && !spins(stage()))
            tap(stage().width() / 2, stage().height() / 2);
        return sees("Below you can adjust");
    })) << texts().join(" | ").toStdString();
    EXPECT_TRUE(sees("20")) << "the stored limit";
}

// Both tests above run with each of the four parts. The names become part of the test names, so
// they must differ and have letters and digits only.
INSTANTIATE_TEST_SUITE_P(All, PayReadinessTest,
    testing::Values(MissingPart {"options", "fail europe/system/options 5000 The house is closed"},
        MissingPart {"account", "fail europe/account 5000 The house is closed"},
        MissingPart {"login", "forget\nfail europe/login 5000 The house is closed"},
        MissingPart {"noAccount", "count europe/login", "790000003"}),
    [](const auto& info) { return std::string(info.param.name); });

TEST_F(PaymentsScreenTest, whoHasNoAccountMayOpenOne)
{
    enterPayments("790000002");
    EXPECT_TRUE(until("Login to Payments account"));
    EXPECT_TRUE(until("Open Swiss Bank account"));
    // This dialog does not come on each run. If it does, it covers the choice and must be closed
    // first.
    if (until("invite code", 3))
        tap("Cancel");
    seconds(1);
    tap("Login to Payments account");
    EXPECT_TRUE(until("Customer Number")) << texts().join(" | ").toStdString();
    EXPECT_FALSE(sees("Open Account"));
}

TEST_F(PaymentsScreenTest, theTermsMayBeReadWithoutAnAccount)
{
    enterPayments();
    MobileGui::changeMainScreen(Screens::PaymentsSettingsScreen);
    tapOnce("Terms and Conditions");
    // The terms must open at once, without asking for a bank or a login.
    EXPECT_EQ(MobileGui::mainScreenClass(), &Screens::PaymentsSettingsWebViewScreen);
}

TEST_F(PaymentsScreenTest, whoOpensOneBankBeforeTheConfigurationCameStaysThere)
{
    start();
    // Delays the replies, so that the page is opened before the configuration is there.
    server.tell("slow 300");
    signIn();
    const auto data = make<PaymentsScreenData>();
    data->destinationAPI = PayAPIManager::SWISS_API_NAME;
    MobileGui::changeMainScreen(Screens::PaymentsScreen, data);
    // Makes sure that the case is really met; with the configuration already there the test would
    // prove nothing.
    ASSERT_FALSE(PayAPIManager::configSeted());
    server.tell("slow 0");
    ASSERT_TRUE(until("Please enter Payments password"));
    // The configuration that comes later must not put its own bank in place of the one that was
    // asked for.
    EXPECT_TRUE(PayAPIManager::isCurrentlySwiss());
}

TEST_F(PaymentsScreenTest, whoHasPaidAndAsksForHelpFindsNoFilledFormAgain)
{
    pose("android", 320, {720, 1280});
    enterWallets();
    const auto data = make<PaymentsScreenData>();
    data->destinationAPI = PayAPIManager::EUROPE_API_NAME;
    data->destinationScreen = PayManager::SCREEN_SEND_MONEY;
    // This fills the form. The same data must not fill it again when the page is opened anew after
    // the visit to the help.
    data->destinationPhone = "41790002001";
    MobileGui::changeMainScreen(Screens::PaymentsScreen, data);
    ASSERT_TRUE(until("790002001"));
    seconds(1);
    // Leads to the history, as after a payment, while the screen still has the data with the phone
    // number.
    PaymentsScreen::S_SHOW_HISTORY.invoke();
    enterPassword("bank123");
    ASSERT_TRUE(until("PENDING"));
    seconds(1);
    askForHelp();
    EXPECT_TRUE(until("PENDING")) << texts().join(" | ").toStdString();
    EXPECT_FALSE(sees("790002001"));
}

TEST_F(PaymentsScreenTest, whoIsInterruptedFindsHisFormAgain)
{
    pose("android", 320, {720, 1280});
    enterWallets();
    PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_SENDMONEY, nullptr);
    tapOnce("Amount");
    type("12.5");
    tap("DONE");
    seconds(1);
    askForHelp();
    EXPECT_TRUE(until("12.5")) << texts().join(" | ").toStdString();

    // Opens a chat from the notice of a new message and goes back from there.
    const auto readMessage = [this] {
        server.tell("say Good morning");
        tapOnce(Lang::sentYouMessage);
        readNoNews();
        seconds(1);
        back();
    };
    // Twice, because the first return might use up the form that was kept.
    for (int visit = 1; visit <= 2; ++visit) {
        readMessage();
        EXPECT_TRUE(until("12.5")) << texts().join(" | ").toStdString();
    }
    // Now two steps lie between the message and the form: the first return must end at the
    // settings, and only the next one at the form.
    MobileGui::changeMainScreen(Screens::PaymentsSettingsScreen);
    seconds(1);
    readMessage();
    ASSERT_TRUE(until("Change password"));
    back();
    EXPECT_TRUE(until("12.5")) << texts().join(" | ").toStdString();
}

TEST_F(PaymentsScreenTest, aCallCostsNoFormEither)
{
    enterWallets(); // on a desktop, where it rings in the app
    PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_SENDMONEY, nullptr);
    tapOnce("Amount");
    type("12.5");
    tap("DONE");
    seconds(1);
    // The second call finds a form that was already restored once, and must not cost it either.
    for (int call = 1; call <= 2; ++call) {
        server.tell("call u2006");
        ASSERT_TRUE(until("Incoming Call..."));
        readNoNews();
        server.tell("hangup");
        EXPECT_TRUE(until("12.5")) << texts().join(" | ").toStdString();
        seconds(1);
    }
}

TEST_F(PaymentsScreenTest, whatOneBankMayStillPayTheOtherDoesNotPayToo)
{
    pose("android", 320, {720, 1280});
    enterWallets();
    const auto send = [this](const QString& amount) {
        tapOnce("SEND");
        ASSERT_TRUE(until("Confirm Transfer"));
        EXPECT_TRUE(sees(amount));
        tapOnce("CONFIRM");
    };
    // Takes the sender from the accounts of the bank that is current at the time, so the same
    // order can be given to both banks.
    const auto fillIn = [] {
        const auto order = make<PaymentsScreenData>();
        order->autofillData = make<PaymentsAutofill>();
        order->autofillData->operation = make<PayRecord>(
            QJsonObject {{"FROM", PayManager::accountInfo()->accounts.front()->text("ACCOUNT_NUMBER")},
                {"TO", "+41790002000"}, {"AMOUNT", "12.50"}, {"CURRENCY", "EUR"}});
        PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_SENDMONEY, order);
    };
    fillIn();
    // The answer stays out for so long that the payment is still undecided when the other bank is
    // asked to make it.
    server.tell("late 600 PUT:europe/money/send");
    send("12.50");
    ASSERT_TRUE(until("Pending payment"));
    tapOnce("OK");

    const auto swiss = make<PaymentsScreenData>();
    swiss->destinationAPI = PayAPIManager::SWISS_API_NAME;
    swiss->destinationScreen = PayManager::SCREEN_HOME;
    MobileGui::changeMainScreen(Screens::RootScreen);
    seconds(1);
    MobileGui::changeMainScreen(Screens::PaymentsScreen, swiss);
    enterPassword("bank123");
    ASSERT_TRUE(until("Customer Number"));
    seconds(1);
    fillIn();
    send("12.50");
    // Same receiver, amount and currency as the undecided payment: the other bank must refuse
    // before it sends anything, hence no call below.
    ASSERT_TRUE(until("Pending payment"));
    EXPECT_TRUE(sees("Login to Payments account")) << "else nobody learns what became of it";
    tapOnce("OK");
    EXPECT_EQ(server.callsOf("PUT:swiss/money/send"), 0);

    const QPointF amount = centre("12.50"); // another one from the same form
    // Right of the text, to set the cursor behind it. Three times backspace then turns "12.50"
    // into "12".
    tap(amount.x() + Config::fingers(0.6), amount.y());
    seconds(1);
    for (int digit = 0; digit < 3; ++digit)
        pressKey("backspace");
    tap("DONE");
    seconds(1);
    // With another amount it is a different payment, which the undecided one must not stop.
    send("12");
    EXPECT_TRUE(until("Money transfered"));
    EXPECT_EQ(server.callsOf("PUT:swiss/money/send"), 1);
}

// What is paid in a chat is paid at the main bank.
TEST_F(PaymentsScreenTest, whoPaysInAChatMeanwhileComesBackToTheBankThatHeHasLeft)
{
    enterPayments();
    // Once without a kept choice and once with the other bank kept. Neither may win over the bank
    // in which the form was opened.
    for (const QString& kept : {QString(), QString(PayAPIManager::EUROPE_API_NAME)}) {
        PayAPIManager::keptAPI = kept;
        readNoNews();
        const auto swiss = make<PaymentsScreenData>();
        swiss->destinationAPI = PayAPIManager::SWISS_API_NAME;
        MobileGui::changeMainScreen(Screens::PaymentsScreen, swiss);
        // Asked for only if the bank still needs it, so a round without the prompt goes on after
        // three seconds.
        if (until("Please enter Payments password", 3))
            enterPassword("bank123");
        ASSERT_TRUE(until("Customer Number"));
        seconds(1);
        const auto card = make<PaymentsScreenData>();
        card->backScreen = &Screens::PaymentsScreen;
        MobileGui::changeMainScreen(Screens::PaymentsCreateCardScreen, card);
        tapOnce("Choose...");
        tapOnce("CH26....6790");
        server.tell("say Good morning");
        tapOnce(Lang::sentYouMessage);
        // Stands for a payment in the chat: it changes the current bank while the form of the
        // other one waits behind.
        PayAPIManager::selectMainAPI();
        back();
        EXPECT_TRUE(until("CH26....6790")) << "the form is lost";
        EXPECT_EQ(MobileGui::mainScreenClass(), &Screens::PaymentsCreateCardScreen);
        // The form holds an account of this bank, so coming back must restore the bank along with
        // the text.
        EXPECT_TRUE(PayAPIManager::isCurrentlySwiss()) << kept.toStdString();
        back();
        EXPECT_EQ(MobileGui::mainScreenClass(), &Screens::PaymentsScreen);
        EXPECT_TRUE(PayAPIManager::isCurrentlySwiss()) << kept.toStdString();
        MobileGui::changeMainScreen(Screens::RootScreen);
        seconds(1);
    }
}

TEST_F(PaymentsScreenTest, aVisitToOneBankLeavesTheKeptChoiceAlone)
{
    enterPayments();
    ASSERT_TRUE(until("Remember my choice"));
    seconds(1);
    tap("Remember my choice");
    logInTo("Login to Payments account");
    ASSERT_TRUE(until("Customer Number"));
    seconds(1);
    const auto data = make<PaymentsScreenData>();
    data->destinationAPI = PayAPIManager::SWISS_API_NAME;
    // Data that names a bank counts for that visit only. The next one comes without data and must
    // lead to the kept bank, again without the choice.
    for (const auto& [visit, isSwiss] : {std::pair {data, true}, {std::shared_ptr<PaymentsScreenData>(), false}}) {
        MobileGui::changeMainScreen(Screens::RootScreen);
        seconds(1);
        MobileGui::changeMainScreen(Screens::PaymentsScreen, visit);
        seconds(1);
        EXPECT_EQ(PayAPIManager::isCurrentlySwiss(), isSwiss);
        EXPECT_FALSE(PayAPIManager::needSelectAPI);
    }
}

TEST_F(PaymentsScreenTest, theNextUserSeesNothingOfTheLastOne)
{
    enterPayments();
    logInTo("Login to Payments account");
    ASSERT_TRUE(until("1234.56 EUR"));
    // The app is not started anew, so what the first user left in static state would still be
    // there for the next one.
    Auth::clearAuthorization();
    seconds(1);
    signIn("790000004");
    openPayments();
    logInTo("Login to Payments account");
    ASSERT_TRUE(until("Customer Number"));
    seconds(1);
    EXPECT_FALSE(sees("1234.56 EUR"));
}

// What the former server has to say waits until there is a server again.
TEST_F(PaymentsScreenTest, nothingCoversTheChoiceOfTheServer)
{
    enterPayments("790000007");
    logInTo("Login to Swiss Bank");
    tapOnce("OK"); // the account is not approved yet
    back();
    MobileGui::changeMainScreen(Screens::PaymentsScreen);
    ASSERT_TRUE(until("Login to Payments account"));
    // Time for a message that comes late, which would otherwise cover the choice after the test
    // has looked.
    seconds(2);
    EXPECT_FALSE(sees("Account is not approved yet"));
}

TEST_F(PaymentsScreenTest, whatIsTypedIsSeenOnASmallPhoneThatLies)
{
    pose("android", 240, {480, 800});
    enterWallets();
    // The phone is turned after the wallets are open, which leaves a height of 480 for both the
    // form and the keyboard.
    stage().resize({800, 480});
    PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_SENDMONEY, nullptr);
    tapOnce("Wallet");
    tapOnce("Wallet number");
    type("1234");
    seconds(0.5);
    // Half the height that the field needs around its centre. On a stage of 480 with a keyboard of
    // 200 the centre must lie above 280 less this half.
    const double half = Config::fingers(0.4);
    EXPECT_GT(centre("1234").y(), half);
    EXPECT_LT(centre("1234").y() + half, stage().height() - Keyboard::height());
    tap("DONE");
    seconds(1);
    // When the keyboard is closed, the form must have moved back so that its button is seen.
    EXPECT_TRUE(sees("SEND MONEY"));
}
