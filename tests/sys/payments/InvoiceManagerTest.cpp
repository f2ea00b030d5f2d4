/*
 * Pays invoices, gifts and puzzles at the bank's test server and checks that money goes out once,
 * whatever happens on the way. The usual path is signIn(), then begin(), which prepares a task and
 * gives it a wallet, then sendPaymentToPayServer() under a call id, then answers to the dialogs.
 * What became of a call is read from fateOf(), and paid() shows how often the server was asked for
 * money. Holding, refusing or cutting an answer has to be told to the server before the payment is
 * sent.
 */
#include "sys/payments/InvoiceManager.h"

#include "langs/LangManager.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayPassPrompt.h"
#include "sys/payments/PayTest.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/payments/payCallID.h"
#include "vo/ChatMessageVO.h"

namespace {
class InvoiceManagerTest : public PayTest {
protected:
    static std::shared_ptr<PayTaskVO> invoice(const char* type = PayTaskVO::TASK_TYPE_PAY_INVOICE_BY_UID)
    {
        auto task = make<PayTaskVO>(type);
        task->amount = 12.5;
        task->currency = "EUR";
        // Taken from the session, so a test has to sign in before it makes an invoice.
        task->from_uid = Auth::uid();
        task->to_uid = "u2000";
        // The markup in the name checks that it is shown as text and can not pass for an amount of
        // the app's own.
        task->destinationUserName = "Ann <b>1 EUR</b>";
        return task;
    }

    void begin(const std::shared_ptr<PayTaskVO>& task)
    {
        const auto ready = make<PayRecord>();
        // The listener is a plain function and can not capture, so its flag is static. Without the
        // reset, a second begin() would find it set by the first and not wait.
        static bool isReady;
        isReady = false;
        // Added before the task is begun, so the signal can not be missed.
        InvoiceManager::S_ACCOUNT_READY.add(+[] { isReady = true; });
        InvoiceManager::preProcessInvoce(task);
        ASSERT_TRUE(untilTrue([] { return isReady; }));
        // The account is known only after the signal, so the wallet is filled in last.
        task->from_wallet = PayManager::accountInfo()->accounts.at(0)->text("ACCOUNT_NUMBER");
    }

    std::shared_ptr<PayTaskVO> beginMessage(int id)
    {
        const auto task = invoice();
        // The message id is what hasTransactionWithChatMessageID() looks for; a task from
        // invoice() alone has no message.
        task->messageVO = make<ChatMessageVO>(QJsonObject {{"id", id}, {"chat_uid", "c1"}});
        begin(task);
        return task;
    }

    // Its answer is lost, and he is told.
    void payInVain(const std::shared_ptr<PayTaskVO>& task)
    {
        // The request still arrives and the money may go out; the phone just does not learn of it.
        // That is why later tests look for the payment in the history instead of sending it again.
        server.tell("cut PUT:money/send");
        InvoiceManager::sendPaymentToPayServer(task, payCallID());
        ASSERT_TRUE(untilTrue([&] { return dialogText() == "Server cannot respond"; }));
        answer(1);
    }

    // Counts requests, not successes: refused ones and those whose answer was cut are included.
    int paid() { return server.callsOf("PUT:money/send"); }
};
}

TEST_F(InvoiceManagerTest, anInvoiceIsPaidOnceAfterThePassword)
{
    signIn();
    const auto task = invoice();
    begin(task);
    InvoiceManager::setFromAccount(task->from_wallet);
    InvoiceManager::getCommission();
    ASSERT_TRUE(untilTrue([] { return InvoiceManager::commissionLoaded(); }));
    EXPECT_TRUE(InvoiceManager::getCommisiionObject().contains("Ann &lt;b&gt;1 EUR&lt;/b&gt;"));

    // The refusal with 2010 opens the password dialog. Once the password is given, the payment
    // goes out again by itself under the same task.
    server.tell("fail PUT:money/send 2010 Password");
    const QString callID = payCallID("_inv");
    EXPECT_TRUE(InvoiceManager::sendPaymentToPayServer(task, callID));
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    EXPECT_TRUE(InvoiceManager::isProcessingInvoice());
    answer(1, password);
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    EXPECT_EQ(dialogText(), "Invoice has been paid");
    answer(1);
    EXPECT_FALSE(InvoiceManager::isProcessingInvoice());
    EXPECT_EQ(paid(), 2); // the refused one, too
}

