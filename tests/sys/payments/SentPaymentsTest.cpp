/*
 * Checks that a payment whose answer is lost is neither forgotten nor paid twice. The tests tell
 * the server to be late, hold or fail a call, send money by a gift, a transfer or a card, and
 * answer the dialogs that follow. What is lost is first told as pending, then looked for in the
 * bank's history, which may ask for the password; until it is settled, a payment like it is
 * refused. The helpers build on each other: enterAccount must come before whatever needs a wallet,
 * and a password dialog must be on its way before givePassword.
 */
#include "sys/payments/SentPayments.h"

#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/LostPayment.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayState.h"
#include "sys/payments/PayTest.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/payments/payCallID.h"
#include "sys/store/Store.h"
#include "type/TransferType.h"
#include "type/TypeCC.h"
#include "utils/Digest.h"

#include <QDir>
#include <QJsonArray>

namespace {
// In milliseconds, as the clock counts: 125 seconds, a little over two minutes.
constexpr int untilNobodyCanSendIt = 125'000;

class SentPaymentsTest : public PayTest {
protected:
    SentPaymentsTest()
    {
        // The counter is static, as the handler captures nothing, so each test has to start it at
        // zero.
        completed = 0;
        InvoiceManager::S_PAY_TASK_COMPLETED.add(+[] { ++completed; });
    }

    // Prepares a gift of 12.5 EUR up to the point where it can be sent. The wallet can be filled
    // in only after S_ACCOUNT_READY, as it is read from the account.
    std::shared_ptr<PayTaskVO> beginGift()
    {
        const auto task = make<PayTaskVO>(PayTaskVO::TASK_TYPE_PAY_GIFT_BY_UID);
        task->amount = 12.5;
        task->currency = "EUR";
        task->from_uid = Auth::uid();
        task->to_uid = "u2000";
        static bool isReady;
        // A static keeps its value from one call to the next; without this a second gift would not
        // wait.
        isReady = false;
        InvoiceManager::S_ACCOUNT_READY.add(+[] { isReady = true; });
        InvoiceManager::preProcessInvoce(task);
        EXPECT_TRUE(untilTrue([] { return isReady; }));
        task->from_wallet = wallet(0);
        return task;
    }
    // As the bank is told to take it.
    void pay(const QString& order)
    {
        const auto task = beginGift();
        // SentPayments is asked about the payment by this subject later on.
        task->subject = subject;
        server.tell(order);
        // The condition can not come true, so this merely lets a little time pass while events are
        // handled.
        untilTrue([] { return false; }, 0.2); // of its end the connection hears by then
        // True is expected even where the payment fails to leave: such a failure is told by the
        // dialog awaited next.
        ASSERT_TRUE(InvoiceManager::sendPaymentToPayServer(task, payCallID()));
        ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    }

    void givePassword()
    {
        ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
        for (const char* bank : {"europe", "swiss"}) // their news would lie above the rest
            server.tell(QStringLiteral("answer GET:%1/account/news []").arg(bank));
        answer(1, password);
    }

    // The dialog alone is not enough: the task behind the gift must have been completed as well,
    // and just once. Transfers and deposits from the payments screens are checked by isTold only.
    bool isFound() { return isTold() && completed == 1; }
    bool isTold()
    {
        // Title and text are joined without a space, "Money transfered" and "12.5 EUR".
        return untilTrue([this] { return dialogTitle() + dialogText() == "Money transfered12.5 EUR"; }, 30);
    }

