/*
 * Opens chats in the ways ChatManager offers (by user ids, by entry point, by uid, by an object
 * already held) and checks which chat becomes current and under which uid. A test first sets the
 * scene with server.tell, cutOff or comeBack, then calls ChatManager and polls with untilTrue,
 * because most results arrive later. The shared signs gathers letters for events, with 'O' awaited
 * as the mark of an opened chat, so tests that count letters or open repeatedly clear it first.
 * Chats begun offline are local until the server names them, and several tests follow one chat
 * object across that change.
 */
#include "sys/chatManager/ChatEngineTest.h"

#include "Config.h"
#include "platform/Files.h"
#include "sys/auth/SessionEnd.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/imageManager/ImageUploader.h"
#include "vo/ChatSystemMsgVO.h"

#include <QFileInfo>

using OpenChatTest = ChatEngineTest;

// The chat pointer taken while offline stays in use to the end: the same object must change from
// its local uid to the server's, taking the waiting texts and the picture along.
TEST_F(OpenChatTest, aChatBegunOfflineBecomesTheServers)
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
    // The picture is handed over under the local uid and the local chat's image string, both of
    // which are out of date once the server has named the chat.
    ImageUploader::uploadChatImage(
        make<ImageBitmapData>("sent", 60, 40, false, 0xFF336699), chat->uid(), "", chat->getImageString());
    comeBack();
    // Only the picture can end this wait. The texts before it also get positive ids, but they
    // carry no system message, and that can be asked for only after the decryption.
    ASSERT_TRUE(untilTrue([&] {
        ChatMessageVO& newest = *chat->messages().back();
        newest.decrypt(chat->chatSecurityKey());
        return newest.id() > 0 && newest.systemMessageVO();
    }));
    EXPECT_EQ(chat->uid(), knownUID);
    const QStringList texts {"first", "second"};
    // Three entries are fetched because the picture is the newest. mid(0, 2) leaves the two texts,
    // in the order of writing.
    EXPECT_EQ(textsAtServer(knownUID, 3).mid(0, 2), texts);
    EXPECT_EQ(shown(*chat, 3).mid(0, 2), texts);

    const auto picture = chat->messages().back();
    const QString path = server.dataFolder() + "/files/" + picture->systemMessageVO()->imageUID();
    // The check below reads the byte at index 1, so the file must hold at least two. A new
    // QFileInfo is made for each look, since one object may keep the size it has read before.
    ASSERT_TRUE(untilTrue([&] { return QFileInfo(path).size() > 1; }));
    const QByteArray bytes = Files::read(path).value_or(QByteArray());
    // The picture's data starts at index 1, and a JPEG begins with 0xFF. Each key character is
    // added to a byte: with a key starting with 'A' (65), 0xFF is stored as 0x40, and 0x40 - 65
    // gives -1, which is 0xFF again as a char.
    EXPECT_EQ(char(bytes[1] - chat->getImageString()[0].unicode()), '\xFF')
        << "a JPEG under the key of the server's chat";
}

// The first opening has to wait for the slowed server, while the second concerns a chat that is
// already held. The late answer may add its chat to the list but must not take the screen.
TEST_F(OpenChatTest, onlyTheLastOpeningCounts)
{
    loadList();
    const QString late = ChatManager::getChatWithUsersList({"u2004"})->uid();
    const auto now = ChatManager::getChatWithUsersList({"u2001"});
    signs.clear();
    server.tell("slow 300");
    ChatManager::openChatByUserUIDs({"u2004", "u2005", "u2006"});
    ChatManager::openChatByVO(now);
    // The grown list proves that the late answer has been dealt with. Without this wait the checks
    // below would pass before it could do any harm.
    ASSERT_TRUE(untilTrue([] { return ChatManager::allChats().size() > 32; }));
    EXPECT_EQ(ChatManager::getCurrentChat(), now);
    EXPECT_EQ(signs.count('O'), 1);

    // With true as the second argument the current chat stays, and a single 'R' is noted at once
    // instead of an opening.
    ChatManager::openChatByUserUIDs({"u2004"}, true);
    EXPECT_EQ(signs.count('R'), 1);
    EXPECT_EQ(ChatManager::getCurrentChat(), now);
}

