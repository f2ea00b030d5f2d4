/*
 * Drives the chat engine from outside against a scripted server and checks what the user would see
 * and what the server is told: the order of the chats, their unread counts, their messages and the
 * reports of reading. The fixture hooks a letter log onto the signals of ChatManager and signs in;
 * a test then gives the server text commands through server.tell, acts through ChatManager, and
 * waits with untilTrue, because the answers come asynchronously. A hold, fail or answer command
 * has to be told before the action whose call it concerns. The engine's state is static, and so is
 * the log, so a test first brings lists, clock and screen into a known state and compares counts
 * with values it took itself.
 */
#include "support/EngineTest.h"

#include "Config.h"
#include "MobileGui.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Attention.h"
#include "platform/Clock.h"
#include "platform/Files.h"
#include "platform/Reachability.h"
#include "platform/Settings.h"
#include "sys/auth/Auth.h"
#include "sys/auth/SessionEnd.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/ChatUsersCollection.h"
#include "sys/chatManager/ForwardingManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/LatestChats.h"
#include "sys/chatManager/Strangers.h"
#include "sys/chatManager/SyncedChats.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/connectionManager/serverTime.h"
#include "sys/crypter/Crypter.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/imageManager/ImageUploader.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/sqlite/SQLite.h"
#include "sys/store/Store.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "type/TextMark.h"
#include "utils/Json.h"
#include "utils/findFirst.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/users/ChatUserVO.h"

#include <QFileInfo>

namespace {
// The helpers build on one another: openWithoutUnread uses cutOff, comeBack and reports, and
// reports begins with rest. Those that return nothing may use ASSERT, which leaves just the helper
// and not the test that called it; those that return a value have to use EXPECT, since ASSERT
// contains a plain return.
class ChatManagerTest : public EngineTest {
protected:
    ChatManagerTest()
    {
        // With the echo on, the partner would answer what a test sends and the counts of messages
        // would be higher. The one test that needs an answer turns it on again.
        server.tell("echo off");
        // Each signal leaves a letter of its own, so one string records which signals came, how
        // often and in which order. Comparing the whole string, as with "o", also fails on an
        // additional signal, while contains and count look at a single kind.
        ChatManager::S_LATEST.add(&log<'L'>);
        ChatManager::S_LATEST_REPOSITION.add(&log<'r'>);
        ChatManager::S_LATEST_OVERRIDE.add(&log<'o'>);
        ChatManager::S_MESSAGE.add(&log<'m'>);
        ChatManager::S_MESSAGE_UPDATED.add(&log<'u'>);
        ChatManager::S_CHAT_READY.add(&log<'R'>);
        ChatManager::S_CHAT_OPENED.add(&log<'O'>);
        ChatManager::S_ERROR_CANT_OPEN_CHAT.add(&log<'E'>);
        ChatManager::S_CHAT_STAT_CHANGED.add(&log<'s'>);
        ChatManager::S_CHAT_ENDED.add(&log<'X'>);
        ChatManager::S_PIN.add(&log<'p'>);
        ChatManager::S_HISTORICAL_MESSAGES.add(&log<'h'>);
        // Signing in comes last, so the signals it raises are already logged.
        signIn();
    }

    // The letter is a template argument and not a captured value, so every letter gives a plain
    // function without state. It takes no arguments, though a signal such as S_CHAT_READY hands a
    // chat to handlers that want one.
    template <char sign> static void log() { signs += QLatin1Char(sign); }
    // Static, because the handlers are plain functions without an object to write to. Where
    // letters of earlier steps would disturb a comparison, the test clears it just before the step
    // in question.
    static inline QString signs {};

    // A message of one's own stands in the chat at once under a negative id and gets a positive
    // one when the server has taken it. Just the last message is looked at, read anew at each
    // poll, so the chat must not be empty and the message in question must be its newest.
    bool isConfirmed(const ChatVO& chat)
    {
        return untilTrue([&] { return chat.messages().back()->id() > 0; });
    }

    // Asks the server directly and builds a message of its own from the answer. The engine shows a
    // like before the server has confirmed it, so the message in the chat could not prove that it
    // has arrived.
    bool isLikedAtServer(const ChatMessageVO& message)
    {
        std::optional<bool> isLiked;
        // The bound handed over is one above the message's id, and the first entry of the answer
        // is taken for the message: for id 20 the page below 21 is asked for.
        PHP::chat_getMessages(
            [&](const PHPRespond& respond) {
                isLiked = make<ChatMessageVO>(respond.data["messages"][0].toObject())->isLiked();
            },
            message.chatUID(), {}, qint64(message.id()) + 1);
        // The optional keeps "no answer yet" apart from "not liked". If no answer comes in time,
        // the left side is false and the empty optional is not read, so the result is false then,
        // too.
        return untilTrue([&] { return isLiked.has_value(); }) && *isLiked;
    }

    // Gives null if the list holds no group, so the list has to be loaded before.
    static ChatManager::Chat anyGroup()
    {
        return findFirst(ChatManager::allChats(), [](const auto& chat) { return chat->type() == "group"; });
    }

    // An id above 0 leaves out a chat whose last message is still unsent. The writer must be
    // someone else, because the tests that use this let the partner write and watch the unread
    // count.
    static bool hasWordsOfAnother(const ChatManager::Chat& chat)
    {
        return chat->messageID() > 0 && chat->messageWriterUID() != Auth::uid();
    }

    // What the server still has to say is said by then.
    void rest()
    {
        // The condition is never met, so the full half second passes while answers are still taken
        // in. It is meant for checks that something has not happened, for which there is no event
        // to wait for.
        untilTrue([] { return false; }, 0.5);
    }

    // Writing to the store may come later than the call that caused it, so each poll loads the
    // value again. The flag is shared, since an answer may still arrive after this method has
    // returned, and the "or" keeps an earlier success from being overwritten. The quotes around
    // the uid keep c1 from being found in "c12".
    bool isStored(const char* key, const QString& chatUID)
    {
        const auto found = std::make_shared<bool>();
        return untilTrue([=] {
            Store::load(key, [=](const QJsonValue& stored) {
                *found = *found || Json::write(stored).contains('"' + chatUID + '"');
            });
            return *found;
        });
    }

    static void putAway()
    {
        // The flag is set before the signal, so that handlers that look at it find the new state.
        // comeToFront keeps the same order.
        MobileGui::isActive = false;
        Application::onDeactivate().call();
    }

    static void comeToFront()
    {
        MobileGui::isActive = true;
        Application::onActivate().call();
    }

    // Adds up the two ways in which the server learns that a chat was read: the call with the
    // count and the packet that the user has entered. Entering a chat normally gives 2, one of
    // each. The sum runs over the whole test, so it is compared with 0 or with a value taken
    // before. The rest comes first, or a report still on its way would be missed.
    int reports()
    {
        rest();
        return callsOf("chat.updateUnreaded") + int(server.log().count("WS chatUserEnter"));
    }

    // The user's chat with u2005, on the screen, where two messages are missing that the phone knows by their count.
    ChatManager::Chat openWithoutUnread(bool isConnected)
    {
        loadList();
        const auto chat = ChatManager::getChatWithUsersList({"u2005"});
        cutOff();
        // Said while the phone is offline, so it gets neither of them over the socket. After the
        // reconnection the list of chats names the last text and the count, but the messages
        // themselves are still to be fetched.
        server.tell("sayin " + chat->uid() + " u2005 Please call\nsayin " + chat->uid() + " u2005 the hospital");
        comeBack();
        EXPECT_TRUE(untilTrue([&] { return chat->message() == "the hospital"; }));
        // Both branches keep the missing messages away after the list has come: with a connection
        // their page is held back at the server, without one it can't be asked for.
        if (isConnected)
            server.tell("hold chat.hGetMessages");
        else
            cutOff();
        lookAt(Screens::ChatScreen);
        ChatManager::openChatByVO(chat);
        // Opening alone must report nothing as long as the missing messages are not shown. The
        // tests that follow rely on this 0 as their starting point.
        EXPECT_EQ(reports(), 0);
        EXPECT_GE(chat->unreaded(), 2);
        return chat;
    }

    void cutOff()
    {
        // The network goes first. If only the socket were dropped, the client could connect again
        // at once, and what a test does next would not be offline. The wait covers both the socket
        // and the NetworkManager, as each notices the loss by itself.
        Reachability::setNetwork(false);
        server.tell("drop");
        ASSERT_TRUE(untilTrue([] { return !WS::connected() && !NetworkManager::isConnected(); }));
    }

    void comeBack()
    {
        Reachability::setNetwork(true);
        // The limit is long because the client may pause before its next attempt. Only the socket
        // is waited for; lists and pages asked for after the reconnection can still be under way,
        // and a test that needs them waits for them itself.
        ASSERT_TRUE(untilTrue([] { return WS::connected(); }, 30));
    }
};
}

TEST_F(ChatManagerTest, aMessageMovesItsChatToTheTopWithItsCount)
{
    loadList();
    // The list is asked for twice after the start. Without waiting for the second answer, and some
    // frames for its effects, a late list could reorder the chats or add a letter to the log after
    // it was cleared.
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 2; }));
    frames(10);
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    ASSERT_NE(chat, ChatManager::allChats().front());
    const int unread = chat->unreaded();
    signs.clear();
    server.tell("sayin " + chat->uid() + " u2005 Are you there?");
    ASSERT_TRUE(untilTrue([&] { return ChatManager::allChats().front() == chat; }));
    EXPECT_EQ(chat->unreaded(), unread + 1);
    EXPECT_EQ(chat->message(), "Are you there?");
    // The exact comparison means one S_LATEST_OVERRIDE and nothing else. The second time the same
    // kind of message must give a single S_LATEST_REPOSITION instead.
    EXPECT_EQ(signs, "o");

    server.tell("say Me too");
    ASSERT_TRUE(untilTrue([&] { return ChatManager::allChats().front() != chat; }));
    signs.clear(); // at night the other chat's last message is of yesterday
    server.tell("sayin " + chat->uid() + " u2005 Hello?");
    ASSERT_TRUE(untilTrue([&] { return ChatManager::allChats().front() == chat; }));
    EXPECT_EQ(signs, "r");
}

TEST_F(ChatManagerTest, whoLooksElsewhereIsCalledForWhatHeWantsToHear)
{
    loadList();
    int news = 0;
    Attention::onAsked().add(bound(&stage(), [&news] { ++news; }));
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    for (const bool isAllowed : {true, false}) {
        chat->setPushAllowed(isAllowed);
        const int unread = chat->unreaded();
        server.tell("sayin " + chat->uid() + " u2005 Are you there?");
        ASSERT_TRUE(untilTrue([&] { return chat->unreaded() > unread; }));
        // The same number is right in both rounds: the first, with pushes allowed, raises it from
        // 0 to 1, and the second, with pushes off, must leave it there. The unread count rises in
        // both, which proves that the message has come.
        EXPECT_EQ(news, 1);
    }
}

TEST_F(ChatManagerTest, aMessageThatIsTakenBackMovesItsChatDownAgain)
{
    loadList();
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 2; }));
    frames(10);
    const auto first = ChatManager::allChats().front();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    ASSERT_NE(chat, first);
    // The second round has the chat open, where the removed message also stands among the loaded
    // ones and not just as the last message of the list.
    for (const bool isOpen : {false, true}) {
        if (isOpen)
            open("u2005");
        server.tell("sayin " + chat->uid() + " u2005 Oops");
        ASSERT_TRUE(untilTrue([&] { return ChatManager::allChats().front() == chat; }));
        // Ids are doubles, and the default format of QString::number keeps six digits: 1234567
        // would become 1.23457e+06. With 'f' and no decimals the whole number is written. The same
        // holds wherever an id is put into a command.
        server.tell("remove " + chat->uid() + " " + QString::number(chat->messageID(), 'f', 0));
        EXPECT_TRUE(untilTrue([&] { return ChatManager::allChats().front() == first; })) << isOpen;
    }
}

TEST_F(ChatManagerTest, aMessageStaysAsItIsWhenItsChangeIsRefused)
{
    const auto chat = open();
    const QStringList before = shown(*chat, 1);
    const QString id = QString::number(chat->messages().back()->id(), 'f', 0);
    const QString refusal
        = R"(packet {"method":"%1","data":{"error":true,"reason":"No access","chatUID":"%2","id":%3}})";
    for (const char* method : {"msgChange", "msgRemove"})
        server.tell(refusal.arg(method, chat->uid(), id));
    // This message serves as a marker. Packets arrive in the order in which they were told, so
    // once "Next" is shown both refusals have been handled, and the text before it must still be
    // the old one.
    server.tell("say Next");
    const QStringList after = before + QStringList("Next");
    EXPECT_TRUE(untilTrue([&] { return shown(*chat, 2) == after; })) << shown(*chat, 2).join('|').toStdString();
}

TEST_F(ChatManagerTest, aMessageThereAndBack)
{
    server.tell("echo on");
    const auto chat = open();
    const auto before = chat->messages().size();
    ChatManager::sendMessage("Grüezi 王 😀");
    // The message stands there before the server knows of it, so the size rises by one right after
    // the call; the echo later makes it two.
    ASSERT_EQ(chat->messages().size(), before + 1);
    const auto sent = chat->messages().back();
    EXPECT_LT(sent->id(), 0);
    ASSERT_TRUE(untilTrue([&] { return chat->messages().size() == before + 2; }));
    // The pointer was taken while the id was negative. The confirmation changes that same object
    // and does not put a new one in its place, which views that hold the message depend on.
    EXPECT_GT(sent->id(), 0);
    EXPECT_EQ(shown(*chat, 2), QStringList({"Grüezi 王 😀", "Grüezi 王 😀"}));
    EXPECT_EQ(textsAtServer(chat->uid(), 2), shown(*chat, 2));
    EXPECT_EQ(chat->unreaded(), 0);

    // One stored row for each, also after the chat is opened anew.
    const QString uid = chat->uid();
    // Up to 20 texts are compared, not just the last two. Had the device kept one row under the
    // negative id and another under the confirmed one, the text would appear twice after the chat
    // is opened again.
    const QStringList all = shown(*chat, 20);
    ChatManager::closeChat();
    EXPECT_TRUE(chat->messages().empty());
    ChatManager::openChatByUID(uid);
    ASSERT_TRUE(untilTrue([&] { return !chat->messages().empty(); }));
    EXPECT_EQ(shown(*chat, 20), all);
}