    // As a customer of the payments screens.
    void enterAccount()
    {
        signIn();
        enterPayments();
        PayManager::callGetAccountInfo();
        ASSERT_TRUE(untilTrue([] { return PayManager::accountInfo() != nullptr; }));
    }
    void readHistory()
    {
        const QString history = payCallID();
        PayManager::callHistory(history, 1, 20, {});
        // Ends with the answer or with a dialog, so it serves before the password is given, when
        // the bank asks for it, and afterwards.
        ASSERT_TRUE(untilTrue([&] { return dialog() || fateOf(history).contains("answered"); }));
    }
    void enterAccountByPassword()
    {
        enterAccount();
        readHistory();
        givePassword();
        // The count of passwords tells that this one was taken; the tests that start here meet no
        // password dialog later.
        ASSERT_TRUE(untilTrue([] { return PayState::get().passwords == 1; }));
    }
    static QString wallet(int number) { return PayManager::accountInfo()->accounts.at(number)->text("ACCOUNT_NUMBER"); }
    // False means that the transfer was refused on the spot and nothing was sent.
    static bool send(double amount, const QString& callID = payCallID())
    {
        return PayManager::callExternalTransfer({{"from", wallet(0)}, {"to", "+41790002000"}, {"to_type", "phone"},
                                                    {"amount", QString::number(amount)}, {"currency", "EUR"}},
            callID);
    }
    static void sendMoney(const QString& callID) { send(12.5, callID); }
    static void payIn(const QString& callID)
    {
        PayManager::callPutMyCardDeposit(12.5, "EUR", TypeCC::MCARD, "k1", callID);
    }
    // Sends by the given function while the server is slow with that method, until the user is
    // told of a pending payment and has closed the dialog. The function must pay 12.5 EUR, the sum
    // isTold looks for.
    void loseOne(const QString& method, void (*send)(const QString& callID), int delay = 5)
    {
        server.tell("late " + QString::number(delay) + " PUT:" + method);
        untilTrue([] { return false; }, 0.2);
        send(payCallID());
        ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
        EXPECT_EQ(dialogTitle(), "Pending payment");
        answer(1);
    }

    const QString subject = "tips q35";
    static inline int completed = 0;
};
}

TEST_F(SentPaymentsTest, whatTheBankMakesSlowlyIsNotCalledUnmade)
{
    signIn();
    pay("late 5 PUT:europe/money/send");
    EXPECT_EQ(dialogTitle(), "Pending payment");
    answer(1);
    PayManager::callGetAccountInfo(); // others ask as well
    // The user may look at the other server's account meanwhile.
    PayAPIManager::selectSwissAPI();
    // One call and no more: while the outcome is open, the payment must not be sent a second time.
    ASSERT_TRUE(untilTrue([&] { return server.callsOf("PUT:europe/money/send") == 1; }));
    EXPECT_TRUE(SentPayments::isUnderWay(subject));
    // Silence is right here: the payment is neither made nor lost yet.
    EXPECT_EQ(dialog(), nullptr) << dialogText().toStdString();

    // Asking for it shows the pending dialog again. Its button leads to a word about the password,
    // then to the password dialog, and only then can the history be searched.
    SentPayments::tellUnderWay(subject);
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    answer(1);
    ASSERT_TRUE(untilTrue([&] { return dialogText().contains("password"); }));
    answer(1);
    givePassword();
    EXPECT_TRUE(isFound());
}

TEST_F(SentPaymentsTest, whatIsMadeAfterAllIsFoundInTheHistory)
{
    signIn();
    pay("late 6 PUT:europe/money/send");
    answer(1);
    // Once this time is over the payment counts as failed, and the subject is free again.
    Clock::advance(untilNobodyCanSendIt);
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    EXPECT_EQ(dialogTitle() + dialogText(), "Error12.5 EUR");
    answer(1);
    EXPECT_FALSE(SentPayments::isUnderWay(subject));

    // The server has taken the call all the same, so the history will hold a payment that was
    // called an error. The next reading of it has to put that right.
    ASSERT_TRUE(untilTrue([&] { return server.callsOf("PUT:europe/money/send") == 1; }));
    PayManager::setInsidePaymentsScreenNow(true);
    PayManager::callHistory(payCallID(), 1, 20, {});
    givePassword();
    EXPECT_TRUE(isFound());
}