TEST_F(OpenChatTest, aChatBegunWhileOnlyPagesComeReachesItsPartner)
{
    loadList();
    const QString uid = leaveChatWith("u2003");
    server.tell("nonsense on");
    screens.show(Screens::ChatScreen);
    ChatManager::openChatByUserUIDs({"u2003"});
    ASSERT_TRUE(untilTrue([] { return signs.contains('O'); }));
    ChatManager::sendMessage("Are you there?");
    // Leaves time for attempts to fail while the answers are still nonsense, so what follows
    // depends on a later attempt that the test does not start.
    rest();
    server.tell("nonsense off");
    EXPECT_TRUE(untilTrue([&] { return textsAtServer(uid, 1) == QStringList("Are you there?"); }, 20));
    EXPECT_TRUE(untilTrue([&] { return !ChatManager::getCurrentChat()->isLocal(); }));
}

TEST_F(OpenChatTest, whatThePhoneHoldsOpensWithoutAConnection)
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
    // Each uid must be in the store before the line is cut, as the store is all that is left to
    // open from after the memory has been emptied.
    for (const auto& [key, uid] : chats)
        ASSERT_TRUE(isStored(key, uid)) << key;
    cutOff();
    lookAt(Screens::ChatScreen);
    for (const auto& [key, uid] : chats) {
        SessionEnd::empty();
        Auth::S_AUTHORIZED.invoke();
        signs.clear();
        ChatManager::openChatByUID(uid); // a notification has started the app
        EXPECT_TRUE(untilTrue([] { return signs.contains('O'); })) << key;
        EXPECT_FALSE(signs.contains('E')) << key;
    }
}

TEST_F(OpenChatTest, anOpenChatThatEndedWithoutAConnectionIsLeft)
{
    open();
    // Both refusals are set up before the drop, so they are in place when the returning client
    // asks about its open chat.
    server.tell("fail chat.hGetMessages chat.02 No chat");
    server.tell("fail chat.get chat.02 No chat");
    server.tell("drop");
    EXPECT_TRUE(untilTrue([] { return !ChatManager::getCurrentChat(); }, 20));
}

TEST_F(OpenChatTest, aChatBegunOfflineJoinsTheOneThatIsOpen)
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
    // Holding the answer leaves the local chat unnamed while a message from the same user arrives.
    // That message brings a second object for the same talk, and the release then forces the two
    // to become one.
    server.tell("hold chat.startOffline");
    comeBack();
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.startOffline") == 1; }));
    server.tell("sayin " + uid + " u2001 Hello again");
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid) != nullptr; }));
    const auto open = ChatManager::getChatByUID(uid);
    ASSERT_NE(open, local);
    ChatManager::openChatByVO(open);
    ASSERT_TRUE(untilTrue([&] { return !open->messages().empty(); }));
    server.tell("release");
    ASSERT_TRUE(untilTrue([&] { return textsAtServer(uid, 1).first() == "from here"; }));
    ASSERT_TRUE(isConfirmed(*open));
    EXPECT_EQ(ChatManager::getCurrentChat(), open);
    const QStringList both = shown(*open, 2);
    EXPECT_TRUE(both.contains("Hello again") && both.contains("from here")) << both.join(" | ").toStdString();
    const auto list = ChatManager::allChats();
    // The local chat must merge into the open one, not stand beside it under the same uid, so
    // exactly one entry is counted.
    EXPECT_EQ(std::ranges::count(list, uid, &ChatVO::uid), 1);
    EXPECT_EQ(ChatManager::getChatWithUsersList({"u2001"}), open);
}

TEST_F(OpenChatTest, anEntryPointHasOneChat)
{
    loadList();
    ChatManager::openChatByPID(Config::EP_MAIN);
    ASSERT_TRUE(untilTrue([] { return signs.contains('O'); }));
    const auto chat = ChatManager::getCurrentChat();
    EXPECT_EQ(chat->type(), "company");
    EXPECT_EQ(chat->pid(), Config::EP_MAIN);
    ChatManager::closeChat();
    ChatManager::openChatByPID(Config::EP_MAIN);
    // Checked without waiting: the closed chat is still held, and opening the entry point again
    // has to give the same object at once.
    EXPECT_EQ(ChatManager::getCurrentChat(), chat);
}

TEST_F(OpenChatTest, whatTheDeviceKeepsOfAChat)
{
    const auto chat = open();
    // The unary plus makes a plain function pointer of the lambda, which therefore cannot capture.
    // That is also why background below is static.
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
    // The PIN in memory was wiped above, so it can only come from what the device has kept.
    EXPECT_EQ(open()->pin(), "abcdef");
    ChatManager::removePin();
    // Wiped once more, so that a chat still locked after reopening would betray a PIN left in the
    // store.
    chat->setPin({});
    ChatManager::closeChat();
    EXPECT_FALSE(open()->locked());
}
