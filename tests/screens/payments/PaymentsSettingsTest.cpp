/*
 * Drives the payment settings by taps and typed text and checks what is on show or what PayManager
 * then holds. The fixtures declared here reach their starting page in SetUp, while the
 * questionnaire tests at the end log in by themselves. A server command such as "hold" or "fail"
 * is told before the step that sends the request it concerns, and waiting on callsOf makes sure
 * that the request is out before the test goes on.
 */
#include "langs/Lang.h"
#include "screens/payments/PaymentsTest.h"
#include "screens/payments/settings/PayPasswordRules.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayManager.h"
#include "sys/touchID/TouchIDManager.h"

TEST(PayPasswordRulesTest, numbersAndTooFewCharacters)
{
    // isNoNumber is false when the whole text reads as a number: blanks around it, a sign, an
    // exponent, hex digits after 0x and Infinity all still count as one, and so do six blanks. A
    // single letter, as in 12345a, makes it true.
    struct Case {
        const char* password;
        bool isVaried;
        bool isNoNumber;
    };
    for (const auto& [password, isVaried, isNoNumber] : {
             // Only this row names Case, because the list's element type is deduced from it; the
             // bare braces below are then converted to that type.
             Case {"abcdef", true, true},
             {"aaaaab", false, true},
             {"aAbB", true, true},
             {"123456", true, false},
             {"12345a", true, true},
             {" -1.5e10 ", true, false},
             {"0x12fA", true, false},
             {"-0x12f", true, false},
             {"Infinity", true, false},
             {"      ", false, false},
         }) {
        EXPECT_EQ(PayPasswordRules::isVaried(password), isVaried) << password;
        EXPECT_EQ(PayPasswordRules::isNoNumber(password), isNoNumber) << password;
    }
}

class PaymentsSettingsTest : public PaymentsTest {
protected:
    void SetUp() override
    {
        enterWallets();
        MobileGui::changeMainScreen(Screens::PaymentsSettingsScreen);
        seconds(1);
    }
    // The current password goes in without a tap, so its field must have the focus already. The
    // method returns once the request has reached the server, not once it is answered, which lets
    // a caller act in between while the reply is held.
    void changePassword(const QString& current)
    {
        tapOnce("Change password");
        type(current);
        tap("Enter new password");
        type("river7a");
        tap("Confirm password");
        type("river7a");
        seconds(0.5);
        // The tap that sends the change is aimed 80 below this label, so the label must have a
        // position even here, where both entries are river7a.
        tap(240, centre("Passwords do not match").y() + 80);
        ASSERT_TRUE(untilTrue([this] { return server.callsOf(passwordChange) == 1; }));
    }

    const QString passwordChange = "POST:europe/account/password";
};

TEST_F(PaymentsSettingsTest, limitsAreCutToWhatTheServerAllowsAndSaved)
{
    tapOnce("One Click Payments");
    tapOnce("20");
    // One press for each digit of 20, so that nothing of the old value is left in front of the new
    // one.
    for (int i = 0; i < 2; ++i)
        pressKey("backspace");
    type("5000000000");
    tap(240, 480); // leaves the field
    seconds(1);
    ASSERT_TRUE(sees("Value cannot be more than 30"));
    const double row = centre("30").y();
    tap(402, row); // saves
    enterPassword("bank123");
    EXPECT_TRUE(untilTrue([] { return PayManager::accountInfo()->setting->PWP_LIMIT_AMOUNT() == 30; }));
}

TEST_F(PaymentsSettingsTest, limitsGoOnSlidingOnceThePhoneWasTurned)
{
    tapOnce("Verification & Limits");
    seconds(1);
    const auto next = [this] {
        // Read at each call, since the stage is resized between two drags: at a width of 1100 the
        // drag runs from 650 to 450.
        const double middle = stage().width() / 2;
        drag({middle + 100, 300}, {middle - 100, 300});
    };
    // sees() comes first, so the position is asked for only when the text is there.
    const auto isInTheMiddle
        = [this](const QString& text) { return sees(text) && std::abs(centre(text).x() - stage().width() / 2) < 10; };
    EXPECT_TRUE(isInTheMiddle("16%"));
    next();
    stage().resize({1100, 480}); // while they slide
    seconds(1);
    EXPECT_TRUE(isInTheMiddle("86%"));
    next();
    seconds(1);
    EXPECT_FALSE(isInTheMiddle("86%"));
}

TEST_F(PaymentsSettingsTest, aDialogLeavesALimitAsItWasTyped)
{
    tapOnce("One Click Payments");
    tapOnce("20");
    // Nothing is deleted first, so the 9 joins the 20. Wherever the cursor stands, 209, 290 or 920
    // is over the limit and has to be cut to 30.
    type("9");
    DialogManager::alert({.text = "Somebody has paid"});
    tapOnce("Ok");
    ASSERT_TRUE(sees("30")) << "what the server allows";
    tap(402, centre("30").y()); // saves
    enterPassword("bank123");
    EXPECT_TRUE(untilTrue([] { return PayManager::accountInfo()->setting->PWP_LIMIT_AMOUNT() == 30; }));
}

