/*
 * Runs the payment manager against a test server that is told beforehand which call to fail, hold
 * back or cut off, and checks what becomes of calls, dialogs and accounts. A test signs in, opens
 * the payments, makes a call under an ID from payCallID() and waits until the fates noted for that
 * ID are the expected ones. An order to the server has to come before the call it is meant for.
 * Dialogs are answered one after the other, and callsOf() counts the requests that arrived, which
 * shows whether a payment was made twice.
 */
#include "sys/payments/PayManager.h"

#include "platform/HttpClient.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayAuthManager.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayPassPrompt.h"
#include "sys/payments/PayTest.h"
#include "sys/payments/payCallID.h"
#include "type/Screens.h"

namespace {
// transfer() and wallet() read the loaded account, so openAccount() has to come before them.
class PayManagerTest : public PayTest {
protected:
    // Waits until the whole list of fates is equal, in order: a call that was "sent again" and
    // then "answered" doesn't pass for one that was just "answered". A mismatch is reported with
    // the list as it stands.
    bool hasFate(const QString& callID, const QStringList& fates)
    {
        const bool met = untilTrue([&] { return fateOf(callID) == fates; });
        if (!met)
            ADD_FAILURE() << callID.toStdString() << ": " << fateOf(callID).join(", ").toStdString();
        return met;
    }

    // The account with the password given.
    void openAccount()
    {
        enterPayments();
        PayManager::callGetAccountInfo();
        ASSERT_TRUE(untilTrue([] { return PayManager::accountInfo() != nullptr; }));
        PayManager::callPass(password);
        ASSERT_TRUE(waitFor(Screens::ScreenWebViewDialog));
        DialogManager::closeDialog(); // the news can wait
    }

    // The default amount is a text; tests that need to tell payments apart put a number in its
    // place.
    static QJsonObject transfer(const QString& amount = "10.00")
    {
        return {{"from", wallet(0)->text("ACCOUNT_NUMBER")}, {"to", "+41790002000"}, {"to_type", "phone"},
            {"amount", amount}, {"currency", "EUR"}, {"message", ""}};
    }
    // The shared pointer keeps the record alive for a test that holds on to it while the account
    // is loaded anew.
    static std::shared_ptr<PayRecord> wallet(int index) { return PayManager::accountInfo()->accounts.at(index); }
};
}

TEST_F(PayManagerTest, theWrongPasswordIsAskedForAgainAndTheHistoryComes)
{
    signIn();
    enterPayments();
    QJsonValue history;
    // Declared after history and so destroyed before it: the listener writes to history by
    // reference.
    const auto owner = make<PayRecord>();
    PayManager::S_HISTORY.add(bound(owner.get(), [&](const QString&, const QJsonValue& data) { history = data; }));
    const QString callID = payCallID();
    EXPECT_TRUE(PayManager::callHistory(callID, 1));

    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    answer(1, "wrong");
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    EXPECT_EQ(dialogText(), "Password is invalid");
    // The wrong password settles nothing. The call still waits and is neither given up nor sent
    // again.
    EXPECT_EQ(fateOf(callID), QStringList());
    answer(1);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    answer(1, password);
    // Two prompts, but just one repetition: the request goes out again only after the right
    // password.
    ASSERT_TRUE(hasFate(callID, {"sent again", "answered"}));
    EXPECT_EQ(PayRecord::list(history["data"]).size(), 10u);
}

TEST_F(PayManagerTest, whatBecameOfAPaymentIsToldAfterTheOpenDialog)
{
    signIn();
    openAccount();
    // This holds for one request. The first round is refused with 3003, the second one goes
    // through.
    server.tell("fail PUT:money/send 3003 Not enough money");
    for (const char* outcome : {"Not enough money", "Money transfered"}) {
        PayManager::currentScreen = PayManager::SCREEN_SEND_MONEY;
        PayManager::showAlert("Notice", "Something else");
        const QString payment = payCallID();
        PayManager::callExternalTransfer(transfer(), payment);
        // A refusal is an answer too, so both rounds end with the same fate and only the dialog
        // differs.
        ASSERT_TRUE(hasFate(payment, {"answered"}));
        EXPECT_EQ(dialogText(), "Something else");
        answer(1);
        EXPECT_TRUE(untilTrue([&] { return dialogText() == QLatin1String(outcome); })) << outcome;
        // Closes the outcome as well, or the next round would begin with a dialog already open.
        answer(1);
    }
}

