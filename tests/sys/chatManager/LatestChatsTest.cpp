/*
 * Exercises the chat lists against a scripted server: a test tells it to send, delay, hold or
 * damage something and then looks at what the client's lists hold. Replies come asynchronously, so
 * the tests wait with untilTrue before they compare, and use callsOf to see that a request has
 * really been made. Most begin by loading the list and noting its state, since later checks are
 * relative to it. The recurring question is what happens when a pushed message, a change by the
 * user and an older list answer cross on their way.
 */
#include "sys/chatManager/ChatEngineTest.h"

#include "platform/Attention.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/Strangers.h"
#include "sys/chatManager/SyncedChats.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/questionsManager/QuestionsManager.h"

using LatestChatsTest = ChatEngineTest;

TEST_F(LatestChatsTest, aMessageMovesItsChatToTheTopWithItsCount)
{
    loadList();
    // The list is asked for twice while loading. Going on after the first request would let the
    // second answer reorder the chats in the middle of the test.
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 2; }));
    frames(10);
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    // Were the chat on top already, the wait below would pass before the message had arrived.
    ASSERT_NE(chat, ChatManager::allChats().front());
    const int unread = chat->unreaded();
    signs.clear();
    server.tell("sayin " + chat->uid() + " u2005 Are you there?");
    ASSERT_TRUE(untilTrue([&] { return ChatManager::allChats().front() == chat; }));
    EXPECT_EQ(chat->unreaded(), unread + 1);
    EXPECT_EQ(chat->message(), "Are you there?");
    EXPECT_EQ(signs, "o");

    // Puts another chat on top, so that the same chat can rise a second time.
    server.tell("say Me too");
    ASSERT_TRUE(untilTrue([&] { return ChatManager::allChats().front() != chat; }));
    signs.clear(); // at night the other chat's last message is of yesterday
    server.tell("sayin " + chat->uid() + " u2005 Hello?");
    ASSERT_TRUE(untilTrue([&] { return ChatManager::allChats().front() == chat; }));
    EXPECT_EQ(signs, "r");
}

TEST_F(LatestChatsTest, whoLooksElsewhereIsCalledForWhatHeWantsToHear)
{
    loadList();
    int news = 0;
    Attention::onAsked().add(bound(&stage(), [&news] { ++news; }));
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    // The order matters, because news is never reset: the allowed pass raises it to 1 and the
    // muted one must leave it there. So one expected value serves both.
    for (const bool isAllowed : {true, false}) {
        chat->setPushAllowed(isAllowed);
        const int unread = chat->unreaded();
        server.tell("sayin " + chat->uid() + " u2005 Are you there?");
        // The count rises in the muted pass too, which proves that the message has arrived before
        // the missing call is judged.
        ASSERT_TRUE(untilTrue([&] { return chat->unreaded() > unread; }));
        EXPECT_EQ(news, 1);
    }
}

TEST_F(LatestChatsTest, aMessageThatIsTakenBackMovesItsChatDownAgain)
{
    loadList();
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 2; }));
    frames(10);
    const auto first = ChatManager::allChats().front();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    ASSERT_NE(chat, first);
    // Runs once with the chat closed and once with it open. Each pass ends with the old first chat
    // on top again, which the next one needs as its start.
    for (const bool isOpen : {false, true}) {
        if (isOpen)
            open("u2005");
        server.tell("sayin " + chat->uid() + " u2005 Oops");
        ASSERT_TRUE(untilTrue([&] { return ChatManager::allChats().front() == chat; }));
        // The id is printed as a double, so the format is given: by default 1234567 would become
        // 1.23457e+06 and name no message.
        server.tell("remove " + chat->uid() + " " + QString::number(chat->messageID(), 'f', 0));
        EXPECT_TRUE(untilTrue([&] { return ChatManager::allChats().front() == first; })) << isOpen;
    }
}

TEST_F(LatestChatsTest, whatTheServerStillTellsOfAnEndedSessionConcernsNobody)
{
    const QString uid = "c1";
    ASSERT_FALSE(messagesAtServer(uid).isEmpty());
    // The delay keeps the answer to chat.get on its way while the session is ended below.
    server.tell("slow 300");
    ChatManager::openChatByUID(uid);
    // The request must have been made before the authorization is cleared, or there would be no
    // late answer to ignore.
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.get") == 1; }));
    Auth::clearAuthorization();
    // Its answer comes behind that of the chat.
    bool answered = false;
    PHP::call_ping([&] { answered = true; });
    ASSERT_TRUE(untilTrue([&] { return answered; }));
    frames(5);
    EXPECT_EQ(ChatManager::getChatByUID(uid), nullptr);
}

