/*
 * Checks who belongs to a chat, who is present in it, and what the client makes of news about
 * either. The tests mostly drive ChatManager, while `server.tell` makes the test server send
 * packets or delay, refuse and hold calls, and `server.log()` shows what the client has sent.
 * Answers come later, so a step waits with untilTrue before the next one relies on it. The shared
 * `signs` gain an 'O' once a chat has opened and an 'X' once one has been taken away, whether it
 * was open or not.
 */
#include "sys/chatManager/ChatEngineTest.h"

#include "Config.h"
#include "sys/chatManager/ChatUsersCollection.h"
#include "sys/crypter/Crypter.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/WSClient.h"

using ChatMembersTest = ChatEngineTest;

TEST_F(ChatMembersTest, whoDidNotWaitForAChatIsNotInIt)
{
    loadList();
    // An 'O' from before would spoil the last check, so the record starts anew here.
    signs.clear();
    // The delay has to be set before the opening; otherwise the answer could overtake the exit,
    // and nothing would be tested.
    server.tell("slow 300");
    ChatManager::openChatByUserUIDs({"u2004", "u2005", "u2006"});
    ChatManager::onExitChat();
    ASSERT_TRUE(untilTrue([] { return ChatManager::allChats().size() > 32; }));
    // An opening that comes late would still need a few frames to show itself. Checked at once,
    // the test could pass too early.
    frames(5);
    EXPECT_FALSE(ChatManager::getCurrentChat());
    EXPECT_FALSE(signs.contains('O'));
}

TEST_F(ChatMembersTest, whoIsThereIsKnownHoweverTheServerNamesThem)
{
    const auto chat = open();
    ASSERT_TRUE(untilTrue(&ChatUsersCollection::isKnown)); // by a list
    // Forgets what the list has told, so that the next wait can only be ended by the packet, which
    // names a single user instead of a list.
    ChatUsersCollection::clear();
    server.tell(R"(packet {"method":"chatUserEnter","data":{"chatUID":")" + chat->uid() + R"(","userUid":"u2001"}})");
    EXPECT_TRUE(untilTrue(&ChatUsersCollection::isKnown));
    ChatUsersCollection::clear();
    // Begins a wait that no packet of this test ends. `isKnown` is false right after it and must
    // turn true by the passing of time alone.
    ChatUsersCollection::expect();
    EXPECT_FALSE(ChatUsersCollection::isKnown());
    seconds(4); // nobody is named
    EXPECT_TRUE(ChatUsersCollection::isKnown());
}

TEST_F(ChatMembersTest, aThirdPersonMakesAGroupOfItsOwn)
{
    loadList();
    const auto talk = open();
    const auto members = talk->users().size();
    // Stays null until the news comes. A failure or a foreign request sets it to "", which is
    // empty but not null, so the wait below ends in either case and the lookup of the group shows
    // the failure.
    QString added;
    ChatManager::S_USER_ADDED_TO_CHAT.add(bound(&stage(), [&](const ChatManager::UserAdded& news) {
        added = news.success && news.newChat && news.requestId == "7" ? news.chatUID : "";
    }));
    ChatManager::addUsersToChat(talk->uid(), {"u2001"}, "7");
    ASSERT_TRUE(untilTrue([&] { return !added.isNull(); }));
    // The talk itself must not grow: the third person goes into a new chat, whose uid comes with
    // the news.
    EXPECT_EQ(talk->users().size(), members);
    const auto group = ChatManager::getChatByUID(added);
    ASSERT_NE(group, nullptr);
    ASSERT_TRUE(untilTrue([&] { return group->messageID() > 0; }));
    EXPECT_TRUE(textsAtServer(added, 1).first().contains("added Anna Keller to this chat"));

    ChatManager::changeChatTitle(added, "Trip", group->securityKey());
    ASSERT_TRUE(untilTrue([&] { return group->title() == "Trip"; }));
    ChatManager::removeUser(added, "u2001");
    ASSERT_TRUE(untilTrue([&] { return !group->getUser("u2001"); }));
    // A title given by hand has to outlast a change of members, unlike one that is made of their
    // names.
    EXPECT_EQ(group->title(), "Trip");
    ASSERT_TRUE(untilTrue([this] { return server.log().contains("WS chatUserRemove"); })); // while he may say so
    // Without a second argument it is the user himself who leaves, and the chat goes from the
    // known ones.
    ChatManager::removeUser(added);
    ASSERT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(added); }));
}