// Its history was read before the bank made it.
TEST_F(SentPaymentsTest, whatAPaymentsScreenHasSentIsLookedForToo)
{
    enterAccount();
    loseOne("europe/money/send", &sendMoney);
    // No password was given in this session yet, so the search in the history has to ask for one.
    givePassword();
    EXPECT_TRUE(isTold());
}

TEST_F(SentPaymentsTest, whatAGatewaySaysIsNoAnswerOfTheBank)
{
    enterAccountByPassword();
    server.tell("gateway PUT:europe/money/send");
    sendMoney(payCallID());
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    // An error from in between says nothing about the money, so the user is told the same as when
    // no answer comes.
    EXPECT_EQ(dialogTitle(), "Pending payment");
    answer(1);
    EXPECT_TRUE(isTold());
}

TEST_F(SentPaymentsTest, whoGivesHisPasswordLaterHearsOfItThen)
{
    enterAccount();
    loseOne("europe/money/send", &sendMoney);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    // He refuses twice: first when the search begins, then after the alert that offers it again.
    // The payment must stay noted through both, as the history he opens himself finds it.
    answer(0);
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    answer(1);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    answer(0);
    readHistory();
    givePassword();
    EXPECT_TRUE(isTold());
}

// No wallet pays it. Another payment from the card could follow, and cost him twice.
TEST_F(SentPaymentsTest, whatComesFromACardIsLookedForToo)
{
    enterAccountByPassword();
    loseOne("europe/money/deposit", &payIn);
    EXPECT_TRUE(isTold());
}

// The bank tells no transaction of such a payment.
TEST_F(SentPaymentsTest, theNextTryIsNotTakenForTheLostOne)
{
    enterAccountByPassword();
    // With a delay of 600 the lost deposit is not made before the test ends, so whatever the
    // history shows is the second one.
    loseOne("europe/money/deposit", &payIn, 600);
    Clock::advance(untilNobodyCanSendIt);
    ASSERT_TRUE(untilTrue([this] { return dialogTitle() + dialogText() == "Error12.5 EUR"; }));
    answer(1);
    PayManager::callGetServerTime(); // the test's clock is ahead by now
    // The server's time is about 125 seconds behind by now. Half of that, -62500 ms, is far enough
    // from zero to tell that the new difference has arrived.
    ASSERT_TRUE(untilTrue([] { return PayManager::getTimeDeltaMS() < -untilNobodyCanSendIt / 2; }));

    payIn(payCallID());
    ASSERT_TRUE(untilTrue([this] { return dialogText().startsWith("12.50 EUR came"); }));
    answer(1);
    readHistory();
    // The history now holds a deposit of the same sum. It was answered in its own right, so no
    // dialog may present it as the first one.
    EXPECT_FALSE(untilTrue([this] { return dialog() != nullptr; }, 1)) << dialogText().toStdString();
}

// Whoever leaves a form and fills in the next one hears nothing of the first.
TEST_F(SentPaymentsTest, theSameDoesNotLeaveWhileTheFirstIsOnItsWay)
{
    enterAccountByPassword();
    struct Kind {
        const char* method;
        bool (*send)(double amount);
    };
    // Each kind gives the server's method and a way to send it with a chosen amount. A card has no
    // amount, so 12.5 stands for one in EUR and anything else for one in USD.
    for (const auto& [method, send] : {
             Kind {"money/send", [](double amount) { return SentPaymentsTest::send(amount); }},
             {"money/transfer",
                 [](double amount) {
                     return PayManager::callInternalTransfer(
                         {{"from", wallet(0)}, {"to", wallet(1)}, {"amount", amount}, {"currency", "EUR"}},
                         payCallID());
                 }},
             {"money/deposit",
                 [](double amount) {
                     return PayManager::callPutMyCardDeposit(amount, "EUR", TypeCC::MCARD, "k1", payCallID());
                 }},
             {"money/withdrawal",
                 [](double amount) {
                     return PayManager::callPutWithdrwal(
                         {{"from", wallet(0)}, {"type", "WIRE"}, {"amount", amount}, {"currency", "EUR"}}, payCallID());
                 }},
             {"account/cards",
                 [](double amount) {
                     return PayManager::callIssueNewCard(
                         wallet(0), "VIRTUAL", amount == 12.5 ? "EUR" : "USD", payCallID());
                 }},
         }) {
        const QString call = QStringLiteral("PUT:europe/") + method;
        // The answer is held back, so the first request stays open while the others are tried.
        server.tell("hold " + call);
        EXPECT_TRUE(send(12.5)) << method;
        // Nothing has reached the server yet, so the refusal can not depend on its having been
        // called.
        EXPECT_FALSE(send(12.5)) << method << " in the same tick";
        ASSERT_TRUE(untilTrue([&] { return server.callsOf(call) == 1; })) << method;
        EXPECT_FALSE(send(12.5)) << method;
        EXPECT_TRUE(send(3)) << method << ": this is another one";
        server.tell("release");
        // Tries until one is let through; the refused tries send nothing. That makes three calls
        // in all: the first 12.5, the 3 and this one.
        EXPECT_TRUE(untilTrue([&] { return send(12.5); })) << method << ": the first one is over";
        EXPECT_TRUE(untilTrue([&] { return server.callsOf(call) == 3; })) << method;
        seconds(1);
    }
}

