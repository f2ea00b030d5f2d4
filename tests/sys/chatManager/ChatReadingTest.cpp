/*
 * Checks when messages count as read, both on this phone, in `unreaded()`, and at the server,
 * which is told by chat.updateUnreaded. The two can drift apart, since reading may happen offline,
 * on another phone, or while the list (chat.hLatest) or a page (chat.hGetMessages) is still on its
 * way. The tests bring about such orders with cutOff, comeBack and the server's hold and release,
 * and then look at the count, the reports or both. Two rules run through them: a report covers no
 * more than the user has had before him, and a reading outlives the loss of its report.
 */
#include "sys/chatManager/ChatEngineTest.h"

#include "sys/auth/SessionEnd.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/LatestChats.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/connectionManager/serverTime.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/ws/WSClient.h"
#include "type/TextMark.h"

class ChatReadingTest : public ChatEngineTest {
protected:
    // Brings the count to zero without any help from the server. It leaves the client cut off, the
    // chat open and the chat screen in view, so callers close the chat and come back themselves.
    // It returns void because the ASSERT macros demand that.
    void readOffline(const ChatManager::Chat& chat)
    {
        cutOff();
        lookAt(Screens::ChatScreen);
        ChatManager::openChatByVO(chat);
        ASSERT_TRUE(untilTrue([&] { return chat->unreaded() == 0; }));
    }
};

TEST_F(ChatReadingTest, whoEntersHasReadAll)
{
    const auto chat = open();
    ChatManager::sendMessage("Have you read it?");
    ASSERT_TRUE(isConfirmed(*chat));
    const double id = chat->messages().back()->id();
    EXPECT_EQ(chat->getMsgStatusCode(id), ChatMessageVO::STATUS_SENT);
    // This number includes the user himself, while getOnlineUsers names only the others: with the
    // partner there it is 2, and the list holds 1.
    EXPECT_EQ(ChatManager::getOnlineUsersNum(chat->uid()), 1);
    const QString partner = R"({"chatUID":"%1","userUid":"u2000","name":"Partner","avatar":null})";
    server.tell(R"(packet {"method":"chatUserEnter","data":)" + partner.arg(chat->uid()) + '}');
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getOnlineUsers(chat->uid()).size() == 1; }));
    EXPECT_EQ(ChatManager::getOnlineUsersNum(chat->uid()), 2);
    // The partner's entry alone turns the earlier message from sent to read; no packet speaks of
    // the message itself.
    EXPECT_EQ(chat->getMsgStatusCode(id), ChatMessageVO::STATUS_READ);
    ChatManager::sendMessage("And this?");
    ASSERT_TRUE(isConfirmed(*chat));
    EXPECT_EQ(chat->getMsgStatusCode(chat->messages().back()->id()), ChatMessageVO::STATUS_READ);
    ChatManager::closeChat();
    EXPECT_TRUE(ChatManager::getOnlineUsers(chat->uid()).empty());
}

TEST_F(ChatReadingTest, whoOnlyPassedThroughAChatHasNotReadIt)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2000"});
    // `say` writes in the chat with u2000, the one that open() gives without an argument. `sayin`
    // names the chat and the author.
    server.tell("say News");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "News"; }));
    const int unread = chat->unreaded();
    ASSERT_GT(unread, 0);
    lookAt(Screens::ChatScreen);
    seconds(1);
    ChatManager::openChatByVO(chat);
    KnownChats::take(chat->getRawData(), {}); // the list comes while it opens
    // The exit follows the opening with no frame between them, so the user has seen nothing.
    // Neither a report nor a lower count may come of it, even though the list arrives in that gap.
    ChatManager::onExitChat();
    lookAt(Screens::RootScreen);
    rest();
    EXPECT_EQ(callsOf("chat.updateUnreaded"), 0);
    EXPECT_EQ(chat->unreaded(), unread);
}