TEST_F(ChatManagerTest, whatTwoWriteAtOnceStandsAsAtTheServer)
{
    const auto chat = open();
    server.tell("slow 500"); // what each writes is still on its way to the other
    // The server files "Theirs" first, but because of the delay the phone shows its own two
    // messages before it hears of it. The received message therefore has to be put above the ones
    // that are already on the screen.
    server.tell("say Theirs");
    ChatManager::sendMessage("Mine");
    ChatManager::sendMessage("Mine, too");
    // Both conditions are needed: the foreign message may be there while the own ones are still
    // without a server id, and their places are final only when all are confirmed.
    const auto isEachConfirmed
        = [&] { return std::ranges::all_of(chat->messages(), [](const auto& message) { return message->id() > 0; }); };
    ASSERT_TRUE(untilTrue([&] { return shown(*chat, 3).contains("Theirs") && isEachConfirmed(); }));
    server.tell("slow 0");
    EXPECT_EQ(shown(*chat, 3), QStringList({"Theirs", "Mine", "Mine, too"}));
    EXPECT_EQ(textsAtServer(chat->uid(), 3), shown(*chat, 3));
}

TEST_F(ChatManagerTest, whatIsWrittenOfflineLeavesOnceAndInOrder)
{
    const auto chat = open();
    cutOff();
    for (const char* text : {"one", "two", "three"})
        ChatManager::sendMessage(text);
    EXPECT_EQ(shown(*chat, 3), QStringList({"one", "two", "three"}));
    comeBack();
    ASSERT_TRUE(isConfirmed(*chat));
    // A second loss of the connection, with nothing left to send, gives the queue an occasion to
    // send the three again. "four" then has to follow directly after "three".
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    comeBack();
    ChatManager::sendMessage("four");
    ASSERT_TRUE(isConfirmed(*chat));
    // One more text is asked for than was written. With "one" sent twice in a row, the five would
    // be one, one, two, three, four, and the first would be "one".
    const QStringList all = textsAtServer(chat->uid(), 5);
    EXPECT_EQ(all.mid(1), QStringList({"one", "two", "three", "four"}));
    EXPECT_NE(all.front(), "one");
    EXPECT_EQ(shown(*chat, 4), all.mid(1));
}

TEST_F(ChatManagerTest, tenMinutesWithoutTheServerEndInOneRound)
{
    loadList();
    const auto chat = open();
    const auto other = ChatManager::getChatWithUsersList({"u2005"});
    const int unread = other->unreaded();
    const auto chats = ChatManager::allChats().size();
    const int calls = callsOf("chat.hLatest");
    server.tell("away 6"); // longer than a busy machine takes for the ten minutes
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    ChatManager::sendMessage("written meanwhile");
    server.tell("sayin " + other->uid() + " u2005 Call me");
    // Moves the engine's clock on by ten minutes, during which all timers for retries come due.
    seconds(600);
    ASSERT_TRUE(untilTrue([] { return WS::connected(); }, 30));
    ChatManager::getChats();
    ASSERT_TRUE(untilTrue([&] { return other->message() == "Call me" && isConfirmed(*chat); }));
    EXPECT_EQ(other->unreaded(), unread + 1);
    EXPECT_EQ(ChatManager::allChats().size(), chats);
    // The filter counts the copies among the newest two: a message that was sent once more after
    // the reconnection would give 2.
    EXPECT_EQ(textsAtServer(chat->uid(), 2).filter("written meanwhile").size(), 1);
    // The reconnection and the call of getChats above may each ask for the list once. Requests
    // that had piled up during the ten minutes would exceed that.
    EXPECT_LE(callsOf("chat.hLatest"), calls + 2);
}

TEST_F(ChatManagerTest, whatIsWrittenBeforeTheDatabaseIsOpenIsNotLost)
{
    const auto chat = open();
    cutOff();
    // The database is closed before the message is written and opened only afterwards, so at the
    // time of sending there is no place to store it. It has to be kept in memory until the
    // connection is back.
    SQLite::clear();
    ChatManager::sendMessage("early bird");
    SQLite::init();
    ASSERT_TRUE(untilTrue([] { return SQLite::isReady(); }));
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return chat->messageID() > 0 && chat->message() == "early bird"; }));
    EXPECT_EQ(textsAtServer(chat->uid(), 1), QStringList("early bird"));
}

TEST_F(ChatManagerTest, whatNoDatabaseHoldsLeavesAllTheSame)
{
    const auto chat = open();
    cutOff();
    // Here the database stays closed to the end, so the message can leave from memory alone.
    SQLite::clear();
    ChatManager::sendMessage("homeless");
    comeBack();
    ASSERT_TRUE(isConfirmed(*chat));
    EXPECT_EQ(textsAtServer(chat->uid(), 1), QStringList("homeless"));
}

TEST_F(ChatManagerTest, aChatBegunOfflineBecomesTheServers)
{
    loadList();
    // Known to the server, too: the texts join that talk.
    const QString knownUID = leaveChatWith("u2003");
    cutOff();
    lookAt(Screens::ChatScreen);
    ChatManager::openChatByUserUIDs({"u2003"});
    ASSERT_TRUE(untilTrue([] { return ChatManager::getCurrentChat() != nullptr; }));
    const auto chat = ChatManager::getCurrentChat();
    EXPECT_TRUE(chat->isLocal());
    ChatManager::sendMessage("first");
    ChatManager::sendMessage("second");
    ImageUploader::uploadChatImage(
        make<ImageBitmapData>("sent", 60, 40, false, 0xFF336699), chat->uid(), "", chat->getImageString());
    comeBack();
    // The last of the three to leave is the picture, so its confirmation stands for all. It is
    // decrypted at each poll with the key the chat has at that moment, because the key changes
    // when the server's chat takes the place of the local one; only then can its content be read
    // as that of a picture.
    ASSERT_TRUE(untilTrue([&] {
        ChatMessageVO& newest = *chat->messages().back();
        newest.decrypt(chat->chatSecurityKey());
        return newest.id() > 0 && newest.systemMessageVO();
    }));
    // The same object goes on under the server's uid, so whoever held the local chat still holds
    // the right one.
    EXPECT_EQ(chat->uid(), knownUID);
    const QStringList texts {"first", "second"};
    EXPECT_EQ(textsAtServer(knownUID, 3).mid(0, 2), texts);
    EXPECT_EQ(shown(*chat, 3).mid(0, 2), texts);

    const auto picture = chat->messages().back();
    const QString path = server.dataFolder() + "/files/" + picture->systemMessageVO()->imageUID();
    // The second byte is read below, so the file must have more than one.
    ASSERT_TRUE(untilTrue([&] { return QFileInfo(path).size() > 1; }));
    const QByteArray bytes = Files::read(path).value_or(QByteArray());
    // The bytes are shifted by the characters of the chat's image string, and a JPEG begins with
    // FF. If that string began with "a", which is 61, the stored byte would be 60, and 60 less 61
    // gives FF in a char. A picture locked under the local chat's key would give something else.
    EXPECT_EQ(char(bytes[1] - chat->getImageString()[0].unicode()), '\xFF')
        << "a JPEG under the key of the server's chat";
}

TEST_F(ChatManagerTest, onlyTheLastOpeningCounts)
{
    loadList();
    const QString late = ChatManager::getChatWithUsersList({"u2004"})->uid();
    const auto now = ChatManager::getChatWithUsersList({"u2001"});
    signs.clear();
    // The delay makes sure that the group is still being made when the second chat is opened,
    // which is known already and opens at once.
    server.tell("slow 300");
    ChatManager::openChatByUserUIDs({"u2004", "u2005", "u2006"});
    ChatManager::openChatByVO(now);
    // The list grows beyond 32 when the new group has arrived. Only after that does it mean
    // something that the current chat is still the other one and that a single O was logged.
    ASSERT_TRUE(untilTrue([] { return ChatManager::allChats().size() > 32; }));
    EXPECT_EQ(ChatManager::getCurrentChat(), now);
    EXPECT_EQ(signs.count('O'), 1);

    // With true the chat is only made ready: R is logged, and the current chat does not change.
    ChatManager::openChatByUserUIDs({"u2004"}, true);
    EXPECT_EQ(signs.count('R'), 1);
    EXPECT_EQ(ChatManager::getCurrentChat(), now);
}

TEST_F(ChatManagerTest, whoDidNotWaitForAChatIsNotInIt)
{
    loadList();
    signs.clear();
    server.tell("slow 300");
    ChatManager::openChatByUserUIDs({"u2004", "u2005", "u2006"});
    // The user goes back while the group is still being made. The group may join the list, but its
    // late arrival must not open it.
    ChatManager::onExitChat();
    ASSERT_TRUE(untilTrue([] { return ChatManager::allChats().size() > 32; }));
    frames(5);
    EXPECT_FALSE(ChatManager::getCurrentChat());
    EXPECT_FALSE(signs.contains('O'));
}

TEST_F(ChatManagerTest, whatTheServerStillTellsOfAnEndedSessionConcernsNobody)
{
    const QString uid = "c1";
    // Makes sure that the server does know this chat. Otherwise its absence at the end would prove
    // nothing.
    ASSERT_FALSE(messagesAtServer(uid).isEmpty());
    server.tell("slow 300");
    ChatManager::openChatByUID(uid);
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.get") == 1; }));
    // The session ends after chat.get has reached the server and before its delayed answer is
    // back. The ping, asked later, is answered later, so when it is through the answer for the
    // chat has been through the engine, too.
    Auth::clearAuthorization();
    // Its answer comes behind that of the chat.
    bool answered = false;
    PHP::call_ping([&] { answered = true; });
    ASSERT_TRUE(untilTrue([&] { return answered; }));
    frames(5);
    EXPECT_EQ(ChatManager::getChatByUID(uid), nullptr);
}

TEST_F(ChatManagerTest, messagesOfAnUnknownChatAskOnceAndCountAll)
{
    ChatManager::getChats();
    ASSERT_TRUE(untilTrue([] { return ChatManager::latestsResponded(); }));
    // The uid has to be read before the user leaves the chat, since the phone forgets it then and
    // the server still needs it to let u2007 write there.
    const QString uid = [] {
        for (const auto& chat : ChatManager::allChats())
            if (chat->partner() && chat->partner()->uid() == "u2007")
                return chat->uid();
        return QString();
    }();
    ASSERT_FALSE(uid.isEmpty());
    ChatManager::removeUser(uid);
    ASSERT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(uid); }));
    server.tell("fail chat.hGetMessages io");
    // The three arrive close together, while the chat is unknown. They must cause one chat.get,
    // and none may be lost from the count while its answer is awaited.
    server.tell("sayin " + uid + " u2007 a\nsayin " + uid + " u2007 b\nsayin " + uid + " u2007 c");
    ASSERT_TRUE(
        untilTrue([&] { return ChatManager::getChatByUID(uid) && ChatManager::getChatByUID(uid)->message() == "c"; }));
    EXPECT_EQ(callsOf("chat.get"), 1);
    EXPECT_GE(ChatManager::getChatByUID(uid)->unreaded(), 3);

    // In no book of the user's, but he has answered him for years.
    ChatNeighbours::isStranger = [](const QString&) { return true; };
    EXPECT_TRUE(untilTrue([&] { return !Strangers::waits(ChatManager::getChatByUID(uid)); }));
}

TEST_F(ChatManagerTest, aStrangersWordsWaitForAnAnswer)
{
    loadList();
    ChatNeighbours::isStranger = [](const QString&) { return true; };
    const QString names = server.ask("stranger a", "ok ");
    // The server's answer names the chat first and the stranger second, separated by a space: from
    // "c40 u9" the uid would be c40 and the stranger u9.
    const QString uid = names.section(' ', 0, 0);
    const QString stranger = names.section(' ', 1, 1);
    server.tell("sayin " + uid + ' ' + stranger + " b\nsayin " + uid + ' ' + stranger + " c");
    ASSERT_TRUE(
        untilTrue([&] { return ChatManager::getChatByUID(uid) && ChatManager::getChatByUID(uid)->message() == "c"; }));
    lookAt(Screens::ChatScreen);
    ChatManager::openChatByUID(uid);
    ASSERT_TRUE(untilTrue([] { return signs.contains('O'); }));
    EXPECT_TRUE(ChatManager::currentChatApproveStatus());
    // Time is given for a page of messages to arrive, so that the empty chat below is no matter of
    // being early.
    seconds(1);
    const auto chat = ChatManager::getCurrentChat();
    EXPECT_TRUE(chat->messages().empty());
    server.tell("sayin " + uid + ' ' + stranger + " d");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "d"; }));
    // A new list must neither take the waiting chat for a read one nor lower its count, though it
    // stands open on the screen.
    Application::onActivate().call(); // asks for the list anew
    rest();
    EXPECT_GE(chat->unreaded(), 4) << "he has seen none of it";
    EXPECT_EQ(callsOf("chat.updateUnreaded"), 0);
    EXPECT_FALSE(server.log().contains("WS chatUserEnter")) << "he would take his words for read";
    ChatManager::sendMessage("Who are you?");
    // More than three means that the earlier words of the stranger have been loaded along with the
    // answer. Answering is what lifts the hold: then the entry and the report of reading go out,
    // once each.
    ASSERT_TRUE(untilTrue([&] { return chat->messages().size() > 3; }));
    EXPECT_TRUE(untilTrue([this] { return server.log().contains("WS chatUserEnter"); }));
    EXPECT_TRUE(untilTrue([this] { return callsOf("chat.updateUnreaded") == 1; }));
    EXPECT_FALSE(ChatManager::currentChatApproveStatus());
}

TEST_F(ChatManagerTest, aStrangerIsAskedAboutOnceAtATime)
{
    loadList();
    ChatNeighbours::isStranger = [](const QString&) { return true; };
    const QString uid = server.ask("stranger a", "ok ").section(' ', 0, 0);
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid) != nullptr; }));
    // The page stays unanswered, so the first question about the stranger is still pending when
    // each further connection is announced. A count above 1 would mean that questions multiply
    // with a shaky network.
    server.tell("hold chat.hGetMessages");
    for (int connection = 0; connection < 3; ++connection) {
        WS::S_CONNECTED.invoke();
        rest();
    }
    EXPECT_EQ(callsOf("chat.hGetMessages"), 1) << "each connection begins one more row of questions";
    server.tell("release");
}

