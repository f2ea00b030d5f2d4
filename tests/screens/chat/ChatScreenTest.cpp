/*
 * Plays a user in the chat screen of the running app: reading, writing, editing, voices,
 * strangers, invoices and questions, against a server that takes orders. The method enter() sets
 * up stage and clock, signs in and opens a chat from the list; what follows relies on that chat
 * being ChatManager's current one, which chat() and lastText() dereference unchecked. Orders such
 * as hold, fail or refuse have to reach the server before the request they concern. Between the
 * steps rest() leaves time for what the server still sends and seconds() for what the screen still
 * does.
 */
#include "support/AppTest.h"
#include "support/spins.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/ChatMessageInvoiceData.h"
#include "data/LocalSoundFileData.h"
#include "data/UserBanData.h"
#include "data/screenAction/customActions/RemoveImageAction.h"
#include "gui/lightbox/LightBox.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Reachability.h"
#include "platform/Settings.h"
#include "platform/TextField.h"
#include "platform/simulator/TextFinder.h"
#include "screens/base/ScreenManager.h"
#include "sys/auth/Auth.h"
#include "sys/callManager/CallManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/connectionManager/serverTime.h"
#include "sys/crypter/Crypter.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/store/Store.h"
#include "sys/usersManager/ProfileQueue.h"
#include "sys/ws/WS.h"
#include "type/InvoiceStatus.h"
#include "type/Screens.h"
#include "type/TextMark.h"
#include "utils/Json.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/chat/VoiceMessageVO.h"
#include "vo/users/ChatUserVO.h"

#include <QDateTime>

namespace {
// Seeing this hint tells two things: the user may write here, and nothing is written yet.
const QString emptyComposer = "Type a message...";

// A user of the whole app in one of his chats.
class ChatScreenTest : public AppTest {
protected:
    void enter(const QString& chat, const QString& platform = "desktop", qint64 millisecondsAhead = 0)
    {
        pose(platform, 320, {720, 1280});
        // The clock is set before the app starts, so the app sees no other time from its first
        // moment on.
        Clock::setManual(QDateTime::currentMSecsSinceEpoch() + millisecondsAhead);
        start();
        signIn();
        // The connection, the answer with the latest chats and the wanted name have to be there
        // together. The pause after it lets late changes to the list pass before a row is tapped.
        ASSERT_TRUE(untilTrue([&] { return WS::connected() && ChatManager::latestsResponded() && sees(chat); }));
        rest();
        seconds(1);
        open(chat);
    }
    void open(const QString& chat)
    {
        tap(chat);
        // An ASSERT_ that fails in a helper ends only the helper, and the test itself runs on. The
        // texts on screen are printed to show where the app was instead.
        ASSERT_TRUE(untilTrue(&isOpen)) << texts().join(" | ").toStdString();
        seconds(1);
    }
    static bool isOpen()
    {
        // The screen must have finished sliding and the chat must have at least one message, so an
        // empty chat does not count as open. Being static, the function can be handed to untilTrue
        // as it is.
        const auto chat = ChatManager::getCurrentChat();
        return MobileGui::mainScreenClass() == &Screens::ChatScreen && !MobileGui::centerScreen->busy() && chat
            && !chat->messages().empty();
    }
    void back()
    {
        pressKey("back");
        seconds(1);
    }
    // What the server still has to say is said by then.
    void rest()
    {
        // The condition never holds, so the full time is waited.
        untilTrue([] { return false; }, 0.5);
    }

    void playLastVoice()
    {
        // The button has no text of its own and is found by the length beside it. The reversed
        // search takes the last text that begins with "0:", so the voice must be shorter than a
        // minute. The tap goes 0.8 of a finger to the left: with a finger of 100 and a length
        // centred at x 300 it lands at 220.
        const auto times = TextFinder(stage()).texts();
        const auto length = std::ranges::find_if(
            times.rbegin(), times.rend(), [](const auto& seen) { return seen.text.startsWith("0:"); });
        ASSERT_NE(length, times.rend());
        const QPointF button = length->box.center() - QPointF(0.8 * Config::FINGER_SIZE(), 0);
        tap(button.x(), button.y());
    }
    void hearFromStranger()
    {
        // The user is back in the list before the stranger writes, because the new chat is opened
        // from there. The test is left in that chat with the notice about an unknown contact
        // showing.
        enter("Partner");
        back();
        server.tell("stranger Hello, do you know me?");
        ASSERT_TRUE(until("Stranger"));
        seconds(1);
        choose("Stranger");
        ASSERT_TRUE(until("The contact is not in your contact list"));
    }

    void addElsewhere()
    {
        // Static because the callback captures nothing, and reset on each call because the value
        // outlives the test.
        static bool isAdded = false;
        isAdded = false;
        PHP::addUserToMemo([] { isAdded = true; }, ChatManager::getCurrentChat()->partner()->uid());
        ASSERT_TRUE(untilTrue([] { return isAdded; }));
    }

    void reconnect()
    {
        server.tell("drop");
        // The loss has to be noticed first. Otherwise the wait for a connection further down would
        // be content with the old one.
        EXPECT_TRUE(untilTrue([] { return !WS::connected(); }));
        seconds(6);
        EXPECT_TRUE(untilTrue([] { return WS::connected(); }));
        rest();
        seconds(1);
    }

    // Its screen is there before the server has made it.
    void beginSlowGroup()
    {
        // The hold comes before the screen, which asks for the group as soon as it is shown.
        server.tell("hold chat.start");
        const auto data = make<ChatScreenData>();
        data->type = ChatScreenType::User;
        data->usersUIDs = {"u2001", "u2011"};
        MobileGui::showChatScreen(data);
        // Exactly one call is expected, so this works once in a test and only if no chat.start
        // came before.
        ASSERT_TRUE(untilTrue([this] { return server.callsOf("chat.start") == 1; }));
        rest();
    }

    static ChatVO& chat() { return *ChatManager::getCurrentChat(); }
    static QString lastText() { return chat().messages().back()->text(); }
    bool isConfirmed(const QString& text)
    {
        // A message shows its text at once but gets a positive id only from the server, so the
        // text alone would also fit one that is still on its way.
        return untilTrue([&] { return lastText() == text && chat().messages().back()->id() > 0; }, 20);
    }

    // With their places.
    // Without the letters that stand in for pictures still loading.
    QStringList textsBetween(double top, double bottom, double moved = 0)
    {
        QStringList found;
        // Only texts that lie wholly inside the band count, so a row cut by its edge makes no
        // difference between two lists. The value of moved is taken off each position: after a
        // drag of 60, a text at 460 is noted as 400 and matches the list made before.
        for (const TextFinder::Found& seen : TextFinder(stage()).texts())
            if (seen.box.top() > top && seen.box.bottom() < bottom && seen.text.size() > 1)
                found += QString::number(seen.box.top() - moved) + ' ' + seen.text;
        found.sort(); // rows may be drawn in any order
        return found;
    }