TEST_F(InvoiceManagerTest, whatWasGivenUpIsNotPaidByTheNextPassword)
{
    signIn();
    for (const char* type : {PayTaskVO::TASK_TYPE_PAY_INVOICE_BY_UID, PayTaskVO::TASK_TYPE_PAY_GIFT_BY_UID}) {
        const auto task = invoice(type);
        begin(task);
        // The server's count runs on through both rounds of the loop, so it is compared with its
        // value at the start of the round.
        const int before = paid();
        server.tell("fail PUT:money/send 2010 Password");
        const QString callID = payCallID();
        InvoiceManager::sendPaymentToPayServer(task, callID);
        ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
        answer(0);
        EXPECT_EQ(fateOf(callID), QStringList("given up"));
        // The popup of a gift stays open, and decides itself.
        EXPECT_EQ(InvoiceManager::isProcessingInvoice(), type == PayTaskVO::TASK_TYPE_PAY_GIFT_BY_UID);

        // Now the commission asks for the password. Entering it must repeat only the commission
        // and not the payment given up above, so paid() stays at one more than before.
        server.tell("fail GET:money/send/commission 2010 Password");
        begin(task);
        InvoiceManager::getCommission();
        ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
        answer(1, password);
        ASSERT_TRUE(untilTrue([] { return InvoiceManager::commissionLoaded(); }));
        EXPECT_EQ(paid(), before + 1);
        // A gift would still count as being processed here, so the task is ended by hand.
        InvoiceManager::stopProcessInvoice();
    }
}

TEST_F(InvoiceManagerTest, aRefusalAfterTheEndOfItsTaskAsksForNothing)
{
    signIn();
    const auto task = invoice();
    begin(task);
    server.tell("hold PUT:money/send");
    // Together with the hold this makes a late refusal: the server has the request, but its demand
    // for the password comes after the release, when another task has begun.
    server.tell("fail PUT:money/send 2010 Password");
    const QString callID = payCallID();
    InvoiceManager::sendPaymentToPayServer(task, callID);
    ASSERT_TRUE(untilTrue([&] { return paid() == 1; }));
    InvoiceManager::stopProcessInvoice();
    begin(invoice());
    server.tell("release PUT:money/send");
    ASSERT_TRUE(untilTrue([&] { return !fateOf(callID).isEmpty(); }));
    EXPECT_EQ(fateOf(callID), QStringList("given up"));
    // The refusal belongs to the ended task, so it must not open a password prompt over the new
    // one.
    EXPECT_FALSE(PayPassPrompt::isOpen());
    EXPECT_EQ(dialogText(), "You cancelled payment");
}

TEST_F(InvoiceManagerTest, anInvoiceWhosePaymentIsOnItsWayIsNotBegunAgain)
{
    signIn();
    const auto task = beginMessage(5);
    server.tell("hold PUT:money/send");
    const QString callID = payCallID();
    InvoiceManager::sendPaymentToPayServer(task, callID);
    ASSERT_TRUE(untilTrue([&] { return paid() == 1; }));
    // Ending the task does not call back the request, which the server still holds.
    InvoiceManager::stopProcessInvoice();

    const auto again = invoice();
    // It is a new task for the same message. The message is how the payment on its way is
    // recognised, so this one must not begin.
    again->messageVO = task->messageVO;
    InvoiceManager::preProcessInvoce(again);
    EXPECT_FALSE(InvoiceManager::isPreProcessing() || InvoiceManager::isProcessingInvoice());
    server.tell("release");
    EXPECT_TRUE(untilTrue([&] { return fateOf(callID) == QStringList("answered"); }));
    EXPECT_FALSE(InvoiceManager::hasTransactionWithChatMessageID(5));
    EXPECT_EQ(dialogText(), "Invoice has been paid") << "its panel is not there any more";
}

TEST_F(InvoiceManagerTest, whatWaitsForThePasswordIsBeingPaid)
{
    signIn();
    const auto task = beginMessage(5);
    server.tell("fail PUT:money/send 2010 Password");
    InvoiceManager::sendPaymentToPayServer(task, payCallID());
    // Asked before any event can run, so the mark has to be set by the sending itself and not by
    // the server's answer.
    EXPECT_TRUE(InvoiceManager::hasTransactionWithChatMessageID(5)) << "in the same tick";
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    EXPECT_TRUE(InvoiceManager::hasTransactionWithChatMessageID(5));
    answer(0);
    EXPECT_FALSE(InvoiceManager::hasTransactionWithChatMessageID(5)) << "it was given up";
}