TEST_F(ChatManagerTest, aPinLocksWhatIsSentUnderIt)
{
    const auto chat = open();
    // The pin has to be set before the text is written, because the text is locked when it is
    // sent.
    ChatManager::addPin("abcdef");
    ChatManager::sendMessage("between us");
    ASSERT_TRUE(isConfirmed(*chat));
    // A text under a pin begins with an exclamation mark in its raw form. The chat itself shows it
    // in clear, while the server, which knows the chat's key but not the pin, can't read it.
    EXPECT_TRUE(chat->messages().back()->originalText().startsWith('!'));
    EXPECT_EQ(shown(*chat, 1), QStringList("between us"));
    EXPECT_FALSE(textsAtServer(chat->uid(), 1).first().contains("between"));

    signs.clear();
    ChatManager::removePin();
    // Decrypting anew with what is now an empty pin has to leave the message locked; a text
    // remembered from before would show that removing the pin has no effect.
    chat->messages().back()->decrypt(chat->chatSecurityKey(), chat->pin());
    EXPECT_TRUE(chat->messages().back()->crypted());
    EXPECT_EQ(signs.count('p'), 1);
}

TEST_F(ChatManagerTest, aKeptPinLocksAlsoWhatIsSentFromElsewhere)
{
    loadList();
    const auto locked = ChatManager::getChatWithUsersList({"u2005"});
    // The pin is written straight into the store, so the chat in memory knows nothing of it. That
    // is the state after a start of the app, when a chat has not been opened yet.
    Store::save("paranoic_" + locked->uid(), Crypter::crypt("abcdef", Config::RELAY_KEY()));
    const auto other = open();
    // The pin has to be loaded before anything may leave, so the message waits. The second one is
    // written while the first still waits, and must be locked and come after it.
    EXPECT_EQ(ChatManager::sendMessage("one", {.chatUID = locked->uid()}), ChatManager::Sending::Waits);
    ChatManager::sendMessage("two", {.chatUID = locked->uid()});
    ASSERT_TRUE(untilTrue([&] { return locked->messageID() > 0 && locked->message() == "two"; }));
    EXPECT_TRUE(locked->messageVO()->originalText().startsWith('!'));
    EXPECT_EQ(shown(*other, 1).filter("two").size(), 0);
}

TEST_F(ChatManagerTest, aPinKeptWhileTheServerNamesTheChatIsFoundAgain)
{
    loadList();
    leaveChatWith("u2003");
    cutOff();
    ChatManager::openChatByUserUIDs({"u2003"});
    ASSERT_TRUE(untilTrue([] { return ChatManager::getCurrentChat() != nullptr; }));
    const auto chat = ChatManager::getCurrentChat();
    // The handler is turned into a plain function pointer by the plus sign and so can't capture
    // anything. What it has to hand over therefore goes through a static variable, as in the other
    // tests that listen to S_SHOW.
    static std::shared_ptr<DialogData> question;
    DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
        question = std::dynamic_pointer_cast<DialogData>(data);
    });
    ChatManager::addPin("abcdef");
    ChatManager::sendMessage("between us");
    comeBack();
    // The question whether to keep the pin is answered only after the chat has got the server's
    // uid. Stored under the local uid it would not be found again when the chat is opened under
    // the new one.
    ASSERT_TRUE(untilTrue([&] { return !chat->isLocal(); }));
    ASSERT_TRUE(question);
    DialogManager::closeDialog();
    question->callback(1); // "Yes"
    // As after a restart
    chat->setPin({});
    ChatManager::closeChat();
    EXPECT_EQ(open("u2003")->pin(), "abcdef");
}

TEST_F(ChatManagerTest, historyRunsToTheFirstMessage)
{
    loadList();
    const auto chat = open("u2001"); // 300 messages
    // Each round loads one older page and waits for the letter of its arrival; without one within
    // the limit, there is nothing older and the loop ends.
    for (int i = 0; i < 5; ++i) {
        signs.clear();
        ChatManager::loadChatHistorycalMessages();
        if (!untilTrue([] { return signs.contains('h'); }, 2))
            break;
    }
    ASSERT_EQ(chat->messages().size(), 300);
    EXPECT_TRUE(chat->isHistoryLoaded());
    // The numbers must run 1, 2, 3 up to 300. This one check finds a gap, a message shown twice
    // and a page put in the wrong place.
    for (int i = 0; i < 300; ++i)
        ASSERT_EQ(chat->messages()[i]->num(), i + 1);
}

TEST_F(ChatManagerTest, editedAndRemovedMessages)
{
    const auto chat = open();
    ChatManager::sendMessage("teh");
    ASSERT_TRUE(isConfirmed(*chat));
    // The time is noted before the change, since an edit must not make the message look newer and
    // move the chat in the list.
    const double created = chat->messageVO()->created();
    EXPECT_TRUE(
        ChatManager::updateMessage("the", {.messageId = chat->messages().back()->id(), .chatUID = chat->uid()}));
    ASSERT_TRUE(untilTrue([&] { return shown(*chat, 1).first() == "the"; }));
    EXPECT_EQ(chat->message(), "the");
    EXPECT_EQ(chat->messageVO()->created(), created);

    const auto size = chat->messages().size();
    // The edited message is also the last one of its chat, so the line in the list has to fall
    // back to the message before it.
    ChatManager::removeMessage(chat->messages().back());
    ASSERT_TRUE(untilTrue([&] { return chat->messages().size() == size - 1; }));
    EXPECT_NE(chat->message(), "the");
    EXPECT_NE(textsAtServer(chat->uid(), 1).first(), "the");
}

TEST_F(ChatManagerTest, noPageUndoesWhatHappenedSinceItWasAskedFor)
{
    const auto chat = open();
    for (const char* text : {"teh", "Oops"}) {
        ChatManager::sendMessage(text);
        ASSERT_TRUE(isConfirmed(*chat));
    }
    rest();
    // The second to last message is the "teh" that will be edited; "Oops" behind it will be
    // removed.
    const double edited = (*(chat->messages().end() - 2))->id();
    const int calls = callsOf("chat.hGetMessages");
    ChatManager::activateChat();
    for (const int asked : {1, 2}) { // the first few, then the whole page
        // In the first round the release finds nothing and the hold catches the short page. In the
        // second it lets that page go, and the new hold catches the whole page asked for next. The
        // page that is held at the end was put together before the edit and the removal.
        server.tell("release\nhold chat.hGetMessages");
        ASSERT_TRUE(untilTrue([&] { return callsOf("chat.hGetMessages") == calls + asked; }));
    }
    ChatManager::updateMessage("the", {.messageId = edited, .chatUID = chat->uid()});
    ChatManager::removeMessage(chat->messages().back());
    ASSERT_TRUE(untilTrue([&] { return shown(*chat, 1).first() == "the"; }));
    // Now the old page arrives with "teh" and "Oops" in it. Neither may replace what the chat
    // shows since.
    releaseReplies();
    EXPECT_EQ(shown(*chat, 1).first(), "the");
}

TEST_F(ChatManagerTest, noOlderPageBringsBackWhatWasRemovedMeanwhile)
{
    loadList();
    const auto chat = open("u2001"); // 300 messages
    rest();
    const size_t loaded = chat->messages().size();
    const QString uid = chat->uid();
    const int calls = callsOf("chat.hGetMessages");
    server.tell("hold chat.hGetMessages");
    ChatManager::loadChatHistorycalMessages();
    ASSERT_TRUE(untilTrue([&] { return callsOf("chat.hGetMessages") > calls; }));
    // The message just below the oldest one loaded belongs to the page that is on its way: with
    // 251 as the oldest, it is 250. The phone does not have it yet, so it has to remember the
    // removal until the page comes.
    const double removed = chat->oldestReceived()->id() - 1;
    server.tell("remove " + uid + ' ' + QString::number(removed, 'f', 0));
    rest();
    server.tell("release");
    ASSERT_TRUE(untilTrue([&] { return chat->messages().size() > loaded; }));
    EXPECT_FALSE(chat->getMessageById(removed));
}

TEST_F(ChatManagerTest, aChatWithoutItsKeyFetchesItBeforeItSends)
{
    const auto chat = open();
    // Without a key nothing can be encrypted, and cryptTXT gives an empty text. Sending has to
    // wait for the key and must not let the words leave unprotected.
    chat->updateSecurityKey({});
    EXPECT_EQ(ChatManager::cryptTXT("secret"), QString());
    // A question that got lost is asked again, though the socket stands all the time.
    const char* const api = "URL_PHP_CORE_SERVER";
    const QString address = Settings::text(api);
    // Nobody listens at this address, so the request for the key fails while the socket stays up.
    // No reconnection will then set off another attempt; the engine has to repeat it by itself
    // once the address is right again.
    Settings::set(api, "http://127.0.0.1:1/");
    ChatManager::sendMessage("not without a key");
    seconds(1);
    Settings::set(api, address);
    EXPECT_TRUE(
        untilTrue([&] { return shown(*chat, 1).first() == "not without a key" && chat->messages().back()->id() > 0; }));
    EXPECT_EQ(textsAtServer(chat->uid(), 1), QStringList("not without a key"));
}

TEST_F(ChatManagerTest, lastWordsArriveBeforeTheLogout)
{
    const auto chat = open();
    ChatManager::sendMessage("hello");
    // With the first message confirmed, "bye" is the only thing that is still to be waited for.
    ASSERT_TRUE(isConfirmed(*chat));
    ChatManager::sendMessage("bye");
    bool leaves = false;
    InvoiceManager::whenSettled([&] { leaves = true; });
    // The callback must not run within the call while a message is still on its way. Offline,
    // below, it has to run at once, because nothing tells when a connection would come.
    EXPECT_FALSE(leaves);
    EXPECT_TRUE(untilTrue([&] { return leaves; }));
    EXPECT_EQ(textsAtServer(chat->uid(), 1), QStringList("bye"));

    cutOff();
    ChatManager::sendMessage("too late");
    leaves = false;
    InvoiceManager::whenSettled([&] { leaves = true; });
    EXPECT_TRUE(leaves) << "nobody waits for a connection";
}

TEST_F(ChatManagerTest, aRefusedMessageLeavesTheDeviceToo)
{
    const auto chat = open();
    const auto before = chat->messages().size();
    server.tell("refuse");
    ChatManager::sendMessage("hello?");
    ASSERT_EQ(chat->messages().size(), before + 1);
    // The message is shown first and disappears when the refusal arrives.
    ASSERT_TRUE(untilTrue([&] { return chat->messages().size() == before; }));
    QJsonArray rows;
    bool came = false;
    SQLite::call_getMessages([&](const SQLRespond& respond) { rows = respond.data, came = true; }, chat->uid());
    ASSERT_TRUE(untilTrue([&] { return came; }));
    // Unsent messages are stored under negative ids. A refused one that stayed in the database
    // would come back when the chat is opened next and could be sent again.
    EXPECT_GT(rows.first()["id"].toDouble(), 0);
}

TEST_F(ChatManagerTest, aWordToOneMemberNeverReachesTheOthers)
{
    loadList();
    const auto group = anyGroup();
    const QString member = group->partner()->uid();
    // Written offline, the message passes through the queue. The name of its addressee has to
    // survive there, or the message would arrive as one for the whole group.
    cutOff();
    ChatManager::sendTetATetMessage("only you", group->uid(), member);
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return group->messageID() > 0 && group->message() == "only you"; }));
    const QJsonArray messages = messagesAtServer(group->uid());
    EXPECT_EQ(messages.last()["text"], "only you");
    EXPECT_EQ(messages.last()["to"], member);
}

TEST_F(ChatManagerTest, whoEntersHasReadAll)
{
    const auto chat = open();
    ChatManager::sendMessage("Have you read it?");
    ASSERT_TRUE(isConfirmed(*chat));
    const double id = chat->messages().back()->id();
    EXPECT_EQ(chat->getMsgStatusCode(id), ChatMessageVO::STATUS_SENT);
    // The number counts the user himself, while getOnlineUsers leaves him out: with the partner
    // there, they are 2 and 1.
    EXPECT_EQ(ChatManager::getOnlineUsersNum(chat->uid()), 1);
    const QString partner = R"({"chatUID":"%1","userUid":"u2000","name":"Partner","avatar":null})";
    server.tell(R"(packet {"method":"chatUserEnter","data":)" + partner.arg(chat->uid()) + '}');
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getOnlineUsers(chat->uid()).size() == 1; }));
    EXPECT_EQ(ChatManager::getOnlineUsersNum(chat->uid()), 2);
    // The message was sent before the partner came in. His entering alone makes it read, and what
    // is sent while he is there counts as read as soon as it is confirmed.
    EXPECT_EQ(chat->getMsgStatusCode(id), ChatMessageVO::STATUS_READ);
    ChatManager::sendMessage("And this?");
    ASSERT_TRUE(isConfirmed(*chat));
    EXPECT_EQ(chat->getMsgStatusCode(chat->messages().back()->id()), ChatMessageVO::STATUS_READ);
    ChatManager::closeChat();
    EXPECT_TRUE(ChatManager::getOnlineUsers(chat->uid()).empty());
}

TEST_F(ChatManagerTest, whoIsThereIsKnownHoweverTheServerNamesThem)
{
    const auto chat = open();
    // Three ways lead to knowing who is there: a list from the server, a single person entering,
    // and, after expect(), a pause of some seconds in which nobody is named. clear() takes the
    // knowledge away between them.
    ASSERT_TRUE(untilTrue(&ChatUsersCollection::isKnown)); // by a list
    ChatUsersCollection::clear();
    server.tell(R"(packet {"method":"chatUserEnter","data":{"chatUID":")" + chat->uid() + R"(","userUid":"u2001"}})");
    EXPECT_TRUE(untilTrue(&ChatUsersCollection::isKnown));
    ChatUsersCollection::clear();
    ChatUsersCollection::expect();
    EXPECT_FALSE(ChatUsersCollection::isKnown());
    seconds(4); // nobody is named
    EXPECT_TRUE(ChatUsersCollection::isKnown());
}

TEST_F(ChatManagerTest, whoOnlyPassedThroughAChatHasNotReadIt)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2000"});
    server.tell("say News");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "News"; }));
    const int unread = chat->unreaded();
    ASSERT_GT(unread, 0);
    lookAt(Screens::ChatScreen);
    seconds(1);
    // The chat is left again before it has opened fully, and a record of it from the list arrives
    // in between. This must not be taken for a look at the messages: nothing is reported and the
    // count stays.
    ChatManager::openChatByVO(chat);
    KnownChats::take(chat->getRawData(), {}); // the list comes while it opens
    ChatManager::onExitChat();
    lookAt(Screens::RootScreen);
    rest();
    EXPECT_EQ(callsOf("chat.updateUnreaded"), 0);
    EXPECT_EQ(chat->unreaded(), unread);
}