TEST_F(ChatMembersTest, whoHasLeftAChatIsNotSeenInIt)
{
    loadList();
    leaveChatWith("u2003");
    cutOff();
    // Without a connection this gives a local chat, which turns into a real one only after the
    // return.
    ChatManager::openChatByUserUIDs({"u2003"});
    ASSERT_TRUE(untilTrue([] { return signs.contains('O'); }));
    const auto chat = ChatManager::getCurrentChat();
    ChatManager::onExitChat(); // back to the home screen; the chat stays the open one
    // Counted after the exit and before the return, so that any further entry could only come from
    // the reconnection, which must not take the chat that was left for one the user is looking at.
    const auto entered = server.log().count("WS chatUserEnter");
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return !chat->isLocal(); }));
    textsAtServer(chat->uid(), 1); // after everything that has been sent
    EXPECT_EQ(server.log().count("WS chatUserEnter"), entered);
    // It stood first as the newest; what was said in it is old.
    EXPECT_TRUE(std::ranges::is_sorted(ChatManager::allChats(), std::greater(), &ChatVO::getTime));
}

// The exit packet names the user but not the phone. This phone still shows the chat, so it has to
// enter a second time, or the others would take him for gone.
TEST_F(ChatMembersTest, whoLeavesOnHisOtherPhoneIsStillHere)
{
    const auto chat = open();
    const auto entered = [this] { return server.log().count("WS chatUserEnter"); };
    ASSERT_TRUE(untilTrue([&] { return entered() == 1; }));
    const QString exit = R"(packet {"method":"chatUserExit","data":{"chatUID":"%1","userUid":"%2"}})";
    server.tell(exit.arg(chat->uid(), Auth::uid()));
    EXPECT_TRUE(untilTrue([&] { return entered() == 2; }));
}

TEST_F(ChatMembersTest, aNewTitleReachesTheOpenChat)
{
    const auto chat = open();
    // Static, because a lambda that the unary plus turns into a plain function pointer can capture
    // nothing.
    static QString shownTitle;
    ChatManager::S_CHAT_UPDATED.add(+[](const ChatManager::Chat& updated) { shownTitle = updated->title(); });
    // The signal is raised by hand with an encrypted title, as it would come from the server. No
    // wait follows, so decrypting, storing and announcing the title must all happen within this
    // call.
    WSClient::S_CHAT_TITLE_CHANGE.invoke({chat->uid(), Crypter::crypt("Friday cinema", chat->chatSecurityKey())});
    EXPECT_EQ(shownTitle, "Friday cinema");
}

TEST_F(ChatMembersTest, theUsersOtherPhoneHearsOfANewTitle)
{
    loadList();
    const auto group = anyGroup();
    static QString heard;
    // The same client plays both parts: it changes the title and listens for the news that comes
    // back, as another phone of the user would.
    WSClient::S_CHAT_TITLE_CHANGE.add(+[](const WSClient::ChatChange& change) { heard = change.chatUID; });
    ChatManager::changeChatTitle(group->uid(), "Friday cinema", group->chatSecurityKey());
    EXPECT_TRUE(untilTrue([&] { return heard == group->uid(); }));
    EXPECT_EQ(group->title(), "Friday cinema");
}

TEST_F(ChatMembersTest, aGroupCalledAfterItsMembersFollowsTheUsersName)
{
    loadList();
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hLatest") == 2; }));
    // A group without a title of its own is called after its members, so it can be told by the
    // user's name in its title.
    const auto findNameless = [] {
        return findFirst(ChatManager::allChats(),
            [](const auto& chat) { return chat->type() == "group" && chat->title().contains(Auth::username()); });
    };
    ASSERT_TRUE(untilTrue([&] { return findNameless() != nullptr; }));
    const auto nameless = findNameless();
    Auth::changeUsername("Eve", "Renamed", "1");
    EXPECT_TRUE(untilTrue([&] { return nameless->title().contains("Eve Renamed"); }));
}

TEST_F(ChatMembersTest, whoHasJustLeftOnHisOtherPhoneSeesTheChatGo)
{
    const QString uid = open()->uid();
    static int dialogs = 0;
    DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>&) { ++dialogs; });
    // The refusal says that the user is no longer in the chat. That is what he wanted, so the chat
    // must go as after a success, and no dialog may complain.
    server.tell("fail chat.remove chat.04 No access");
    ChatManager::removeUser(uid);
    EXPECT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(uid); }));
    EXPECT_EQ(dialogs, 0);
}

TEST_F(ChatMembersTest, whoIsRemovedLosesTheChat)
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
    // Sent before the member's removal, so that waiting for that one also gives this packet time
    // to be handled before the talk is checked.
    remove("u2001", talk->uid());
    remove(member, uid);
    ASSERT_TRUE(untilTrue([&] { return !group->getUser(member); }));
    EXPECT_FALSE(signs.contains('X'));
    EXPECT_EQ(talk->title(), "Anna Keller") << "he has only deleted it for himself";
    ToastMessage::setStage(&stage());
    // Copied while the group is still there, as the toast is awaited after it has gone.
    const QString title = group->title();
    remove(Auth::uid(), uid);
    ASSERT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(uid); }));
    EXPECT_TRUE(until(title + ": Removed"));
    EXPECT_EQ(signs.count('X'), 1);
}