TEST_F(ChatReadingTest, theOtherPhoneReadsForThisOne)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    // `who` is a piece of JSON, so the same packet can name one user or carry a whole `users`
    // array.
    const auto enter = [&](const QString& who) {
        const QString packet = R"(packet {"method":"chatUserEnter","data":{"chatUID":"%1",%2}})";
        server.tell(packet.arg(chat->uid(), who));
    };
    server.tell("sayin " + chat->uid() + " u2005 Hello");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "Hello"; }));
    const QString me = R"("userUid":")" + Auth::uid() + '"';
    enter(me);
    EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == 0; }));
    // What comes while he is there he reads there, too.
    server.tell("sayin " + chat->uid() + " u2005 Are you there?");
    ASSERT_TRUE(untilTrue([&] { return chat->unreaded() == 1; }));
    // Tells the server directly, as the other phone would. This phone has not opened the chat, so
    // it can reach zero only by learning of that reading after the exit.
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
    // A `users` array replaces those known before. It names three, the user himself is not
    // counted, and so two remain; u2005 is not among them and has left.
    enter(R"("users":[{"userUid":"u2001"},{"userUid":"u2002"},{)" + me + "}]");
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getOnlineUsers(chat->uid()).size() == 2; }));
    EXPECT_EQ(ChatManager::getOnlineUsers(chat->uid()).front()->uid(), "u2001");
}

TEST_F(ChatReadingTest, whatTheOtherPhoneReadsWhileTheListIsOnItsWayIsRead)
{
    QString uid;
    // Asked past ChatManager, so that the chat stays unknown to it. The loop overwrites `uid` and
    // ends with the last unread chat, which the first part of the list must not contain; this is
    // asserted further down.
    PHP::chat_getLatest(
        [&](const PHPRespond& respond) {
            const QJsonArray latest = respond.data["latest"].toArray();
            for (const QJsonValue& record : latest)
                if (record["unreaded"].toInt() > 0)
                    uid = record["uid"].toString();
        },
        {}, {});
    ASSERT_TRUE(untilTrue([&] { return !uid.isEmpty(); }));
    const int before = callsOf("chat.hLatest");
    // The list is fetched in two calls, so it takes two holds: the first release lets the first
    // part through, and the second part stays on its way.
    server.tell("hold chat.hLatest\nhold chat.hLatest");
    ChatManager::getChats();
    ASSERT_TRUE(untilTrue([&] { return callsOf("chat.hLatest") == before + 1; }));
    server.tell("release"); // the first few
    ASSERT_TRUE(untilTrue([&] { return callsOf("chat.hLatest") == before + 2; }));
    PHP::chat_updateUnreadedMessages(uid, {});
    // The packet speaks of a chat that this phone does not know yet. The reading has to be
    // remembered until the chat comes with the second part, whose count may be older.
    server.tell(QStringLiteral(R"(packet {"method":"chatUserEnter","data":{"chatUID":"%1","userUid":"%2"}})")
                    .arg(uid, Auth::uid()));
    rest();
    ASSERT_FALSE(ChatManager::getChatByUID(uid));
    server.tell("release");
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid) != nullptr; }));
    seconds(3);
    EXPECT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid)->unreaded() == 0; }));
}

TEST_F(ChatReadingTest, whatIsTakenBackCountsNoMore)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    const int unread = chat->unreaded();
    server.tell("sayin " + chat->uid() + " u2005 One\nsayin " + chat->uid() + " u2005 Two");
    ASSERT_TRUE(untilTrue([&] { return chat->unreaded() == unread + 2; }));
    // The id is a double, and the default format would keep only six significant digits, so it is
    // written out in full without decimals.
    server.tell("remove " + chat->uid() + ' ' + QString::number(chat->messageID(), 'f', 0));
    // Two new messages less the one taken back leave one, and the preview has to fall back to the
    // message before it.
    EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == unread + 1 && chat->message() == "One"; }));
}

TEST_F(ChatReadingTest, whatIsTakenBackUnseenIsGone)
{
    loadList();
    const auto chat = open();
    rest();
    ChatManager::closeChat();
    server.tell("say Oops");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "Oops"; }));
    const QString id = QString::number(chat->messageID(), 'f', 0);
    cutOff();
    // No packet can tell this phone of the removal while it is cut off. It has to find out from
    // the list and the page after its return.
    server.tell("remove " + chat->uid() + ' ' + id);
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return chat->message() != "Oops"; }));
    ChatManager::openChatByVO(chat);
    ASSERT_TRUE(untilTrue([&] { return !chat->messages().empty(); }));
    EXPECT_TRUE(untilTrue([&] { return shown(*chat, 1) != QStringList("Oops"); }));
    EXPECT_NE(chat->message(), "Oops") << "the device still had it";
}