TEST_F(ChatManagerTest, theOtherPhoneReadsForThisOne)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    const auto enter = [&](const QString& who) {
        // The second place takes the inner part of the JSON, so the same packet can name one
        // person or a whole list of users.
        const QString packet = R"(packet {"method":"chatUserEnter","data":{"chatUID":"%1",%2}})";
        server.tell(packet.arg(chat->uid(), who));
    };
    server.tell("sayin " + chat->uid() + " u2005 Hello");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "Hello"; }));
    const QString me = R"("userUid":")" + Auth::uid() + '"';
    // The server names the user's own uid when he enters the chat on another device. Here this
    // means that he has read everything, so the count drops to 0 without a report from this phone.
    enter(me);
    EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == 0; }));
    // What comes while he is there he reads there, too.
    server.tell("sayin " + chat->uid() + " u2005 Are you there?");
    ASSERT_TRUE(untilTrue([&] { return chat->unreaded() == 1; }));
    // Stands for the report that the other phone makes. When the exit arrives, this phone must
    // find out from the server that the newer message was read as well.
    PHP::chat_updateUnreadedMessages(chat->uid(), {});
    server.tell(R"(packet {"method":"chatUserExit","data":{"chatUID":")" + chat->uid() + "\"," + me + "}}");
    rest();
    seconds(2);
    EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == 0; }));

    // It is no visitor either, and who is not named any more has left.
    open("u2005");
    enter(R"("userUid":"u2005")");
    enter(me);
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getOnlineUsers(chat->uid()).size() == 1; }));
    // The list is complete: u2005, who had entered before, is not in it and is gone, the user
    // himself is not counted, and u2001 and u2002 make 2.
    enter(R"("users":[{"userUid":"u2001"},{"userUid":"u2002"},{)" + me + "}]");
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getOnlineUsers(chat->uid()).size() == 2; }));
    EXPECT_EQ(ChatManager::getOnlineUsers(chat->uid()).front()->uid(), "u2001");
}

TEST_F(ChatManagerTest, whatIsTakenBackCountsNoMore)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    const int unread = chat->unreaded();
    server.tell("sayin " + chat->uid() + " u2005 One\nsayin " + chat->uid() + " u2005 Two");
    ASSERT_TRUE(untilTrue([&] { return chat->unreaded() == unread + 2; }));
    server.tell("remove " + chat->uid() + ' ' + QString::number(chat->messageID(), 'f', 0));
    // With two new messages and the last one removed, the count goes from 2 above the start to 1,
    // and the line in the list shows the text before it.
    EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == unread + 1 && chat->message() == "One"; }));
}

TEST_F(ChatManagerTest, whatIsTakenBackUnseenIsGone)
{
    loadList();
    const auto chat = open();
    rest();
    // The chat is closed when "Oops" comes, so the phone holds it as the last message in the list
    // and perhaps as a stored row, but not on the screen.
    ChatManager::closeChat();
    server.tell("say Oops");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "Oops"; }));
    const QString id = QString::number(chat->messageID(), 'f', 0);
    cutOff();
    server.tell("remove " + chat->uid() + ' ' + id);
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return chat->message() != "Oops"; }));
    ChatManager::openChatByVO(chat);
    ASSERT_TRUE(untilTrue([&] { return !chat->messages().empty(); }));
    // Stored rows may be shown before the page of the server is there, so the text may stand for a
    // moment and must then go.
    EXPECT_TRUE(untilTrue([&] { return shown(*chat, 1) != QStringList("Oops"); }));
    EXPECT_NE(chat->message(), "Oops") << "the device still had it";
}

TEST_F(ChatManagerTest, aThirdPersonMakesAGroupOfItsOwn)
{
    loadList();
    const auto talk = open();
    const auto members = talk->users().size();
    QString added;
    ChatManager::S_USER_ADDED_TO_CHAT.add(bound(&stage(), [&](const ChatManager::UserAdded& news) {
        added = news.success && news.newChat && news.requestId == "7" ? news.chatUID : "";
    }));
    // A third person is not added to a talk of two; a new group is made and the talk keeps its
    // members. The "7" comes back with the news, which lets the caller tell his request from
    // others.
    ChatManager::addUsersToChat(talk->uid(), {"u2001"}, "7");
    ASSERT_TRUE(untilTrue([&] { return !added.isNull(); }));
    EXPECT_EQ(talk->users().size(), members);
    const auto group = ChatManager::getChatByUID(added);
    ASSERT_NE(group, nullptr);
    ASSERT_TRUE(untilTrue([&] { return group->messageID() > 0; }));
    EXPECT_TRUE(textsAtServer(added, 1).first().contains("added Anna Keller to this chat"));

    // Title and members are changed one after the other. The title is checked once more after the
    // removal, because the record that comes with it must not bring back an older one.
    ChatManager::changeChatTitle(added, "Trip", group->securityKey());
    ASSERT_TRUE(untilTrue([&] { return group->title() == "Trip"; }));
    ChatManager::removeUser(added, "u2001");
    ASSERT_TRUE(untilTrue([&] { return !group->getUser("u2001"); }));
    EXPECT_EQ(group->title(), "Trip");
    ASSERT_TRUE(untilTrue([this] { return server.log().contains("WS chatUserRemove"); })); // while he may say so
    ChatManager::removeUser(added);
    ASSERT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(added); }));
}

TEST_F(ChatManagerTest, storedRowsNeverHideWhatIsMissing)
{
    loadList();
    const QString uid = ChatManager::getChatWithUsersList({"u2001"})->uid(); // 300 messages
    const QJsonArray messages = messagesAtServer(uid);
    QJsonArray stored;
    const auto store = [&](int num, double id) {
        // The rows carry the text "old" and very early times, so they can be told from what the
        // server sends.
        stored.append(
            QJsonObject {{"chat_uid", uid}, {"id", id}, {"num", num}, {"created", 1'000'000 + num}, {"text", "old"}});
    };
    // The first 60 of 300 messages are stored, under the server's ids; number 1 is at index 0.
    // Between 60 and the newest page there is a gap that the phone has to notice.
    for (int num = 1; num <= 60; ++num)
        store(num, messages[num - 1]["id"].toDouble());
    SQLite::call_makeMessages({}, stored);
    const auto chat = open("u2001");
    for (const bool isSecondTime : {false, true}) {
        // The second time the database holds both the old rows and the newest page, and still the
        // two must not be joined over the gap. The chat is left for another one in between, so its
        // messages are read in anew.
        if (isSecondTime) {
            open();
            EXPECT_EQ(open("u2001"), chat);
        }
        ASSERT_EQ(chat->messages().size(), 50) << isSecondTime;
        // The newest 50 are expected: index 0 has number 251 and index 49 has number 300.
        for (int i = 0; i < 50; ++i)
            EXPECT_EQ(chat->messages()[i]->num(), 251 + i);
    }
}

TEST_F(ChatManagerTest, aLiveMessageHidesNoneThatWereMissedBefore)
{
    const auto chat = open();
    ChatManager::closeChat();
    cutOff();
    server.tell("say Missed");
    comeBack();
    // This one comes over the socket, while "Missed" was said before the connection stood. The
    // phone now holds an older row and the newest one, but not the one between them.
    server.tell("say Came live");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "Came live"; }));
    cutOff();
    ChatManager::openChatByVO(chat);
    ASSERT_TRUE(untilTrue([&] { return !chat->messages().empty(); }));
    // Two texts are asked for and one comes. Offline the chat shows just the part that is known to
    // be without a gap, and the older rows appear again when the missing one has been fetched.
    EXPECT_EQ(shown(*chat, 2), QStringList("Came live"));
    comeBack();
    EXPECT_TRUE(untilTrue([&] { return shown(*chat, 2) == QStringList({"Missed", "Came live"}); }));
}

TEST_F(ChatManagerTest, whatAPageBringsBeforeItsConfirmationIsShownOnce)
{
    const auto chat = open();
    ChatManager::sendMessage("Hello");
    ASSERT_TRUE(isConfirmed(*chat));
    QJsonObject message = chat->messages().back()->rawObject();
    QJsonObject copy = message;
    // Builds the state in which a page has brought the message while its unsent copy still waits.
    // The copy's id is the negative of its mid: -5 belongs to the mid 5 in the packet, by which
    // the confirmation finds it.
    copy["id"] = -5;
    chat->messages().push_back(make<ChatMessageVO>(copy));
    message["mid"] = 5;
    server.tell("packet " + Json::write(QJsonObject {{"method", "msgAdd"}, {"data", message}}));
    EXPECT_TRUE(untilTrue([&] { return isConfirmed(*chat); }));
    // The confirmed copy would now have the same id as the message from the page, so one of the
    // two has to go.
    EXPECT_EQ(std::ranges::count(chat->messages(), message["id"].toDouble(), &ChatMessageVO::id), 1);
}

TEST_F(ChatManagerTest, aGatewaysPageHidesNoMissedMessage)
{
    const auto chat = open();
    cutOff();
    server.tell("say Please call the hospital");
    server.tell("nonsense on");
    comeBack();
    const int pages = callsOf("chat.hGetMessages");
    // Waits until a page has been asked for and was answered with nonsense. Taken for an empty
    // page, it would make the chat look complete without the missed message.
    ASSERT_TRUE(untilTrue([&] { return callsOf("chat.hGetMessages") > pages; }));
    server.tell("nonsense off");
    EXPECT_TRUE(untilTrue([&] { return shown(*chat, 1) == QStringList("Please call the hospital"); }));
}

TEST_F(ChatManagerTest, aChatBegunWhileOnlyPagesComeReachesItsPartner)
{
    loadList();
    const QString uid = leaveChatWith("u2003");
    server.tell("nonsense on");
    screens.show(Screens::ChatScreen);
    ChatManager::openChatByUserUIDs({"u2003"});
    ASSERT_TRUE(untilTrue([] { return signs.contains('O'); }));
    ChatManager::sendMessage("Are you there?");
    rest();
    server.tell("nonsense off");
    // The limit is longer than usual, since the attempt to start the chat that failed on nonsense
    // is repeated only after a pause.
    EXPECT_TRUE(untilTrue([&] { return textsAtServer(uid, 1) == QStringList("Are you there?"); }, 20));
    EXPECT_TRUE(untilTrue([&] { return !ChatManager::getCurrentChat()->isLocal(); }));
}

TEST_F(ChatManagerTest, whatWasMissedOnScreenIsReportedAsRead)
{
    const auto chat = open();
    rest();
    const int reports = callsOf("chat.updateUnreaded");
    // The first round reconnects without news and must add no report, the second has one missed
    // message and must add one: the expected number is the earlier one plus 0 or 1.
    for (const int missed : {0, 1}) {
        cutOff();
        if (missed)
            server.tell("say Missed");
        comeBack();
        rest();
        // A report can wait for a moment of the engine's clock. So the answers are taken in first,
        // then the clock is moved, then whatever this has set off is let through.
        seconds(2);
        rest();
        EXPECT_EQ(callsOf("chat.updateUnreaded"), reports + missed);
    }
    EXPECT_EQ(shown(*chat, 1), QStringList("Missed"));
    server.tell("say Live");
    EXPECT_TRUE(untilTrue([&] { return callsOf("chat.updateUnreaded") == reports + 2; }));
}

TEST_F(ChatManagerTest, anOwnWordThatLeavesLateReadsNothing)
{
    loadList();
    const QString uid = ChatManager::getChatWithUsersList({"u2005"})->uid();
    // The chat is looked up anew at each call, because after startAnew another object stands for
    // it.
    const auto unread = [&] { return ChatManager::getChatByUID(uid)->unreaded(); };
    const int before = unread();
    server.tell("sayin " + uid + " u2005 Please call the hospital");
    ASSERT_TRUE(untilTrue([&] { return unread() == before + 1; }));
    // The chat is not open. Sending something into it, as when an upload finishes late, shows no
    // message to the user and so must not make the partner's words read.
    ChatManager::sendMessage("Image sent", {.chatUID = uid});
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid)->messageID() > 0; }));
    rest();
    EXPECT_EQ(unread(), before + 1);
    startAnew();
    EXPECT_EQ(unread(), before + 1);

    // On his other phone he has read it before he answered.
    PHP::chat_updateUnreadedMessages(uid, {});
    // Now the user's own message comes from the server, after his other phone has reported the
    // reading. In this order it does bring the count to 0.
    server.tell("sayin " + uid + ' ' + Auth::uid() + " On my way");
    EXPECT_TRUE(untilTrue([&] { return unread() == 0; }));
}

TEST_F(ChatManagerTest, whatIsNewerThanTheReadingCounts)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    // Marks the moment at which the list was asked for. The reading on the next line is later, so
    // the record below is older than the reading as far as its count goes.
    const SinceAsked asked;
    SinceAsked::onRead(chat->uid());
    QJsonObject record = chat->getRawData();
    QJsonObject message = record["message"].toObject();
    message["id"] = message["id"].toInteger() + 1;
    message["num"] = message["num"].toInt() + 1;
    record["message"] = message;
    record["unreaded"] = 3;
    KnownChats::take(record, asked);
    // The record says 3, but its last message is just one number above what was read: of the
    // three, two were read already and one is new.
    EXPECT_EQ(chat->unreaded(), 1);
}

TEST_F(ChatManagerTest, whatIsBeingReadStaysHoweverMuchWasMissed)
{
    const auto chat = open();
    for (const int missed : {30, 130}) { // more than the short page, and than the long one
        const auto oldest = chat->messages().front();
        const auto size = chat->messages().size();
        cutOff();
        for (int i = 0; i < missed; ++i)
            server.tell("say Missed");
        comeBack();
        // The chat has to grow by exactly the number missed, with the gap closed below what was on
        // the screen. The oldest message must be the same object as before, or the user would lose
        // his place.
        EXPECT_TRUE(untilTrue([&] { return chat->messages().size() == size + missed; })) << missed;
        EXPECT_EQ(chat->messages().front(), oldest) << missed;
    }
}

TEST_F(ChatManagerTest, aChatThatWasLeftFetchesItsNewestPageAlone)
{
    const auto chat = open();
    cutOff();
    for (int i = 0; i < 130; ++i)
        server.tell("say Missed");
    server.tell("say Last");
    // The chat stays loaded, but another screen is shown. Nobody is reading in it, so the gap need
    // not be filled.
    screens.show(Screens::RootScreen);
    const int pages = callsOf("chat.hGetMessages");
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return shown(*chat, 1) == QStringList("Last"); }));
    rest();
    // The short page and the whole one make 2. A third would be a page fetched to close the gap.
    EXPECT_EQ(callsOf("chat.hGetMessages"), pages + 2);
}