    // Neither the line nor the button beside it is found by a text, so both go by their distance
    // from the edges of the stage.
    double composerY() { return stage().height() - 0.42 * Config::FINGER_SIZE(); }
    void write(const QString& text)
    {
        tap(stage().width() / 2, composerY());
        seconds(0.5);
        // Typing adds to what the line already holds: during an edit of "Frist", writing " of all"
        // gives "Frist of all".
        type(text);
    }
    void send()
    {
        tap(stage().width() - 0.42 * Config::FINGER_SIZE(), composerY());
        seconds(0.3);
    }
    void hold(const QString& text)
    {
        const auto found = TextFinder(stage()).find(text);
        ASSERT_TRUE(found) << text.toStdString();
        press(found->box.center().x(), found->box.center().y());
        seconds(1.2);
        release(found->box.center().x(), found->box.center().y());
        seconds(0.5);
    }
    void choose(const QString& text)
    {
        tap(text);
        seconds(1);
    }

    void askForMoney()
    {
        // An ordinary message with these words is enough to have an invoice appear in the chat.
        write("invoice 3 EUR");
        send();
        ASSERT_TRUE(until("Purpose of payment"));
        seconds(1);
    }
    // As its writer may.
    void changeInvoice(const std::function<void(ChatMessageInvoiceData&)>& change)
    {
        // The newest message has to be an invoice, as nothing checks for it. Its record is changed
        // and packed again with the mark in front and the JSON encrypted with the chat's key, then
        // sent under the same message id, so that it replaces the card instead of adding one.
        const auto message = chat().messages().back();
        const auto invoice = ChatMessageInvoiceData::create(*message->systemMessageVO()->invoiceVO());
        change(*invoice);
        const QString text = TextMark::INVOICE + Crypter::crypt(invoice->toJsonString(), chat().chatSecurityKey());
        const QJsonObject data {{"chatUID", chat().uid()}, {"id", message->id()}, {"text", text}};
        server.tell("packet " + Json::write(QJsonObject {{"method", "msgChange"}, {"data", data}}));
    }
    // Pays one that its writer has changed, once the card says who wants the money.
    void payChanged(const char* sender, const std::function<void(ChatMessageInvoiceData&)>& change)
    {
        enter("Partner");
        askForMoney();
        changeInvoice(change);
        // Paying before the change has arrived would pay the invoice as it was.
        ASSERT_TRUE(until(QString::fromUtf8(sender) + " send you invoice:"));
        seconds(1);
        choose("Pay");
    }
    void beginToPay()
    {
        askForMoney();
        choose("Pay");
        ASSERT_TRUE(until("Processing Invoice"));
        seconds(1);
    }
    void payUntilThePasswordIsWanted()
    {
        ASSERT_TRUE(until("Destination user"));
        seconds(1);
        // The first attempt is refused, and that makes the app ask for the password. It counts as
        // a call of its own in the tests that count payments.
        server.tell("fail PUT:money/send 2010 Password");
        choose("SEND");
        ASSERT_TRUE(until("Forgot password"));
        seconds(1);
    }
    void cancelInvoice()
    {
        changeInvoice([](auto& invoice) { invoice.status = InvoiceStatus::CANCELLED; });
    }
    void takeInvoiceBack()
    {
        cancelInvoice();
        EXPECT_TRUE(until("Partner cancelled invoice"));
        seconds(1);
        EXPECT_FALSE(sees("Processing Invoice"));
    }
    // The money is on its way until "release".
    void leaveWhilePaying()
    {
        beginToPay();
        ASSERT_TRUE(until("Destination user"));
        seconds(1);
        // Ordered before the button is tapped, so the payment has no answer yet when the user
        // leaves.
        server.tell("hold PUT:money/send");
        choose("SEND");
        back();
    }

    // To the next one who asks for the answers to a question.
    void listAnswers(const QStringList& chats)
    {
        // An empty list says that the server no longer has the answer. As one order serves one
        // request, it is given anew before each request that needs it.
        QJsonArray answers;
        for (const QString& uid : chats)
            answers.append(QJsonObject {{"uid", uid}});
        server.tell("answer question.getAnswers " + Json::write(QJsonObject {{"answers", answers}}));
    }
    // As far as the last button.
    void beginToReward()
    {
        // The tap makes the app ask for the answers, so the list has to lie ready. The chat must
        // have been given a question of the user's own before.
        listAnswers({chat().uid()});
        tap("I'm satisfied");
        ASSERT_TRUE(until("Wallet to charge"));
        EXPECT_TRUE(sees("Reward for answers"));
        seconds(1);
        tap("Wallet to charge");
        ASSERT_TRUE(until("Commision will be 0.10 EUR"));
    }

    // The open chat again, as one about a question of that user.
    void makeItAbout(const QString& asker, const QString& type)
    {
        // Static because the lambda given to find captures nothing and is still called after this
        // method has returned.
        static std::shared_ptr<QuestionVO> question;
        const QString text = "Which museum is worth a whole day with two children? It should be open on Mondays.";
        // The creation time is in seconds, hence the division: 1,500,000 milliseconds become
        // 1,500. The text is encrypted with the key for questions and not with that of the chat.
        question = make<QuestionVO>(
            QJsonObject {{"uid", "unknown"}, {"status", "process"}, {"ctime", Clock::unixMilliseconds() / 1000},
                {"text", Crypter::crypt(text, QuestionsManager::MESSAGE_KEY())}, {"answers", QJsonArray {3, 5}},
                {"user", QJsonObject {{"uid", asker}, {"name", "Asker"}}}, {"paid", false},
                {"tips", QJsonObject {{"amount", 10}, {"currency", "eur"}}}});
        ChatNeighbours::questions.find = [](const QString&) { return question; };
        // The record and the chat have to be taken before closeChat(), after which there is no
        // current chat left to ask.
        QJsonObject record = chat().getRawData();
        record["qUID"] = "unknown";
        record["type"] = type;
        const auto data = make<ChatScreenData>();
        data->chatVO = ChatManager::getCurrentChat();
        ChatManager::closeChat();
        back();
        rest(); // the list that comes now would undo it
        data->chatVO->setData(record);
        MobileGui::showChatScreen(data);
        ASSERT_TRUE(untilTrue(&isOpen));
        rest();
        seconds(1);
    }
};
}

TEST_F(ChatScreenTest, olderMessagesComeAboveWhatIsRead)
{
    enter("Anna Keller");
    rest();
    // The older page is held back, so the user is already reading at the upper end when it
    // arrives.
    server.tell("hold chat.hGetMessages");
    for (int i = 0; i < 12; ++i)
        drag({360, 250}, {360, 1100}, 100);
    seconds(1);
    const auto before = chat().messages().size();
    const auto read = textsBetween(300, 1100);
    EXPECT_GT(read.size(), 4);
    server.tell("release");
    EXPECT_TRUE(untilTrue([&] { return chat().messages().size() > before; }));
    seconds(1);
    // The lists hold positions as well as texts, so they are equal only if no row has moved.
    EXPECT_EQ(textsBetween(300, 1100), read);
    // The newest page comes again.
    reconnect();
    EXPECT_EQ(textsBetween(300, 1100), read);
}