TEST_F(PayManagerTest, aPaymentWhosePromptWasClosedIsNeverMade)
{
    signIn();
    openAccount();
    server.tell("fail PUT:money/send 2010 Password");
    const QString payment = payCallID();
    PayManager::callExternalTransfer(transfer(), payment);
    // Opened before the reply is dealt with, so that the password prompt has to line up behind it.
    PayManager::showAlert("Notice", "Something else");
    // The prompt counts as open while the notice is still the dialog on show.
    ASSERT_TRUE(untilTrue([] { return PayPassPrompt::isOpen(); }));
    EXPECT_EQ(dialogText(), "Something else");
    answer(1);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    EXPECT_TRUE(PayManager::externalTransferBusy());
    answer(0);
    // Checked without waiting: closing the prompt gives the payment up at once.
    EXPECT_EQ(fateOf(payment), QStringList("given up"));
    EXPECT_FALSE(PayManager::externalTransferBusy());

    // The next password is for something else.
    server.tell("fail GET:money/history 2010 Password");
    const QString history = payCallID();
    PayManager::callHistory(history, 1);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    answer(1, password);
    ASSERT_TRUE(hasFate(history, {"sent again", "answered"}));
    // The one request is the refused one. Had the closed prompt left the payment waiting, the
    // password for the history would have sent it a second time.
    EXPECT_EQ(server.callsOf("PUT:money/send"), 1);
}

TEST_F(PayManagerTest, onlyTheLatestPaymentWaits)
{
    signIn();
    openAccount();
    const QString first = payCallID();
    const QString second = payCallID();
    QJsonObject payment = transfer();
    for (const QString& callID : {first, second}) {
        // Told anew in each round, since a failure is used up by one request.
        server.tell("fail PUT:money/send 2010 Password");
        payment["amount"] = callID == first ? 1 : 2;
        PayManager::callExternalTransfer(payment, callID);
        ASSERT_TRUE(
            untilTrue([&] { return server.callsOf("PUT:money/send") == (callID == first ? 1 : 2) && dialog(); }));
        // In the second round a dialog can be open from the first, so the condition above may hold
        // before the second refusal has come in. The pause gives it time.
        seconds(0.5);
    }
    EXPECT_TRUE(hasFate(first, {"given up"}));
    answer(1, password);
    ASSERT_TRUE(hasFate(second, {"sent again", "answered"}));
    // The first payment once, the second one twice: refused, then repeated with the password.
    EXPECT_EQ(server.callsOf("PUT:money/send"), 3);
}

TEST_F(PayManagerTest, aPaymentWithoutAnAnswerIsMadeOnceAndTheBalanceTells)
{
    signIn();
    openAccount();
    const QString before = wallet(0)->text("BALANCE");
    // Held from before the payment: the new balance has to arrive in this very record, not in a
    // new one that replaces it.
    const auto record = wallet(0);
    server.tell("cut PUT:money/send");
    const QString payment = payCallID();
    PayManager::callExternalTransfer(transfer(), payment);
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    EXPECT_EQ(dialogText(), "Server cannot respond");
    // The lost reply ends the call as "answered" and not as "sent again". The server may have made
    // the payment already, and a repetition could pay twice.
    EXPECT_EQ(fateOf(payment), QStringList("answered"));
    // The server did carry out the payment before the connection was cut, and only the balance
    // shows it.
    EXPECT_TRUE(untilTrue([&] { return record->text("BALANCE") != before; }));
    EXPECT_EQ(server.callsOf("PUT:money/send"), 1);
}

TEST_F(PayManagerTest, anOwnCardThatIsRemovedIsNoPendingPayment)
{
    signIn();
    openAccount();
    static int payments;
    // The listener is a plain function and can't capture, hence the static counter. It is set back
    // here because a static outlives a repeated run of the test.
    payments = 0;
    PayManager::S_UNANSWERED.add(+[] { ++payments; });
    server.tell("cut DELETE:money/cards");
    const QString removal = payCallID();
    PayManager::callDeleteMoneyCards("k1", removal);
    ASSERT_TRUE(hasFate(removal, {"answered"}));
    // The reply to the removal is lost just as that of a payment would be, yet S_UNANSWERED must
    // not be raised for it.
    EXPECT_EQ(payments, 0);
}