TEST_F(ChatManagerTest, whatTheFirstPageBringsIsReportedAsRead)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    cutOff();
    lookAt(Screens::ChatScreen);
    ChatManager::openChatByVO(chat);
    // The user opened the chat before this was said and offline, so its first page is what brings
    // the message, not the socket and not a change in the list.
    server.tell("sayin " + chat->uid() + " u2005 Missed");
    rest();
    const int reports = callsOf("chat.updateUnreaded");
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return shown(*chat, 1) == QStringList("Missed"); }));
    EXPECT_TRUE(untilTrue([&] { return callsOf("chat.updateUnreaded") > reports; }));
}

TEST_F(ChatManagerTest, aLostPageIsAskedForAgain)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    server.tell("fail chat.hGetMessages io");
    ChatManager::openChatByVO(chat);
    // The missing page shows up as a state of its own until the repeated request succeeds, so that
    // an empty chat is not taken for one without messages.
    ASSERT_TRUE(untilTrue([] { return ChatManager::areMessagesMissing(); }));
    EXPECT_TRUE(untilTrue([&] { return !chat->messages().empty(); }));
    EXPECT_FALSE(ChatManager::areMessagesMissing());
}

TEST_F(ChatManagerTest, whatThePhoneHoldsOpensWithoutAConnection)
{
    AnswersManager::init();
    ChannelsManager::init();
    loadList();
    AnswersManager::getAnswers();
    ChannelsManager::getChannels();
    ASSERT_TRUE(untilTrue([] { return AnswersManager::hasList() && ChannelsManager::isListHeld(); }));
    const std::pair<const char*, QString> chats[] {
        {Store::VAR_CHATS, ChatManager::getChatWithUsersList({"u2005"})->uid()},
        {Store::VAR_ANSWERS, AnswersManager::getAllAnswers().front()->uid()},
        {Store::VAR_CHANNELS, ChannelsManager::getAllChannels().back()->uid()}};
    // The lists are written with some delay, so all three must be in the store before the network
    // goes. Otherwise the rest would test the speed of writing.
    for (const auto& [key, uid] : chats)
        ASSERT_TRUE(isStored(key, uid)) << key;
    cutOff();
    lookAt(Screens::ChatScreen);
    for (const auto& [key, uid] : chats) {
        // Emptying the memory and announcing the sign-in again stands for a new start of the app.
        // In each round the chat can be found only in the stored list named by its key.
        SessionEnd::empty();
        Auth::S_AUTHORIZED.invoke();
        signs.clear();
        ChatManager::openChatByUID(uid); // a notification has started the app
        EXPECT_TRUE(untilTrue([] { return signs.contains('O'); })) << key;
        EXPECT_FALSE(signs.contains('E')) << key;
    }
}

TEST_F(ChatManagerTest, aChatThatIsHeardOfLateStaysBelowNewerOnes)
{
    SyncedChats chats;
    // Added in the order 300, 100, 200 seconds. moveUp must take "late" past "oldest" but not past
    // "newest", which puts it at index 1; a second call finds it in its place and says so with
    // false.
    for (const auto& [uid, seconds] : {std::pair("newest", 300), {"oldest", 100}, {"late", 200}}) {
        const QJsonObject last {{"id", 1}, {"created", seconds}, {"text", "Hello"}};
        chats.add(make<ChatVO>(QJsonObject {{"uid", uid}, {"message", last}}));
    }
    EXPECT_TRUE(chats.moveUp("late"));
    EXPECT_FALSE(chats.moveUp("late"));
    EXPECT_EQ(chats.all()[1]->uid(), "late");
}

TEST_F(ChatManagerTest, aFullPageSaysNothingOfWhatItCantName)
{
    constexpr int oldest = 1000;
    QJsonArray page;
    // A page of the full size may have been cut off, so a chat that it lacks may just be older.
    // All entries have the time 1000 here, which makes that the limit.
    for (int i = 0; i < PHP::WHOLE_PAGE; ++i)
        page += QJsonObject {{"uid", QString::number(i)}, {"created", oldest}};
    const auto isBeyond = [&page](int id, int created) {
        const QJsonObject last {{"id", id}, {"created", created}, {"text", "Hello"}};
        return SyncedChats::isBeyond(page, *make<ChatVO>(QJsonObject {{"uid", "c"}, {"message", last}}));
    };
    // At 1001 the chat is newer than the oldest entry and would have been in the page, so its
    // absence counts. At 1000 it may have fallen behind the cut. An unsent last message, with id
    // -1, has a time that the server does not know.
    EXPECT_FALSE(isBeyond(1, oldest + 1));
    EXPECT_TRUE(isBeyond(1, oldest)) << "of one second either may come first";
    EXPECT_TRUE(isBeyond(-1, oldest + 1)) << "the server has not got its last message";
    page.removeLast();
    // With one entry less the page is not full, so nothing was cut off and even an older chat
    // would have been named.
    EXPECT_FALSE(isBeyond(1, oldest));
}

TEST_F(ChatManagerTest, aWrongClockPutsNoMessageAboveOlderOnes)
{
    // The phone's clock is one hour behind. Only what the server tells on the new connection lets
    // the engine correct the times it gives to its own messages.
    Clock::setManual(QDateTime::currentMSecsSinceEpoch() - 3'600'000);
    cutOff();
    comeBack(); // the server tells the time
    const auto chat = open();
    server.tell("say Hello");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "Hello"; }));
    const double before = chat->messageVO()->created();
    // The delay keeps "Hi" unconfirmed for the checks below, so the time that is compared is the
    // one the phone gave it and not the server's.
    server.tell("slow 1000");
    ChatManager::sendMessage("Hi");
    ASSERT_LT(chat->messageID(), 0);
    // One second of difference is allowed for rounding, while a clock used without correction
    // would be off by 3600.
    EXPECT_GE(chat->messageVO()->created(), before - 1);
}

TEST_F(ChatManagerTest, anOpenChatThatEndedWithoutAConnectionIsLeft)
{
    open();
    // The refusals are set up before the connection drops. After the reconnection both the page
    // and the chat are refused as unknown, and from that the engine has to conclude that the open
    // chat is gone.
    server.tell("fail chat.hGetMessages chat.02 No chat");
    server.tell("fail chat.get chat.02 No chat");
    server.tell("drop");
    EXPECT_TRUE(untilTrue([] { return !ChatManager::getCurrentChat(); }, 20));
}

TEST_F(ChatManagerTest, aDamagedListTakesNoChatAway)
{
    loadList();
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 2; }));
    frames(10);
    const size_t before = ChatManager::allChats().size();
    // One entry of this list is a number and not a chat. Taken as it is, the list would name c1
    // alone and every other chat would seem to have ended.
    server.tell(R"(answer chat.hLatest {"latest":[{"uid":"c1"},5],"hash":"damaged"})");
    server.tell("drop");
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 3; }, 30));
    frames(10);
    EXPECT_EQ(ChatManager::allChats().size(), before);
}

// Ids below 0 are those of unsent messages.
TEST_F(ChatManagerTest, nothingOfTheServersPassesForUnsent)
{
    const auto chat = open();
    cutOff();
    ChatManager::sendMessage("unsent");
    const QString foreign = R"({"chatUID":"%1","chat_uid":"%1","id":%2,"num":1,"created":5,"text":"foreign"})";
    // The ids are written with 'f' so that all digits appear; the default would give 9e+15. One
    // lies far above every real id and one far below zero, so either could upset a search for the
    // newest message or for unsent ones.
    server.tell("answer chat.hGetMessages {\"messages\":[" + foreign.arg(chat->uid()).arg(9e15, 0, 'f', 0) + ','
        + foreign.arg(chat->uid()).arg(-9e15, 0, 'f', 0) + "]}");
    comeBack();
    // The same by way of the socket, with an id like those the phone gives to its own messages.
    server.tell("packet {\"method\":\"msgAdd\",\"data\":" + foreign.arg(chat->uid()).arg(-5) + '}');
    ASSERT_TRUE(untilTrue([&] { return textsAtServer(chat->uid(), 1) == QStringList("unsent"); }));
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    comeBack();
    ChatManager::sendMessage("last");
    ASSERT_TRUE(untilTrue([&] { return textsAtServer(chat->uid(), 1) == QStringList("last"); }));
    // Exactly the two own messages have arrived, next to each other: nothing foreign was sent out
    // as if it had been waiting, and "unsent" left once.
    EXPECT_EQ(textsAtServer(chat->uid(), 2), QStringList({"unsent", "last"}));
}

TEST_F(ChatManagerTest, whoHasLeftAChatIsNotSeenInIt)
{
    loadList();
    leaveChatWith("u2003");
    cutOff();
    ChatManager::openChatByUserUIDs({"u2003"});
    ASSERT_TRUE(untilTrue([] { return signs.contains('O'); }));
    const auto chat = ChatManager::getCurrentChat();
    ChatManager::onExitChat(); // back to the home screen; the chat stays the open one
    const auto entered = server.log().count("WS chatUserEnter");
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return !chat->isLocal(); }));
    // The answer comes after everything that was sent before has been handled, so an entry packet
    // would be in the log by now.
    textsAtServer(chat->uid(), 1); // after everything that has been sent
    EXPECT_EQ(server.log().count("WS chatUserEnter"), entered);
    // It stood first as the newest; what was said in it is old.
    EXPECT_TRUE(std::ranges::is_sorted(ChatManager::allChats(), std::greater(), &ChatVO::getTime));
}

TEST_F(ChatManagerTest, whoPutsThePhoneAwayReadsNothing)
{
    const auto chat = open();
    const auto packets = [this](const char* method) { return server.log().count(method); };
    ASSERT_TRUE(untilTrue([&] { return packets("WS chatUserEnter") == 1; }));
    putAway();
    EXPECT_TRUE(untilTrue([&] { return packets("WS chatUserExit") == 1; }));
    // The reconnection happens while the app is in the background and must not enter the chat
    // again by itself.
    cutOff();
    comeBack();
    comeToFront();
    ChatManager::sendMessage("Back again");
    ASSERT_TRUE(isConfirmed(*chat));
    // Coming to the front waits a moment before it counts as looking at the chat. The confirmed
    // message shows that the server has handled all that was sent so far, so an entry would be in
    // the log.
    EXPECT_EQ(packets("WS chatUserEnter"), 1) << "a notification may still lead him elsewhere";
    seconds(1);
    EXPECT_TRUE(untilTrue([&] { return packets("WS chatUserEnter") == 2; }));
}

TEST_F(ChatManagerTest, whoseChatHasNotComeHasNotReadIt)
{
    const auto chat = openWithoutUnread(true);
    const int unread = chat->unreaded();
    // This message is shown right away although two older ones are still missing. Neither it nor
    // the new list below may count the chat as read, or the two would be lost unseen.
    server.tell("sayin " + chat->uid() + " u2005 Hurry"); // stands in the list, below what is missing
    ASSERT_TRUE(untilTrue([&] { return shown(*chat, 1) == QStringList("Hurry"); }));
    LatestChats::renew();
    EXPECT_EQ(reports(), 0);
    EXPECT_EQ(chat->unreaded(), unread + 1);
    server.tell("release");
    EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == 0; }));
    // When the page is there, the user really sees all: now the entry and the report of reading go
    // out, which makes 2.
    EXPECT_EQ(reports(), 2);
}

TEST_F(ChatManagerTest, whoOpensAChatBeforeTheNewsAreKnownHasNotReadThem)
{
    loadList();
    const auto chat = open("u2005");
    // The first round opens the chat while the socket is still away, the second after it has come
    // back. In both, the list and the page are held, so all the phone can show is what it has
    // stored.
    for (const bool isSocketBack : {false, true}) {
        lookAt(Screens::RootScreen);
        ChatManager::closeChat();
        const int before = reports();
        server.tell("hold chat.hLatest\nhold chat.hGetMessages\ndrop");
        ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
        server.tell("sayin " + chat->uid() + " u2005 Please call the hospital");
        ASSERT_TRUE(untilTrue([=] { return WS::connected() == isSocketBack; }, 30));
        lookAt(Screens::ChatScreen);
        ChatManager::openChatByVO(chat);
        // The stored messages fill the chat, and it looks complete. The phone can't know yet that
        // something newer exists, so this look must not be reported.
        ASSERT_TRUE(untilTrue([&] { return !chat->messages().empty(); }));
        frames(5);
        ChatManager::closeChat();
        EXPECT_EQ(reports(), before) << isSocketBack;
        ASSERT_TRUE(untilTrue([] { return WS::connected(); }, 30));
        rest();
        server.tell("release");
        // After the release the list tells of the missed message. It would be 0 if the look at the
        // old messages had reached the server as a reading.
        EXPECT_TRUE(untilTrue([&] { return chat->unreaded() > 0; })) << isSocketBack;
    }
}

TEST_F(ChatManagerTest, newsOfAnswersAndChannelsDoNotComeWithTheListOfChats)
{
    AnswersManager::init();
    ChannelsManager::init();
    QuestionsManager::getNotResolved(); // people begin to answer
    loadList();
    // Answers and channels have lists of their own. Each pair holds the function that asks for a
    // list and the one that returns it, so the same steps run for both.
    for (const auto& [ask, all] : {std::pair {&AnswersManager::getAnswers, &AnswersManager::getAllAnswers},
             {&ChannelsManager::getChannels, &ChannelsManager::getAllChannels}}) {
        ask();
        ASSERT_TRUE(untilTrue([&] { return all().size() > 7; }));
        rest();
        const auto chat = findFirst(all(), &hasWordsOfAnother);
        SCOPED_TRACE(chat->type().toStdString());
        const auto say = [&](const QString& text) {
            server.tell("sayin " + chat->uid() + ' ' + chat->partner()->uid() + ' ' + text);
        };
        const auto look = [&] {
            lookAt(Screens::ChatScreen);
            ChatManager::openChatByVO(chat);
            ASSERT_TRUE(untilTrue([&] { return !chat->messages().empty(); }));
            rest();
            ChatManager::closeChat();
            lookAt(Screens::RootScreen);
        };
        const auto unreadAtServer = [&] {
            std::optional<int> count;
            PHP::chat_get(
                [&](const PHPRespond& respond) { count = respond.data["unreaded"].toInt(); }, chat->uid(), true, false);
            untilTrue([&] { return count.has_value(); });
            // Without an answer the result is -1, which can't be mistaken for a chat without
            // unread messages.
            return count.value_or(-1);
        };
        look();
        // Moves the clock past the pause after which a report of reading is sent, before the
        // server's count is looked at.
        seconds(2);
        rest();
        EXPECT_EQ(unreadAtServer(), 0);

        cutOff();
        say("Please call the hospital");
        comeBack();
        ASSERT_TRUE(untilTrue([] { return LatestChats::isFresh(); }));
        open(); // another chat, so that the next one has news
        ChatManager::closeChat();
        seconds(2);
        const int before = reports();
        // The page with the missed message is held back, so the look that follows shows just what
        // was there before, and the server's count must stay at 1.
        server.tell("hold chat.hGetMessages");
        look();
        seconds(2);
        EXPECT_EQ(reports(), before);
        EXPECT_EQ(unreadAtServer(), 1) << "opened before its page has come";
        server.tell("release");

        look();
        say("One");
        ASSERT_TRUE(untilTrue([&] { return chat->unreaded() == 1; }));
        cutOff();
        // Offline, the user reads "One", which the phone already has. That brings the local count
        // to 0 but can't be reported yet.
        look();
        EXPECT_EQ(chat->unreaded(), 0);
        seconds(1);
        say("Hurry");
        comeBack();
        ASSERT_TRUE(untilTrue([] { return LatestChats::isFresh(); }));
        // Long enough for a report that failed to be repeated. It may cover "One", but "Hurry"
        // came after the reading and must still count at the server.
        seconds(4);
        rest();
        EXPECT_GE(unreadAtServer(), 1) << "what was read before is reported";
        look();
        seconds(2);
        rest();
        EXPECT_EQ(unreadAtServer(), 0);
    }
}