TEST_F(ChatReadingTest, whatWasMissedOnScreenIsReportedAsRead)
{
    const auto chat = open();
    rest();
    const int reports = callsOf("chat.updateUnreaded");
    // The first round misses nothing and must add no report; the second misses one message and
    // adds one. The live message at the end makes it two.
    for (const int missed : {0, 1}) {
        cutOff();
        if (missed)
            server.tell("say Missed");
        comeBack();
        // The wait stands between two rests, so that a report sent with a delay is counted as
        // well.
        rest();
        seconds(2);
        rest();
        EXPECT_EQ(callsOf("chat.updateUnreaded"), reports + missed);
    }
    EXPECT_EQ(shown(*chat, 1), QStringList("Missed"));
    server.tell("say Live");
    EXPECT_TRUE(untilTrue([&] { return callsOf("chat.updateUnreaded") == reports + 2; }));
}

TEST_F(ChatReadingTest, anOwnWordThatLeavesLateReadsNothing)
{
    loadList();
    const QString uid = ChatManager::getChatWithUsersList({"u2005"})->uid();
    // Looks the chat up each time, since the new start below may put another object in its place.
    const auto unread = [&] { return ChatManager::getChatByUID(uid)->unreaded(); };
    const int before = unread();
    server.tell("sayin " + uid + " u2005 Please call the hospital");
    ASSERT_TRUE(untilTrue([&] { return unread() == before + 1; }));
    // The chat is named but not opened. An answer sent from outside shows nothing of what came in,
    // so the count must stay.
    ChatManager::sendMessage("Image sent", {.chatUID = uid});
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid)->messageID() > 0; }));
    rest();
    EXPECT_EQ(unread(), before + 1);
    startAnew();
    EXPECT_EQ(unread(), before + 1);

    // On his other phone he has read it before he answered.
    PHP::chat_updateUnreadedMessages(uid, {});
    // Here the server already has the count at zero, and the user's own word from the other phone
    // has to bring that over.
    server.tell("sayin " + uid + ' ' + Auth::uid() + " On my way");
    EXPECT_TRUE(untilTrue([&] { return unread() == 0; }));
}

TEST_F(ChatReadingTest, whatIsNewerThanTheReadingCounts)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    // Marks the moment of the request. The reading comes after it, so a count in the answer may
    // still include what has been read meanwhile.
    const SinceAsked asked;
    SinceAsked::onRead(chat->uid());
    QJsonObject record = chat->getRawData();
    QJsonObject message = record["message"].toObject();
    message["id"] = message["id"].toInteger() + 1;
    message["num"] = message["num"].toInt() + 1;
    record["message"] = message;
    // The answer claims 3 unread, but its newest message is just one number past what was read.
    // Two of the three are therefore old, and 1 remains.
    record["unreaded"] = 3;
    KnownChats::take(record, asked);
    EXPECT_EQ(chat->unreaded(), 1);
}

TEST_F(ChatReadingTest, whatTheFirstPageBringsIsReportedAsRead)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    cutOff();
    lookAt(Screens::ChatScreen);
    ChatManager::openChatByVO(chat);
    // Said after the chat was opened offline, so the message is first seen when the page comes.
    // The page has to cause a report, since no live message does.
    server.tell("sayin " + chat->uid() + " u2005 Missed");
    rest();
    const int reports = callsOf("chat.updateUnreaded");
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return shown(*chat, 1) == QStringList("Missed"); }));
    EXPECT_TRUE(untilTrue([&] { return callsOf("chat.updateUnreaded") > reports; }));
}

TEST_F(ChatReadingTest, whoPutsThePhoneAwayReadsNothing)
{
    const auto chat = open();
    const auto packets = [this](const char* method) { return server.log().count(method); };
    ASSERT_TRUE(untilTrue([&] { return packets("WS chatUserEnter") == 1; }));
    putAway();
    EXPECT_TRUE(untilTrue([&] { return packets("WS chatUserExit") == 1; }));
    // A reconnection while the app is put away must not enter the chat again; the count of entries
    // below would show it.
    cutOff();
    comeBack();
    comeToFront();
    ChatManager::sendMessage("Back again");
    ASSERT_TRUE(isConfirmed(*chat));
    EXPECT_EQ(packets("WS chatUserEnter"), 1) << "a notification may still lead him elsewhere";
    seconds(1);
    EXPECT_TRUE(untilTrue([&] { return packets("WS chatUserEnter") == 2; }));
}