TEST_F(LatestChatsTest, messagesOfAnUnknownChatAskOnceAndCountAll)
{
    ChatManager::getChats();
    ASSERT_TRUE(untilTrue([] { return ChatManager::latestsResponded(); }));
    const QString uid = [] {
        // A chat may have no partner, hence the check before his uid is read.
        for (const auto& chat : ChatManager::allChats())
            if (chat->partner() && chat->partner()->uid() == "u2007")
                return chat->uid();
        return QString();
    }();
    ASSERT_FALSE(uid.isEmpty());
    // Taking the chat away locally makes its uid unknown to the client, so the next message has to
    // fetch it.
    ChatManager::removeUser(uid);
    ASSERT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(uid); }));
    server.tell("fail chat.hGetMessages io");
    // All three go out in one go, so b and c can come while the chat is still being asked for.
    // They must start no further chat.get, and none may be missing from the count.
    server.tell("sayin " + uid + " u2007 a\nsayin " + uid + " u2007 b\nsayin " + uid + " u2007 c");
    ASSERT_TRUE(
        untilTrue([&] { return ChatManager::getChatByUID(uid) && ChatManager::getChatByUID(uid)->message() == "c"; }));
    EXPECT_EQ(callsOf("chat.get"), 1);
    // At least 3, not exactly, as the fetched chat may bring older unread messages with it.
    EXPECT_GE(ChatManager::getChatByUID(uid)->unreaded(), 3);

    // In no book of the user's, but he has answered him for years.
    ChatNeighbours::isStranger = [](const QString&) { return true; };
    EXPECT_TRUE(untilTrue([&] { return !Strangers::waits(ChatManager::getChatByUID(uid)); }));
}

TEST_F(LatestChatsTest, aStrangersWordsWaitForAnAnswer)
{
    loadList();
    ChatNeighbours::isStranger = [](const QString&) { return true; };
    const QString names = server.ask("stranger a", "ok ");
    // The reply holds two words, the chat's uid and then the stranger's: of "c9 u9" the first
    // section is c9 and the second u9.
    const QString uid = names.section(' ', 0, 0);
    const QString stranger = names.section(' ', 1, 1);
    server.tell("sayin " + uid + ' ' + stranger + " b\nsayin " + uid + ' ' + stranger + " c");
    ASSERT_TRUE(
        untilTrue([&] { return ChatManager::getChatByUID(uid) && ChatManager::getChatByUID(uid)->message() == "c"; }));
    lookAt(Screens::ChatScreen);
    ChatManager::openChatByUID(uid);
    ASSERT_TRUE(untilTrue([] { return signs.contains('O'); }));
    EXPECT_TRUE(ChatManager::currentChatApproveStatus());
    // Leaves time for messages to appear or a read mark to be sent, since the checks that follow
    // are about things that must not happen.
    seconds(1);
    const auto chat = ChatManager::getCurrentChat();
    EXPECT_TRUE(chat->messages().empty());
    server.tell("sayin " + uid + ' ' + stranger + " d");
    ASSERT_TRUE(untilTrue([&] { return chat->message() == "d"; }));
    Application::onActivate().call(); // asks for the list anew
    rest();
    // The four are a, b, c and d. Neither the open chat nor the list asked for anew may lower the
    // count.
    EXPECT_GE(chat->unreaded(), 4) << "he has seen none of it";
    EXPECT_EQ(callsOf("chat.updateUnreaded"), 0);
    EXPECT_FALSE(server.log().contains("WS chatUserEnter")) << "he would take his words for read";
    // Answering ends the waiting: only now do the messages load, the server hears that the user
    // has entered, and the unread count is reported, once.
    ChatManager::sendMessage("Who are you?");
    ASSERT_TRUE(untilTrue([&] { return chat->messages().size() > 3; }));
    EXPECT_TRUE(untilTrue([this] { return server.log().contains("WS chatUserEnter"); }));
    EXPECT_TRUE(untilTrue([this] { return callsOf("chat.updateUnreaded") == 1; }));
    EXPECT_FALSE(ChatManager::currentChatApproveStatus());
}