TEST_F(ChatManagerTest, whoLooksAgainAtWhatWaitsToLeaveHasNotReadWhatCameBefore)
{
    loadList();
    open();
    const auto chat = open("u2005");
    seconds(2);
    rest(); // the report is answered
    cutOff();
    server.tell("sayin " + chat->uid() + " u2005 Please call the hospital");
    // The new mid makes the message one of the user's own that is still unsent: its id is the
    // negative of the mid. It is copied from a received message, so that the remaining fields are
    // valid, and then given the user as its writer and a time after all others.
    const qint64 mid = WSClient::newMid();
    QJsonObject video = chat->newestReceived()->rawObject(); // it leaves long after the list of chats has come
    video["id"] = -mid;
    video["mid"] = mid;
    video["user_uid"] = Auth::uid();
    video["created"] = serverTime() + 1;
    video["text"] = TextMark::LOCAL;
    WSClient::S_CHAT_MSG.invoke(video);
    // The user leaves for another chat and comes back. The second look finds his own waiting
    // message as the newest, which must not be taken as proof that everything before it was seen.
    for (const char* uid : {"u2000", "u2005"}) {
        ChatManager::closeChat();
        ChatManager::openChatByUserUIDs({uid});
        rest();
    }
    ChatManager::closeChat();
    lookAt(Screens::RootScreen);
    comeBack();
    EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == 1; }));
    seconds(4);
    rest();
    LatestChats::renew();
    rest();
    // The list is asked for once more, as a wrong report would show at the latest in the server's
    // count.
    EXPECT_EQ(chat->unreaded(), 1);
}

TEST_F(ChatManagerTest, whatComesJustAfterTheUserHasLeftStaysUnread)
{
    loadList();
    const auto chat = open("u2005");
    rest();
    seconds(1);
    const auto say = [&](const QString& text) {
        server.tell("sayin " + chat->uid() + " u2005 " + text);
        return untilTrue([&] { return chat->message() == text; });
    };
    const int before = callsOf("chat.updateUnreaded");
    ASSERT_TRUE(say("One") && untilTrue([&] { return callsOf("chat.updateUnreaded") > before; }));
    // The report for "One" has just gone, so the next is put off for a moment. In that moment the
    // user leaves, and a third message comes.
    ASSERT_TRUE(say("Two")); // this report waits for a while
    ChatManager::onExitChat();
    ASSERT_TRUE(say("Please call the hospital"));
    // The put-off report comes due now. It may speak for "Two" but not for what arrived after the
    // user was gone, so exactly 1 stays unread.
    seconds(2);
    rest();
    LatestChats::renew();
    rest();
    EXPECT_EQ(chat->unreaded(), 1);
}

TEST_F(ChatManagerTest, whoWritesWithoutAConnectionHasReadNoMoreThanHeSees)
{
    const auto chat = openWithoutUnread(false);
    const int unread = chat->unreaded();
    // An answer usually means that the chat was read, but here two messages are missing above it
    // that the user knows of only by their count.
    ChatManager::sendMessage("On my way");
    rest();
    EXPECT_EQ(chat->unreaded(), unread);
    server.tell("hold chat.hGetMessages");
    comeBack();
    // The own message gets through while the page is still held. Its confirmation must not serve
    // as a report for the messages before it.
    ASSERT_TRUE(isConfirmed(*chat));
    EXPECT_EQ(reports(), 0);
    EXPECT_EQ(chat->unreaded(), unread);
    lookAt(Screens::RootScreen);
    ChatManager::onExitChat();
    // The page comes after the user has left, so its arrival is no reading either.
    server.tell("release");
    EXPECT_EQ(reports(), 0);
    EXPECT_EQ(chat->unreaded(), unread);
}

TEST_F(ChatManagerTest, noCountOutlivesALookAtTheWholeChat)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    // The first two texts just name the kind of answer expected for a chat opened for the first
    // time and once more; nothing is told to the server for them. The third, recognised by its
    // first letter, is also the error with which the call is made to fail.
    for (const char* answer : {"a page", "nothing new", "chat.02 No such chat"}) {
        // No such number of messages exists, so counting down what is shown would never reach 0. A
        // look at the whole chat has to clear the count by itself.
        chat->update({{"unreaded", 99}}); // some were removed
        if (answer[0] == 'c')
            server.tell("fail chat.hGetMessages " + QString(answer));
        lookAt(Screens::ChatScreen);
        ChatManager::openChatByVO(chat);
        EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == 0; })) << answer;
        rest();
        ChatManager::closeChat();
    }
}

TEST_F(ChatManagerTest, whomANotificationLeadsElsewhereHasNotReadWhereHeWas)
{
    loadList();
    const auto elsewhere = ChatManager::getChatWithUsersList({"u2005"});
    const auto chat = open();
    ASSERT_EQ(reports(), 2);
    for (const bool isLedElsewhere : {true, false}) {
        putAway();
        server.tell("say Please call\nsay the hospital");
        ASSERT_TRUE(untilTrue([&] { return shown(*chat, 2) == QStringList({"Please call", "the hospital"}); }));
        comeToFront();
        server.tell("say Hurry");
        // The limit is short because the engine waits only a moment after coming to the front
        // before it takes the chat as read. The count is to be seen before that.
        ASSERT_TRUE(untilTrue([&] { return chat->message() == "Hurry"; }, 0.4));
        EXPECT_EQ(chat->unreaded(), 3);
        if (isLedElsewhere)
            ChatManager::openChatByVO(elsewhere);
        seconds(1);
        rest();
        // Two messages came in the background and one just after the return, which makes 3. They
        // stay unread if the notification leads to another chat within that moment, and are read
        // if the user stays.
        EXPECT_EQ(chat->unreaded(), isLedElsewhere ? 3 : 0);
        open();
        EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == 0; }));
    }
}

TEST_F(ChatManagerTest, aLostReportOfReadingIsMadeUpFor)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    server.tell("sayin " + chat->uid() + " u2005 One");
    ASSERT_TRUE(untilTrue([&] { return chat->unreaded() > 0; }));
    // One call fails. The test then counts 2: the lost report and its repetition a few seconds
    // later, without the user doing anything.
    server.tell("fail chat.updateUnreaded io");
    open("u2005");
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.updateUnreaded") == 1; }));
    rest();
    seconds(4);
    EXPECT_TRUE(untilTrue([this] { return callsOf("chat.updateUnreaded") == 2; }));
}

TEST_F(ChatManagerTest, whoLeavesOnHisOtherPhoneIsStillHere)
{
    const auto chat = open();
    const auto entered = [this] { return server.log().count("WS chatUserEnter"); };
    ASSERT_TRUE(untilTrue([&] { return entered() == 1; }));
    const QString exit = R"(packet {"method":"chatUserExit","data":{"chatUID":"%1","userUid":"%2"}})";
    // The server knows users and not devices: the exit on the other phone also takes this one out.
    // It therefore has to enter again while the chat is on its screen.
    server.tell(exit.arg(chat->uid(), Auth::uid()));
    EXPECT_TRUE(untilTrue([&] { return entered() == 2; }));
}

TEST_F(ChatManagerTest, aNewTitleReachesTheOpenChat)
{
    const auto chat = open();
    static QString shownTitle;
    ChatManager::S_CHAT_UPDATED.add(+[](const ChatManager::Chat& updated) { shownTitle = updated->title(); });
    // The title travels encrypted with the chat's key. It must reach the listeners in clear, and
    // within this call, as the check follows without waiting.
    WSClient::S_CHAT_TITLE_CHANGE.invoke({chat->uid(), Crypter::crypt("Friday cinema", chat->chatSecurityKey())});
    EXPECT_EQ(shownTitle, "Friday cinema");
}

TEST_F(ChatManagerTest, theUsersOtherPhoneHearsOfANewTitle)
{
    loadList();
    const auto group = anyGroup();
    static QString heard;
    WSClient::S_CHAT_TITLE_CHANGE.add(+[](const WSClient::ChatChange& change) { heard = change.chatUID; });
    // The change is made by a call, but other devices learn of it from the socket. That the packet
    // also comes back to this user shows that it was passed on.
    ChatManager::changeChatTitle(group->uid(), "Friday cinema", group->chatSecurityKey());
    EXPECT_TRUE(untilTrue([&] { return heard == group->uid(); }));
    EXPECT_EQ(group->title(), "Friday cinema");
}

TEST_F(ChatManagerTest, aGroupCalledAfterItsMembersFollowsTheUsersName)
{
    loadList();
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 2; }));
    const auto findNameless = [] {
        // A group without a title of its own is called after its members, the user among them.
        // That is how it is recognised here.
        return findFirst(ChatManager::allChats(),
            [](const auto& chat) { return chat->type() == "group" && chat->title().contains(Auth::username()); });
    };
    ASSERT_TRUE(untilTrue([&] { return findNameless() != nullptr; }));
    const auto nameless = findNameless();
    Auth::changeUsername("Eve", "Renamed", "1");
    EXPECT_TRUE(untilTrue([&] { return nameless->title().contains("Eve Renamed"); }));
}

TEST_F(ChatManagerTest, theListThatComesLateTakesNoNewChatAway)
{
    loadList();
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 2; }));
    ChatManager::removeUser(ChatManager::getChatWithUsersList({"u2004"})->uid());
    ASSERT_TRUE(untilTrue([] { return !ChatManager::getChatWithUsersList({"u2004"}); }));
    // The answer is put together before the chat is made.
    server.tell(R"(answer chat.hLatest {"latest":[{"uid":"c1","type":"private"}],"hash":"old"})");
    // The old list is on its way with half a second of delay. The delay is then lifted, so the new
    // chat is made faster and is there before the list that does not know it.
    server.tell("slow 500\ndrop");
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 3; }, 30));
    server.tell("slow 0");
    static ChatManager::Chat made;
    ChatManager::S_CHAT_READY.add(+[](const ChatManager::Chat& chat) { made = chat; });
    ChatManager::openChatByUserUIDs({"u2004"}, true);
    ASSERT_TRUE(untilTrue([] { return made && ChatManager::allChats().size() > 10; }));
    // The size falls below 10 when the old list, which names only c1, has been applied. That is
    // the moment at which the new chat could have been lost.
    ASSERT_TRUE(untilTrue([] { return ChatManager::allChats().size() < 10; }));
    EXPECT_FALSE(made->isDisposed());
}

TEST_F(ChatManagerTest, aListWithAGapEndsOnlyWhatItLacksAndADamagedOneNothing)
{
    AnswersManager::init();
    ChannelsManager::init();
    // Name of the call, name of the list in its answer, the function that asks and the one that
    // returns the result: enough to run the same steps for both kinds.
    struct List {
        const char* method;
        const char* name;
        void (*ask)();
        ChatManager::Chats (*all)();
    };
    const List lists[] {{"chat.hLatest", "latest", &AnswersManager::getAnswers, &AnswersManager::getAllAnswers},
        {"irc.channels", "channels", &ChannelsManager::getChannels, &ChannelsManager::getAllChannels}};
    QuestionsManager::getNotResolved(); // people begin to answer
    for (const auto& [method, name, ask, all] : lists) {
        ask();
        ASSERT_TRUE(untilTrue([&] { return all().size() > 4; })) << name;
        rest();
        const auto before = all();
        const auto reload = [&](const QJsonValue& list) {
            seconds(16); // the channels count as fresh for a while; and after such a silence the socket is replaced
            ASSERT_TRUE(untilTrue([] { return WS::connected(); }, 30));
            const int calls = callsOf(method);
            server.tell("answer " + QString(method) + ' ' + Json::write(QJsonObject {{name, list}, {"hash", "new"}}));
            server.tell("drop");
            EXPECT_TRUE(untilTrue([] { return !WS::connected(); }));
            comeBack();
            ask();
            EXPECT_TRUE(untilTrue([&] { return callsOf(method) > calls; }));
            rest();
        };
        // An error in the place of the list is no list at all. Read as an empty one it would end
        // every chat.
        reload(QJsonObject {{"error", "busy"}});
        EXPECT_EQ(all(), before) << name;
        // A PHP array with a missing index is written as an object with the indexes as keys. The
        // entries under "0" and "2" are a valid list, so the two chats stay and others that it
        // lacks end.
        reload(QJsonObject {{"0", before[1]->getRawData()}, {"2", before[2]->getRawData()}});
        EXPECT_TRUE(std::ranges::any_of(before, &ChatVO::isDisposed)) << name;
        EXPECT_FALSE(before[1]->isDisposed() || before[2]->isDisposed()) << name;
    }
}