TEST_F(ChatReadingTest, whoseChatHasNotComeHasNotReadIt)
{
    const auto chat = openWithoutUnread(true);
    const int unread = chat->unreaded();
    server.tell("sayin " + chat->uid() + " u2005 Hurry"); // stands in the list, below what is missing
    ASSERT_TRUE(untilTrue([&] { return shown(*chat, 1) == QStringList("Hurry"); }));
    // Even a fresh list must not set off a report while the page with the older unread messages is
    // held back. Until the release the new message only adds one to the count.
    LatestChats::renew();
    EXPECT_EQ(reports(), 0);
    EXPECT_EQ(chat->unreaded(), unread + 1);
    server.tell("release");
    EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == 0; }));
    EXPECT_EQ(reports(), 2);
}

TEST_F(ChatReadingTest, whoOpensAChatBeforeTheNewsAreKnownHasNotReadThem)
{
    loadList();
    const auto chat = open("u2005");
    // The first round opens the chat with the connection still down, the second with it back but
    // the list still held. In both the user sees only stored messages, so closing the chat must
    // report nothing.
    for (const bool isSocketBack : {false, true}) {
        lookAt(Screens::RootScreen);
        ChatManager::closeChat();
        const int before = reports();
        server.tell("hold chat.hLatest\nhold chat.hGetMessages\ndrop");
        ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
        server.tell("sayin " + chat->uid() + " u2005 Please call the hospital");
        // In the first round this holds at once, as the connection has just gone; in the second it
        // waits for the return.
        ASSERT_TRUE(untilTrue([=] { return WS::connected() == isSocketBack; }, 30));
        lookAt(Screens::ChatScreen);
        ChatManager::openChatByVO(chat);
        ASSERT_TRUE(untilTrue([&] { return !chat->messages().empty(); }));
        frames(5);
        ChatManager::closeChat();
        EXPECT_EQ(reports(), before) << isSocketBack;
        ASSERT_TRUE(untilTrue([] { return WS::connected(); }, 30));
        rest();
        server.tell("release");
        EXPECT_TRUE(untilTrue([&] { return chat->unreaded() > 0; })) << isSocketBack;
    }
}

TEST_F(ChatReadingTest, newsOfAnswersAndChannelsDoNotComeWithTheListOfChats)
{
    AnswersManager::init();
    ChannelsManager::init();
    QuestionsManager::getNotResolved(); // people begin to answer
    loadList();
    // Answers and channels have lists of their own, so a fresh list of chats says nothing about
    // news in them. Both kinds go through the same steps.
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
            // With no answer in time this gives -1, which cannot be mistaken for a chat without
            // unread messages.
            return count.value_or(-1);
        };
        look();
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
        // With the page held, `look` shows only what is stored. The missed message was not among
        // it, so the server must go on counting 1.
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
        // Read without a connection: the count here is zero at once, while the report has to wait.
        // "Hurry" comes before it can leave, and the late report must not cover that message too.
        look();
        EXPECT_EQ(chat->unreaded(), 0);
        seconds(1);
        say("Hurry");
        comeBack();
        ASSERT_TRUE(untilTrue([] { return LatestChats::isFresh(); }));
        seconds(4);
        rest();
        EXPECT_GE(unreadAtServer(), 1) << "what was read before is reported";
        look();
        seconds(2);
        rest();
        EXPECT_EQ(unreadAtServer(), 0);
    }
}

TEST_F(ChatReadingTest, whoLooksAgainAtWhatWaitsToLeaveHasNotReadWhatCameBefore)
{
    loadList();
    open();
    const auto chat = open("u2005");
    seconds(2);
    rest(); // the report is answered
    cutOff();
    server.tell("sayin " + chat->uid() + " u2005 Please call the hospital");
    const qint64 mid = WSClient::newMid();
    // Builds an own message that still waits to leave: a negative id, the user as its author, and
    // a time after everything received. It thus becomes the newest in the chat without saying
    // anything about what the server has.
    QJsonObject video = chat->newestReceived()->rawObject(); // it leaves long after the list of chats has come
    video["id"] = -mid;
    video["mid"] = mid;
    video["user_uid"] = Auth::uid();
    video["created"] = serverTime() + 1;
    video["text"] = TextMark::LOCAL;
    WSClient::S_CHAT_MSG.invoke(video);
    // Goes to another chat and back while offline, so that the user looks again at a chat whose
    // newest entry is his own. That reading reaches only as far as what he has received, and the
    // missed message must still count as 1.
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
    EXPECT_EQ(chat->unreaded(), 1);
}