TEST_F(PaymentsSettingsTest, aNewPasswordOpensThePayments)
{
    changePassword("bank123");
    ASSERT_TRUE(until("Personal Details"));
    seconds(1);
    tapOnce("One Click Payments");
}

TEST_F(PaymentsSettingsTest, whoLeavesBeforeThePasswordWasRefusedIsTold)
{
    server.tell("hold " + passwordChange);
    changePassword("bank124");
    // The page is looked for before each press, so the loop stops there and does not go back
    // beyond the settings.
    for (int i = 0; i < 6 && !sees("Personal Details"); ++i)
        back(); // first it closes the keyboard, if there is one
    ASSERT_TRUE(sees("Personal Details")) << "each tap makes him wait longer";
    server.tell("release");
    EXPECT_TRUE(until(Lang::textAlert));
}

TEST_F(PaymentsSettingsTest, aRefusedPasswordIsToldAfterWhatElseIsOnShow)
{
    server.tell("hold " + passwordChange);
    changePassword("bank124");
    DialogManager::alert({.title = "Somebody has paid"});
    server.tell("release");
    // The settings are awaited before Ok is tapped, so that the refusal has come while the first
    // dialog is still open and has to queue behind it.
    ASSERT_TRUE(until("Personal Details"));
    tapOnce("Ok");
    EXPECT_TRUE(until(Lang::textAlert));
}

class FingerprintSettingsTest : public PaymentsSettingsTest {
protected:
    // A constructor runs before SetUp, so the platform is set by the time the app starts.
    FingerprintSettingsTest() { pose("ios"); }

    void tapSwitch() { tap(stage().width() - 40, centre("Sign in with Touch ID").y()); }
    static bool isOn() { return MobileGui::touchIDManager->useTouchID(); }
};

TEST_F(FingerprintSettingsTest, theSwitchTakesEffectWithARightPassword)
{
    ASSERT_TRUE(until("Sign in with Touch ID"));
    tapSwitch();
    enterPassword("wrong");
    tapOnce("try again");
    EXPECT_FALSE(isOn());
    enterPassword("bank123");
    ASSERT_TRUE(untilTrue(&isOn));
    seconds(1);
    tapSwitch();
    EXPECT_TRUE(untilTrue([] { return !isOn(); }));
    seconds(1);

    // The phone knows the password by now.
    tapSwitch();
    // This prompt differs from the one enterPassword() waits for, so its steps are written out
    // here.
    ASSERT_TRUE(until("Please enter password to enable Touch ID"));
    seconds(1);
    type("bank123");
    seconds(0.5);
    tap("OK");
    EXPECT_TRUE(untilTrue(&isOn));
}

// The page of the app's settings, before any payments server was chosen.
class OneClickPageTest : public PaymentsTest {
protected:
    void SetUp() override
    {
        start();
        signIn();
        readNoNews();
        PayAPIManager::selectMainAPI();
        MobileGui::changeMainScreen(Screens::PaymentsSettingsOneClickScreen);
        ASSERT_TRUE(until("Below you can adjust"));
        seconds(1);
        // The position is kept because the text it is measured from goes away once the switch is
        // off.
        m_toggler = {420, centre("Below you can adjust").y() - 86};
    }
    void tapSwitch() { tap(m_toggler.x(), m_toggler.y()); }
    static bool isOn() { return PayManager::accountInfo()->setting->PWP_ENABLED(); }

private:
    QPointF m_toggler {};
};

TEST_F(OneClickPageTest, theSwitchWaitsForThePassword)
{
    // The order matters: backing out leaves the switch on for the second round, which then turns
    // it off. The refusal is told anew in each round, as it is spent on one request; the one
    // repeated with the password goes through.
    for (const bool givesPassword : {false, true}) {
        server.tell("fail POST:europe/account/settings 2010 Password");
        tapSwitch();
        if (givesPassword) {
            enterPassword("bank123");
            EXPECT_TRUE(untilTrue([] { return !isOn(); }));
        } else {
            ASSERT_TRUE(until("Please enter Payments password"));
            seconds(1);
            back();
        }
        seconds(1);
        EXPECT_EQ(sees("Below you can adjust"), !givesPassword);
    }
}