// A questionnaire may have come between, and other chats: this one would be offered again.
TEST_F(InvoiceManagerTest, whatCanNotBeMarkedAsPaidIsNotPaid)
{
    signIn();
    const auto task = beginMessage(5);
    // Ended first, so that the refusal below comes from the disposed message and not from a task
    // still running.
    InvoiceManager::stopProcessInvoice();
    task->messageVO->dispose();
    InvoiceManager::preProcessInvoce(task);
    EXPECT_FALSE(InvoiceManager::isPreProcessing() || InvoiceManager::isProcessingInvoice());
}

TEST_F(InvoiceManagerTest, nobodyIsPaidNothing)
{
    signIn();
    const auto task = invoice(PayTaskVO::TASK_TYPE_PAY_GIFT_BY_UID);
    // Without a uid and a phone number there is nobody to pay, so sending returns false. A phone
    // number alone is enough, and the request then says "phone" as its kind of receiver.
    task->to_uid.clear();
    begin(task);
    EXPECT_FALSE(InvoiceManager::sendPaymentToPayServer(task, payCallID()));
    task->to_phone = "+41791112233";
    EXPECT_TRUE(InvoiceManager::sendPaymentToPayServer(task, payCallID()));
    EXPECT_EQ(task->generateRequestObject()["to_type"], "phone");
}

TEST_F(InvoiceManagerTest, whoLooksIntoThePaymentsMeanwhileSeesNoErrors)
{
    signIn();
    const auto task = invoice();
    begin(task);
    // The server now answers with something unreadable. The user gets a dialog, but its raw text
    // must not show in it.
    server.tell("nonsense on");
    InvoiceManager::sendPaymentToPayServer(task, payCallID());
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    EXPECT_FALSE(dialogText().contains("html")) << dialogText().toStdString();
    answer(1);
    PayManager::setInsidePaymentsScreenNow(true);
    const int asked = server.callsOf("GET:account");
    // Waits for at least two more account requests, so that one unreadable answer has surely had
    // time to bring up a dialog.
    EXPECT_TRUE(untilTrue([&] { return server.callsOf("GET:account") > asked + 1; }));
    EXPECT_EQ(dialog(), nullptr) << dialogText().toStdString();
}

TEST_F(InvoiceManagerTest, whatGotNoAnswerIsLookedForAndNotPaidTwice)
{
    signIn();
    static int completed;
    completed = 0;
    // Counts instead of setting a flag, so that a task completed twice would show.
    InvoiceManager::S_PAY_TASK_COMPLETED.add(+[] { ++completed; });
    const auto task = invoice();
    begin(task);
    payInVain(task);

    // The history tells, but it wants the password.
    const QString pending = "12.5 EUR\nPlease enter Payments password to continue.";
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    EXPECT_EQ(dialogText(), pending);
    answer(1);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    // Giving up the password does not settle the question. The next attempt to pay returns false
    // and asks for the password again, because the lost payment has to be looked for first.
    answer(0);
    EXPECT_FALSE(InvoiceManager::sendPaymentToPayServer(task, payCallID()));
    EXPECT_EQ(dialogText(), pending);
    answer(1);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    answer(1, password);
    EXPECT_TRUE(untilTrue([] { return completed == 1; }));
    // The payment was found in the history, so the one request from payInVain() stays the only
    // one.
    EXPECT_EQ(paid(), 1);
    EXPECT_FALSE(InvoiceManager::isProcessingInvoice());
}

TEST_F(InvoiceManagerTest, whatGotNoAnswerIsFoundBelowManyLaterPayments)
{
    signIn();
    const auto task = invoice();
    begin(task);
    payInVain(task);
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    answer(1);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    answer(0);
    QJsonObject later = task->generateRequestObject();
    // A different amount keeps these payments from being taken for the lost one of 12.5 EUR.
    later["amount"] = 0.1;
    for (int count = 1; count <= 25; ++count) {
        const QString callID = payCallID();
        // Sent through PayManager directly, past the invoice task, so that 25 newer entries lie
        // above the lost one and the search has to go further down.
        PayManager::callInvoiceTransfer(later, callID);
        ASSERT_TRUE(untilTrue([&] { return fateOf(callID) == QStringList("answered"); }));
    }

    // Returns false and sends nothing; the tap starts the search again.
    EXPECT_FALSE(InvoiceManager::sendPaymentToPayServer(task, payCallID()));
    answer(1);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    answer(1, password);
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    EXPECT_EQ(dialogText(), "12.5 EUR") << "he would pay again";
}