TEST_F(ChatManagerTest, noListUndoesWhatHappenedSinceItWasAskedFor)
{
    AnswersManager::init();
    ChannelsManager::init();
    struct List {
        const char* name;
        const char* method;
        void (*ask)();
        ChatManager::Chats (*all)();
    };
    const List lists[] {{"answers", "chat.hLatest", &AnswersManager::getAnswers, &AnswersManager::getAllAnswers},
        {"channels", "irc.channels", &ChannelsManager::getChannels, &ChannelsManager::getAllChannels},
        {"chats", "chat.hLatest", &ChatManager::getChats, &ChatManager::allChats}};
    QuestionsManager::getNotResolved(); // people begin to answer
    for (const auto& [name, method, ask, all] : lists) {
        SCOPED_TRACE(name);
        ask();
        ASSERT_TRUE(untilTrue([&] { return all().size() > 7; }));
        rest();
        const auto chat = findFirst(all(), &hasWordsOfAnother);
        const auto say = [&](const QString& text) {
            server.tell("sayin " + chat->uid() + ' ' + chat->partner()->uid() + ' ' + text);
        };
        const auto askAnew = [&](const QString& missed) {
            cutOff();
            say(missed);
            const int calls = callsOf(method);
            // The list is held after the missed message was said, so it contains that message but
            // nothing that happens afterwards.
            server.tell("hold " + QString(method));
            comeBack();
            ask();
            ASSERT_TRUE(untilTrue([&] { return callsOf(method) > calls; }));
        };
        const int unread = chat->unreaded();
        askAnew("Missed");
        say("Newest");
        ASSERT_TRUE(untilTrue([&] { return chat->message() == "Newest"; }));
        server.tell("release");
        // The held list counts "Missed", and "Newest" came over the socket after it was put
        // together. Both count, which makes 2; setting the count from the list alone would lose
        // one, and its last message would be out of date.
        EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == unread + 2; })) << chat->unreaded() - unread;
        EXPECT_EQ(chat->message(), "Newest");

        askAnew("Read at once");
        lookAt(Screens::ChatScreen);
        seconds(1);
        ChatManager::openChatByVO(chat);
        // The chat is read while the list, which still calls its message unread, is under way.
        // After the release the count has to stay at 0.
        ASSERT_TRUE(untilTrue([&] { return chat->unreaded() == 0 && !chat->messages().empty(); }));
        rest();
        EXPECT_EQ(chat->message(), "Read at once"); // its row may be all that the user sees for a while
        ChatManager::closeChat();
        releaseReplies();
        EXPECT_EQ(chat->message(), "Read at once");
        EXPECT_EQ(chat->unreaded(), 0);
    }
}

TEST_F(ChatManagerTest, noListUndoesAChangeOfTheChat)
{
    loadList();
    const auto group = anyGroup();
    const QString member = group->partner()->uid();
    rest();
    const int calls = callsOf("chat.hLatest");
    // Told in one go: the hold is in force when the reconnection asks for the list, and the new
    // message changes its content, so the server can't answer that nothing has changed.
    server.tell("hold chat.hLatest\ndrop\nsay Missed"); // so that it sends the list
    ASSERT_TRUE(untilTrue([&] { return callsOf("chat.hLatest") > calls; }));
    ChatManager::changeChatTitle(group->uid(), "Friday cinema", group->chatSecurityKey());
    ChatManager::changeChatPushNotificationsStatus(group->uid(), !group->getPushAllowed());
    ChatManager::removeUser(group->uid(), member);
    // Read while the chat still shows its old state, as the change is made only when the server
    // has confirmed it: if pushes were on, false is expected.
    const bool pushes = !group->getPushAllowed();
    const auto isChanged = [&] {
        return group->title() == "Friday cinema" && group->getPushAllowed() == pushes && !group->getUser(member);
    };
    ASSERT_TRUE(untilTrue(isChanged));
    releaseReplies();
    // The held list carries the old title, the old setting and the removed member. None of them
    // may come back.
    EXPECT_EQ(group->title(), "Friday cinema");
    EXPECT_EQ(group->getPushAllowed(), pushes);
    EXPECT_FALSE(group->getUser(member));
}

TEST_F(ChatManagerTest, aChatBegunOfflineJoinsTheOneThatIsOpen)
{
    loadList();
    const QString uid = leaveChatWith("u2001");
    cutOff();
    lookAt(Screens::ChatScreen);
    ChatManager::openChatByUserUIDs({"u2001"});
    ASSERT_TRUE(untilTrue([] { return signs.contains('O'); }));
    const auto local = ChatManager::getCurrentChat();
    ChatManager::sendMessage("from here");
    ChatManager::closeChat();
    rest(); // a connection that begins now would be replaced at once, and the chat asked for twice
    server.tell("hold chat.startOffline");
    comeBack();
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.startOffline") == 1; }));
    // The partner writes while the request to start the chat is held. So the phone gets the
    // server's chat as a second object beside the local one, and the user opens it.
    server.tell("sayin " + uid + " u2001 Hello again");
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid) != nullptr; }));
    const auto open = ChatManager::getChatByUID(uid);
    ASSERT_NE(open, local);
    ChatManager::openChatByVO(open);
    ASSERT_TRUE(untilTrue([&] { return !open->messages().empty(); }));
    server.tell("release");
    ASSERT_TRUE(untilTrue([&] { return textsAtServer(uid, 1).first() == "from here"; }));
    ASSERT_TRUE(isConfirmed(*open));
    // The local chat must go into the object that is open, not the other way round, as the screen
    // holds that one. Its waiting message moves along and is confirmed there.
    EXPECT_EQ(ChatManager::getCurrentChat(), open);
    const QStringList both = shown(*open, 2);
    EXPECT_TRUE(both.contains("Hello again") && both.contains("from here")) << both.join(" | ").toStdString();
    const auto list = ChatManager::allChats();
    // The list must not hold the same uid twice after the two have become one.
    EXPECT_EQ(std::ranges::count(list, uid, &ChatVO::uid), 1);
    EXPECT_EQ(ChatManager::getChatWithUsersList({"u2001"}), open);
}

TEST_F(ChatManagerTest, whatWasReadOfflineStaysRead)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    const auto sayTwice = [&] {
        const int unread = chat->unreaded();
        server.tell("sayin " + chat->uid() + " u2005 One\nsayin " + chat->uid() + " u2005 Two");
        return untilTrue([&] { return chat->unreaded() == unread + 2; });
    };
    ASSERT_TRUE(sayTwice());
    cutOff();
    lookAt(Screens::ChatScreen);
    ChatManager::openChatByVO(chat);
    ASSERT_TRUE(untilTrue([&] { return chat->unreaded() == 0; }));
    ChatManager::closeChat();
    comeBack();
    // The third list comes after the reconnection and may still call the messages unread; the
    // report goes to the server once. Both must have happened before the count is worth looking
    // at.
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 3 && callsOf("chat.updateUnreaded") == 1; }));
    seconds(1);
    EXPECT_EQ(chat->unreaded(), 0);
    // What comes now counts anew.
    ASSERT_TRUE(sayTwice());
}

TEST_F(ChatManagerTest, whatWasAnsweredOfflineStaysReadButNotWhatCameSince)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    // The first round has nothing new, so after the answer nothing is unread. In the second the
    // partner writes after the user has closed the chat, and his message reaches the server before
    // the delayed answer does.
    for (const bool someoneWrites : {false, true}) {
        server.tell("sayin " + chat->uid() + " u2005 Are you coming?");
        ASSERT_TRUE(untilTrue([&] { return chat->unreaded() > 0; }));
        cutOff();
        lookAt(Screens::ChatScreen);
        ChatManager::openChatByVO(chat);
        ASSERT_TRUE(untilTrue([&] { return chat->unreaded() == 0; }));
        seconds(1); // the report fails
        ChatManager::sendMessage("On my way");
        ChatManager::closeChat();
        lookAt(Screens::RootScreen);
        if (someoneWrites)
            server.tell("sayin " + chat->uid() + " u2005 Please call the hospital");
        comeBack();
        ASSERT_TRUE(untilTrue([&] { return chat->messageID() > 0 && chat->message() == "On my way"; }));
        rest();
        LatestChats::renew();
        rest();
        // The own message stands behind the partner's at the server, but was written without
        // knowing of it. So the chat is unread exactly in the round in which someone wrote.
        EXPECT_EQ(chat->unreaded() > 0, someoneWrites);
    }
}

TEST_F(ChatManagerTest, whatWasReadOfflineIsReportedOnlyOnceTheNewsAreKnown)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    server.tell("sayin " + chat->uid() + " u2005 One");
    ASSERT_TRUE(untilTrue([&] { return chat->unreaded() > 0; }));
    cutOff();
    lookAt(Screens::ChatScreen);
    ChatManager::openChatByVO(chat);
    ASSERT_TRUE(untilTrue([&] { return chat->unreaded() == 0; }));
    seconds(1); // the report fails
    ChatManager::closeChat();
    lookAt(Screens::RootScreen);
    // The first list after the reconnection fails as well. Until one succeeds, the phone can't
    // know that something came after its reading, and a report sent too early would cover the new
    // message.
    server.tell("sayin " + chat->uid() + " u2005 Please call the hospital\nfail chat.hLatest io");
    comeBack();
    EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == 1; }));
    rest();
    LatestChats::renew();
    rest();
    EXPECT_EQ(chat->unreaded(), 1);
}

TEST_F(ChatManagerTest, whatWasReadOfflineStaysReadInTheNextRun)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    const QString uid = chat->uid();
    server.tell("sayin " + uid + " u2005 One");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "One" && chat->unreaded() > 0; }));
    cutOff();
    lookAt(Screens::ChatScreen);
    ChatManager::openChatByVO(chat);
    ASSERT_TRUE(untilTrue([&] { return chat->unreaded() == 0; }));
    rest();
    // Nothing has reached the server so far. The reading must therefore be kept on the device, or
    // the next run would take the server's count for true.
    EXPECT_EQ(callsOf("chat.updateUnreaded"), 0);
    lookAt(Screens::RootScreen);
    // The memory is emptied and the sign-in announced again, as at a new start. After the
    // connection is back, the kept reading has to be reported once and the count must stay at 0.
    SessionEnd::empty();
    Auth::S_AUTHORIZED.invoke();
    comeBack();
    loadList();
    EXPECT_TRUE(untilTrue([this] { return callsOf("chat.updateUnreaded") == 1; }));
    EXPECT_EQ(ChatManager::getChatByUID(uid)->unreaded(), 0);
}

TEST_F(ChatManagerTest, aSecretAskersWordsWaitForTheirQuestion)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    QJsonObject record = chat->getRawData();
    // Turns an ordinary chat into one about a question that belongs to the user. Whether he asked
    // under his name is known only from the question, so nothing may be sent before it is there.
    record["type"] = "que";
    record["qUID"] = "q1";
    record["ownerID"] = Auth::uid();
    chat->setData(record);
    static Answer<std::shared_ptr<QuestionVO>> reply;
    static std::shared_ptr<QuestionVO> known;
    // Both functions are replaced: the question is at first not found, and the request for it is
    // kept in reply, so that the test decides when and how it is answered.
    ChatNeighbours::questions.find = [](const QString&) { return known; };
    ChatNeighbours::questions.ask = [](const QString&, const auto& answer) { reply = answer; };
    const QString uid = chat->uid();
    bool isBack = false;
    EXPECT_EQ(ChatManager::sendMessage("who knows?", {.chatUID = uid, .notSent = [&] { isBack = true; }}),
        ChatManager::Sending::Waits);
    ASSERT_TRUE(untilTrue([] { return bool(reply); }));
    // No question was found, so the message can't leave. The caller learns this through notSent
    // and can give the text back to the user.
    reply(nullptr);
    EXPECT_TRUE(isBack);

    ChatManager::sendMessage("and now?", {.chatUID = uid});
    ASSERT_TRUE(untilTrue([] { return bool(reply); }));
    EXPECT_NE(textsAtServer(uid, 1).first(), "and now?");
    known = make<QuestionVO>(
        QJsonObject {{"uid", "q1"}, {"anonymous", true}, {"user", QJsonObject {{"uid", Auth::uid()}}}});
    EXPECT_FALSE(server.log().contains("without a name"));
    // The question is anonymous and asked by this user, so the waiting message now leaves without
    // his name. The log had no such entry before, which shows that it did not leave too early.
    reply(known);
    ASSERT_TRUE(untilTrue([&] { return textsAtServer(uid, 1).first() == "and now?"; }));
    EXPECT_TRUE(server.log().contains("without a name"));
}

TEST_F(ChatManagerTest, aForwardedTextMovesWithItsChat)
{
    loadList();
    leaveChatWith("u2003");
    const auto from = open();
    const auto message = make<ChatMessageVO>(QJsonObject {{"id", 5}, {"chat_uid", from->uid()}, {"user_uid", "u2000"},
        {"usePlainText", true}, {"text", "the code is 12"}});
    // The message is only put aside here. It is sent into whichever chat is current when
    // forwardForwardingMessageToCurrentChat is called.
    ForwardingManager::openSelectAdresseeScreenForForwardingMessage(message, nullptr);
    cutOff();
    ChatManager::openChatByUserUIDs({"u2003"});
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getCurrentChat() != from; }));
    const auto chat = ChatManager::getCurrentChat();
    // The chat is still local at this moment and has a key of its own. When the server's chat
    // takes its place, the forwarded text inside the payload has to be locked anew, too, and not
    // just the message around it.
    ForwardingManager::forwardForwardingMessageToCurrentChat();
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return !chat->isLocal() && chat->messageID() > 0; }));
    chat->message();
    const auto payload = chat->messageVO()->systemMessageVO();
    ASSERT_TRUE(payload && payload->forwardVO());
    payload->forwardVO()->decrypt(chat->chatSecurityKey());
    EXPECT_EQ(payload->forwardVO()->text(), "the code is 12");

    // What still waits is not for the next user.
    ForwardingManager::openSelectAdresseeScreenForForwardingMessage(message, nullptr);
    Auth::clearAuthorization("");
    EXPECT_TRUE(untilTrue([] { return !ForwardingManager::currentForwardingMessage(); }));
}

TEST_F(ChatManagerTest, aPictureWhoseChatHasEndedIsNotLostInSilence)
{
    loadList();
    const QString uid = open()->uid();
    const QJsonObject payload {
        {"type", "file"}, {"fileType", "cimg"}, {"method", "fileSended"}, {"additionalData", "f1,640,480"}};
    ForwardingManager::openSelectAdresseeScreenForForwardingMessage(
        make<ChatMessageVO>(QJsonObject {{"id", 5}, {"chat_uid", uid}, {"user_uid", "u2000"}, {"usePlainText", true},
            {"text", ChatSystemMsgVO::write(payload)}}),
        nullptr);
    // The user leaves the chat from which the picture comes while the picture is still waiting to
    // be forwarded. What is needed from that chat can no longer be found, so the attempt has to
    // end with a notice on the screen.
    ChatManager::removeUser(uid);
    ASSERT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(uid); }));
    open("u2001");
    ToastMessage::setStage(&stage());
    ForwardingManager::forwardForwardingMessageToCurrentChat();
    EXPECT_TRUE(until(Lang::sendMessageFail));
}