TEST_F(ChatMembersTest, whoWasRemovedWhileHeWasAwayLosesTheOpenChatToo)
{
    loadList();
    const auto group = anyGroup();
    const QString uid = group->uid();
    ChatManager::openChatByVO(group);
    ASSERT_TRUE(untilTrue([&] { return !group->messages().empty(); }));
    server.tell("expect No access");
    // The call goes past ChatManager, so this phone does not learn of the removal from its own
    // doing. The drop below makes it connect again and find the chat missing.
    PHP::call_chatRemove(uid, Auth::uid(), {}); // as his other phone does
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.remove") == 1; }));
    server.tell("drop");
    EXPECT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(uid); }, 30));
    EXPECT_EQ(signs.count('X'), 1);
    EXPECT_TRUE(untilTrue([this] { return server.log().count("WS chatUserExit") == 1; }));
}

TEST_F(ChatMembersTest, whoIsWrittenToWhileHeLeavesHasTheChatAgain)
{
    loadList();
    for (const bool isRead : {false, true}) {
        SCOPED_TRACE(isRead);
        signs.clear();
        const QString uid = ChatManager::getChatWithUsersList({"u2005"})->uid();
        server.tell("hold chat.remove");
        // Calls add up over both rounds, so each round compares with its own start.
        const int calls = callsOf("chat.remove");
        ChatManager::removeUser(uid);
        ASSERT_TRUE(untilTrue([&] { return callsOf("chat.remove") > calls; }));
        // The answer to the removal is still held, so the chat is known here and takes the
        // message. Once the answer is released the chat goes, and the message has to bring it
        // back.
        server.tell("sayin " + uid + " u2005 Wait!");
        ASSERT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid)->message() == "Wait!"; }));
        // With the message read nothing is unread any more, and the chat must come back all the
        // same.
        if (isRead)
            open("u2005");
        server.tell("release");
        // Without this wait the next check could find the old chat, which has not gone yet.
        ASSERT_TRUE(untilTrue([] { return signs.contains('X'); }));
        ASSERT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid) != nullptr; }));
    }
}

TEST_F(ChatMembersTest, whoIsWrittenToWhileHeLeavesOnHisOtherPhoneKeepsTheChat)
{
    loadList();
    const QString uid = ChatManager::getChatWithUsersList({"u2005"})->uid();
    // Only the packet is sent and chat.remove is not called, so the chat has to go at first and
    // then return.
    server.tell(
        QString(R"(packet {"method":"chatUserRemove","data":{"chatUID":"%1","userUid":"%2"}})").arg(uid, Auth::uid()));
    ASSERT_TRUE(untilTrue([] { return signs.contains('X'); }));
    EXPECT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid) != nullptr; }));
}

TEST_F(ChatMembersTest, whoLeavesWhileTheSocketIsAwayIsMissedByTheOthersAllTheSame)
{
    loadList();
    const QString uid = ChatManager::getChatWithUsersList({"u2005"})->uid();
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    ChatManager::removeUser(uid);
    ASSERT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(uid); }));
    ASSERT_TRUE(untilTrue([] { return WS::connected(); }));
    // Others learn of the leaving by this packet, which cannot go out while the connection is
    // down. It has to be kept until the return and then sent once: the second drop must not send
    // it again.
    const auto told = [this] { return server.log().count("WS chatUserRemove"); };
    ASSERT_TRUE(untilTrue([&] { return told() == 1; }));
    rest();
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    ASSERT_TRUE(untilTrue([] { return WS::connected(); }));
    rest();
    EXPECT_EQ(told(), 1);
}

TEST_F(ChatMembersTest, whomTheServerLetsIntoACompanysChatShowsAsWriting)
{
    loadList();
    ChatManager::openChatByPID(Config::EP_MAIN);
    ASSERT_TRUE(untilTrue(&ChatUsersCollection::isKnown)); // the server's list would end the visit
    static QStringList writers;
    ChatManager::S_USER_WRITING.add(+[](const ChatManager::Writing& writing) { writers += writing.userUID; });
    const QString chat = ChatManager::getCurrentChat()->uid();
    server.tell(
        QStringLiteral(R"(packet {"method":"chatUserEnter","data":{"chatUID":"%1","userUid":"visitor"}})").arg(chat));
    server.tell("sayin " + chat + " u2006 Good morning");
    // The author has to be known before the packets about writing come, since he was not announced
    // by an entry as the visitor was.
    ASSERT_TRUE(untilTrue([] { return shown(*ChatManager::getCurrentChat(), 1).contains("Good morning"); }));
    // The stranger has neither entered nor written and must be passed over. u2006 comes last, so
    // once he is seen the two before him have been dealt with, and the list reads "visitor u2006".
    for (const char* uid : {"stranger", "visitor", "u2006"})
        server.tell(QStringLiteral(R"(packet {"method":"blackHole","data":{"sender":"%1","data":)"
                                   R"({"method":"userWriting","userUID":"%1","userName":"A","chatUID":"%2"}}})")
                        .arg(uid, chat));
    EXPECT_TRUE(untilTrue([] { return writers.contains("u2006"); }));
    EXPECT_EQ(writers.join(' '), "visitor u2006");
}