TEST_F(ChatScreenTest, whoReadsFurtherUpStaysThereHoweverMuchWasMissed)
{
    enter("Anna Keller");
    rest();
    drag({360, 250}, {360, 1100}, 100);
    drag({360, 250}, {360, 1100}, 100);
    seconds(2);
    const auto read = textsBetween(300, 1100);
    // A short gap and two longer ones, one after the other in the same chat. With 40 messages and
    // 3 missed, at least 43 have to be there before the places are compared.
    for (const int missed : {3, 60, 160}) {
        const auto size = chat().messages().size();
        // The connection is dropped before the messages are said, so they have to be caught up on
        // afterwards.
        server.tell("drop");
        for (int i = 0; i < missed; ++i)
            server.tell("sayin " + chat().uid() + " u2001 Missed");
        EXPECT_TRUE(untilTrue([&] { return chat().messages().size() >= size + missed; }, 30)) << missed;
        seconds(1);
        EXPECT_EQ(textsBetween(300, 1100), read) << missed;
    }
}

TEST_F(ChatScreenTest, aDragGoesOnWhenOlderMessagesCome)
{
    enter("Anna Keller");
    rest();
    server.tell("hold chat.hGetMessages");
    for (int i = 0; i < 12; ++i)
        drag({360, 250}, {360, 1100}, 100);
    seconds(1);
    const auto before = chat().messages().size();
    // The finger goes down before the page is released and stays down, so the older messages
    // arrive in the middle of a drag.
    press(360, 900);
    move(360, 800);
    move(360, 700);
    frames();
    const auto read = textsBetween(300, 1000);
    server.tell("release");
    EXPECT_TRUE(untilTrue([&] { return chat().messages().size() > before; }));
    frames(3);
    EXPECT_EQ(textsBetween(300, 1000), read);
    // From 700 to 760 the finger takes the rows 60 further down. The band moves along, from 300 to
    // 1000 into 360 to 1060, and 60 is taken off each position, so the new list equals the old one
    // only if the drag went on without a jump.
    move(360, 760);
    frames();
    EXPECT_EQ(textsBetween(360, 1060, 60), read);
    release(360, 760);
}

TEST_F(ChatScreenTest, newsTakeNoMessageOutOfTheUsersHand)
{
    enter("Anna Keller");
    const auto hear = [this](const QString& text) {
        server.tell("sayin " + chat().uid() + " " + chat().partner()->uid() + " " + text);
        EXPECT_TRUE(untilTrue([&] { return lastText() == text; }));
    };
    const QPointF row = centre("which one first?");
    // The press begins before the message comes and becomes a long one after it, so the news falls
    // in between and must not keep the menu from opening.
    press(row.x(), row.y());
    seconds(0.3);
    hear("One");
    seconds(1.2);
    EXPECT_TRUE(sees("Copy")) << texts().join(" | ").toStdString();
    release(row.x(), row.y());
    back();

    press(360, 400);
    seconds(0.1);
    move(360, 500);
    frames();
    const auto read = textsBetween(200, 900);
    hear("Two");
    // The finger goes on from 500 to 700, so the band of 200 to 900 is looked for between 400 and
    // 1100 and its texts 200 lower.
    move(360, 700);
    frames();
    EXPECT_EQ(textsBetween(400, 1100, 200), read);
    release(360, 700);
    seconds(1);
    EXPECT_FALSE(sees("Two")) << "the user reads further up";

    // Brings the list back to its end, where a new message has to come into view even if a finger
    // was resting on the list when it arrived.
    drag({360, 900}, {360, 100}, 100);
    seconds(2);
    press(360, 400);
    hear("Three");
    takeFingers();
    seconds(1);
    // The text has to stand clear above the line for writing and not just be drawn somewhere
    // behind it.
    EXPECT_LT(centre("Three").y(), composerY() - Config::FINGER_SIZE_DOT_5());
    EXPECT_TRUE(sees("Three"));
}

TEST_F(ChatScreenTest, whatHangsBelowTheBarCoversNoMessageForGood)
{
    enter("Partner", "android");
    // The first heading of a short chat is on screen, so its height tells whether the rows make
    // room for the notice and take the room back afterwards.
    const double first = centre("TODAY").y();
    Reachability::setNetwork(false);
    EXPECT_TRUE(untilTrue([&] { return centre("TODAY").y() == first + Config::FINGER_SIZE_DOT_5(); }));
    Reachability::setNetwork(true);
    EXPECT_TRUE(untilTrue([&] { return centre("TODAY").y() == first; }));
}

TEST_F(ChatScreenTest, theBarFollowsThePartnersNewName)
{
    enter("Anna Keller");
    ASSERT_TRUE(sees("Anna Keller"));
    // The new name comes in as a profile with the partner's uid; the chat itself is not touched.
    ProfileQueue::take(
        QJsonArray {QJsonObject {{"uid", chat().partner()->uid()}, {"hash", "new"}, {"name", "Anna Berger"}}});
    seconds(0.5);
    EXPECT_TRUE(sees("Anna Berger"));
    EXPECT_FALSE(sees("Anna Keller"));
}

TEST_F(ChatScreenTest, theFirstMessageThatDoesNotFitIsSeenToItsEnd)
{
    enter("Partner");
    server.tell("say " + QString("A long letter about everything. ").repeated(20));
    ASSERT_TRUE(until("A long letter"));
    seconds(1);
    const auto seen = textsBetween(100, 1200);
    // If any part of the letter were still hidden below, this drag would bring it up. Unchanged
    // positions mean that its end was already in view.
    drag({360, 900}, {360, 500}, 300);
    seconds(1);
    EXPECT_EQ(textsBetween(100, 1200), seen);
}

TEST_F(ChatScreenTest, whoGivesThePinStillSeesTheNewestMessage)
{
    enter("Lucía Fernández");
    const auto setPin = [this](const QString& pin) {
        chat().setPin(pin);
        ChatManager::S_PIN.invoke(true);
        seconds(0.5);
    };
    setPin("123456");
    write(QString("Many words ").repeated(50) + "end");
    send();
    ASSERT_TRUE(untilTrue([] { return chat().messages().back()->id() > 0; }));
    seconds(1);
    const auto seen = textsBetween(100, 1200);
    setPin(ChatVO::NO_PIN);
    // Without the pin the same message looks different. This check gives the next one its weight:
    // the view has really changed and must come back as it was.
    EXPECT_NE(textsBetween(100, 1200), seen);
    setPin("123456");
    EXPECT_EQ(textsBetween(100, 1200), seen);
}

TEST_F(ChatScreenTest, aChatWithoutMessagesSaysThatTheServerIsAway)
{
    enter("Partner", "android");
    // The server goes away while the user is in the list, so the other chat opens with no messages
    // to show.
    back();
    server.tell("away 4");
    tap("Anna Keller");
    EXPECT_TRUE(until("Server is not reachable"));
    const auto isOpenSoon = [this] {
        seconds(1); // the app looks for the server now and then
        return isOpen();
    };
    EXPECT_TRUE(untilTrue(isOpenSoon, 30));
    EXPECT_FALSE(sees("Server is not reachable"));
}

TEST_F(ChatScreenTest, aTextTooLongStaysWithItsWriter)
{
    enter("Partner");
    write(QString(2001, 'a'));
    send();
    EXPECT_TRUE(sees("current message lenght is 2001"));
    choose("Ok");
    // Writing nothing only taps into the line, so the backspace takes one letter off: 2001 letters
    // become 2000, which the server accepts.
    write({});
    pressKey("backspace");
    send();
    EXPECT_TRUE(isConfirmed(QString(2000, 'a')));
}