TEST_F(SentPaymentsTest, theSameDoesNotLeaveWhileTheFirstWaitsForThePassword)
{
    enterAccount();
    // The bank turns the transfer down for want of a password, so it waits to be sent again.
    server.tell("fail PUT:europe/money/send 2010 Password");
    const QString first = payCallID();
    sendMoney(first);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    // With the session held, the password is given but not yet confirmed, and the transfer is
    // neither on its way nor given up.
    server.tell("hold POST:europe/session");
    answer(1, password);
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("POST:europe/session") == 1; }));
    EXPECT_FALSE(send(12.5));
    server.tell("release");
    // No "given up" in between: the request kept its place all the time, which is why its double
    // was refused.
    EXPECT_TRUE(untilTrue([&] { return fateOf(first) == QStringList({"sent again", "answered"}); }));
    EXPECT_TRUE(send(12.5));
}

TEST_F(SentPaymentsTest, theSameDoesNotLeaveInTheNextSessionEither)
{
    enterAccountByPassword();
    server.tell("late 600 PUT:europe/money/send");
    sendMoney(payCallID());
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    answer(1);
    signOut();
    enterAccount();
    // Signing out must not drop the note of an open payment. The amount of 3 passes, so it is the
    // likeness that is refused and not the sending.
    EXPECT_FALSE(send(12.5));
    EXPECT_TRUE(send(3));
}

TEST_F(SentPaymentsTest, aGiftLeavesFromTheBankWhoseWalletHeSees)
{
    signIn();
    PayAPIManager::selectSwissAPI();
    enterPayments();
    PayManager::callGetAccountInfo();
    givePassword();
    ASSERT_TRUE(untilTrue([] { return PayManager::accountInfo() != nullptr; }));
    loseOne("swiss/money/send", &sendMoney, 600);
    PayManager::setInsidePaymentsScreenNow(false);

    const auto gift = beginGift();
    // The lost transfer went to a phone number and the gift goes to a uid. Both may be the same
    // person, and amount and currency agree, so the gift is held back too.
    EXPECT_FALSE(InvoiceManager::sendPaymentToPayServer(gift, payCallID()));
    ASSERT_TRUE(waitFor(Screens::ScreenAlertDialog));
    EXPECT_EQ(dialogTitle(), "Pending payment");
    answer(1);
    gift->amount = 3;
    EXPECT_TRUE(InvoiceManager::sendPaymentToPayServer(gift, payCallID()));
    EXPECT_TRUE(untilTrue([] { return completed == 1; }));
    // The lost transfer went to swiss/money/send, so the single call here is the gift of 3.
    EXPECT_EQ(server.callsOf("PUT:europe/money/send"), 1);
}