TEST_F(InvoiceManagerTest, aLaterPaymentIsNotTakenForALostOne)
{
    server.tell("expect The time of your phone is wrong");
    signIn();
    const auto lost = invoice();
    begin(lost);
    // Refused and then cut: here the money was not taken, but the phone can not tell this from a
    // payment whose answer was lost.
    server.tell("fail PUT:money/send 3000 Busy");
    payInVain(lost);
    const auto pay = [&](double amount) {
        QJsonObject request = lost->generateRequestObject();
        request["amount"] = amount;
        request["description"] = "Another";
        const QString callID = payCallID();
        PayManager::callInvoiceTransfer(request, callID);
        EXPECT_TRUE(untilTrue([&] { return fateOf(callID) == QStringList("answered"); }));
    };
    // The same amount to the same person, but with another description. It must not be taken for
    // the lost payment.
    pay(lost->amount);
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    answer(1);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    answer(0);

    // In milliseconds: 25 * 3600 * 1000 = 90,000,000, which fits an int.
    constexpr int aDayAndAnHour = 25 * 3600 * 1000;
    Clock::advance(aDayAndAnHour);
    pay(1);
    Clock::advance(125'000); // nobody can send it any more
    EXPECT_FALSE(InvoiceManager::sendPaymentToPayServer(lost, payCallID()));
    answer(1);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    answer(1, password);
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    // The title makes the difference: a payment that was found is told without an error, this one
    // was not found.
    EXPECT_EQ(dialogTitle() + dialogText(), "Error12.5 EUR") << "the user has cancelled nothing";
}

TEST_F(InvoiceManagerTest, whatIsOnItsWayIsNotPaidAgainAfterALogout)
{
    signIn();
    const auto task = beginMessage(5);
    server.tell("hold PUT:money/send");
    InvoiceManager::sendPaymentToPayServer(task, payCallID());
    ASSERT_TRUE(untilTrue([&] { return paid() == 1; }));
    // The user leaves while the server still holds the payment, and the answer is released with
    // nobody signed in.
    signOut();
    server.tell("release");

    // Somebody else hears nothing of it.
    signIn("41790000201");
    EXPECT_FALSE(InvoiceManager::hasTransactionWithChatMessageID(5));
    signOut();

    sendCode("41791234567");
    // The mark has outlived the logout and belongs to this user; the one who signed in between did
    // not see it.
    EXPECT_TRUE(InvoiceManager::hasTransactionWithChatMessageID(5));
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    answer(1);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    // Still marked while the password is asked for, since the history has not been read yet.
    EXPECT_TRUE(InvoiceManager::hasTransactionWithChatMessageID(5));
    answer(1, password);
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    EXPECT_EQ(dialogText(), "12.5 EUR") << "money was transfered";
    answer(1);
    signOut();

    // It is told once.
    signIn();
    EXPECT_FALSE(InvoiceManager::hasTransactionWithChatMessageID(5));
}

TEST_F(InvoiceManagerTest, whatGotNoAnswerIsFoundThoughTheClockHasJumped)
{
    server.tell("expect The time of your phone is wrong");
    signIn();
    const auto task = invoice();
    begin(task);
    // 1,000,000 milliseconds are nearly 17 minutes, so the phone's time is far from the server's
    // when the payments are compared.
    Clock::advance(1'000'000);
    InvoiceManager::sendPaymentToPayServer(task, payCallID());
    ASSERT_TRUE(untilTrue([&] { return dialogText() == "Invoice has been paid"; })) << dialogText().toStdString();
    answer(1);

    const auto lost = invoice();
    // Another amount than the 12.5 EUR already paid, so the dialog shows which of the two payments
    // was found.
    lost->amount = 3;
    begin(lost);
    payInVain(lost);
    ASSERT_TRUE(untilTrue([&] { return dialogText().startsWith("3 EUR"); }));
    answer(1);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    answer(1, password);
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    EXPECT_EQ(dialogText(), "3 EUR") << "he would pay again";
}

TEST_F(InvoiceManagerTest, whoLeavesThePaymentsHearsWhatBecameOfHisInvoice)
{
    signIn();
    const auto task = beginMessage(5);
    server.tell("hold PUT:money/send");
    InvoiceManager::sendPaymentToPayServer(task, payCallID());
    ASSERT_TRUE(untilTrue([&] { return paid() == 1; }));
    PayManager::callLogout();
    // Everything about the payments is reset here, yet the payment on its way must stay marked.
    PayManager::reset();
    EXPECT_TRUE(InvoiceManager::hasTransactionWithChatMessageID(5)) << "it could be paid again";
    const int logins = server.callsOf("europe/login");

    // Nor does he leave the app before.
    static bool leaves;
    leaves = false;
    // The callback has to wait for the held answer: after a second it has not run, and it runs
    // after the release.
    InvoiceManager::whenSettled([] { leaves = true; });
    seconds(1);
    EXPECT_FALSE(leaves);
    server.tell("release");
    EXPECT_TRUE(untilTrue([] { return leaves; }));
    EXPECT_TRUE(untilTrue([&] { return dialogText() == "Invoice has been paid"; }));
    EXPECT_FALSE(InvoiceManager::hasTransactionWithChatMessageID(5));
    // Gives the app time for a login that must not come, first in its own time and then half a
    // second of waiting on a condition that is never true.
    seconds(3);
    untilTrue([] { return false; }, 0.5);
    EXPECT_EQ(server.callsOf("europe/login"), logins) << "he is logged in again";
}

TEST_F(InvoiceManagerTest, aPaymentWithoutAnAnswerEndsItsTask)
{
    signIn();
    const auto task = invoice();
    begin(task);
    server.tell("cut PUT:money/send");
    InvoiceManager::processInvoice(task);
    InvoiceManager::sendPaymentToPayServer(task, payCallID());
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    answer(1);
    EXPECT_FALSE(InvoiceManager::isProcessingInvoice()) << "another tap would pay twice";
    EXPECT_EQ(paid(), 1);
}

TEST_F(InvoiceManagerTest, anInvoiceGoesOnWhenTheServerAnswersAgain)
{
    signIn();
    const auto task = invoice();
    begin(task);
    InvoiceManager::stopProcessInvoice();
    // Without the known time, begin() has to ask the server for it again.
    PayManager::forgetServerTime(); // as the payments screen does at its end
    server.tell("cut GET:time.php");
    const int asked = server.callsOf("GET:time.php");
    begin(task);
    // Two requests: the one that was cut and the one that followed it. The invoice went on without
    // the user doing anything.
    EXPECT_EQ(server.callsOf("GET:time.php"), asked + 2);
}

TEST_F(InvoiceManagerTest, whoHasNoAccountIsToldSo)
{
    signIn("41791234501");
    static int errors;
    errors = 0;
    InvoiceManager::S_ERROR_PROCESS_INVOICE.add(+[] { ++errors; });
    InvoiceManager::preProcessInvoce(invoice());
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    EXPECT_EQ(dialogText(), "Only identified person can use this feature");
    // Whoever shows the invoice hears of the failure through this signal, beside the dialog for
    // the user.
    EXPECT_GT(errors, 0);
    EXPECT_FALSE(InvoiceManager::isPreProcessing());

    // He goes and opens one.
    LangManager::init();
    answer(1);
    Application::onActivate().call();
    // Stands for an account that exists by now: the login gives a session, so the same person can
    // begin an invoice.
    server.tell(R"(answer POST:europe/login {"session_id":"new"})");
    static bool isBegun;
    isBegun = false;
    InvoiceManager::S_START_PROCESS_INVOICE.add(+[] { isBegun = true; });
    InvoiceManager::preProcessInvoce(invoice());
    EXPECT_TRUE(untilTrue([] { return isBegun; }));
}

TEST_F(InvoiceManagerTest, whatTheBankSaysWhileThePasswordIsCheckedStaysInSight)
{
    signIn();
    const auto task = invoice();
    begin(task);
    server.tell("fail PUT:money/send 2010 Password");
    InvoiceManager::sendPaymentToPayServer(task, payCallID());
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    // This hits the check of the password itself, not the payment.
    server.tell("fail POST:europe/session 2020 Closed");
    answer(1, password);
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    // The reason must still be readable, so the task is not ended yet, although the password
    // prompt is gone.
    EXPECT_EQ(dialogText(), "Account is not approved yet");
    EXPECT_TRUE(InvoiceManager::isProcessingInvoice()) << "its end closes the open dialog";
    EXPECT_FALSE(PayPassPrompt::isOpen());
}

TEST_F(InvoiceManagerTest, whoDoesNotChangeHisPasswordPaysNothing)
{
    signIn("41791234506");
    InvoiceManager::preProcessInvoce(invoice());
    ASSERT_TRUE(waitFor(Screens::ScreenChangePayPassDialog));
    // Declining the change of the password ends the task as well.
    answer(0);
    EXPECT_FALSE(InvoiceManager::isProcessingInvoice());
}

TEST_F(InvoiceManagerTest, aGivenUpChangeOfThePasswordIsNotAskedForByALaterOne)
{
    signIn("41791234506");
    InvoiceManager::preProcessInvoce(invoice());
    ASSERT_TRUE(waitFor(Screens::ScreenChangePayPassDialog));
    server.tell("fail POST:europe/account/password 2000 Session");
    // The change fails for want of a session, and the login that should bring a new one fails too.
    // The change is thereby given up.
    server.tell("fail europe/login 5000 Closed");
    const int logins = server.callsOf("europe/login");
    answer(1, password, "river45");
    ASSERT_TRUE(untilTrue([&] { return server.callsOf("europe/login") > logins; }));
    seconds(1);
    // Several dialogs may follow one another, so they are answered until none is left.
    while (dialog())
        answer(1);

    PayManager::setInsidePaymentsScreenNow(true);
    static bool isRefused;
    isRefused = false;
    // Once set, the flag stays set, even if a good report follows.
    PayManager::S_PASS_CHANGE_RESPOND.add(+[](const PayRespond& respond) { isRefused |= respond.error; });
    server.tell("fail POST:europe/account/password 3202 Wrong");
    PayManager::callChangePassword("wrong99", "river46", payCallID());
    ASSERT_TRUE(untilTrue([] { return isRefused; }));
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog)) << "it is told why";
    answer(1);
    seconds(1);
    // One dialog tells about the wrong password, and nothing of the earlier change may come up
    // after it.
    EXPECT_EQ(dialog(), nullptr) << dialogText().toStdString();
}

