/*
 * Starts this test binary again as a child process that plays the app, kills it somewhere in the
 * middle of a named piece of work, and then asks the server what really happened. The parent
 * passes folders, work, round and target in environment variables; the child answers with lines on
 * its output, which are gathered in m_said and later compared with the server's messages, payments
 * and operations. Parent and child agree on two lines, "at work" and "quiet", that tell when the
 * countdown to the kill may begin. The phone's folder outlives each child within a test, so a
 * later run meets whatever an earlier one left undone.
 */
#include "MobileGui.h"
#include "data/GiftData.h"
#include "data/MediaFileData.h"
#include "data/paidBan/serverTask/PaidBanProtectionRequestData.h"
#include "data/paidBan/serverTask/PaidBanRequestData.h"
#include "gui/puzzle/Puzzle.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/Reachability.h"
#include "platform/Settings.h"
#include "platform/SqlDatabase.h"
#include "support/AppTest.h"
#include "sys/Gifts.h"
#include "sys/auth/Auth.h"
#include "sys/callManager/CallManager.h"
#include "sys/chatManager/Attachments.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/OutgoingMessages.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/imageManager/ImageUploader.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/payments/payCallID.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/sqlite/SQLite.h"
#include "sys/store/Store.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "sys/video/VideoUploader.h"
#include "sys/ws/WS.h"
#include "type/GiftType.h"
#include "type/Screens.h"
#include "utils/Json.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/users/adds/UserBanRavloVO.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QProcess>
#include <QTemporaryDir>

#include <cstdio>

namespace {
constexpr const char* partner = "u2000";
constexpr const char* silent = "u2003"; // rings on
constexpr const char* atWork = "at work";
constexpr const char* quiet = "quiet";
constexpr const char* noOneClick = "no one-click payments";
constexpr const char* again = "invoice again"; // before anything has come to rest
constexpr const char* rewardAgain = "reward again"; // likewise
constexpr const char* rewarded = "Who feeds my cat?";

// What belongs to a round is known by its size.
double amountOf(int round) { return (round + 1) / 100.0; }
// Sizes and lengths differ by one from round to round so that a message at the server can be
// traced back: round 2 sends a picture 302 wide, a film of 200002 bytes or a recording of 1002
// seconds.
int widthOf(int round) { return 300 + round; }
constexpr int pictureHeight = 400;
constexpr int textsOfRound = 3;
QString textOf(int round, int i) { return QStringLiteral("text %1.%2").arg(round).arg(i); }
int filmSizeOf(int round) { return 200'000 + round; }
int secondsOf(int round) { return 1000 + round; } // of a recording

void say(const QString& line)
{
    // The line has to be flushed at once. Output into a pipe is buffered, and a killed process
    // takes its buffer with it: the parent would wait for a line that was said long ago.
    std::printf("%s\n", line.toUtf8().constData());
    std::fflush(stdout);
}
}

// A second process is the app until it is killed in the middle of something. The next one goes on with its phone, and
// has to be quiet again before it begins anew. KILLED_APP_ROUNDS says how often.
class KilledAppTest : public AppTest {
protected:
    // --- The app ---

    // Whatever the user is asked or told after such an end.
    void answerDialogs()
    {
        // One dialog is dealt with per call, the password first, so callers that expect several
        // call this again. Without a known dialog it returns at once and costs no second.
        if (sees("Please enter Payments password") || sees("Forgot password")) {
            seconds(1);
            type("bank123");
            tap("OK");
        } else if (sees("Ok")) {
            // The parent reads these lines too: isTold() looks in them for the amount and the
            // wording of a payment notice, so the texts must be said before the tap closes the
            // dialog.
            say("told " + texts().join(" | "));
            tap("Ok");
        } else {
            return;
        }
        seconds(1);
    }

    // Turns the store's callback into a plain answer by letting the app run until it comes. A
    // record that exists but is an empty object counts as nothing stored.
    bool isStored(const char* key)
    {
        bool answered = false;
        bool hasAny = false;
        Store::load(key, [&](const QJsonValue& records) {
            hasAny = !records.toObject().isEmpty();
            answered = true;
        });
        untilTrue([&] { return answered; });
        return hasAny;
    }

    // Reads the app's message database through a connection of its own. Rows with a negative
    // msg_id are the ones taken as not yet sent.
    bool hasUnsentMessages()
    {
        SqlDatabase file(Store::storeDirectory() + "/bqt.db");
        file.open({});
        // -1 means that the query has not answered yet. An empty result is turned into 0, or the
        // wait below would go on until its time is up.
        int unsent = -1;
        file.run({"SELECT COUNT(*) AS number FROM messages WHERE msg_id < 0"}, [&](const SqlDatabase::Result& result) {
            unsent = result.rows.empty() ? 0 : result.rows[0]["number"].toInt();
        });
        untilTrue([&] { return unsent >= 0; });
        return unsent > 0;
    }

    // What is still to be done; empty in the end.
    QString open()
    {
        // Gives the name of the first thing found rather than a plain yes, so that a failing
        // settle() shows what was left. A new kind of work that is kept over a restart needs its
        // key here, or the tests would look at the server too early.
        for (const char* key : {"sentPayments", "waitingChanges", "paidBanPayments", "unsentPictures", "unsentVoices",
                 "unsentVideos", "acceptedAnswers"})
            if (isStored(key))
                return key;
        return hasUnsentMessages() ? "messages" : "";
    }

