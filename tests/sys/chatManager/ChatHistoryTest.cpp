/*
 * Checks that a chat's message list agrees with the server in order, completeness and uniqueness,
 * through paging, lost connections, stored rows and wrong replies. Most tests bring about a race
 * or a gap by holding or slowing replies, or by speaking at the server while the phone is cut off.
 * They then let the answers through and compare the texts shown, the message numbers or the count
 * of page requests. Unsent messages have negative IDs and confirmed ones positive, and the tests
 * rely on that to tell the two apart.
 */
#include "sys/chatManager/ChatEngineTest.h"

#include "platform/Clock.h"
#include "sys/chatManager/SyncedChats.h"
#include "sys/sqlite/SQLite.h"

using ChatHistoryTest = ChatEngineTest;

TEST_F(ChatHistoryTest, whatTwoWriteAtOnceStandsAsAtTheServer)
{
    const auto chat = open();
    server.tell("slow 500"); // what each writes is still on its way to the other
    server.tell("say Theirs");
    ChatManager::sendMessage("Mine");
    ChatManager::sendMessage("Mine, too");
    const auto isEachConfirmed
        = [&] { return std::ranges::all_of(chat->messages(), [](const auto& message) { return message->id() > 0; }); };
    // Own messages appear at once, before "Theirs" has come, so the list has to be put in order
    // once the server has confirmed them. Waiting for both conditions avoids comparing halfway.
    ASSERT_TRUE(untilTrue([&] { return shown(*chat, 3).contains("Theirs") && isEachConfirmed(); }));
    server.tell("slow 0");
    EXPECT_EQ(shown(*chat, 3), QStringList({"Theirs", "Mine", "Mine, too"}));
    EXPECT_EQ(textsAtServer(chat->uid(), 3), shown(*chat, 3));
}

TEST_F(ChatHistoryTest, historyRunsToTheFirstMessage)
{
    loadList();
    const auto chat = open("u2001"); // 300 messages
    for (int i = 0; i < 5; ++i) {
        signs.clear();
        ChatManager::loadChatHistorycalMessages();
        // Each round asks for one older page; when no 'h' follows within two seconds, the
        // beginning is reached. Five rounds are the upper bound.
        if (!untilTrue([] { return signs.contains('h'); }, 2))
            break;
    }
    ASSERT_EQ(chat->messages().size(), 300);
    EXPECT_TRUE(chat->isHistoryLoaded());
    // Numbers running from 1 to 300 without a break show that the pages neither overlap nor leave
    // a gap, which the size alone would not.
    for (int i = 0; i < 300; ++i)
        ASSERT_EQ(chat->messages()[i]->num(), i + 1);
}

TEST_F(ChatHistoryTest, noPageUndoesWhatHappenedSinceItWasAskedFor)
{
    const auto chat = open();
    for (const char* text : {"teh", "Oops"}) {
        ChatManager::sendMessage(text);
        ASSERT_TRUE(isConfirmed(*chat));
    }
    rest();
    // "Oops" is last, so the second from the end is "teh", the one to be corrected.
    const double edited = (*(chat->messages().end() - 2))->id();
    const int calls = callsOf("chat.hGetMessages");
    ChatManager::activateChat();
    for (const int asked : {1, 2}) { // the first few, then the whole page
        // Each round lets the reply held so far go and holds the next. With 3 calls before, it
        // waits for the 4th and then the 5th; the 5th, the whole page, is still held when the edit
        // and the removal happen.
        server.tell("release\nhold chat.hGetMessages");
        ASSERT_TRUE(untilTrue([&] { return callsOf("chat.hGetMessages") == calls + asked; }));
    }
    ChatManager::updateMessage("the", {.messageId = edited, .chatUID = chat->uid()});
    ChatManager::removeMessage(chat->messages().back());
    ASSERT_TRUE(untilTrue([&] { return shown(*chat, 1).first() == "the"; }));
    // The held page was asked for before the changes. If it won, "Oops" would come back as the
    // last message, or "teh" would replace "the".
    releaseReplies();
    EXPECT_EQ(shown(*chat, 1).first(), "the");
}