TEST_F(SentPaymentsTest, whatNeverLeftMayBePaidAtOnce)
{
    signIn();
    pay("away 60");
    EXPECT_EQ(dialogTitle(), "Error ");
    // Unlike a late answer, this leaves no doubt about the money, so nothing may block the next
    // try.
    EXPECT_FALSE(SentPayments::isUnderWay(subject));
}

// After a sudden end nobody would know of it, and pay again.
TEST_F(SentPaymentsTest, whatCanNotBeNotedDoesNotLeave)
{
    signIn();
    const QString file = Store::storeDirectory() + '/' + Digest::md5("sentPayments") + ".dta";
    // The file has to go first, as mkpath can not make a directory where a file lies.
    QFile::remove(file);
    ASSERT_TRUE(QDir().mkpath(file)); // nothing can be written there
    // The order concerns the news only; the payment itself would meet no trouble at the server.
    pay("answer GET:europe/account/news []");
    EXPECT_EQ(dialogTitle() + dialogText(), "Error The file could not be saved. Please try again later.");
    EXPECT_FALSE(SentPayments::isUnderWay(subject));
}

TEST_F(SentPaymentsTest, oneMayBePaidUnderSeveralNames)
{
    const auto isLike = [](const char* first, const char* second) {
        const SentPayment::Trace trace {.to = first, .amount = 20, .currency = "EUR"};
        return trace.isLike({.to = second, .amount = 20, .currency = "EUR"});
    };
    // A uid, a phone number and a wallet can not be compared with each other, so they count as
    // possibly the same payee. Two of one sort must be equal, as the last two checks show.
    EXPECT_TRUE(isLike("u2000", "+41790002000")) << "in his chat, and from a form";
    EXPECT_TRUE(isLike("+41790002000", "2003004005000018"));
    EXPECT_FALSE(isLike("u2000", "u2001"));
    EXPECT_FALSE(isLike("+41790002000", "+41790002001"));
}

TEST_F(SentPaymentsTest, nothingElseIsTakenForALostPayment)
{
    const LostPayment::Trace phone {.type = TransferType::OUTGOING_TRANSFER,
        .from = "2003004005000018",
        .to = "+41790002000",
        .amount = 20,
        .currency = "EUR",
        .time = 1'000'000};
    LostPayment::Trace uid = phone;
    uid.to = "u2000";
    LostPayment::Trace old = phone; // as an earlier version has stored it
    old.type.clear();
    struct Case {
        const char *type, *to;
        bool isPhone, isUid, isOld;
    };
    // The history may give a wallet as a number. This one is below 2^53, so a double holds it
    // exactly.
    constexpr double walletAsNumber = 2'003'004'005'000'018;
    // Each case tells which of the three traces may find the entry. The second goes to another
    // phone: the trace with a phone must pass it by, the one with a uid can not know. The third is
    // a withdrawal, which only the trace without a type accepts.
    for (const auto& [type, to, isPhone, isUid, isOld] : {
             Case {TransferType::OUTGOING_TRANSFER, "+41790002000", true, true, true},
             {TransferType::OUTGOING_TRANSFER, "+41790002001", false, true, false},
             {TransferType::WITHDRAWAL, "+41790002000", false, false, true},
         })
        for (const QJsonValue& from : {QJsonValue(phone.from), QJsonValue(walletAsNumber)}) {
            // Written the bank's way: the amount is a text with a minus, "-20.00", where the trace
            // has 20, and the time is slightly later than the trace's.
            const QJsonArray history {QJsonObject {{"UID", "T1"}, {"TYPE", type}, {"STATUS", "COMPLETED"},
                {"FROM", from}, {"TO", to}, {"AMOUNT", "-20.00"}, {"CURRENCY", "EUR"}, {"CREATED_TS", 1'000'010}}};
            for (const auto& [trace, isIt] : {std::pair {phone, isPhone}, {uid, isUid}, {old, isOld}})
                EXPECT_EQ(LostPayment::findIn(history, trace), isIt ? "T1" : "") << type << to;
        }
}