TEST_F(PayManagerTest, aLostSessionIsRenewedUnseen)
{
    signIn();
    openAccount();
    const QString session = PayConfig::PAY_SESSION_ID();
    server.tell("forget");
    const QString rate = payCallID();
    PayManager::callGetSendMoneyCommission(5, "EUR", rate);
    ASSERT_TRUE(hasFate(rate, {"sent again", "answered"}));
    // A new session ID proves that there was a login in between, and not just a second attempt
    // with the old session.
    EXPECT_NE(PayConfig::PAY_SESSION_ID(), session);
    EXPECT_FALSE(dialog());
}

TEST_F(PayManagerTest, whoWasRefusedLateIsNotAskedTwice)
{
    signIn();
    enterPayments();
    const QString late = payCallID();
    const QString first = payCallID();
    // The late call is on its way before any password is given, and its refusal arrives only after
    // the other call has been through the prompt.
    server.tell("hold GET:money/history");
    PayManager::callHistory(late, 1);
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("GET:money/history") == 1; }));
    PayManager::callHistory(first, 2);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    answer(1, password);
    ASSERT_TRUE(hasFate(first, {"sent again", "answered"}));
    server.tell("release");
    ASSERT_TRUE(hasFate(late, {"sent again", "answered"}));
    // Compares with the password prompt only, as another dialog may well be open by now.
    EXPECT_NE(dialog(), &Screens::ScreenPayPassDialog);
}

// The bank takes each signature once, and the server of the test reports a second one.
TEST_F(PayManagerTest, whatBeginsAgainOverNewConnectionsIsSignedAnew)
{
    signIn();
    openAccount();
    const QString history = payCallID();
    server.tell("hold GET:money/history");
    PayManager::callHistory(history, 1);
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("GET:money/history") == 1; }));
    HttpClient::connectAnew(HttpClient::Because::NetworkChanged);
    // No "sent again" here: the repetition over the new connection isn't noted as a fate, and only
    // the count of requests below shows it. The second request is answered although the hold was
    // never released.
    EXPECT_TRUE(hasFate(history, {"answered"}));
    EXPECT_EQ(server.callsOf("GET:money/history"), 2);
}

TEST_F(PayManagerTest, aPaymentWaitsForTheQuestionnaireAsLongAsItIsOpen)
{
    signIn("41791110005");
    openAccount();
    const QString lost = payCallID();
    PayManager::callExternalTransfer(transfer(), lost);
    // With no listener that opens the questionnaire, waiting would never end, so the payment is
    // dropped.
    ASSERT_TRUE(hasFate(lost, {"given up"})) << "nobody opens a questionnaire";

    // Its screen lies outside the payments.
    PayManager::S_TRIAL_REACHED.add(+[] { PayManager::setInsidePaymentsScreenNow(false); });
    const QString payment = payCallID();
    PayManager::callExternalTransfer(transfer(), payment);
    // The flag turns false in the listener, which shows that the questionnaire was asked for.
    ASSERT_TRUE(untilTrue([] { return !PayManager::isInsidePaymentsScreenNow(); }));
    int replies = 0;
    // Counts only replies that exist and carry no error. The accepted answers also set the waiting
    // payment going again.
    PayManager::submitTrialData([&](const PayRespond* respond) { replies += respond && !respond->error; },
        {.make_payments_number = "1-5", .form_html = "up to 1000 \u20AC"});
    ASSERT_TRUE(hasFate(payment, {"sent again", "answered"}));
    EXPECT_EQ(replies, 1);
    EXPECT_FALSE(PayManager::trialReached());

    // It has closed by now.
    server.tell("fail PUT:money/send 3010 Limit");
    const QString later = payCallID();
    PayManager::callExternalTransfer(transfer(), later);
    EXPECT_TRUE(hasFate(later, {"given up"}));
}

TEST_F(PayManagerTest, whatWaitsForALoginThatFailsIsGivenUp)
{
    signIn();
    openAccount();
    server.tell("forget");
    server.tell("fail POST:login 2000 No session");
    const QString payment = payCallID();
    PayManager::callExternalTransfer(transfer(), payment);
    ASSERT_TRUE(hasFate(payment, {"given up"}));
    // Leaves time for a repetition that must not come. The single request counted below is the one
    // refused for the lost session.
    seconds(5);
    EXPECT_EQ(server.callsOf("PUT:money/send"), 1);
}