TEST_F(ChatHistoryTest, noOlderPageBringsBackWhatWasRemovedMeanwhile)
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
    // The message just before the oldest one loaded, so it belongs to the older page now held:
    // with 1251 as the oldest, this is 1250.
    const double removed = chat->oldestReceived()->id() - 1;
    // Format 'f' without decimals writes the ID in full; by default a double such as 1234567 would
    // become 1.23457e+06.
    server.tell("remove " + uid + ' ' + QString::number(removed, 'f', 0));
    // Lets the removal arrive before the page that still holds the message.
    rest();
    server.tell("release");
    ASSERT_TRUE(untilTrue([&] { return chat->messages().size() > loaded; }));
    EXPECT_FALSE(chat->getMessageById(removed));
}

TEST_F(ChatHistoryTest, storedRowsNeverHideWhatIsMissing)
{
    loadList();
    const QString uid = ChatManager::getChatWithUsersList({"u2001"})->uid(); // 300 messages
    const QJsonArray messages = messagesAtServer(uid);
    QJsonArray stored;
    const auto store = [&](int num, double id) {
        stored.append(
            QJsonObject {{"chat_uid", uid}, {"id", id}, {"num", num}, {"created", 1'000'000 + num}, {"text", "old"}});
    };
    // Stores the 60 oldest rows while the server's newest page holds 251 to 300. Showing both
    // would hide that 61 to 250 are missing, so just the 50 newest may appear.
    for (int num = 1; num <= 60; ++num)
        store(num, messages[num - 1]["id"].toDouble());
    SQLite::call_makeMessages({}, stored);
    const auto chat = open("u2001");
    // The second pass leaves the chat and comes back to the same object, where the stored rows
    // must not slip in either.
    for (const bool isSecondTime : {false, true}) {
        if (isSecondTime) {
            open();
            EXPECT_EQ(open("u2001"), chat);
        }
        ASSERT_EQ(chat->messages().size(), 50) << isSecondTime;
        for (int i = 0; i < 50; ++i)
            EXPECT_EQ(chat->messages()[i]->num(), 251 + i);
    }
}

TEST_F(ChatHistoryTest, aLiveMessageHidesNoneThatWereMissedBefore)
{
    const auto chat = open();
    ChatManager::closeChat();
    cutOff();
    server.tell("say Missed");
    comeBack();
    server.tell("say Came live");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "Came live"; }));
    cutOff();
    ChatManager::openChatByVO(chat);
    ASSERT_TRUE(untilTrue([&] { return !chat->messages().empty(); }));
    // Two messages are asked for and one is shown: what came before the gap must stay out as well,
    // since it would look like the direct predecessor of "Came live".
    EXPECT_EQ(shown(*chat, 2), QStringList("Came live"));
    comeBack();
    EXPECT_TRUE(untilTrue([&] { return shown(*chat, 2) == QStringList({"Missed", "Came live"}); }));
}

TEST_F(ChatHistoryTest, whatAPageBringsBeforeItsConfirmationIsShownOnce)
{
    const auto chat = open();
    ChatManager::sendMessage("Hello");
    ASSERT_TRUE(isConfirmed(*chat));
    QJsonObject message = chat->messages().back()->rawObject();
    QJsonObject copy = message;
    // Rebuilds the moment when a page has already brought the message while its unsent copy is
    // still listed. The copy's ID -5 matches the confirmation's mid 5, so the confirmation must
    // merge the two instead of giving one ID to both.
    copy["id"] = -5;
    chat->messages().push_back(make<ChatMessageVO>(copy));
    message["mid"] = 5;
    server.tell("packet " + Json::write(QJsonObject {{"method", "msgAdd"}, {"data", message}}));
    EXPECT_TRUE(untilTrue([&] { return isConfirmed(*chat); }));
    EXPECT_EQ(std::ranges::count(chat->messages(), message["id"].toDouble(), &ChatMessageVO::id), 1);
}

TEST_F(ChatHistoryTest, aGatewaysPageHidesNoMissedMessage)
{
    const auto chat = open();
    cutOff();
    server.tell("say Please call the hospital");
    server.tell("nonsense on");
    comeBack();
    // Counted after the return, so the call awaited next is surely made while replies are
    // nonsense. Such a reply must not pass for an empty page, or the missed message would stay
    // hidden.
    const int pages = callsOf("chat.hGetMessages");
    ASSERT_TRUE(untilTrue([&] { return callsOf("chat.hGetMessages") > pages; }));
    server.tell("nonsense off");
    EXPECT_TRUE(untilTrue([&] { return shown(*chat, 1) == QStringList("Please call the hospital"); }));
}