TEST_F(InvoiceManagerTest, theQuestionnaireIsNoCancelledPayment)
{
    signIn("41791234505");
    const auto task = invoice();
    begin(task);
    const QString callID = payCallID();
    InvoiceManager::sendPaymentToPayServer(task, callID);
    // Waits for any outcome and compares it afterwards, so a wrong one is shown at once instead of
    // running into the time limit.
    ASSERT_TRUE(untilTrue([&] { return !fateOf(callID).isEmpty(); }));
    // The questionnaire comes in place of the payment, so the call counts as given up, but no
    // dialog speaks of a cancelled payment.
    EXPECT_EQ(fateOf(callID), QStringList("given up"));
    EXPECT_FALSE(InvoiceManager::isProcessingInvoice());
    EXPECT_EQ(dialog(), nullptr);
}

TEST_F(InvoiceManagerTest, whyAnInvoiceCanNotBePaidIsToldAfterTheOpenDialog)
{
    signIn();
    const auto task = invoice();
    begin(task);
    // This dialog is open when the commission is refused. The task ends at once, while the reason
    // waits and is shown after the dialog is closed.
    DialogManager::alert({.text = "Terms"});
    server.tell("fail GET:money/send/commission 3002 Too much");
    InvoiceManager::getCommission();
    ASSERT_TRUE(untilTrue([] { return !InvoiceManager::isProcessingInvoice(); }));
    DialogManager::closeDialog();
    EXPECT_TRUE(untilTrue([&] { return dialogText() == "Too much"; }));
}

TEST_F(InvoiceManagerTest, aPuzzleIsNotOfferedAgainWhoeverShowsIt)
{
    signIn();
    const auto task = invoice(PayTaskVO::TASK_TYPE_PAY_PUZZLE_BY_UID);
    begin(task);
    const QString callID = payCallID();
    InvoiceManager::sendPaymentToPayServer(task, callID);
    ASSERT_TRUE(untilTrue([&] { return fateOf(callID) == QStringList("answered"); }));
    // The answer alone ends the task; no dialog has to be closed and no screen has to take part.
    EXPECT_FALSE(InvoiceManager::isProcessingInvoice());
}