TEST_F(OneClickPageTest, aChangeWithoutAnAnswerIsShownAsTheBankHasIt)
{
    tapSwitch();
    enterPassword("bank123");
    ASSERT_TRUE(untilTrue([] { return !isOn(); }));
    seconds(1);
    // The reply to this change gets lost, yet the setting must end up on and the page must show
    // it.
    server.tell("cut POST:europe/account/settings");
    tapSwitch();
    tapOnce("I agree");
    EXPECT_TRUE(untilTrue(&isOn));
    seconds(1);
    EXPECT_TRUE(sees("Below you can adjust"));
}

TEST_F(OneClickPageTest, whoLeavesAtOnceIsStillAskedForThePassword)
{
    server.tell("slow 400");
    tapSwitch();
    back();
    enterPassword("bank123");
    EXPECT_TRUE(untilTrue([] { return !isOn(); }));
}

TEST_F(OneClickPageTest, whatWasNotSwitchedOffIsTold)
{
    server.tell("hold POST:europe/account/settings");
    tapSwitch();
    // Leaving the page has to fall between the request and its answer.
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("POST:europe/account/settings") == 1; }));
    MobileGui::changeMainScreen(Screens::RootScreen);
    seconds(1);
    server.tell("release");
    ASSERT_TRUE(until("One Click Payments"));
    EXPECT_TRUE(sees("Cancelled"));
    EXPECT_TRUE(isOn());
}

TEST_F(PaymentsTest, theQuestionnaireWaitsForAFormToBeDone)
{
    enterPayments("790000005");
    logInTo("Login to Payments account");
    ASSERT_TRUE(until("Customer Number"));
    const auto data = make<ScreenData>();
    data->backScreen = &Screens::PaymentsScreen;
    MobileGui::changeMainScreen(Screens::PaymentsCreateWalletScreen, data);
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("GET:europe/account/kyc") == 1; }, 20));
    // Time for the questionnaire to come up wrongly; the form must still be the main screen
    // afterwards.
    seconds(2);
    EXPECT_EQ(MobileGui::mainScreenClass(), &Screens::PaymentsCreateWalletScreen);
    back();
    EXPECT_TRUE(until("Additional information required"));
}

TEST_F(PaymentsTest, theQuestionnaireWaitsForWhoIsTyping)
{
    enterPayments("790000005");
    logInTo("Login to Payments account");
    ASSERT_TRUE(until("Customer Number"));
    server.tell("fail europe/account 2010 Password");
    PayManager::callGetAccountInfo();
    ASSERT_TRUE(until("Please enter Payments password"));
    // The questionnaire is fetched while the password dialog is open, so it could cover the typing
    // if it did not wait.
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("GET:europe/account/kyc") == 1; }, 20));
    seconds(1);
    EXPECT_FALSE(sees("Additional information required"));
    enterPassword("bank123");
    EXPECT_TRUE(until("Additional information required"));
}

TEST_F(PaymentsTest, theQuestionnaireIsSentOnceThePasswordIsThere)
{
    enterPayments("790000005");
    logInTo("Login to Payments account");
    ASSERT_TRUE(until("Additional information required", 20));
    seconds(1);
    tap(50, centre("Make transfers").y());
    seconds(1);
    tap(177, centre("Please estimate the number").y() + 45);
    tapOnce("0-60");
    tap("Submit");
    tapOnce("Ok"); // one answer of two
    tap("Choose...");
    tapOnce("€0 - 300");
    // Kept for the comparison at the end: an account read anew would be another object, and forms
    // that hold its wallets would be left with the old one.
    const auto account = PayManager::accountInfo();
    server.tell("fail PUT:europe/account/kyc 2010 Password");
    tap("Submit");
    enterPassword("bank123");
    EXPECT_TRUE(untilTrue([] { return !PayManager::trialReached(); }));
    EXPECT_TRUE(until("Customer Number")) << "the server must not be asked for again";
    EXPECT_EQ(PayManager::accountInfo(), account) << "its wallets are chosen in forms";
    // One call was refused for want of the password, the other repeated it.
    EXPECT_EQ(server.callsOf("PUT:europe/account/kyc"), 2);
}

TEST_F(PaymentsTest, whyThereIsNoNewWalletIsToldAfterTheQuestionnaire)
{
    enterPayments("790000005");
    logInTo("Login to Payments account");
    ASSERT_TRUE(until("Customer Number"));
    orderWallet();
    ASSERT_TRUE(until("Additional information required", 20)); // in place of the form
    seconds(1);
    tap(50, centre("Make transfers").y());
    seconds(1);
    tap(177, centre("Please estimate the number").y() + 45);
    tapOnce("0-60");
    tap("Choose...");
    tapOnce("€0 - 300");
    // Told only now, because the order for the wallet goes out after the questionnaire is
    // submitted, and its refusal must still reach the user.
    server.tell("fail PUT:europe/account/wallet 5000 Closed today");
    tap("Submit");
    EXPECT_TRUE(until("Closed today")) << texts().join(" | ").toStdString();
}