TEST_F(ChatReadingTest, whatComesJustAfterTheUserHasLeftStaysUnread)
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
    ASSERT_TRUE(say("Two")); // this report waits for a while
    // The report about "Two" is still waiting when the user leaves. If it went out later as a
    // report on the whole chat, it would take the next message with it.
    ChatManager::onExitChat();
    ASSERT_TRUE(say("Please call the hospital"));
    seconds(2);
    rest();
    LatestChats::renew();
    rest();
    EXPECT_EQ(chat->unreaded(), 1);
    // Nor does the next run count what he has read.
    const QString uid = chat->uid();
    // Ends the session and authorizes again within the same process, which stands for the next
    // run. The chat is then looked up by its uid rather than through the old pointer.
    SessionEnd::empty();
    Auth::S_AUTHORIZED.invoke();
    loadList();
    rest();
    EXPECT_EQ(ChatManager::getChatByUID(uid)->unreaded(), 1);
}

TEST_F(ChatReadingTest, whoWritesWithoutAConnectionHasReadNoMoreThanHeSees)
{
    const auto chat = openWithoutUnread(false);
    const int unread = chat->unreaded();
    ChatManager::sendMessage("On my way");
    rest();
    EXPECT_EQ(chat->unreaded(), unread);
    // Held before the return, so that the own message is confirmed while the page is still
    // missing. Neither the sending nor the confirmation may count as reading.
    server.tell("hold chat.hGetMessages");
    comeBack();
    ASSERT_TRUE(isConfirmed(*chat));
    EXPECT_EQ(reports(), 0);
    EXPECT_EQ(chat->unreaded(), unread);
    lookAt(Screens::RootScreen);
    // The user leaves before the page comes, so its arrival no longer finds a reader.
    ChatManager::onExitChat();
    server.tell("release");
    EXPECT_EQ(reports(), 0);
    EXPECT_EQ(chat->unreaded(), unread);
}

TEST_F(ChatReadingTest, noCountOutlivesALookAtTheWholeChat)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    for (const char* answer : {"a page", "nothing new", "chat.02 No such chat"}) {
        // Sets a count that no messages stand behind. Opening the chat has to clear it whatever
        // the server answers.
        chat->update({{"unreaded", 99}}); // some were removed
        // Only the third entry begins with 'c' and makes the call fail, its text being the error
        // itself; the other two just name their round.
        if (answer[0] == 'c')
            server.tell("fail chat.hGetMessages " + QString(answer));
        lookAt(Screens::ChatScreen);
        ChatManager::openChatByVO(chat);
        EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == 0; })) << answer;
        rest();
        ChatManager::closeChat();
    }
}

TEST_F(ChatReadingTest, whomANotificationLeadsElsewhereHasNotReadWhereHeWas)
{
    loadList();
    const auto elsewhere = ChatManager::getChatWithUsersList({"u2005"});
    const auto chat = open();
    // The opening must have finished its reports, or a late one could clear the counts checked
    // below.
    ASSERT_EQ(reports(), 2);
    for (const bool isLedElsewhere : {true, false}) {
        putAway();
        server.tell("say Please call\nsay the hospital");
        ASSERT_TRUE(untilTrue([&] { return shown(*chat, 2) == QStringList({"Please call", "the hospital"}); }));
        comeToFront();
        server.tell("say Hurry");
        // Has to arrive well within the second that is waited below, while the return to the front
        // does not yet count as looking. The two messages from before and this one make 3.
        ASSERT_TRUE(untilTrue([&] { return chat->message() == "Hurry"; }, 0.4));
        EXPECT_EQ(chat->unreaded(), 3);
        if (isLedElsewhere)
            ChatManager::openChatByVO(elsewhere);
        seconds(1);
        rest();
        // Led elsewhere, he has not looked at this chat and all 3 stay. Otherwise the second
        // passes with the chat in view, and they are read.
        EXPECT_EQ(chat->unreaded(), isLedElsewhere ? 3 : 0);
        open();
        EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == 0; }));
    }
}