    // Lets the app finish what the previous run left, answering its dialogs meanwhile. Nothing can
    // be finished without a connection, so that is awaited first; then there are at most 60
    // passes, each waiting for a dialog before it looks again.
    void settle()
    {
        ASSERT_TRUE(untilTrue([] { return WS::connected(); }, 30));
        for (int patience = 60; !open().isEmpty() && patience > 0; --patience) {
            until("Ok", 1);
            answerDialogs();
            // Counting down from 60, this is the sixth pass: what can be finished in the ordinary
            // way has had five passes before the clock jumps.
            if (patience == 55) // a payment that never left is only given up when nobody can send it any more
                Clock::advance(130'000);
        }
        seconds(1); // what ended while we looked is only being told
        answerDialogs();
        EXPECT_EQ(open(), "");
    }

    // Opens the chat the way a user comes to it and returns it as the current one. The send
    // methods below rely on ChatManager::getCurrentChat(), so this has to come before any work.
    ChatManager::Chat openPartner()
    {
        const auto chat = make<ChatScreenData>();
        chat->type = ChatScreenType::User;
        chat->usersUIDs = QStringList(partner);
        MobileGui::showChatScreen(chat);
        EXPECT_TRUE(untilTrue([] { return ChatManager::getCurrentChat() != nullptr; }));
        seconds(0.5);
        return ChatManager::getCurrentChat();
    }

    // Sends the round's texts one shortly after another and reports each as kept once it can be
    // read back from the database. A text that was reported may not be lost by a kill; one that
    // was not may be.
    void sendTexts(int round)
    {
        for (int i = 0; i < textsOfRound; ++i) {
            const QString text = textOf(round, i);
            const QString chat = ChatManager::getCurrentChat()->uid();
            // Two runs with a played clock could name two messages by one moment.
            ChatManager::sendMessage(text, {.mid = QDateTime::currentMSecsSinceEpoch()});
            // Statements run in their order: what this one finds is written.
            const auto onKept = [=] {
                say("kept " + text);
                // The countdown to the kill starts with the first text on disk, so the later ones
                // fall into the time in which the app may die.
                if (i == 0)
                    say(atWork);
            };
            // The callback copies what it needs, since it may run after this turn of the loop has
            // ended.
            OutgoingMessages::whenReady(chat, [=] { SQLite::call_getMessages(onKept, chat, -1, 1); });
            // A condition that stays false makes this a plain wait in which the app goes on
            // working.
            untilTrue([] { return false; }, 0.05);
        }
    }

    void sendOffline(int round)
    {
        // The texts are written while there is no network, and sending can begin only when it
        // returns. A kill may therefore fall before, during or after the sending of what was
        // collected.
        Reachability::setNetwork(false);
        sendTexts(round);
        Reachability::setNetwork(true);
    }

    void sendPicture(int round)
    {
        const auto chat = ChatManager::getCurrentChat();
        ImageUploader::uploadChatImage(make<ImageBitmapData>("sent", widthOf(round), pictureHeight, false, 0xFF336699),
            chat->uid(), "", chat->getImageString());
        // Said after the upload was begun, so with a delay of 0 the kill comes right behind the
        // tap, when the picture may not have been kept yet. aPictureArrivesWhole allows for one
        // such loss.
        say(atWork);
    }

    void sendVideo(int round)
    {
        const auto chat = ChatManager::getCurrentChat();
        // Each round has a film file of its own. With a shared name, a new round would overwrite a
        // film that an earlier one may still have to upload.
        const QString path = Device::facts().storageFolder + QStringLiteral("/film%1").arg(round);
        // The content does not matter, but its length does: it is what the test looks for in the
        // message and compares with the file at the server.
        Files::write(path + ".mp4", QByteArray(filmSizeOf(round), 'v'));
        Files::write(path + ".jpg", Pixels(640, 480, false, 0xFF336699).toJpeg(80));
        const auto film = make<MediaFileData>();
        film->type = MediaFileData::MEDIA_TYPE_VIDEO;
        film->id = QStringLiteral("film %1").arg(round);
        film->path = film->localResource = path + ".mp4";
        film->thumb = path + ".jpg";
        VideoUploader::uploadVideo(film, chat->uid(), {}, chat->getImageString());
        say(atWork);
    }

    void sendVoice(int round)
    {
        const QString path = Device::facts().storageFolder + "/recording.mp4";
        Files::write(path, QByteArray(20'000, 's'));
        // Keeping and sending are two steps: keepVoice() returns the function that sends. The kill
        // may fall between them, when the recording is known to the app but has not been handed
        // over.
        const auto send = Attachments::keepVoice(path, secondsOf(round), ChatManager::getCurrentChat());
        say(atWork);
        untilTrue([] { return false; }, 0.25); // the recorder finishes it
        send();
    }

    // False when the app refuses.
    bool beginToPay(const std::shared_ptr<PayTaskVO>& task, int round)
    {
        // Fills in the task and takes it through the app's own preparation, up to the point where
        // the payment could be sent. Nothing is paid here.
        task->from_uid = Auth::uid();
        task->to_uid = partner;
        task->amount = amountOf(round);
        task->currency = "EUR";
        task->handleInCustomScreenName = "test";
        // The signal is given a plain function, which cannot capture, hence the static flag. It
        // outlives the call and so must be reset before each use.
        static bool isReady;
        isReady = false;
        InvoiceManager::S_ACCOUNT_READY.add(+[] { isReady = true; });
        InvoiceManager::preProcessInvoce(task);
        // Either the account gets ready by itself or the app asks for the password first. Waiting
        // for both keeps one method usable with and without one-click payments.
        untilTrue([&] { return isReady || sees("Forgot password"); });
        if (!isReady && sees("Forgot password"))
            answerDialogs();
        if (!untilTrue([] { return isReady; }))
            return false;
        // The wallet can be read only now, as the account info is there once the account is ready.
        task->from_wallet = PayManager::accountInfo()->accounts.at(0)->text("ACCOUNT_NUMBER");
        return true;
    }

    void pay(const std::shared_ptr<PayTaskVO>& task, int round)
    {
        ASSERT_TRUE(beginToPay(task, round));
        // Said before the payment is sent: with a delay of 0 the app may die before anything has
        // left, with a longer one while the bank is at work or after it has answered.
        say(atWork);
        InvoiceManager::sendPaymentToPayServer(task, payCallID("_test"));
    }

    void giveMoney(int round)
    {
        const auto task = make<PayTaskVO>(PayTaskVO::TASK_TYPE_PAY_GIFT_BY_UID);
        const auto gift = make<GiftData>();
        gift->user = UsersManager::getFullUserData(partner);
        gift->type = GiftType::MONEY_TRANSFER;
        gift->customValue = amountOf(round);
        gift->currency = "EUR";
        // The gift is tied to the task before any money moves, so that the outcome of the payment
        // finds the gift it belongs to.
        Gifts::awaitPayment(task, gift);
        pay(task, round);
    }

    // The partner sends what is asked for by "invoice 0.01 EUR", or "puzzle".
    ChatManager::Message wish(const char* what, int round)
    {
        const auto chat = ChatManager::getCurrentChat();
        // The newest message is noted before asking, so that a card from an earlier round is not
        // mistaken for the answer. Only a later message by the partner that carries a system
        // message will do.
        const double before = chat->messageID();
        ChatManager::sendMessage(QStringLiteral("%1 %2 EUR").arg(what).arg(amountOf(round)));
        const auto last = [&] { return chat->messages().empty() ? nullptr : chat->messages().back(); };
        EXPECT_TRUE(untilTrue([&] {
            return last() && last()->id() > before && last()->userUID() == partner && last()->systemMessageVO();
        }));
        return last();
    }

    void payInvoice(int round)
    {
        const auto task = make<PayTaskVO>(PayTaskVO::TASK_TYPE_PAY_INVOICE_BY_UID);
        task->messageVO = wish("invoice", round);
        pay(task, round);
    }

    // The last run's, as soon as its chat is open.
    void payInvoiceAgain(int round)
    {
        const auto& messages = ChatManager::getCurrentChat()->messages();
        const auto isInvoice = [](const ChatManager::Message& message) {
            return message->systemMessageVO() && message->systemMessageVO()->invoiceVO();
        };
        ASSERT_TRUE(untilTrue([&] { return std::ranges::any_of(messages, isInvoice); }));
        const auto task = make<PayTaskVO>(PayTaskVO::TASK_TYPE_PAY_INVOICE_BY_UID);
        // Searched from the end, because cards of earlier rounds may stand in the same chat and
        // the newest invoice is the one meant.
        task->messageVO = *std::ranges::find_if(messages.rbegin(), messages.rend(), isInvoice);
        // A refusal is a proper outcome here and not a failure, so beginToPay() is not asserted as
        // in pay(). "at work" is said in both cases, or the parent would wait in vain.
        if (beginToPay(task, round))
            InvoiceManager::sendPaymentToPayServer(task, payCallID("_again"));
        else
            say("refused");
        say(atWork);
    }

    void buyPuzzle(int round)
    {
        const auto task = make<PayTaskVO>(PayTaskVO::TASK_TYPE_PAY_PUZZLE_BY_UID);
        task->messageVO = wish("puzzle", round);
        Puzzle::openPuzzle();
        // The puzzle is registered with the very task that is then paid, and before it is paid, so
        // that the payment can be matched with it.
        Puzzle::add({.task = task});
        pay(task, round);
    }

    // --- Payments screens ---

    static QString wallet(int number) { return PayManager::accountInfo()->accounts.at(number)->text("ACCOUNT_NUMBER"); }

    // Goes step by step through what the payments screens do: find the API, log in, load the
    // account, give the password. Each step waits for the one before, and wallet() can be used
    // only after this, since it reads the loaded account info.
    void openAccount()
    {
        ASSERT_TRUE(untilTrue([] { return PayAPIManager::mainAPIAccountExistanceChecked(); }));
        PayAPIManager::needSelectAPI = false;
        PayManager::setInsidePaymentsScreenNow(true);
        if (!PayManager::isInitialized())
            PayManager::init();
        PayManager::callLogin();
        ASSERT_TRUE(untilTrue([] { return !PayManager::isWaitingForLoggedIn(); }));
        PayManager::callGetAccountInfo();
        ASSERT_TRUE(untilTrue([] { return PayManager::accountInfo() != nullptr; }));
        PayManager::callPass("bank123");
        ASSERT_TRUE(untilTrue([] { return !PayManager::isWaitingForPass(); }));
    }

    // From the next run on the account itself wants the password.
    void endOneClickPayments(int)
    {
        // The change is confirmed before "at work" is said, so this run may be killed without
        // delay and still leave the new setting behind.
        openAccount();
        static bool isOff;
        isOff = false;
        PayManager::S_ACCOUNT_SETTINGS_CHANGE_RESPOND.add(+[] { isOff = true; });
        PayManager::callPostAccountSettings(payCallID("_test"), 0);
        ASSERT_TRUE(untilTrue([] { return isOff; }));
        say(atWork);
    }

    // The common frame of the four money movements: opens the account, listens for the answer, and
    // only then lets the caller send its request. The line "answered 0.01 EUR" for round 0 is what
    // isTold() accepts as news of the payment.
    void moveMoney(int round, const std::function<void(const QString& callID)>& call)
    {
        openAccount();
        // The listener is a plain function and cannot capture the round, so it finds it here.
        static int current;
        current = round;
        PayManager::S_ANSWERED.add(+[] { say(QStringLiteral("answered %1 EUR").arg(amountOf(current))); });
        say(atWork);
        call(payCallID("_test"));
    }

    void transfer(int round)
    {
        // The request is built inside the lambda because wallet() needs the account that
        // moveMoney() opens first. The same holds for the other movements below.
        moveMoney(round, [round](const QString& callID) {
            PayManager::callExternalTransfer({{"from", wallet(0)}, {"to", "+41790002000"}, {"to_type", "phone"},
                                                 {"amount", amountOf(round)}, {"currency", "EUR"}},
                callID);
        });
    }
    void transferToSelf(int round)
    {
        moveMoney(round, [round](const QString& callID) {
            PayManager::callInternalTransfer(
                {{"from", wallet(0)}, {"to", wallet(1)}, {"amount", amountOf(round)}, {"currency", "EUR"}}, callID);
        });
    }
    void deposit(int round)
    {
        moveMoney(round, [round](const QString& callID) {
            PayManager::callPutMyCardDeposit(amountOf(round), "EUR", "MCARD", "k1", callID);
        });
    }
    void withdraw(int round)
    {
        moveMoney(round, [round](const QString& callID) {
            PayManager::callPutWithdrwal(
                {{"from", wallet(0)}, {"type", "WIRE"}, {"amount", amountOf(round)}, {"currency", "EUR"}}, callID);
        });
    }

    // --- Paid bans ---

    void prepareToBuy()
    {
        // Loads the account as the payments screens would, then leaves them, since bans are bought
        // elsewhere in the app. The wait for the ban configuration comes before "at work", so that
        // the kill falls into the purchase and not into its preparation.
        openAccount();
        PayManager::setInsidePaymentsScreenNow(false);
        ASSERT_TRUE(untilTrue([] { return PaidBan::getConfig() != nullptr; }));
        say(atWork);
    }
    void buyBan(int round)
    {
        prepareToBuy();
        // The person to be banned comes from the parent, which picks a new one for each round.
        PaidBan::processBan(
            {qEnvironmentVariable("KILLED_APP_TARGET"), 1, 5, false}, QString::number(round), wallet(0));
    }
    void buyOut(int)
    {
        prepareToBuy();
        const auto ban = make<UserBanRavloVO>();
        // killWhile() has had the server set up this ban before the run began, so there is
        // something to buy out of.
        ban->user_uid = qEnvironmentVariable("KILLED_APP_TARGET");
        PaidBan::processUnban(ban, wallet(0));
    }
    void buyProtection(int)
    {
        prepareToBuy();
        PaidBan::processAddProtection({Auth::uid(), 1}, wallet(0));
    }

    void lookAtProfile(int)
    {
        // Finding no protection is no failure here: the purchase may have been killed before it
        // was paid. whatWasPaidForIsHad tries again with longer times until this line is said.
        if (untilTrue([] { return Auth::myProfile()->paidPanProtection() != nullptr; }))
            say("protected");
        say(atWork);
    }

    // Says what the server has, and makes room for more.
    void closeQuestions()
    {
        for (const auto& question : QuestionLists::own())
            if (question->isOpen() && question->text().startsWith("question ")) {
                // The uid makes two questions with the same text distinguishable. If question 3
                // had been asked twice, two different lines would remain after duplicates are
                // removed, and aQuestionIsAskedOnce would see both.
                say("asked " + question->text() + " " + question->uid());
                QuestionsManager::close(question->uid());
                EXPECT_TRUE(untilTrue([&] { return !question->isOpen(); }));
            }
    }

    void ask(int round)
    {
        ASSERT_TRUE(untilTrue([] {
            QuestionLists::load(); // needs a connection
            return QuestionLists::isLoaded();
        }));
        // The composer begins with what the last run could not send.
        QuestionsManager::setCurrentQuestion(nullptr);
        // A text left in the composer is sent first, as its user would do, and before
        // closeQuestions(), so that it is counted with the others. If the last run had in fact
        // sent it, this is where a second one would appear.
        if (const QString left = QuestionsManager::getUnsentText(); !left.isEmpty()) {
            QuestionsManager::createUpdateQuestion(left);
            EXPECT_TRUE(untilTrue([] { return QuestionsManager::getCurrentQuestion() != nullptr; }));
        }
        closeQuestions();
        // The text recovered above may have become the current question. Without this reset, the
        // new text would go to that question instead of starting another.
        QuestionsManager::setCurrentQuestion(nullptr);
        say(atWork);
        QuestionsManager::createUpdateQuestion(QStringLiteral("question %1").arg(round));
    }

    void openAnswer(const QString& question, const QString& answerer)
    {
        // Both lookups are repeated while waiting, as questions and answers arrive after the
        // start. The question is found by its text, the chat by that question together with who
        // answered.
        const auto uid = [&]() -> QString {
            for (const auto& own : QuestionsManager::getMine())
                if (own->text() == question)
                    return own->uid();
            return {};
        };
        ASSERT_TRUE(untilTrue([&] { return !uid().isEmpty(); }));
        const auto chat = [&]() -> ChatManager::Chat {
            for (const auto& answer : AnswersManager::getAllAnswers())
                if (answer->questionID() == uid() && answer->partner()->uid() == answerer)
                    return answer;
            return nullptr;
        };
        ASSERT_TRUE(untilTrue([&] { return chat() != nullptr; }, 20));
        // verdicts() collects the chats from these lines, so an answer has to be opened here to be
        // counted there.
        say("answer " + chat()->uid());
        const auto screen = make<ChatScreenData>();
        screen->chatVO = chat();
        MobileGui::showChatScreen(screen);
        ASSERT_TRUE(until("I'm satisfied"));
        seconds(1);
    }

    void accept(int)
    {
        openAnswer("Where can one swim in the lake?", "u2001");
        // Said before the tap, so that the kill can fall anywhere between the tap and the news
        // reaching the one who answered.
        say(atWork);
        tap("I'm satisfied");
    }

    void reward(int)
    {
        QuestionsManager::setCurrentQuestion(nullptr);
        // The reward is set before the question is created, so that the question goes out with it.
        // Its amount is that of round 0, 0.01 EUR, which is why the test asks for paid(0).
        QuestionsManager::saveTipsForCurrentQuestion(amountOf(0), "EUR");
        QuestionsManager::createUpdateQuestion(rewarded);
        openAnswer(rewarded, partner);
        tap("I'm satisfied");
        ASSERT_TRUE(until("Wallet to charge"));
        seconds(1);
        tap("Wallet to charge");
        ASSERT_TRUE(until("Commision will be"));
        say(atWork);
        tap("Next");
    }

    // To somebody else.
    void rewardAnother(int)
    {
        openAnswer(rewarded, "u2001");
        tap("I'm satisfied");
        seconds(1);
        // What tells the two outcomes apart is whether the app goes on to the choice of a wallet.
        // Nothing is paid even if it does; the line alone is what the test judges.
        say(sees("Wallet to charge") ? "offered" : "refused");
        say(atWork);
    }

    void talk(int)
    {
        CallManager::place({.userUID = partner, .userName = "Partner"});
        // Two permissions are asked for one after the other, and the call connects only after both
        // have been given.
        for (int device = 0; device < 2; ++device) {
            ASSERT_TRUE(until("Don't allow"));
            tap("Allow");
        }
        ASSERT_TRUE(until("Partner: connected"));
        seconds(1);
        say(atWork);
    }

    void ring(int)
    {
        // This user does not pick up, so the app is killed while it still rings, as against
        // talk(), where both sides are connected.
        CallManager::place({.userUID = silent, .userName = "Wang"});
        ASSERT_TRUE(until("Wang: ringing"));
        seconds(1);
        say(atWork);
    }

    void work(const QString& what, int round)
    {
        struct Work {
            const char* name;
            void (KilledAppTest::*begin)(int round);
        };
        // Ties the names that the parent passes in the environment to the methods. An unknown name
        // does nothing, so "at work" is not said and run() reports it. Names must differ, since
        // the search does not stop at a match.
        constexpr Work works[] = {
            {"texts", &KilledAppTest::sendTexts},
            {"offline", &KilledAppTest::sendOffline},
            {"picture", &KilledAppTest::sendPicture},
            {"money", &KilledAppTest::giveMoney},
            {noOneClick, &KilledAppTest::endOneClickPayments},
            {"invoice", &KilledAppTest::payInvoice},
            {again, &KilledAppTest::payInvoiceAgain},
            {"puzzle", &KilledAppTest::buyPuzzle},
            {"question", &KilledAppTest::ask},
            {"video", &KilledAppTest::sendVideo},
            {"voice", &KilledAppTest::sendVoice},
            {"transfer", &KilledAppTest::transfer},
            {"transfer to self", &KilledAppTest::transferToSelf},
            {"deposit", &KilledAppTest::deposit},
            {"withdrawal", &KilledAppTest::withdraw},
            {"ban", &KilledAppTest::buyBan},
            {"buyout", &KilledAppTest::buyOut},
            {"protection", &KilledAppTest::buyProtection},
            {"profile", &KilledAppTest::lookAtProfile},
            {"accept", &KilledAppTest::accept},
            {"reward", &KilledAppTest::reward},
            {rewardAgain, &KilledAppTest::rewardAnother},
            {"talk", &KilledAppTest::talk},
            {"ring", &KilledAppTest::ring},
        };
        for (const Work& each : works) {
            if (what == each.name)
                (this->*each.begin)(round);
        }
    }

    // --- Who kills it ---

    void run(const QString& what, int round, int milliseconds)
    {
        QProcess app;
        auto environment = QProcessEnvironment::systemEnvironment();
        // The child joins the parent's server through this folder, while the phone folder is the
        // same for all runs of a test: that is what makes the next child a restart of the same
        // app.
        environment.insert("KILLED_APP_BANK", server.dataFolder());
        environment.insert("KILLED_APP_PHONE", m_phone.path());
        environment.insert("KILLED_APP_WORK", what);
        environment.insert("KILLED_APP_ROUND", QString::number(round));
        environment.insert("KILLED_APP_TARGET", m_target);
        app.setProcessEnvironment(environment);
        // Error output is merged in, so that it ends up in m_said or in the failure report as
        // well.
        app.setProcessChannelMode(QProcess::MergedChannels);
        app.start(QCoreApplication::applicationFilePath(),
            {"--gtest_filter=KilledAppTest.DISABLED_app", "--gtest_also_run_disabled_tests"});
        const QString awaited = what.isEmpty() ? quiet : atWork;
        bool hasCome = false;
        // The wait ends with the awaited line, with the end of the process, or after 120 seconds
        // without a word. The inner loop empties the buffer first, since waiting for new output
        // would overlook lines that have already come.
        while (!hasCome && (app.canReadLine() || app.waitForReadyRead(120'000)))
            while (app.canReadLine()) {
                const QString line = QString::fromUtf8(app.readLine()).trimmed();
                hasCome = hasCome || line == awaited;
                if (line.startsWith("chat "))
                    m_chat = line.mid(5);
                m_said += line;
                // A failed check in the child does not fail the parent by itself; its output is
                // searched for it, and the rest is attached to the message.
                EXPECT_FALSE(line.contains("Failure")) << round << what.toStdString() << app.readAll().toStdString();
            }
        EXPECT_TRUE(hasCome) << what.toStdString() << " " << round;
        // This is the time the app still has after "at work"; if it ends by itself, the wait ends
        // sooner.
        app.waitForFinished(milliseconds);
        app.kill();
        app.waitForFinished();
        // Lines said between the signal and the kill count as well, such as a text kept or a
        // payment answered just before the end.
        m_said += QString::fromUtf8(app.readAll()).split('\n');
    }

    // Kills the app at moments all over the work, and lets it come to rest at last. Gives the rounds.
    std::vector<int> killWhile(const QString& what, int span)
    {
        // The server is slowed down so that requests last long enough for a kill to fall into
        // them.
        server.tell("slow 100");
        // An unset variable reads as 0, so three rounds are the least.
        const int count = std::max(3, qEnvironmentVariableIntValue("KILLED_APP_ROUNDS"));
        std::vector<int> rounds;
        for (int i = 0; i < count; ++i) {
            rounds.push_back(m_round);
            if (what == "ban" || what == "buyout") // each time somebody else
                m_target = server.ask("stranger Hello", "ok ").section(' ', 1);
            if (what == "buyout")
                server.tell("ban " + m_target + " 1");
            // The delays are spread evenly from 0 on: three rounds with a span of 500 are killed
            // after 0, 166 and 333 milliseconds. The round goes on counting through all the work
            // of a test, so no amount or size is used twice.
            run(what, m_round++, span * i / count);
        }
        // A last run without work ends only when it is quiet, or fails. What the tests then read
        // from the server is final, and not something still on its way.
        run({}, 0, 0);
        return rounds;
    }

    QJsonArray messages()
    {
        // The chat is known from the child's "chat" line; before any run has said it there is
        // nothing to ask for.
        return m_chat.isEmpty() ? QJsonArray() : Json::parse(server.ask("messages " + m_chat, "messages ")).toArray();
    }

    QStringList textsAtServer(const QString& containing, bool ofPartner = false)
    {
        QStringList found;
        // Keeps the order in which the server gives the messages, on which
        // textsArriveOnceAndInOrder relies. The author must be the partner or must not be,
        // according to ofPartner.
        for (const QJsonValue& message : messages())
            if (const QString text = message["text"].toString();
                (message["author"] == partner) == ofPartner && text.contains(containing))
                found += text;
        return found;
    }

    // In the answers that the app has opened.
    int verdicts(const QString& title)
    {
        int count = 0;
        QStringList chats = m_said.filter("answer ");
        // Several runs may open the same chat, and its messages would be counted once for each.
        chats.removeDuplicates();
        for (const QString& each : chats)
            count += int(server.ask("messages " + each.section(' ', 1), "messages ").count(title));
        return count;
    }

    int paid(int round)
    {
        // A payment is recognised by its amount alone: round 4 is 0.05 EUR. Comparing doubles
        // exactly is sound here, as dividing by 100.0 and reading the text "0.05" both give the
        // double nearest to it.
        const QJsonArray payments = Json::parse(server.ask("payments", "payments ")).toArray();
        return int(std::ranges::count_if(
            payments, [&](const QJsonValue& each) { return each["amount"].toString().toDouble() == amountOf(round); }));
    }

    QJsonArray operations() { return Json::parse(server.ask("operations", "operations ")).toArray(); }

    // Hears what became of it, or that he should look.
    bool isTold(int round)
    {
        // The space in front keeps 0.01 from being found within 10.01. The amount alone is not
        // enough: the line must be an answer to the request or a notice shown to the user.
        const QString amount = QStringLiteral(" %1 EUR").arg(amountOf(round));
        return std::ranges::any_of(m_said, [&](const QString& line) {
            return line.contains(amount)
                && (line.startsWith("answered") || line.contains("Pending payment")
                    || line.contains("Money transfered"));
        });
    }

    QStringList m_said {}; // by the app, in all rounds

private:
    QTemporaryDir m_phone {}; // that of the story before belongs to another bank
    QString m_target {}; // of a purchase
    QString m_chat {}; // with the partner
    int m_round = 0;
};

TEST_F(KilledAppTest, DISABLED_app)
{
    // This is the child's side and not a test of its own. It is disabled so that an ordinary run
    // leaves it out, and it fails at once if somebody starts it without the phone that run()
    // provides.
    ASSERT_TRUE(qEnvironmentVariableIsSet("KILLED_APP_PHONE"));
    errorsExpected = true;
    // The folder has to be set before start(), so that the app finds the data of the run before.
    // That is also why signing in is needed only while no session has been kept.
    Device::facts().storageFolder = qEnvironmentVariable("KILLED_APP_PHONE");
    ASSERT_TRUE(Settings::load(qEnvironmentVariable("KILLED_APP_BANK") + "/app.json"));
    pose("android");
    Clock::setManual(QDateTime::currentMSecsSinceEpoch());
    start();
    if (!Auth::hasSession())
        signIn();
    ASSERT_TRUE(untilTrue([] { return MobileGui::mainScreenClass() == &Screens::RootScreen; }));
    const QString what = qEnvironmentVariable("KILLED_APP_WORK");
    // These two have to meet the last run's payment while its outcome is still open, so they must
    // not wait for it to be settled.
    if (what != again && what != rewardAgain)
        settle();
    if (what.isEmpty())
        return say(quiet);
    say("chat " + openPartner()->uid());
    work(what, qEnvironmentVariableIntValue("KILLED_APP_ROUND"));
    // Keeps the app alive for the parent to kill. Without this the test would end and the app
    // would close in an orderly way.
    untilTrue([] { return false; }, 60); // a user's second would pass here without the work beside the app's thread
}

TEST_F(KilledAppTest, textsArriveOnceAndInOrder)
{
    QStringList inOrder;
    for (const char* what : {"texts", "offline"})
        for (const int round : killWhile(what, 500))
            for (int i = 0; i < textsOfRound; ++i)
                inOrder += textOf(round, i);
    const QStringList arrived = textsAtServer("text ");
    const auto isMissing = [&](const QString& text) { return !arrived.contains(text); };
    // A text may be missing only if the child did not report it as kept: the user had not yet been
    // promised anything.
    for (const QString& text : inOrder)
        EXPECT_FALSE(isMissing(text) && m_said.contains("kept " + text)) << text.toStdString();
    inOrder.removeIf(isMissing);
    // With the missing ones taken out, both lists must be equal, which covers order and repetition
    // at once: a second "text 0.1" would make the arrived list longer than the expected one.
    EXPECT_EQ(arrived, inOrder);
    // More than one round's three texts must have come, or the comparison would prove little.
    EXPECT_GT(arrived.size(), textsOfRound);
}

TEST_F(KilledAppTest, aPictureArrivesWhole)
{
    int missing = 0;
    const std::vector<int> rounds = killWhile("picture", 1500);
    for (const int round : rounds) {
        // The picture's size stands at the end of its data, so round 0 is found by ,300,400 and
        // the closing quote.
        const QStringList pictures = textsAtServer(QStringLiteral(",%1,%2\"").arg(widthOf(round)).arg(pictureHeight));
        EXPECT_LE(pictures.size(), 1) << round;
        missing += pictures.isEmpty();
        for (const QString& each : pictures) {
            const QJsonValue picture = Json::parse(each.mid(each.indexOf('{')));
            const QString uid = picture["additionalData"].toString().section(',', 0, 0);
            // The message alone is not enough: the file it names must be there and must not be
            // empty.
            EXPECT_GT(QFileInfo(server.dataFolder() + "/files/" + uid).size(), 0) << round;
        }
    }
    EXPECT_LE(missing, 1) << "only what was killed in the very moment of the tap";
}

TEST_F(KilledAppTest, videosAndRecordingsArriveWhole)
{
    const auto check = [this](const QString& part, int size, bool wasNoticed) {
        const QStringList sent = textsAtServer(part);
        EXPECT_LE(sent.size(), 1) << part.toStdString();
        // A round that was noticed must have arrived; one killed right at the tap may be missing,
        // but if it did arrive it must be whole.
        EXPECT_TRUE(!wasNoticed || !sent.isEmpty()) << part.toStdString();
        for (const QString& each : sent) {
            const QJsonValue payload = Json::parse(each.mid(each.indexOf('{')))["additionalData"];
            // The file's uid stands either in an object or directly as text, depending on the kind
            // of message.
            const QString uid = payload.isObject() ? payload["uid"].toString() : payload.toString();
            EXPECT_EQ(QFileInfo(server.dataFolder() + "/files/" + uid).size(), size) << part.toStdString();
        }
    };
    // The first one of each kind is killed in the very moment of the tap.
    const std::vector<int> films = killWhile("video", 1500);
    for (const int round : films)
        check(QStringLiteral("\"size\":%1").arg(filmSizeOf(round)), filmSizeOf(round), round != films.front());
    const std::vector<int> recordings = killWhile("voice", 500);
    for (const int round : recordings)
        check(QStringLiteral("\"duration\":%1").arg(secondsOf(round)), 20'000, round != recordings.front());
}

TEST_F(KilledAppTest, moneyMovesOnceAndItsOwnerHearsOfIt)
{
    const qint64 begin = QDateTime::currentSecsSinceEpoch();
    int all = 0;
    for (const char* what : {"transfer", "transfer to self", "deposit", "withdrawal"})
        for (const int round : killWhile(what, 500)) {
            const QJsonArray done = operations();
            const auto times = std::ranges::count_if(done, [&](const QJsonValue& each) {
                // Amounts begin anew with each test, so operations from before this test are left
                // out by their time.
                return each["amount"].toString().toDouble() == amountOf(round) && each["created"].toInteger() > begin;
            });
            EXPECT_LE(times, 1) << what << round;
            // Money that did not move needs no notice, but money that did must have been reported
            // in one of the runs.
            EXPECT_TRUE(times == 0 || isTold(round)) << what << round;
            all += int(times);
        }
    // Guards against a test that passes because every round was killed before anything was sent.
    EXPECT_GT(all, 0);
}

TEST_F(KilledAppTest, whatWasPaidForIsHad)
{
    const auto countPaid = [this] {
        return std::ranges::count_if(
            operations(), [](const QJsonValue& each) { return each["type"] == "MERCHANT TRANSFER"; });
    };
    const auto before = countPaid();
    int paid = 0;
    // The spans are 700 and, if no protection has been seen by then, 2800; the next would be 11200
    // and is over the limit.
    for (int span = 700; !m_said.contains("protected") && span < 10'000; span *= 4) { // a slow phone buys later
        for (const char* what : {"ban", "buyout", "protection"})
            killWhile(what, span);
        run("profile", 0, 0);
    }
    const QJsonArray purchases = Json::parse(server.ask("purchases", "purchases ")).toArray();
    for (const QJsonValue& each : purchases)
        if (each["isPaid"] == true) {
            // What was paid for must also have been carried out, and so may no longer be in its
            // first state.
            EXPECT_NE(each["status"], "new") << each["kind"].toString().toStdString();
            ++paid;
        }
    EXPECT_GT(paid, 0);
    // The bank's count must agree with the purchases marked as paid, so a payment that belongs to
    // none of them shows up here.
    EXPECT_EQ(countPaid() - before, paid);
    EXPECT_TRUE(m_said.contains("protected")) << "the next run knows it, too";
}

TEST_F(KilledAppTest, moneyGoesOnceAndThePartnerHearsOfIt)
{
    for (const bool wantsPassword : {false, true}) {
        // The second pass runs with one-click payments switched off, so that payments which need
        // the password are killed as well.
        if (wantsPassword)
            run(noOneClick, 0, 0);
        int all = 0;
        for (const int round : killWhile("money", 500)) {
            const int times = paid(round);
            EXPECT_LE(times, 1) << round;
            // The partner's card must be there exactly if the money went. The comma after the
            // amount matters: without it, round 9 with 0.1 would also find round 10 with 0.11.
            EXPECT_EQ(textsAtServer(QStringLiteral("\"amount\":%1,").arg(amountOf(round))).size(), times) << round;
            all += times;
        }
        EXPECT_GT(all, 0) << wantsPassword;
    }
}

TEST_F(KilledAppTest, whatWasPaidSaysSo)
{
    struct Ware {
        const char* name;
        const char* paid;
    };
    for (const Ware& ware : {Ware {"invoice", "\"status\":3"}, {"puzzle", "\"isPaid\":true"}})
        for (const int round : killWhile(ware.name, 500)) {
            // These cards are written by the partner, hence the true. Unpaid ones remain in the
            // chat without the mark, so the marked ones are counted and compared with the
            // payments.
            const QStringList cards = textsAtServer(QStringLiteral("\"amount\":%1,").arg(amountOf(round)), true);
            const int times = paid(round);
            EXPECT_LE(times, 1) << ware.name << round;
            EXPECT_EQ(cards.filter(ware.paid).size(), times) << ware.name << round;
        }
}

TEST_F(KilledAppTest, whatIsOnItsWayIsNotPaidAgainByTheNextRun)
{
    server.tell("cut PUT:europe/money/send");
    run("invoice", 0, 1000);
    // The cut keeps the child from a proper end, yet the bank has the payment. Without this the
    // second run would have nothing to pay twice.
    ASSERT_EQ(paid(0), 1);
    // With the login held back, the next run cannot learn what became of the payment and must
    // refuse on what the phone has kept.
    server.tell("hold europe/login"); // a slow network does the same
    run(again, 0, 1000);
    EXPECT_TRUE(m_said.contains("refused"));
    EXPECT_EQ(paid(0), 1);
}

TEST_F(KilledAppTest, aRewardIsNotPaidToSomebodyElseByTheNextRun)
{
    server.tell("cut PUT:europe/money/send");
    run("reward", 0, 1000);
    ASSERT_EQ(paid(0), 1);
    server.tell("hold europe/login");
    run(rewardAgain, 0, 0);
    EXPECT_TRUE(m_said.contains("refused"));
    // Once the login goes through again, an ordinary run can settle the payment and close the
    // question with it: still one payment, and one verdict of each kind in the answers opened.
    server.tell("release");
    // Now it is found, and ends the question.
    run({}, 0, 0);
    EXPECT_EQ(paid(0), 1);
    EXPECT_EQ(verdicts("Satisfied"), 1);
    EXPECT_EQ(verdicts("Got answer"), 1);
}

TEST_F(KilledAppTest, whoAnsweredHearsThatItWasAccepted)
{
    server.tell("expect Closed before");
    server.tell("cut question.closeAnswer");
    run("accept", 0, 600);
    // The acceptance was interrupted before it reached the other side. The next run has no work of
    // its own, so the verdict that follows can come only from what was stored.
    EXPECT_EQ(verdicts("Satisfied"), 0);
    run({}, 0, 0);
    EXPECT_EQ(verdicts("Satisfied"), 1);
}

TEST_F(KilledAppTest, theNextRunEndsATalk)
{
    const auto isPartnerFree = [this] { return server.order("video on").contains("nobody talks"); };
    for (const char* const work : {"talk", "ring"}) {
        run(work, 0, 500);
        // Shows that the kill left the partner in the call; otherwise the check after the next run
        // would pass without proving anything.
        EXPECT_FALSE(isPartnerFree()) << work;
        run({}, 0, 0);
        EXPECT_TRUE(isPartnerFree()) << work;
    }
}

TEST_F(KilledAppTest, aQuestionIsAskedOnce)
{
    const std::vector<int> rounds = killWhile("question", 500);
    // A question is named and closed only when the next one is about to be asked, so one more run
    // is needed to report the last round's. Its number, 1000, keeps it apart from the others.
    run("question", 1000, 0);
    m_said.removeDuplicates(); // a question that was not closed in time is named again
    for (const int round : rounds)
        EXPECT_LE(m_said.filter(QStringLiteral("asked question %1 ").arg(round)).size(), 1) << round;
    // Of three rounds at least two must have been asked, so that the check above had something to
    // judge.
    EXPECT_GT(m_said.filter("asked question").size(), int(rounds.size()) / 2);
}