TEST_F(LatestChatsTest, aStrangerIsAskedAboutOnceAtATime)
{
    loadList();
    ChatNeighbours::isStranger = [](const QString&) { return true; };
    const QString uid = server.ask("stranger a", "ok ").section(' ', 0, 0);
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid) != nullptr; }));
    // With its answer held, the first question stays open through all three connections, so a
    // second call could only come from a repeated row.
    server.tell("hold chat.hGetMessages");
    for (int connection = 0; connection < 3; ++connection) {
        WS::S_CONNECTED.invoke();
        rest();
    }
    EXPECT_EQ(callsOf("chat.hGetMessages"), 1) << "each connection begins one more row of questions";
    server.tell("release");
}

TEST_F(LatestChatsTest, aChatThatIsHeardOfLateStaysBelowNewerOnes)
{
    SyncedChats chats;
    // Only the first pair spells out its type; the braces after it take theirs from it. The chats
    // are added as 300, 100, 200, so the last one is out of order by time.
    for (const auto& [uid, seconds] : {std::pair("newest", 300), {"oldest", 100}, {"late", 200}}) {
        const QJsonObject last {{"id", 1}, {"created", seconds}, {"text", "Hello"}};
        chats.add(make<ChatVO>(QJsonObject {{"uid", uid}, {"message", last}}));
    }
    // The chat of 200 goes above that of 100 but stays below that of 300, hence index 1. The
    // second call finds it in place and returns false.
    EXPECT_TRUE(chats.moveUp("late"));
    EXPECT_FALSE(chats.moveUp("late"));
    EXPECT_EQ(chats.all()[1]->uid(), "late");
}

TEST_F(LatestChatsTest, aDamagedListTakesNoChatAway)
{
    loadList();
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 2; }));
    frames(10);
    const size_t before = ChatManager::allChats().size();
    // The second row is a number instead of a chat. Taken at its word, this list would leave c1
    // alone and end all the others.
    server.tell(R"(answer chat.hLatest {"latest":[{"uid":"c1"},5],"hash":"damaged"})");
    server.tell("drop");
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 3; }, 30));
    frames(10);
    EXPECT_EQ(ChatManager::allChats().size(), before);
}

TEST_F(LatestChatsTest, theListThatComesLateTakesNoNewChatAway)
{
    loadList();
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 2; }));
    // Without this chat, opening one with u2004 further down has to make a new one.
    ChatManager::removeUser(ChatManager::getChatWithUsersList({"u2004"})->uid());
    ASSERT_TRUE(untilTrue([] { return !ChatManager::getChatWithUsersList({"u2004"}); }));
    // The answer is put together before the chat is made.
    server.tell(R"(answer chat.hLatest {"latest":[{"uid":"c1","type":"private"}],"hash":"old"})");
    // The delay is set before the drop, so that it catches the list request which follows the
    // reconnection.
    server.tell("slow 500\ndrop");
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 3; }, 30));
    server.tell("slow 0");
    // Static because the listener is a plain function pointer and cannot capture a local variable.
    static ChatManager::Chat made;
    ChatManager::S_CHAT_READY.add(+[](const ChatManager::Chat& chat) { made = chat; });
    ChatManager::openChatByUserUIDs({"u2004"}, true);
    // More than 10 chats means that the new one is there before the short list has been applied;
    // fewer than 10 then shows that the list did take chats away. Only in this order does the
    // survival of the new chat prove anything.
    ASSERT_TRUE(untilTrue([] { return made && ChatManager::allChats().size() > 10; }));
    ASSERT_TRUE(untilTrue([] { return ChatManager::allChats().size() < 10; }));
    EXPECT_FALSE(made->isDisposed());
}