TEST_F(ChatReadingTest, aLostReportOfReadingIsMadeUpFor)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    server.tell("sayin " + chat->uid() + " u2005 One");
    ASSERT_TRUE(untilTrue([&] { return chat->unreaded() > 0; }));
    server.tell("fail chat.updateUnreaded io");
    open("u2005");
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.updateUnreaded") == 1; }));
    rest();
    // Gives time for another attempt without anything new being said or opened. The two calls are
    // the failed one and its repetition.
    seconds(4);
    EXPECT_TRUE(untilTrue([this] { return callsOf("chat.updateUnreaded") == 2; }));
}

TEST_F(ChatReadingTest, whatWasReadOfflineStaysRead)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    const auto sayTwice = [&] {
        const int unread = chat->unreaded();
        server.tell("sayin " + chat->uid() + " u2005 One\nsayin " + chat->uid() + " u2005 Two");
        return untilTrue([&] { return chat->unreaded() == unread + 2; });
    };
    ASSERT_TRUE(sayTwice());
    readOffline(chat);
    ChatManager::closeChat();
    comeBack();
    // Two calls of chat.hLatest belong to the first loading and the third to the return. Only then
    // has the list had its chance to bring the old count back.
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 3 && callsOf("chat.updateUnreaded") == 1; }));
    seconds(1);
    EXPECT_EQ(chat->unreaded(), 0);
    // What comes now counts anew.
    ASSERT_TRUE(sayTwice());
}

TEST_F(ChatReadingTest, whatWasAnsweredOfflineStaysReadButNotWhatCameSince)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    for (const bool someoneWrites : {false, true}) {
        server.tell("sayin " + chat->uid() + " u2005 Are you coming?");
        ASSERT_TRUE(untilTrue([&] { return chat->unreaded() > 0; }));
        readOffline(chat);
        seconds(1); // the report fails
        ChatManager::sendMessage("On my way");
        ChatManager::closeChat();
        lookAt(Screens::RootScreen);
        if (someoneWrites)
            server.tell("sayin " + chat->uid() + " u2005 Please call the hospital");
        // The own message leaves only now and so ends up after the one that came meanwhile. Its
        // place as the newest must not make that one count as read.
        comeBack();
        ASSERT_TRUE(untilTrue([&] { return chat->messageID() > 0 && chat->message() == "On my way"; }));
        rest();
        LatestChats::renew();
        rest();
        EXPECT_EQ(chat->unreaded() > 0, someoneWrites);
    }
}

TEST_F(ChatReadingTest, whatWasReadOfflineIsReportedOnlyOnceTheNewsAreKnown)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    server.tell("sayin " + chat->uid() + " u2005 One");
    ASSERT_TRUE(untilTrue([&] { return chat->unreaded() > 0; }));
    readOffline(chat);
    seconds(1); // the report fails
    ChatManager::closeChat();
    lookAt(Screens::RootScreen);
    // The list fails once after the return. If the report went out before the list is known, it
    // would cover both messages and the second would be lost; held back, it leaves 1 unread.
    server.tell("sayin " + chat->uid() + " u2005 Please call the hospital\nfail chat.hLatest io");
    comeBack();
    EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == 1; }));
    rest();
    LatestChats::renew();
    rest();
    EXPECT_EQ(chat->unreaded(), 1);
}

TEST_F(ChatReadingTest, whatWasReadOfflineStaysReadInTheNextRun)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    const QString uid = chat->uid();
    server.tell("sayin " + uid + " u2005 One");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "One" && chat->unreaded() > 0; }));
    readOffline(chat);
    rest();
    EXPECT_EQ(callsOf("chat.updateUnreaded"), 0);
    lookAt(Screens::RootScreen);
    // The session ends while the report is still owed. The reading therefore has to be kept beyond
    // the session, so that the next run can send the report once and does not count the message
    // again.
    SessionEnd::empty();
    Auth::S_AUTHORIZED.invoke();
    comeBack();
    loadList();
    EXPECT_TRUE(untilTrue([this] { return callsOf("chat.updateUnreaded") == 1; }));
    EXPECT_EQ(ChatManager::getChatByUID(uid)->unreaded(), 0);
}