TEST_F(PayManagerTest, theNextUserSeesNothingOfTheFormerOne)
{
    signIn();
    openAccount();
    // Copied as a number, since accountInfo() is empty while the other API is selected.
    const int customer = PayManager::accountInfo()->CUSTOMER_NUMBER;
    PayAPIManager::selectSwissAPI();
    EXPECT_FALSE(PayManager::accountInfo());
    PayAPIManager::selectEuropeAPI();
    ASSERT_TRUE(PayManager::accountInfo());
    // The account is kept for each API: switching away hides it, and switching back brings it up
    // without loading.
    EXPECT_EQ(PayManager::accountInfo()->CUSTOMER_NUMBER, customer);
    PayAPIManager::selectSwissAPI();

    PayManager::currentScreen = PayManager::SCREEN_HISTORY;
    PayAuthManager::activate("a payment that is looked for");
    // A reply that is on its way comes too late as well.
    server.tell("hold GET:account");
    PayManager::callGetAccountInfo();
    // The first request came from openAccount(), so the second is the one held back.
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("GET:account") == 2; }));
    signOut();
    EXPECT_FALSE(PayAPIManager::hasSwissAccount());
    server.tell("release");
    signIn("41791110002");
    EXPECT_EQ(PayManager::currentScreen, PayManager::SCREEN_HOME);
    EXPECT_FALSE(PayAuthManager::isActive());
    EXPECT_FALSE(PayManager::accountInfo());
    EXPECT_FALSE(PayAPIManager::hasSwissAccount());
    // The checks above saw only the selected API. The former user's account was loaded under this
    // one, so it needs a look of its own.
    PayAPIManager::selectEuropeAPI();
    EXPECT_FALSE(PayManager::accountInfo());
}

TEST_F(PayManagerTest, whatTheFormerUserWaitedForKeepsNobodyWaiting)
{
    signIn();
    openAccount();
    server.tell("hold PUT:money/send");
    EXPECT_TRUE(PayManager::callExternalTransfer(transfer(), payCallID()));
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("PUT:money/send") == 1; }));
    signOut();
    server.tell("release");
    signIn();
    // The held payment never got its reply within the old login. If it still counted as under way,
    // the new login would find payments busy.
    EXPECT_FALSE(PayManager::externalTransferBusy());
}

TEST_F(PayManagerTest, whoSetsHisClockRightGetsIn)
{
    server.tell("clock 1000");
    signIn();
    EXPECT_TRUE(PayAPIManager::hasEuropeTimestampError());
    // As when he tries to pay in a chat.
    PayManager::callGetServerTime();
    ASSERT_TRUE(untilTrue([] { return PayManager::hasServerTime(); }));

    server.tell("clock 0");
    int checked = 0;
    const auto owner = make<PayRecord>();
    PayAPIManager::S_EUROPE_API_CHECKED.add(bound(owner.get(), [&] { ++checked; }));
    PayAPIManager::checkAPIS(true);
    // The check reports through the signal, possibly more than once, hence "greater than zero".
    ASSERT_TRUE(untilTrue([&] { return checked > 0; }));
    EXPECT_FALSE(PayAPIManager::hasEuropeTimestampError());
    EXPECT_TRUE(PayAPIManager::hasEuropeAccount());
}

TEST_F(PayManagerTest, aClockThatJumpsRefusesNothing)
{
    signIn();
    openAccount();
    // The server's clock is moved in both directions.
    for (const char* difference : {"1000", "-5000"}) {
        const int before = server.callsOf("PUT:money/send");
        server.tell(QStringLiteral("clock ") + difference);
        const QString payment = payCallID();
        PayManager::callExternalTransfer(transfer(), payment);
        ASSERT_TRUE(hasFate(payment, {"answered"})) << difference;
        EXPECT_TRUE(untilTrue([&] { return dialogText() == "Money transfered"; })) << dialogText().toStdString();
        // One request refused for its time and one repeated with the time put right. The fate is
        // just "answered", so only this count shows the repetition.
        EXPECT_EQ(server.callsOf("PUT:money/send"), before + 2);
        answer(1);
    }
}

TEST_F(PayManagerTest, eachPhoneHasWhatItsServersSay)
{
    signIn("41791110001");
    // This phone has an account on neither side, which leads to the registration below.
    EXPECT_FALSE(PayAPIManager::hasSwissAccount() || PayAPIManager::hasEuropeAccount());
    enterPayments();
    EXPECT_TRUE(PayManager::needRegistration());
    EXPECT_FALSE(PayManager::hasPaymentAccount());
}