TEST_F(LatestChatsTest, aListWithAGapEndsOnlyWhatItLacksAndADamagedOneNothing)
{
    AnswersManager::init();
    ChannelsManager::init();
    // Lets both managers go through the same steps. The name is the key under which the server's
    // answer carries the rows.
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
        // A copy, so that chats which have left the list can still be asked whether they are
        // disposed.
        const auto before = all();
        const auto reload = [&](const QJsonValue& list) {
            seconds(16); // the channels count as fresh for a while; and after such a silence the socket is replaced
            ASSERT_TRUE(untilTrue([] { return WS::connected(); }, 30));
            const int calls = callsOf(method);
            // The answer is prepared before the drop, and the disconnection is awaited before
            // coming back, so that the next request is sure to meet it.
            server.tell("answer " + QString(method) + ' ' + Json::write(QJsonObject {{name, list}, {"hash", "new"}}));
            server.tell("drop");
            EXPECT_TRUE(untilTrue([] { return !WS::connected(); }));
            comeBack();
            ask();
            EXPECT_TRUE(untilTrue([&] { return callsOf(method) > calls; }));
            rest();
        };
        // An object with an error stands where the rows belong. It names no chat, yet must not be
        // read as an empty list.
        reload(QJsonObject {{"error", "busy"}});
        EXPECT_EQ(all(), before) << name;
        // The keys 0 and 2 without a 1 make a list with a gap. Its two rows must keep their chats,
        // while chats that it lacks are ended.
        reload(QJsonObject {{"0", before[1]->getRawData()}, {"2", before[2]->getRawData()}});
        EXPECT_TRUE(std::ranges::any_of(before, &ChatVO::isDisposed)) << name;
        EXPECT_FALSE(before[1]->isDisposed() || before[2]->isDisposed()) << name;
    }
}

TEST_F(LatestChatsTest, noListUndoesWhatHappenedSinceItWasAskedFor)
{
    AnswersManager::init();
    ChannelsManager::init();
    // The name is only a label for failures here, and it comes before the method, unlike in the
    // test above.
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
        // Leaves the client with a list request under way: the message is said while it is cut
        // off, and the hold is set before it comes back. The calls are compared with an earlier
        // count because two of the lists share chat.hLatest.
        const auto askAnew = [&](const QString& missed) {
            cutOff();
            say(missed);
            const int calls = callsOf(method);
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
        // Missed and Newest must each count once, whichever way they reach the client: 3 unread
        // before become 5.
        EXPECT_TRUE(untilTrue([&] { return chat->unreaded() == unread + 2; })) << chat->unreaded() - unread;
        EXPECT_EQ(chat->message(), "Newest");

        askAnew("Read at once");
        lookAt(Screens::ChatScreen);
        seconds(1);
        ChatManager::openChatByVO(chat);
        // The chat is read while the list is still held, so the list was asked for before the
        // count fell to 0.
        ASSERT_TRUE(untilTrue([&] { return chat->unreaded() == 0 && !chat->messages().empty(); }));
        rest();
        EXPECT_EQ(chat->message(), "Read at once"); // its row may be all that the user sees for a while
        ChatManager::closeChat();
        // The late list must neither bring the unread count back nor replace the last message.
        releaseReplies();
        EXPECT_EQ(chat->message(), "Read at once");
        EXPECT_EQ(chat->unreaded(), 0);
    }
}

TEST_F(LatestChatsTest, noListUndoesAChangeOfTheChat)
{
    loadList();
    const auto group = anyGroup();
    // Noted now, because the member is removed below and is looked up by this uid afterwards.
    const QString member = group->partner()->uid();
    rest();
    const int calls = callsOf("chat.hLatest");
    // The hold comes first, so that the request made after the drop is already caught by it.
    server.tell("hold chat.hLatest\ndrop\nsay Missed"); // so that it sends the list
    ASSERT_TRUE(untilTrue([&] { return callsOf("chat.hLatest") > calls; }));
    ChatManager::changeChatTitle(group->uid(), "Friday cinema", group->chatSecurityKey());
    ChatManager::changeChatPushNotificationsStatus(group->uid(), !group->getPushAllowed());
    ChatManager::removeUser(group->uid(), member);
    const bool pushes = !group->getPushAllowed();
    const auto isChanged = [&] {
        return group->title() == "Friday cinema" && group->getPushAllowed() == pushes && !group->getUser(member);
    };
    // All three changes must have taken effect before the held list is let in; otherwise the
    // checks after it could not tell an undone change from one still on its way.
    ASSERT_TRUE(untilTrue(isChanged));
    releaseReplies();
    EXPECT_EQ(group->title(), "Friday cinema");
    EXPECT_EQ(group->getPushAllowed(), pushes);
    EXPECT_FALSE(group->getUser(member));
}