TEST_F(ChatManagerTest, aFailedChangeIsExplainedInWords)
{
    const auto chat = open();
    server.tell("fail chat.topic io");
    static QString text;
    DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
        // The text is kept before the dialog is closed. It consists of the heading for this kind
        // of change and an explanation in place of the bare error code io.
        text = std::dynamic_pointer_cast<DialogData>(data)->text;
        DialogManager::closeDialog();
    });
    ChatManager::changeChatTitle(chat->uid(), "Trip", chat->securityKey());
    ASSERT_TRUE(untilTrue([] { return !text.isEmpty(); }));
    EXPECT_EQ(text, Lang::alertChangeChatTitle + "\n" + Lang::alertProvideInternetConnection);
}

TEST_F(ChatManagerTest, aRefusalIsToldThoughTheUserHasOpenedADialogSince)
{
    const auto chat = open();
    static QStringList told;
    told.clear();
    DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
        told += std::dynamic_pointer_cast<DialogData>(data)->text;
    });
    server.tell("fail chat.remove chat.10 No way");
    ChatManager::removeUser(chat->uid());
    // The user's own dialog opens after the request and before its refusal. The refusal must
    // neither replace it nor get lost, so it is shown when the first one is closed.
    DialogManager::alert({.text = "Another one"});
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.remove") == 1; }));
    rest();
    EXPECT_EQ(told, QStringList {"Another one"});
    DialogManager::closeDialog();
    EXPECT_TRUE(untilTrue([] { return told.size() == 2; }));
    EXPECT_EQ(told.last(), Lang::alertErrorRemoveUserFromChat.text());
}

TEST_F(ChatManagerTest, whoHasJustLeftOnHisOtherPhoneSeesTheChatGo)
{
    const QString uid = open()->uid();
    static int dialogs = 0;
    DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>&) { ++dialogs; });
    // This refusal means that the user is no longer in the chat, which is what he wanted. So the
    // chat goes from the list and no dialog appears.
    server.tell("fail chat.remove chat.04 No access");
    ChatManager::removeUser(uid);
    EXPECT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(uid); }));
    EXPECT_EQ(dialogs, 0);
}

TEST_F(ChatManagerTest, likesComeAndGo)
{
    const auto chat = open();
    const auto message = chat->messages().back();
    const auto before = message->reactions.size();
    ChatManager::addMessageReaction(message, Auth::uid(), "like");
    ASSERT_TRUE(untilTrue([&] { return message->reactions.size() == before + 1; }));
    ChatManager::removeMessageReaction(message, Auth::uid(), "like");
    EXPECT_TRUE(untilTrue([&] { return message->reactions.size() == before; }));
}

TEST_F(ChatManagerTest, aLikeEndsAsItWasLeftHoweverSlowTheServerIs)
{
    const auto chat = open();
    const auto message = chat->messages().back();
    const auto before = message->reactions.size();
    const auto tap = [&](bool isLike) {
        (isLike ? ChatManager::addMessageReaction : ChatManager::removeMessageReaction)(message, Auth::uid(), "like");
    };
    server.tell("slow 300");
    // The answers to the taps come late and one after another. The first row ends liked, the
    // second not liked, the third liked again.
    for (const std::vector<bool>& taps : {std::vector {true, true}, {false, true, false}, {true, false, true}}) {
        for (const bool isLike : taps)
            tap(isLike);
        bool isSteady = true;
        // Looks ten times in a row, not just at the end: an answer to an earlier tap must not
        // switch the like back for a moment.
        for (int tenths = 0; tenths < 10; ++tenths, seconds(0.1))
            isSteady &= message->isLiked() == taps.back();
        EXPECT_TRUE(isSteady);
        // The last tap counts as 1 or 0, so a row that ends liked has one reaction more than at
        // the start, never two.
        EXPECT_EQ(message->reactions.size(), before + taps.back());
    }
    server.tell("slow 0");
}

TEST_F(ChatManagerTest, aLikeSurvivesALostConnectionAndCountsOnce)
{
    loadList();
    const auto chat = open("u2001"); // 300 messages
    for (int i = 0; i < 10 && chat->messages().size() <= 100; ++i, rest())
        ChatManager::loadChatHistorycalMessages();
    // With more than 100 messages, the one at index 20 has at least 80 newer ones behind it. A
    // reconnection that fetches just the newest few would not bring its state along.
    ASSERT_GT(chat->messages().size(), 100);
    const ChatManager::Message older = chat->messages()[20], newest = chat->messages().back();
    // Before and after the server has taken it
    for (const char* fault : {"silent on", "slow 60000"})
        for (const auto& message : {older, newest}) {
            const bool isLiked = !message->isLiked();
            server.tell(fault);
            (isLiked ? ChatManager::addMessageReaction : ChatManager::removeMessageReaction)(message, "", "");
            rest();
            server.tell("drop");
            server.tell("calm");
            EXPECT_TRUE(untilTrue([&] { return isLikedAtServer(*message) == isLiked; }, 20)) << fault;
            rest();
            EXPECT_EQ(message->isLiked(), isLiked) << fault;
        }
}

TEST_F(ChatManagerTest, whoIsRemovedLosesTheChat)
{
    loadList();
    const auto group = anyGroup();
    ChatManager::openChatByVO(group);
    ASSERT_TRUE(untilTrue([] { return signs.contains('O'); }));
    const QString uid = group->uid();
    const QString member = group->partner()->uid();
    const auto remove = [&](const QString& user, const QString& chatUID) {
        const QString packet = R"(packet {"method":"chatUserRemove","data":{"chatUID":"%1","userUid":"%2"}})";
        server.tell(packet.arg(chatUID, user));
    };
    const auto talk = ChatManager::getChatWithUsersList({"u2001"});
    // In a talk of two, the other one leaving has no effect here: the chat keeps its partner's
    // name. In the group the member disappears, and only the user's own removal ends the chat.
    remove("u2001", talk->uid());
    remove(member, uid);
    ASSERT_TRUE(untilTrue([&] { return !group->getUser(member); }));
    EXPECT_FALSE(signs.contains('X'));
    EXPECT_EQ(talk->title(), "Anna Keller") << "he has only deleted it for himself";
    ToastMessage::setStage(&stage());
    const QString title = group->title();
    remove(Auth::uid(), uid);
    ASSERT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(uid); }));
    EXPECT_TRUE(until(title + ": Removed"));
    // One X in all: the two removals of other people must not have logged any.
    EXPECT_EQ(signs.count('X'), 1);
}

TEST_F(ChatManagerTest, whoWasRemovedWhileHeWasAwayLosesTheOpenChatToo)
{
    loadList();
    const auto group = anyGroup();
    const QString uid = group->uid();
    ChatManager::openChatByVO(group);
    ASSERT_TRUE(untilTrue([&] { return !group->messages().empty(); }));
    server.tell("expect No access");
    // Goes to the server directly, past ChatManager, so that this phone does not know that the
    // user is no longer in the group. It finds out after the connection was dropped.
    PHP::call_chatRemove(uid, Auth::uid(), {}); // as his other phone does
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.remove") == 1; }));
    server.tell("drop");
    EXPECT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(uid); }, 30));
    EXPECT_EQ(signs.count('X'), 1);
    // The chat was open, so leaving it has to be told once, though it ended by itself.
    EXPECT_TRUE(untilTrue([this] { return server.log().count("WS chatUserExit") == 1; }));
}

TEST_F(ChatManagerTest, whoIsWrittenToWhileHeLeavesHasTheChatAgain)
{
    loadList();
    for (const bool isRead : {false, true}) {
        SCOPED_TRACE(isRead);
        signs.clear();
        const QString uid = ChatManager::getChatWithUsersList({"u2005"})->uid();
        server.tell("hold chat.remove");
        const int calls = callsOf("chat.remove");
        ChatManager::removeUser(uid);
        ASSERT_TRUE(untilTrue([&] { return callsOf("chat.remove") > calls; }));
        // The partner writes after the removal was asked for and before it is confirmed. The
        // server then has a chat with a new message, which the phone must fetch again after ending
        // its own. In the second round it is even open in that moment.
        server.tell("sayin " + uid + " u2005 Wait!");
        ASSERT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid)->message() == "Wait!"; }));
        if (isRead)
            open("u2005");
        server.tell("release");
        ASSERT_TRUE(untilTrue([] { return signs.contains('X'); }));
        ASSERT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid) != nullptr; }));
    }
}

TEST_F(ChatManagerTest, whoIsWrittenToWhileHeLeavesOnHisOtherPhoneKeepsTheChat)
{
    loadList();
    const QString uid = ChatManager::getChatWithUsersList({"u2005"})->uid();
    // The packet says that the user has left, while the server still keeps the chat. The phone
    // ends it first and then has to ask whether it is really gone, which brings it back.
    server.tell(
        QString(R"(packet {"method":"chatUserRemove","data":{"chatUID":"%1","userUid":"%2"}})").arg(uid, Auth::uid()));
    ASSERT_TRUE(untilTrue([] { return signs.contains('X'); }));
    EXPECT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid) != nullptr; }));
}

TEST_F(ChatManagerTest, whoLeavesWhileTheSocketIsAwayIsMissedByTheOthersAllTheSame)
{
    loadList();
    const QString uid = ChatManager::getChatWithUsersList({"u2005"})->uid();
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    // The call that removes the user gets through although the socket is away. The packet that
    // tells the others can't leave yet, so it has to be kept until the socket is back.
    ChatManager::removeUser(uid);
    ASSERT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(uid); }));
    ASSERT_TRUE(untilTrue([] { return WS::connected(); }));
    const auto told = [this] { return server.log().count("WS chatUserRemove"); };
    ASSERT_TRUE(untilTrue([&] { return told() == 1; }));
    rest();
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    ASSERT_TRUE(untilTrue([] { return WS::connected(); }));
    rest();
    // A second reconnection shows that the kept packet was dropped after it was sent and does not
    // go out each time.
    EXPECT_EQ(told(), 1);
}

TEST_F(ChatManagerTest, anEntryPointHasOneChat)
{
    loadList();
    ChatManager::openChatByPID(Config::EP_MAIN);
    ASSERT_TRUE(untilTrue([] { return signs.contains('O'); }));
    const auto chat = ChatManager::getCurrentChat();
    EXPECT_EQ(chat->type(), "company");
    EXPECT_EQ(chat->pid(), Config::EP_MAIN);
    ChatManager::closeChat();
    ChatManager::openChatByPID(Config::EP_MAIN);
    // The second opening is checked without waiting, so the chat must come from what the phone
    // already holds and be the same object.
    EXPECT_EQ(ChatManager::getCurrentChat(), chat);
}

TEST_F(ChatManagerTest, whomTheServerLetsIntoACompanysChatShowsAsWriting)
{
    loadList();
    ChatManager::openChatByPID(Config::EP_MAIN);
    ASSERT_TRUE(untilTrue(&ChatUsersCollection::isKnown)); // the server's list would end the visit
    static QStringList writers;
    ChatManager::S_USER_WRITING.add(+[](const ChatManager::Writing& writing) { writers += writing.userUID; });
    const QString chat = ChatManager::getCurrentChat()->uid();
    // The visitor is known by his entering, u2006 by having written in the chat. Nothing is known
    // of the stranger, so his sign of writing must be ignored.
    server.tell(
        QStringLiteral(R"(packet {"method":"chatUserEnter","data":{"chatUID":"%1","userUid":"visitor"}})").arg(chat));
    server.tell("sayin " + chat + " u2006 Good morning");
    ASSERT_TRUE(untilTrue([] { return shown(*ChatManager::getCurrentChat(), 1).contains("Good morning"); }));
    for (const char* uid : {"stranger", "visitor", "u2006"})
        server.tell(QStringLiteral(R"(packet {"method":"blackHole","data":{"sender":"%1","data":)"
                                   R"({"method":"userWriting","userUID":"%1","userName":"A","chatUID":"%2"}}})")
                        .arg(uid, chat));
    // The three packets arrive in the order told and the stranger's is the first, so with u2006 in
    // the list his has been handled as well.
    EXPECT_TRUE(untilTrue([] { return writers.contains("u2006"); }));
    EXPECT_EQ(writers.join(' '), "visitor u2006");
}

TEST_F(ChatManagerTest, staffHearsOfWhatWasWrittenWithoutAConnection)
{
    loadList();
    ChatManager::openChatByPID(Config::EP_MAIN);
    ASSERT_TRUE(untilTrue([] { return signs.contains('O'); }));
    // The count must be met exactly. Waiting for the same number a second time after a rest, as at
    // the end, finds a packet that was sent once too often by then.
    const auto isTold = [this](int times) {
        return untilTrue([=, this] { return server.log().count("WS entryPointStart") == times; }, 20);
    };
    cutOff();
    ChatManager::sendMessage("Help");
    comeBack();
    EXPECT_TRUE(isTold(1));
    ASSERT_TRUE(isConfirmed(*ChatManager::getCurrentChat()));
    // The server takes no notice of the message or of the packet that calls the staff. After the
    // reconnection both have to be repeated, which makes the second call in the log.
    server.tell("silent on"); // what leaves now is lost
    ChatManager::sendMessage("Hello?");
    rest();
    server.tell("drop");
    server.tell("calm");
    EXPECT_TRUE(isTold(2));
    ASSERT_TRUE(isConfirmed(*ChatManager::getCurrentChat()));
    rest();
    EXPECT_TRUE(isTold(2));
}

TEST_F(ChatManagerTest, whatTheDeviceKeepsOfAChat)
{
    const auto chat = open();
    // The dialog is closed before its question is answered, as it would be when the user taps. The
    // answer 1 lets the pin be kept on the device.
    DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
        DialogManager::closeDialog();
        std::dynamic_pointer_cast<DialogData>(data)->callback(1); // "Yes"
    });
    ChatManager::addPin("abcdef");
    ChatManager::setBackgroundImage(chat->uid(), "7");
    static QString background;
    ChatManager::UPDATE_CHAT_BACKGROUND.add(+[](const ChatManager::Background& change) { background = change.id; });
    ASSERT_TRUE(untilTrue([] { return background == "7"; }));
    // As after a restart
    chat->setPin({});
    ChatManager::closeChat();
    EXPECT_EQ(open()->pin(), "abcdef");
    ChatManager::removePin();
    // Forgets the pin in memory again, so that opening the chat asks the store. A pin that
    // removePin had left there would lock the chat once more.
    chat->setPin({});
    ChatManager::closeChat();
    EXPECT_FALSE(open()->locked());
}