TEST_F(ChatScreenTest, anEditSurvivesADialogAndReplacesItsMessage)
{
    // The last message and the number of messages are compared further down, so nothing else may
    // join the chat in between.
    server.tell("echo off");
    enter("Partner");
    write("Frist");
    send();
    EXPECT_TRUE(isConfirmed("Frist"));
    const auto count = chat().messages().size();
    // These words stand in the line when the edit begins. The edit takes their place and has to
    // give them back once it is sent.
    write("By the way");
    hold("Frist");
    choose("Edit");
    hold("Haha, no way!");
    back(); // closes the menu
    write(" of all");
    send();
    EXPECT_TRUE(isConfirmed("Frist of all"));
    EXPECT_EQ(chat().messages().size(), count);
    EXPECT_TRUE(sees("By the way")) << "what else was being written is there again";

    hold("Frist of all");
    choose("Remove");
    choose("Delete");
    EXPECT_TRUE(untilTrue([&] { return !sees("Frist of all"); }));
}

TEST_F(ChatScreenTest, whosePhoneIsAheadMayTakeBackWhatHeHasJustWritten)
{
    server.tell("expect The time of your phone is wrong"); // says the payments server
    // The phone runs 45 minutes ahead. Measured by its clock alone, a message just confirmed could
    // look 45 minutes old and be taken for too old to change.
    enter("Partner", "desktop", 45 * 60'000);
    write("Frist");
    send();
    EXPECT_TRUE(isConfirmed("Frist"));
    hold("Frist");
    EXPECT_TRUE(sees("Edit") && sees("Remove"));
}

TEST_F(ChatScreenTest, aPictureGoesFromItsViewerOnlyOnceItsUserHasSaidSo)
{
    server.tell("echo off");
    enter("Partner");
    write("Look");
    send();
    EXPECT_TRUE(isConfirmed("Look"));
    LightBox::previewBitmap(make<ImageBitmapData>("picture", 100, 100, false, 0xFF00FF00), nullptr, nullptr);
    seconds(1);
    // The action is executed twice. Cancel has to leave both the picture and the message, and only
    // Delete may take the two away.
    const auto action = make<RemoveImageAction>(*chat().messages().back());
    action->execute();
    seconds(1);
    choose("Cancel");
    EXPECT_TRUE(LightBox::isShowing());
    EXPECT_EQ(lastText(), "Look");
    action->execute();
    seconds(1);
    choose("Delete");
    EXPECT_FALSE(LightBox::isShowing());
    EXPECT_TRUE(untilTrue([] { return lastText() != "Look"; }));
}

TEST_F(ChatScreenTest, aTextThatIsRefusedLateIsNoPartOfAnEdit)
{
    server.tell("echo off");
    enter("Partner");
    write("Right");
    send();
    EXPECT_TRUE(isConfirmed("Right"));
    // Without its key the chat has to be asked for before anything leaves.
    const QString key = chat().securityKey();
    chat().updateSecurityKey({});
    const char* const api = "URL_PHP_CORE_SERVER";
    const QString address = Settings::text(api);
    // The app's requests now go where nobody answers. The address is put back only after the edit
    // has begun, so that the refusal falls into the middle of it.
    Settings::set(api, "http://127.0.0.1:1/");
    write("Refused");
    send();
    hold("Right");
    choose("Edit");
    server.tell("fail chat.get chat.01 No chat");
    Settings::set(api, address);
    EXPECT_TRUE(until("Message not sent"));
    EXPECT_FALSE(sees("Refused"));
    chat().updateSecurityKey(key);
    write(" now");
    send();
    EXPECT_TRUE(isConfirmed("Right now"));
    // The refused words had to stay out of the line during the edit and come back once it is done.
    EXPECT_TRUE(sees("Refused"));
}

TEST_F(ChatScreenTest, aTextThatTheServerRefusesIsTheUsersAgain)
{
    enter("Partner");
    const QString last = lastText();
    server.tell("refuse You are blocked");
    write("Long and good words");
    send();
    EXPECT_TRUE(until("You have been blocked"));
    // The refused message leaves the list again, and its words return to the line for writing.
    EXPECT_EQ(lastText(), last);
    EXPECT_TRUE(sees("Long and good words"));
}

TEST_F(ChatScreenTest, aTextThatIsRefusedAfterItsWriterLeftWaitsInItsChat)
{
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "nobody leaves a chat quickly enough there";
#endif
    enter("Partner");
    server.tell("refuse You are blocked");
    // The slower answers give the user time to be in another chat before the refusal arrives.
    server.tell("slow 1000");
    write("Long and good words");
    send();
    back();
    open("Anna Keller");
    back();
    // These are words from the chat that was left. The list shows them again once the refused
    // message is gone.
    EXPECT_TRUE(until("Haha, no way!"));
    EXPECT_FALSE(sees("Long and good words"));
    server.tell("slow 0");
    open("Partner");
    EXPECT_TRUE(sees("Long and good words"));
}

TEST_F(ChatScreenTest, whoWritesBeforeTheChatIsOpenKeepsHisWords)
{
    enter("Partner");
    back();
    beginSlowGroup();
    write("Hello");
    send();
    EXPECT_TRUE(sees("Message not sent"));
    EXPECT_TRUE(sees("Hello"));
}

TEST_F(ChatScreenTest, whatIsWrittenForOneChatNeverReachesTheOneThatWasJustSlidingIn)
{
    enter("Partner");
    const auto partner = make<ChatScreenData>();
    partner->chatVO = ChatManager::getCurrentChat();
    back();
    MobileGui::showChatScreen(partner);
    // A few frames leave the chat half way in, and the next line makes sure that it is still
    // moving when the other one is begun.
    frames(4);
    ASSERT_TRUE(MobileGui::centerScreen->busy());
    beginSlowGroup();
    // Neither the chat that was sliding in nor the new group is current here, so the words have
    // nobody to go to.
    EXPECT_FALSE(ChatManager::getCurrentChat());
    write("Only for the two of you");
    send();
    EXPECT_TRUE(sees("Message not sent"));
    // The earlier chat must not have kept the words as its own half-written message either.
    EXPECT_NE(partner->chatVO->message(), "Only for the two of you");
}

TEST_F(ChatScreenTest, whoseVoiceDoesNotArriveHearsOfIt)
{
    enter("Partner");
    ChatManager::sendVoice(make<LocalSoundFileData>("/recorded.mp4", 3)); // nothing was recorded
    EXPECT_TRUE(until("Message not sent"));
}

TEST_F(ChatScreenTest, aVoiceThatTheServerDoesNotHaveYetCanBeHeardAndStopped)
{
    enter("Lucía Fernández");
    QString text;
    ASSERT_TRUE(untilTrue([&] { // the first page is too short for it
        for (const auto& message : chat().messages())
            if (message->systemMessageVO() && message->systemMessageVO()->voiceVO())
                text = message->unparsedText();
        return !text.isEmpty();
    }));
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    // The text of a voice that the chat already has is sent once more while there is no
    // connection.
    ChatManager::sendMessage(text);
    seconds(0.5);
    const auto message = chat().messages().back();
    // A negative id marks a message that has not got one from the server yet.
    ASSERT_LT(message->id(), 0);
    const auto voice = message->systemMessageVO()->voiceVO();
    playLastVoice();
    EXPECT_TRUE(untilTrue([&] { return voice->isPlaying; }));
}

TEST_F(ChatScreenTest, whoCannotHearAVoiceIsToldWhy)
{
    enter("Partner");
    // A voice message put together by hand, with a uid for which there is no recording. Its 7
    // seconds give a length that playLastVoice can find.
    ChatManager::sendMessage(ChatSystemMsgVO::write({{"type", "voice"}, {"method", "voiceSent"},
        {"additionalData", QJsonObject {{"uid", "gone"}, {"duration", 7}}}}));
    seconds(1);
    server.tell("expect No such file");
    playLastVoice();
    EXPECT_TRUE(until(Lang::somethingWentWrong));
}

TEST_F(ChatScreenTest, aChatThatCanNotBeOpenedIsLeftAndItsUserHearsWhy)
{
    enter("Partner");
    server.tell("expect No chat");
    // In the first round the server gets no order, and the link to an unknown chat is the only
    // cause. The others have the request refused and answered with nonsense.
    for (const auto& [order, words] : {std::pair {"", Lang::somethingWentWrong},
             {"fail chat.get core.11 Too many requests", Lang::somethingWentWrong},
             {"nonsense on", Lang::TEXT_SERVER_CANNT_RESPOND}}) {
        if (*order)
            server.tell(order);
        Application::onInvoke().call("openUrl", {"morvane://conv/gone"});
        EXPECT_TRUE(until(words)) << order;
        // The second round waits for the same words as the first, so the earlier notice has to be
        // gone by then.
        seconds(4);
        EXPECT_EQ(MobileGui::mainScreenClass(), &Screens::RootScreen) << order;
    }
}

TEST_F(ChatScreenTest, aLinkToATraderOpensTheChatWithHim)
{
    enter("Partner");
    Application::onInvoke().call("openUrl", {"morvane://user/7"});
    // The number in the link is not the uid of the partner: 7 has to be resolved to u2011 before
    // the chat can open.
    EXPECT_TRUE(untilTrue([] { return isOpen() && chat().partner()->uid() == "u2011"; }));
}

TEST_F(ChatScreenTest, whatIsWrittenOfflineLeavesOnceAndInOrder)
{
    server.tell("echo off");
    enter("Partner", "android");
    Reachability::setNetwork(false);
    server.tell("drop");
    EXPECT_TRUE(until("No connection"));
    for (const char* text : {"One", "Two"}) {
        write(text);
        send();
        EXPECT_TRUE(sees(text));
    }
    // Both unsent messages are counted already. An unchanged number afterwards means that each was
    // confirmed in its place and none was added twice, with One at count - 2 and Two behind it.
    const auto count = chat().messages().size();
    Reachability::setNetwork(true);
    EXPECT_TRUE(isConfirmed("Two"));
    EXPECT_TRUE(untilTrue([this] { return !sees("No connection"); }));
    EXPECT_EQ(chat().messages().size(), count);
    EXPECT_EQ(chat().messages()[count - 2]->text(), "One");
}

TEST_F(ChatScreenTest, aForwardedMessageLeadsBackHomeFromTheChatItCameFrom)
{
    enter("Partner");
    // Static because the lambda below captures nothing. It keeps the answer function so that the
    // test can choose the addressee itself.
    static ChatNeighbours::OnChosen chosen;
    // Stands in for the choice of an addressee: it passes through that screen and ends at the root
    // screen, from where the chat is opened again.
    ChatNeighbours::chooseAddressee = [](const ChatNeighbours::OnChosen& answer) {
        chosen = answer;
        MobileGui::changeMainScreen(Screens::SelectAdresseeScreen);
        MobileGui::changeMainScreen(Screens::RootScreen);
    };
    const QString here = chat().uid();
    write("Half a letter");
    hold("Haha, no way!");
    choose("Forward message");
    // The message goes back to the chat it was taken from, where a half-written text is waiting as
    // well.
    chosen({.chatUID = here});
    ASSERT_TRUE(untilTrue(&isOpen));
    seconds(1);
    EXPECT_TRUE(sees("Half a letter"));
    choose("Forward message");
    EXPECT_TRUE(until("Demo User"));
    EXPECT_FALSE(sees("Forward message"));
    back();
    EXPECT_EQ(MobileGui::mainScreenClass(), &Screens::RootScreen);
}

TEST_F(ChatScreenTest, whatIsHalfWrittenWaitsInItsOwnChat)
{
    enter("Partner", "android");
    write("Half a letter");
    pressKey("back"); // the keyboard
    back();
    open("Anna Keller");
    EXPECT_FALSE(sees("Half a letter"));
    back();
    open("Partner");
    EXPECT_TRUE(sees("Half a letter"));
    send();
    EXPECT_TRUE(isConfirmed("Half a letter"));
    // The text had been kept when the chat was left, so sending it must also clear what was kept.
    back();
    open("Partner");
    EXPECT_TRUE(sees(emptyComposer));
}

TEST_F(ChatScreenTest, whoMayWriteHasAComposer)
{
    enter("Partner");
    back();
    // The middle of the second of five tabs: on a stage 720 wide, 1.5 fifths are 216.
    tap(1.5 * stage().width() / 5, stage().height() - Config::TOP_BAR_HEIGHT() / 2.0);
    ASSERT_TRUE(until("Market news"));
    seconds(1);
    open("Market news");
    EXPECT_FALSE(sees(emptyComposer));
    // Channel and user, in the order that moderator, banin and unbanin all take them.
    const QString whom = chat().uid() + ' ' + Auth::uid();
    server.tell("moderator " + whom + " on");
    EXPECT_TRUE(until(emptyComposer));

    const QString reason = "Unfortunately you have been banned";
    server.tell("banin " + whom + " 5");
    EXPECT_TRUE(until(reason));
    seconds(5); // the toast says the same
    EXPECT_TRUE(sees(reason));
    EXPECT_FALSE(sees(emptyComposer));
    reconnect();
    EXPECT_TRUE(sees(reason)) << "also in a list that was filled anew";
    server.tell("unbanin " + whom);
    EXPECT_TRUE(until(emptyComposer));

    const auto ban = make<UserBanData>();
    ban->banEndTime = serverTime() + 30;
    // Both steps are needed: the ban is recorded with Auth, and the signal tells the open screen
    // about it.
    Auth::addBan(chat().uid(), ban);
    ChatManager::S_BANNED_IN_CHAT.invoke(chat().uid(), ban);
    // The ban lasts 30 seconds. After 20 the line for writing is still missing; after 35 it has to
    // be back, though no message has said so.
    seconds(20);
    EXPECT_FALSE(sees(emptyComposer));
    seconds(15);
    EXPECT_TRUE(sees(emptyComposer)) << "nobody tells that it has run out";
}

TEST_F(ChatScreenTest, aFlightChangesTheDays)
{
    const QByteArray home = qgetenv("TZ");
    qputenv("TZ", "UTC");
    enter("Partner");
    write("Landed");
    send();
    EXPECT_TRUE(isConfirmed("Landed"));
    ASSERT_TRUE(sees("TODAY"));
    // In a TZ value the number is what has to be added to local time to reach UTC, so FAR12 lies
    // 12 hours behind and FAR-14 lies 14 ahead. At 10:00 UTC the first gives 22:00 of the day
    // before, at 15:00 the second gives 05:00 of the next day.
    qputenv("TZ", Clock::localTime().time().hour() < 12 ? "FAR12" : "FAR-14"); // where it is another day
    Application::onActivate().call();
    seconds(0.5);
    // The message is only moments old and belongs to today in either zone, so its heading has to
    // be worked out anew together with the date.
    EXPECT_TRUE(sees("TODAY"));
    // An unset variable reads as an empty array, so it is removed again and not left behind with a
    // value.
    home.isEmpty() ? qunsetenv("TZ") : qputenv("TZ", home);
}

TEST_F(ChatScreenTest, whoFindsHisFriendBusyIsBackInTheChat)
{
    enter("Partner");
    CallManager::place({.userUID = "u2009"});
    ASSERT_TRUE(until("is in another call"));
    seconds(1);
    EXPECT_TRUE(sees("The meeting moves to Thursday"));
}

TEST_F(ChatScreenTest, aStrangerIsReadOnceHeIsAContact)
{
    hearFromStranger();
    EXPECT_FALSE(sees("Hello, do you know me?"));
    seconds(5); // until the banner has gone
    choose("Add to Contacts");
    EXPECT_TRUE(until("Hello, do you know me?"));
    EXPECT_FALSE(sees("The contact is not in your contact list"));
}

TEST_F(ChatScreenTest, whoCouldNotBeAddedIsStillAStrangerAndTheUserHearsWhy)
{
    hearFromStranger();
    seconds(5); // until the banner has gone
    // For a lost connection the app has words of its own, while a refusal by the server is shown
    // in the server's words. The stranger has to stay one both times.
    for (const auto& [error, words] : {std::pair("io", Lang::alertProvideInternetConnection.text()),
             {"memo.01 The book is full", QStringLiteral("The book is full")}}) {
        server.tell(QStringLiteral("fail memobook.addContact ") + error);
        choose("Add to Contacts");
        EXPECT_TRUE(until(words));
        EXPECT_TRUE(sees("The contact is not in your contact list"));
        seconds(5);
    }
    // Nothing is ordered to fail any more, so the same button now succeeds.
    choose("Add to Contacts");
    EXPECT_TRUE(until("Hello, do you know me?"));
}

TEST_F(ChatScreenTest, whoWasAddedOnTheOtherPhoneIsNoStrangerHere)
{
    hearFromStranger();
    addElsewhere();
    Application::onActivate().call();
    EXPECT_TRUE(until("Hello, do you know me?"));
    EXPECT_FALSE(sees("The contact is not in your contact list"));
}

TEST_F(ChatScreenTest, aPhoneThatSleptHearsOfTheNewContactWithItsNextConnection)
{
    hearFromStranger();
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    addElsewhere();
    // The app comes to the front while it has no connection. The new contact still has to become
    // known once the connection is back.
    Application::onActivate().call();
    seconds(6);
    EXPECT_TRUE(until("Hello, do you know me?"));
}

TEST_F(ChatScreenTest, whoWasAnsweredOnTheOtherPhoneIsNoStrangerHere)
{
    hearFromStranger();
    // The sender is the signed-in user himself, so this is his own answer given on another device,
    // and an answer is enough to make the other one known.
    server.tell("sayin " + ChatManager::getCurrentChat()->uid() + ' ' + Auth::uid() + " I do");
    EXPECT_TRUE(until("Hello, do you know me?"));
    EXPECT_TRUE(sees("I do"));
    EXPECT_FALSE(sees("The contact is not in your contact list"));
}

TEST_F(ChatScreenTest, whoWasAnsweredElsewhereWithoutAConnectionHereIsNoStrangerEither)
{
    hearFromStranger();
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    const auto chat = ChatManager::getCurrentChat();
    server.tell("sayin " + chat->uid() + ' ' + Auth::uid() + " I do");
    // The partner writes last. The user's own answer is therefore not the newest message and has
    // to be noticed further up among the missed ones.
    server.tell("sayin " + chat->uid() + ' ' + chat->partner()->uid() + " I am glad");
    seconds(6);
    EXPECT_TRUE(until("Hello, do you know me?"));
    EXPECT_TRUE(until("I do"));
    EXPECT_FALSE(sees("The contact is not in your contact list"));
}

TEST_F(ChatScreenTest, whatWasReadByItsBannerCountsNoMoreWhenTheListSlidesIn)
{
    enter("Partner");
    back();
    // Counts the texts that are exactly "1". Others may be on screen besides the number of unread
    // messages, so only the difference to the count from before is used.
    const auto counts = [this] { return texts().count("1"); };
    const auto before = counts();
    server.tell("say Good news");
    ASSERT_TRUE(until("sent you a message"));
    seconds(1);
    EXPECT_EQ(counts(), before + 1);
    tap("sent you a message");
    ASSERT_TRUE(untilTrue(&isOpen));
    seconds(1);
    pressKey("back");
    // A moment short enough that the list is still sliding in, which the next line makes sure of.
    // The number must be gone by now and not only when the slide has ended.
    seconds(0.15);
    EXPECT_TRUE(MobileGui::centerScreen->busy() && sees("Anna Keller"));
    EXPECT_EQ(counts(), before);
}

TEST_F(ChatScreenTest, thePanelOfAnInvoiceDoesNotWaitForABlockedAccount)
{
    enter("Partner");
    askForMoney();
    server.tell("fail GET:europe/account 2015 Blocked");
    choose("Pay");
    ASSERT_TRUE(until("Acount is blocked"));
    seconds(1);
    tap("OK");
    seconds(1);
    EXPECT_TRUE(sees("Processing Invoice"));
    // The panel stays after the notice and must not go on showing that it waits for an account.
    EXPECT_FALSE(spins(stage()));
}

TEST_F(ChatScreenTest, anInvoiceIsNotPaidAgainWhileItsMoneyIsOnItsWay)
{
    enter("Partner");
    leaveWhilePaying();
    EXPECT_FALSE(sees("Processing Invoice"));
    // Both buttons of the card may only tell that the payment is pending. Neither may open the
    // panel or refuse the invoice.
    for (const char* button : {"Pay", "Cancel"}) {
        tap(button);
        EXPECT_TRUE(until("Pending payment")) << button;
        rest();
        // The second button brings up the same words, so the first notice must not be there any
        // more to be mistaken for the new one.
        seconds(4); // the notice has gone
        EXPECT_FALSE(sees("Processing Invoice") || sees("Pending payment"));
    }
    server.tell("release");
    EXPECT_TRUE(until("You accepted payment")) << "he refused what was on its way";
}

TEST_F(ChatScreenTest, anInvoiceWaitsForNoOtherOne)
{
    enter("Partner");
    leaveWhilePaying();
    write("invoice 4 EUR");
    send();
    ASSERT_TRUE(until("EUR 4"));
    seconds(1);
    const double second = centre("EUR 4").y();
    const auto shown = TextFinder(stage()).texts();
    // Both cards have a Pay button, and the one of the second invoice is the one that lies below
    // its amount.
    const auto pay = std::ranges::find_if(
        shown, [&](const auto& found) { return found.text == "Pay" && found.box.center().y() > second; });
    ASSERT_NE(pay, shown.end());
    tap(pay->box.center().x(), pay->box.center().y());
    ASSERT_TRUE(until("Destination user"));
    seconds(1);
    choose("SEND");
    EXPECT_TRUE(until("Invoice has been paid"));
    // The first payment is still held and the second has been completed, so the hold concerns one
    // call and does not keep the other waiting.
    EXPECT_EQ(server.callsOf("PUT:money/send"), 2);
}

TEST_F(ChatScreenTest, anInvoiceCanBePaidOnATurnedPhone)
{
    enter("Partner");
    beginToPay();
    ASSERT_TRUE(until("Destination user"));
    seconds(1);
    stage().resize({1280, 720});
    seconds(1);
    EXPECT_FALSE(sees("Purpose of payment")) << "the chat shows beside the panel";
    choose("SEND");
    EXPECT_TRUE(until("Invoice has been paid"));
}

TEST_F(ChatScreenTest, anInvoiceThatIsTakenBackIsNoLongerPaid)
{
    enter("Partner");
    beginToPay();
    ASSERT_TRUE(until("Destination user"));
    takeInvoiceBack();
}

TEST_F(ChatScreenTest, whatWaitsForThePasswordEndsWithItsInvoice)
{
    enter("Partner");
    beginToPay();
    payUntilThePasswordIsWanted();
    takeInvoiceBack();
    EXPECT_FALSE(sees("Forgot password")) << "nobody wants it any more";
    // The refused attempt is the only one. Closing the question for the password must not send the
    // money once more.
    EXPECT_EQ(server.callsOf("PUT:money/send"), 1);
}

TEST_F(ChatScreenTest, whatIsPaidCanNotBeTakenBack)
{
    enter("Partner");
    beginToPay();
    ASSERT_TRUE(until("Destination user"));
    seconds(1);
    choose("SEND");
    ASSERT_TRUE(until("Invoice has been paid"));
    // Leaves time for the changes that the payment itself causes, so that they are counted before
    // the cancellation and not taken for the answer to it.
    seconds(3);
    rest();
    // The app answers a cancellation with a message change of its own, which the server writes
    // into its log.
    const auto changes = [this] { return server.log().count("WS msgChange"); };
    const auto marked = changes();
    cancelInvoice();
    EXPECT_TRUE(untilTrue([&] { return changes() > marked; })) << "its sender hears that it is paid";
    EXPECT_TRUE(sees("Invoice has been paid"));
}

TEST_F(ChatScreenTest, beforeMoneyLeavesLateTheServerIsAskedForItsInvoice)
{
    enter("Partner");
    beginToPay();
    // In the first round the question about the invoice fails, in the second the answer holds no
    // message. Both orders are given only when the password is wanted, so they meet the question
    // asked just before the money would be sent again.
    for (const char* order :
        {"fail chat.hGetMessages core.10 Database", "answer chat.hGetMessages {\"messages\":[]}"}) {
        payUntilThePasswordIsWanted();
        server.tell(order);
        type("bank123");
        tap("OK");
        EXPECT_TRUE(untilTrue([&] { return !sees("Processing Invoice"); }));
        seconds(1);
        // After a failed question the user is told so and may pay once more, which leads into the
        // second round. After the empty answer the panel simply stays closed.
        if (sees("Server cannot respond")) {
            tap("Ok");
            seconds(1);
            choose("Pay");
        }
    }
    EXPECT_FALSE(sees("Processing Invoice")) << "it was taken back";
    // Each round has one payment refused for want of the password, and none may follow after the
    // password was given.
    EXPECT_EQ(server.callsOf("PUT:money/send"), 2) << "both refused";
}

TEST_F(ChatScreenTest, anInvoiceNamesWhoGetsTheMoneyAsTheBankDoes)
{
    payChanged("Peter Novák", [](auto& invoice) {
        // Uid and name are made to contradict each other. The name has to come from the uid,
        // whatever the invoice says.
        invoice.fromUserUID = "u2015";
        invoice.fromUserName = "Anna Keller";
    });
    ASSERT_TRUE(until("Destination user"));
    EXPECT_TRUE(sees("Peter Novák"));
    EXPECT_FALSE(sees("Anna Keller"));
}

TEST_F(ChatScreenTest, nobodyPaysWhomTheBankDoesNotKnow)
{
    // The escape is an ellipsis, which the card shows in place of a name for a uid that nobody
    // has.
    payChanged("\u2026", [](auto& invoice) { invoice.fromUserUID = "nobody"; });
    EXPECT_TRUE(until("The user was not found"));
    EXPECT_FALSE(sees("Processing Invoice"));
}

TEST_F(ChatScreenTest, whomAnInvoiceHidesStaysHidden)
{
    // Unlike another false name, this one must not be replaced by the name that belongs to the
    // uid.
    payChanged("Secret", [](auto& invoice) { invoice.fromUserName = "Secret"; });
    ASSERT_TRUE(until("Destination user"));
    EXPECT_TRUE(sees("Secret"));
}

TEST_F(ChatScreenTest, whoPaysAnInvoiceSidewaysSeesTheFeeAndTheAmount)
{
    enter("Partner");
    beginToPay();
    ASSERT_TRUE(until("Commission"));
    const auto summary = std::static_pointer_cast<TextField>(TextFinder(stage()).find("Commission")->node);
    const auto isSeen = [&](const char* caption) {
        // The captions stand in one text field together, so each is found by the place of its
        // first character.
        const auto box = summary->characterBox(int(summary->text().indexOf(caption)));
        const double valueHeight = 2 * box->height();
        return summary->toStage(box->topLeft()).y() > TextFinder(stage()).find("1234.56 EUR")->box.bottom()
            && summary->toStage(box->topLeft()).y() + valueHeight < TextFinder(stage()).find("SEND")->box.top();
    };
    for (const QSize size : {QSize(1280, 720), QSize(720, 1280)}) {
        stage().resize(size);
        seconds(0.5);
        EXPECT_TRUE(isSeen("Amount") && isSeen("Commission")) << size.width();
    }
}

TEST_F(ChatScreenTest, aMessageTappedAboveAPaymentOpensItsChat)
{
    enter("Partner");
    beginToPay();
    server.tell("stranger Hello, do you know me?");
    ASSERT_TRUE(until("Stranger sent you a message"));
    seconds(1);
    choose("Stranger sent you a message");
    EXPECT_TRUE(until("The contact is not in your contact list"));
}

TEST_F(ChatScreenTest, aChatThatEndsTakesItsPictureAlong)
{
    enter("Partner");
    LightBox::previewBitmap(make<ImageBitmapData>("picture", 100, 100, false, 0xFF00FF00), nullptr, nullptr);
    seconds(1);
    // The user who is removed is the signed-in one, so the chat is over for him. The viewer lies
    // above the chat and has to close along with it.
    const QJsonObject removal {{"chatUID", chat().uid()}, {"userUid", Auth::uid()}};
    server.tell("packet " + Json::write(QJsonObject {{"method", "chatUserRemove"}, {"data", removal}}));
    EXPECT_TRUE(untilTrue([] { return MobileGui::mainScreenClass() == &Screens::RootScreen; }));
    EXPECT_FALSE(LightBox::isShowing());
}

TEST_F(ChatScreenTest, aQuestionFoldsWhileSomebodyReads)
{
    server.tell("expect No channel"); // a private chat plays the public one
    enter("Partner");
    Store::save(Store::VAR_DO_NOT_SHOW_QUESTION_RULES, true); // they would lie above it
    makeItAbout("u2001", "public");
    EXPECT_TRUE(sees("Reward:10 EUR") && sees("open on Mondays"));
    // A drag of 100 is enough to fold the question. Its last words vanish while its first ones
    // stay, and a tap on those unfolds it again.
    drag({360, 800}, {360, 700});
    seconds(1);
    EXPECT_FALSE(sees("open on Mondays"));
    choose("Which museum");
    EXPECT_TRUE(sees("open on Mondays"));
}

TEST_F(ChatScreenTest, anAnswerKnowsItsQuestionWhicheverTabCameFirst)
{
    // The order names the question, the writer and his answer. The test never opens the question
    // itself, so the answer's chat has to find it on its own.
    server.tell("replies q1 u2001 At the old mill");
    enter("Partner");
    back();
    choose("Ravlo");
    ASSERT_TRUE(until("At the old mill"));
    choose("At the old mill");
    EXPECT_TRUE(until("Where can one swim in the lake?"));
    EXPECT_TRUE(until("I'm satisfied"));
}

TEST_F(ChatScreenTest, whoAskedMayBeSatisfied)
{
    server.tell("expect No question"); // it is the test's own
    enter("Partner");
    makeItAbout(Auth::uid(), "que");
    EXPECT_TRUE(sees("I'm satisfied") && sees("+2 answers"));

    // The promised tips come first, and the answer is accepted with them.
    beginToReward();
    // The answers are asked for once more before the money goes, and the list from before has been
    // used up by the first tap.
    listAnswers({chat().uid()});
    tap("Next");
    EXPECT_TRUE(untilTrue([this] { return server.callsOf("question.closeAnswer") == 1; }));
    EXPECT_TRUE(untilTrue([this] { return server.callsOf("question.isPaid") >= 1; }));
}

TEST_F(ChatScreenTest, nobodyPaysForAnAnswerWhoseWriterHasLeft)
{
    server.tell("expect No question");
    enter("Partner");
    makeItAbout(Auth::uid(), "que");
    beginToReward();
    // The writer's chat disappears from the list between the first tap and the last button, so the
    // second question has to stop the payment.
    listAnswers({});
    tap("Next");
    EXPECT_TRUE(until("Chat is closed"));
    seconds(1);
    EXPECT_FALSE(sees("Wallet to charge") || sees("I'm satisfied")) << texts().join(" | ").toStdString();
    EXPECT_EQ(server.callsOf("PUT:money/send"), 0);
}

TEST_F(ChatScreenTest, anAnswerIsAcceptedOnlyIfTheServerStillHasIt)
{
    server.tell("replies q1 u2001 At the old mill");
    enter("Partner");
    back();
    choose("Ravlo");
    ASSERT_TRUE(until("At the old mill"));
    choose("At the old mill");
    ASSERT_TRUE(until("I'm satisfied"));
    // An error does not say that the answer is gone, so the button has to come back. Only the
    // empty list ordered further down closes the chat, and in neither case may the answer be
    // accepted.
    server.tell("fail question.getAnswers que..99 Try later");
    choose("I'm satisfied");
    EXPECT_TRUE(until("Try later"));
    EXPECT_TRUE(until("I'm satisfied"));
    listAnswers({});
    choose("I'm satisfied");
    EXPECT_TRUE(until("Chat is closed"));
    EXPECT_FALSE(sees("I'm satisfied"));
    EXPECT_EQ(server.callsOf("question.closeAnswer"), 0);
}

TEST_F(ChatScreenTest, anAcceptedAnswerLeavesNothingToChoose)
{
    server.tell("replies q1 u2001 At the old mill");
    enter("Partner");
    back();
    choose("Ravlo");
    ASSERT_TRUE(until("At the old mill"));
    choose("At the old mill");
    ASSERT_TRUE(until("I'm satisfied"));
    ASSERT_TRUE(until("+1 answer")) << texts().join(" | ").toStdString();
    server.tell("expect Closed before");
    server.tell("cut question.closeAnswer");
    choose("I'm satisfied");
    // Checked twice: soon after the tap and again once the question counts as resolved, so that
    // neither moment brings the buttons back.
    const auto areGone = [this] { return !sees("I'm satisfied") && !sees("+1 answer"); };
    EXPECT_TRUE(areGone()) << texts().join(" | ").toStdString();
    ASSERT_TRUE(untilTrue([] { return chat().getQuestion()->status() == "resolved"; }, 20));
    seconds(1);
    EXPECT_TRUE(areGone()) << texts().join(" | ").toStdString();
}

TEST_F(ChatScreenTest, theRulesBeginWithWhoPays)
{
    enter("Partner");
    makeItAbout("u2001", "que");
    static QString firstWords; // of a text that is longer than the screen
    // The plus turns the lambda into a plain function pointer, which is possible because it
    // captures nothing; that is also why firstWords is static. The text is taken from the dialog's
    // data, as the screen shows only a part of it.
    const Callback<const ScreenClass*, std::shared_ptr<ScreenData>, double> onDialog
        = +[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
              firstWords = std::static_pointer_cast<DialogData>(data)->text;
          };
    DialogManager::S_SHOW.add(onDialog);
    rest();
    tap("Read rules here");
    untilTrue([] { return !firstWords.isEmpty(); });
    // Taken off before the comparison, so that no later dialog writes into the text.
    DialogManager::S_SHOW.remove(onDialog);
    EXPECT_EQ(firstWords, Lang::questionInfoMorvane.text());
}

TEST_F(ChatScreenTest, damagedRecordsHarmNoChat)
{
    enter("Partner");
    // Each seed is one order to the server and is printed with a failure, so a bad case can be
    // picked out by its number.
    for (int seed = 1; seed <= 20; ++seed) {
        const double before = chat().messageID();
        server.tell(QStringLiteral("spoil %1").arg(seed));
        // The id grows when the damaged record has arrived, so each one is in the chat before the
        // next is sent.
        EXPECT_TRUE(untilTrue([&] { return chat().messageID() > before; })) << seed;
        rest();
        seconds(0.5);
        // Moves the rows down under the finger, so that the list also has to be drawn at other
        // places with the damaged records in it.
        drag({360, 400}, {360, 1000});
        seconds(0.5);
    }
    // Leaving and entering again makes the app build the chat once more from what it has, and a
    // message after that shows that it still takes in news.
    back();
    seconds(1);
    open("Partner");
    server.tell("say Still here");
    EXPECT_TRUE(until("Still here")) << texts().join(" | ").toStdString();
}