TEST_F(ChatHistoryTest, whatIsBeingReadStaysHoweverMuchWasMissed)
{
    const auto chat = open();
    for (const int missed : {30, 130}) { // more than the short page, and than the long one
        const auto oldest = chat->messages().front();
        const auto size = chat->messages().size();
        cutOff();
        for (int i = 0; i < missed; ++i)
            server.tell("say Missed");
        comeBack();
        // The size is taken anew in each round, so the second one builds on the 30 messages of the
        // first. Every missed message must be added.
        EXPECT_TRUE(untilTrue([&] { return chat->messages().size() == size + missed; })) << missed;
        // Compares the objects themselves: the oldest message must stay in place, not be dropped
        // and loaded again.
        EXPECT_EQ(chat->messages().front(), oldest) << missed;
    }
}

TEST_F(ChatHistoryTest, aChatThatWasLeftFetchesItsNewestPageAlone)
{
    const auto chat = open();
    cutOff();
    for (int i = 0; i < 130; ++i)
        server.tell("say Missed");
    server.tell("say Last");
    // Nobody is reading the chat any more, so the 131 missed messages need not be joined to the
    // old ones.
    screens.show(Screens::RootScreen);
    const int pages = callsOf("chat.hGetMessages");
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return shown(*chat, 1) == QStringList("Last"); }));
    rest();
    // The two calls are the short page and the whole one. The rest before gives a third call,
    // which would be filling the gap, time to show.
    EXPECT_EQ(callsOf("chat.hGetMessages"), pages + 2);
}

TEST_F(ChatHistoryTest, aLostPageIsAskedForAgain)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    server.tell("fail chat.hGetMessages io");
    ChatManager::openChatByVO(chat);
    // The failed request has to be visible as missing messages until the repeated one succeeds;
    // the test itself does not ask again.
    ASSERT_TRUE(untilTrue([] { return ChatManager::areMessagesMissing(); }));
    EXPECT_TRUE(untilTrue([&] { return !chat->messages().empty(); }));
    EXPECT_FALSE(ChatManager::areMessagesMissing());
}

TEST_F(ChatHistoryTest, aFullPageSaysNothingOfWhatItCantName)
{
    constexpr int oldest = 1000;
    QJsonArray page;
    // A full page whose chats all date from 1000. The chat "c" is not in it, and the question is
    // whether its absence may be due to the page's limit.
    for (int i = 0; i < PHP::WHOLE_PAGE; ++i)
        page += QJsonObject {{"uid", QString::number(i)}, {"created", oldest}};
    const auto isBeyond = [&page](int id, int created) {
        const QJsonObject last {{"id", id}, {"created", created}, {"text", "Hello"}};
        return SyncedChats::isBeyond(page, *make<ChatVO>(QJsonObject {{"uid", "c"}, {"message", last}}));
    };
    // A last message of 1001 would have earned the chat a place on the page, so its absence means
    // something; with 1000 it may have been cut off.
    EXPECT_FALSE(isBeyond(1, oldest + 1));
    EXPECT_TRUE(isBeyond(1, oldest)) << "of one second either may come first";
    EXPECT_TRUE(isBeyond(-1, oldest + 1)) << "the server has not got its last message";
    // One short of full, the page is all that the server has, so nothing can lie beyond it.
    page.removeLast();
    EXPECT_FALSE(isBeyond(1, oldest));
}

TEST_F(ChatHistoryTest, aWrongClockPutsNoMessageAboveOlderOnes)
{
    // Sets the phone's clock one hour back. Uncorrected, "Hi" would be dated an hour before
    // "Hello" and sorted above it.
    Clock::setManual(QDateTime::currentMSecsSinceEpoch() - 3'600'000);
    cutOff();
    comeBack(); // the server tells the time
    const auto chat = open();
    server.tell("say Hello");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "Hello"; }));
    const double before = chat->messageVO()->created();
    // Delays the confirmation, so the date checked below is the one the phone gave; the negative
    // ID proves that. A difference of 1 is allowed.
    server.tell("slow 1000");
    ChatManager::sendMessage("Hi");
    ASSERT_LT(chat->messageID(), 0);
    EXPECT_GE(chat->messageVO()->created(), before - 1);
}
