/*
 * Sends pictures, videos, voice, invoices and forwarded messages through the chat engine against a
 * test server, and checks that each reaches the chat it was meant for, whatever chat is open by
 * then. Gallery and uploader signals are raised by hand, so the tests start where an upload
 * reports back. The fixture signs in and loads the chat list before a test body runs. Sending is
 * asynchronous: a test notes the last message ID or the list size, acts, then polls with untilTrue
 * before it reads the payload. Several listeners capture nothing and pass their findings on
 * through statics, which outlive a single test.
 */
#include "support/EngineTest.h"

#include "data/ChatMessageInvoiceData.h"
#include "data/LocalSoundFileData.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/Reachability.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/ForwardingManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/UnsentRecords.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageUploader.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"
#include "sys/php/PHPRespond.h"
#include "sys/video/VideoUploader.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/chat/VideoMessageVO.h"
#include "vo/chat/VoiceMessageVO.h"

namespace {
class AttachmentsTest : public EngineTest {
protected:
    AttachmentsTest()
    {
        server.tell("echo off");
        signIn();
        loadList();
    }

    // The last message must exist and carry a system payload, as the pointer is dereferenced
    // unchecked. Wait for the message first; the reference points into it, so read it before
    // another one arrives.
    const ChatSystemMsgVO& lastPayload(ChatVO& chat)
    {
        chat.message();
        return *chat.messageVO()->systemMessageVO();
    }

    // 0 while the last message is no invoice.
    double lastAmount(ChatVO& chat)
    {
        // Unlike lastPayload, this tolerates a missing payload or a payload without an invoice, so
        // it can be polled while the last message is still something else. The chat must have a
        // last message, though.
        chat.message();
        const auto payload = chat.messageVO()->systemMessageVO();
        const auto invoice = payload ? payload->invoiceVO() : nullptr;
        return invoice ? invoice->amount : 0;
    }

    // To that user's chat, which is open then.
    ChatManager::Chat forward(const std::shared_ptr<ChatMessageVO>& message, const QString& userUID)
    {
        // Static because the lambda below captures nothing; it is assigned anew on each call, so
        // every forward gets its own addressee.
        static QString chosen;
        chosen = ChatManager::getChatWithUsersList({userUID})->uid();
        ChatNeighbours::chooseAddressee = [](const ChatNeighbours::OnChosen& answer) { answer({.chatUID = chosen}); };
        ForwardingManager::openSelectAdresseeScreenForForwardingMessage(message, nullptr);
        // The forwarding itself acts on the current chat, so the addressee's screen has to be up
        // before going on.
        EXPECT_TRUE(untilTrue([&] { return screens.shown() == "ChatScreen " + chosen; }));
        const auto to = open(userUID);
        // Taken after the chat is open and before anything is sent; otherwise the forwarded
        // message could already be counted in it.
        const double before = to->messageID();
        ForwardingManager::forwardForwardingMessageToCurrentChat();
        EXPECT_TRUE(isConfirmed(*to, before));
        return to;
    }

    // A message still on its way has a negative ID, and the server's confirmation gives it a
    // positive one. With a last ID of 41 before sending, a pending -1 keeps this waiting and 42
    // ends it.
    bool isConfirmed(const ChatVO& chat, double before)
    {
        return untilTrue([&] { return chat.messageID() > before; });
    }
};
}

TEST_F(AttachmentsTest, aPickGoesIntoItsOwnChat)
{
    const auto meant = ChatManager::getChatWithUsersList({"u2003"});
    const auto before = meant->messageID();
    const auto other = open();
    const auto size = other->messages().size();
    const auto picture = make<ImageBitmapData>("Sea", 2400, 1000, false, 0x336699);
    // The picture is scaled to half, 2400 x 1000 to 1200 x 500, so its proportions stay. The
    // second pick names no chat and must not fall into the open one, whose size is compared at the
    // end.
    PhotoGaleryManager::S_GALLERY_IMAGE_LOADED.invoke(true, picture, "Sea ", meant->uid());
    PhotoGaleryManager::S_GALLERY_IMAGE_LOADED.invoke(true, picture, "My face", {});
    // Disposed before the wait, so whatever sending needs of the pixels has to be taken while the
    // signal runs.
    picture->dispose();
    ASSERT_TRUE(isConfirmed(*meant, before));
    EXPECT_EQ(lastPayload(*meant).originalImageWidth(), 1200);
    EXPECT_EQ(lastPayload(*meant).originalImageHeight(), 500);
    EXPECT_EQ(other->messages().size(), size);
}

TEST_F(AttachmentsTest, aPhotoThatCantBeReadIsTold)
{
    static QStringList told;
    told.clear();
    DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
        told += std::dynamic_pointer_cast<DialogData>(data)->text;
        // No real dialog is there to close, so the flag is reset by hand. Left set, it could get a
        // later alert refused and hide a wrong one from this test.
        DialogManager::hasOpenedDialog = false;
    });
    const QString chat = open()->uid();
    // Three failures, of which one may be told: a text with a chat. An empty text has nothing to
    // say, and a failure without a chat UID is not the chat's to tell.
    for (const auto& [problem, chatUID] : {std::pair {"no picture", chat}, {"", chat}, {"no face", QString()}})
        PhotoGaleryManager::S_GALLERY_IMAGE_LOADED.invoke(false, nullptr, problem, chatUID);
    EXPECT_EQ(told, QStringList("no picture"));
}

TEST_F(AttachmentsTest, aPictureLandsInTheChatItWasMeantFor)
{
    const auto meant = ChatManager::getChatWithUsersList({"u2003"});
    const auto other = open();
    const auto size = other->messages().size();
    double before = meant->messageID();
    const auto uploader = make<ImageUploader>();
    // The uploader carries the target's UID, while another chat is the open one when the upload
    // ends.
    uploader->chatUID = meant->uid();
    const QJsonObject file {{"uid", "f1"}, {"name", "sea.jpg"}, {"width", 800}, {"height", 600}};
    ImageUploader::S_FILE_UPLOADED.invoke(uploader, file);
    ASSERT_TRUE(isConfirmed(*meant, before));
    EXPECT_EQ(lastPayload(*meant).imageUID(), "f1");
    EXPECT_EQ(lastPayload(*meant).originalImageHeight(), 600);
    EXPECT_EQ(other->messages().size(), size);

    // The first picture has moved the last ID, so it is read again; with the old value the next
    // wait would end at once.
    before = meant->messageID();
    // With puzzleData set, the same uploaded file goes out as an invoice: the raw text starts with
    // the invoice mark, and the file's UID is found in fileID instead of imageUID.
    uploader->puzzleData = {{"amount", 5}, {"currency", "EUR"}, {"isPaid", false}};
    ImageUploader::S_FILE_UPLOADED.invoke(uploader, file);
    ASSERT_TRUE(isConfirmed(*meant, before));
    EXPECT_TRUE(meant->messageVO()->rawObject()["text"].toString().startsWith("#07INVOICE"));
    EXPECT_EQ(lastPayload(*meant).fileID(), "f1");
}

TEST_F(AttachmentsTest, aVideoIsSentWhenAllOfItIsThere)
{
    const auto chat = open();
    const auto uploader = make<VideoUploader>();
    uploader->chatUID = chat->uid();
    WSClient::S_MESSAGE_SENT_ADDITIONAL.add(bound(uploader.get(), [&](const QString& id, qint64 mid) {
        EXPECT_EQ(id, "v1");
        // The mid is positive, while the message waiting in the chat bears its negative: mid 7
        // belongs to message -7. The uploader needs that ID so that later progress finds its
        // message.
        uploader->messageID = -double(mid);
    }));
    const auto media = make<MediaFileData>();
    media->id = "v1";
    media->thumbUID = "t1";
    // Counted at the server, because the local list grows as soon as the upload begins.
    const int before = int(messagesAtServer(chat->uid()).size());
    VideoUploader::S_FILE_UPLOADED.invoke(uploader, media);
    media->percent = 180;
    VideoUploader::S_FILE_UPLOADED_PROGRESS.invoke(uploader, media);
    const auto message = chat->messages().back();
    // The payload can be read after decrypting with the chat's own key; here that is done on the
    // message itself, which is still unsent.
    message->decrypt(chat->chatSecurityKey());
    ASSERT_NE(message->systemMessageVO(), nullptr);
    EXPECT_EQ(message->systemMessageVO()->videoVO()->percent, 180);
    // Gives a message sent too early the time to reach the server, so that the unchanged count
    // means something.
    seconds(1);
    EXPECT_EQ(messagesAtServer(chat->uid()).size(), before);

    // The loaded flag and the finish signal together release the message. It then gets a positive
    // ID, and the server's count rises by exactly one.
    media->loaded = true;
    VideoUploader::S_FILE_UPLOADED_FINISH.invoke(uploader, media);
    ASSERT_TRUE(untilTrue([&] { return chat->messages().back()->id() > 0; }));
    EXPECT_EQ(messagesAtServer(chat->uid()).size(), before + 1);
    EXPECT_TRUE(lastPayload(*chat).videoVO()->loaded);
}

TEST_F(AttachmentsTest, aVoiceThatDidNotArriveCanBeSentAgain)
{
    const auto chat = open();
    const double before = chat->messageID();
    const QString recording = Device::cacheFolder() + "/recorded.mp4";
    ASSERT_TRUE(Files::write(recording, "sound"));
    static std::shared_ptr<DialogData> question;
    DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
        question = std::dynamic_pointer_cast<DialogData>(data);
    });
    // Holds the question back until closeDialog below, so the test decides when it appears.
    DialogManager::hasOpenedDialog = true; // another alert would be refused
    server.tell("fail files.addDoc io");
    ChatManager::sendVoice(make<LocalSoundFileData>(recording, 3));
    // The path is written again at once, as a next recording would do, so sending can't count on
    // the file staying as it was.
    ASSERT_TRUE(Files::write(recording, "another sound"));
    ASSERT_TRUE(untilTrue([this] { return callsOf("files.addDoc") == 1; }));
    seconds(2);
    DialogManager::closeDialog();
    ASSERT_TRUE(untilTrue([] { return question != nullptr; }));

    // The answer is given while another chat is open. Button 1 sends the voice again, and it has
    // to arrive in the chat it was recorded for, with its duration of 3.
    open("u2003");
    question->callback(1);
    ASSERT_TRUE(isConfirmed(*chat, before));
    EXPECT_EQ(lastPayload(*chat).voiceVO()->duration, 3);
}

TEST_F(AttachmentsTest, whatWasOnItsWayIntoAnEndedChatIsDropped)
{
    server.tell("expect No chat c99999");
    const auto still = open("u2000");
    // Two objects share one name: the first writes the records, the second reads them back as a
    // new run of the program would.
    static auto* earlier = new UnsentRecords("test");
    static auto* now = new UnsentRecords("test");
    static QStringList resumed;
    static QStringList dropped;
    bool isStored = false;
    earlier->set("ended", {{"chatUID", "c99999"}});
    earlier->set("going on", {{"chatUID", still->uid()}}, [&] { isStored = true; });
    // The second record's callback is the sign that writing is done; resuming before that might
    // find nothing.
    ASSERT_TRUE(untilTrue([&] { return isStored; }));
    const auto resume = [] {
        now->resume([](const QString& name, const ChatManager::Chat&) { resumed += name; },
            [](const QString& name) { dropped += name; });
    };
    // Any other error says nothing about the chat.
    server.tell("fail chat.get busy.01 Later");
    // The failed chat.get leaves the fate of "ended" open: it is neither resumed nor dropped,
    // while "going on" is resumed. The full second of waiting shows that no drop comes late.
    resume();
    EXPECT_TRUE(untilTrue([] { return resumed == QStringList("going on"); }));
    EXPECT_FALSE(untilTrue([] { return !dropped.isEmpty(); }, 1));
    // Now the server itself says that there is no such chat, and that answer is what drops the
    // record.
    resume();
    EXPECT_TRUE(untilTrue([] { return dropped == QStringList("ended"); }));
}

TEST_F(AttachmentsTest, aChatIsAskedForUntilTheServerAnswers)
{
    const QString uid = open("u2000")->uid();
    server.tell("nonsense on");
    static QString answer;
    KnownChats::ask(uid, [](const PHPRespond& respond) { answer = respond.error ? "error" : "record"; });
    // Unusable replies must not reach the callback, not even as an error: either would fill the
    // answer within this second. Once the server speaks properly again, the same request ends with
    // the record, without a second ask.
    EXPECT_FALSE(untilTrue([] { return !answer.isEmpty(); }, 1));
    server.tell("nonsense off");
    EXPECT_TRUE(untilTrue([] { return answer == "record"; }));
}

TEST_F(AttachmentsTest, aLockedTextIsForwardedReadable)
{
    const auto locked = open();
    // The PIN is added before sending, so the text leaves locked. Whoever gets it forwarded has no
    // such PIN, which is why the forwarded copy must open with the target chat's key.
    ChatManager::addPin("abcdef");
    ChatManager::sendMessage("The door code is 12");
    ASSERT_TRUE(untilTrue([&] { return locked->messages().back()->id() > 0; }));
    const auto to = forward(locked->messages().back(), "u2003");
    // Forwarding uses the message up; left in place, it could go into the next chat too.
    EXPECT_EQ(ForwardingManager::currentForwardingMessage(), nullptr);
    const auto original = lastPayload(*to).forwardVO();
    ASSERT_NE(original, nullptr);
    original->decrypt(to->chatSecurityKey());
    EXPECT_EQ(original->text(), "The door code is 12");
}

TEST_F(AttachmentsTest, whoWroteInSecretStaysSoWhenHisTextIsForwarded)
{
    // The sender's name is empty although his UID is known here. Forwarding must not give that UID
    // away to the other chat.
    const auto received = make<ChatMessageVO>(QJsonObject {{"id", 5}, {"chat_uid", open()->uid()},
        {"user_uid", "u2000"}, {"user_name", ""}, {"usePlainText", true}, {"text", "The door code is 12"}});
    const auto original = lastPayload(*forward(received, "u2003")).forwardVO();
    ASSERT_NE(original, nullptr);
    EXPECT_EQ(original->userUID(), "");
}

TEST_F(AttachmentsTest, aForwardedInvoiceNamesWhoForwardsIt)
{
    const auto from = open();
    const auto invoice = ChatMessageInvoiceData::create({.amount = 12.5, .fromUserUID = "u2000"});
    const auto received = make<ChatMessageVO>(QJsonObject {{"id", 5}, {"chat_uid", from->uid()}, {"user_uid", "u2000"},
        {"usePlainText", true}, {"text", invoice->toJsonString()}});
    // Two people are kept apart: fromUserUID remains the one who issued the invoice, and
    // forwardedFromUserID becomes the signed-in user.
    const auto sent = lastPayload(*forward(received, "u2003")).invoiceVO();
    ASSERT_NE(sent, nullptr);
    EXPECT_EQ(sent->forwardedFromUserID, Auth::uid());
    EXPECT_EQ(sent->fromUserUID, "u2000");
}

TEST_F(AttachmentsTest, anInvoiceStaysInItsChatWhateverIsOpen)
{
    const auto chat = open();
    ChatManager::addPin("abcdef");
    const auto invoice = ChatMessageInvoiceData::create({.amount = 12.5});
    EXPECT_EQ(ChatManager::sendInvoiceByData(invoice), ChatManager::Sending::Left);
    ASSERT_TRUE(untilTrue([&] { return chat->messageID() > 0 && lastAmount(*chat) == 12.5; }));
    // Names message and chat outright, so the update does not depend on the current chat. With
    // untilItLeft it is kept when it can't be sent at once: updateInvoce returns false below, and
    // the amount still becomes 13 after reconnecting.
    const ChatManager::Change change {.messageId = chat->messageID(), .chatUID = chat->uid(), .untilItLeft = true};

    // Paid while the user looks at another chat and has no connection.
    const auto other = open("u2003");
    const auto size = messagesAtServer(other->uid()).size();
    Reachability::setNetwork(false);
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    invoice->amount = 13;
    EXPECT_FALSE(ChatManager::updateInvoce(invoice->toJsonString(), change));
    Reachability::setNetwork(true);
    ASSERT_TRUE(untilTrue([&] { return lastAmount(*chat) == 13; }, 30));
    // The invoice was sent under a PIN, and the change has to keep that protection although
    // another chat was open when it left.
    EXPECT_TRUE(chat->messageVO()->paranoic());
    EXPECT_EQ(messagesAtServer(other->uid()).size(), size);
}

TEST_F(AttachmentsTest, whatIsSentIntoAChatBegunOfflineWaitsForTheServer)
{
    leaveChatWith("u2003");
    // The start of the chat fails, so the chat exists on the phone alone. An invoice sent into it
    // is reported as Waits, not Left.
    server.tell("fail chat.start io");
    screens.show(Screens::ChatScreen);
    ChatManager::openChatByUserUIDs({"u2003"});
    ASSERT_TRUE(untilTrue([] { return ChatManager::getCurrentChat() != nullptr; }));
    const auto chat = ChatManager::getCurrentChat();
    ASSERT_TRUE(chat->isLocal());
    EXPECT_EQ(
        ChatManager::sendInvoiceByData(ChatMessageInvoiceData::create({.amount = 12.5})), ChatManager::Sending::Waits);
    // Dropping the connection makes the engine reconnect, and with that the chat gets started at
    // the server and the waiting invoice follows.
    server.tell("drop");
    EXPECT_TRUE(untilTrue([&] { return !chat->isLocal() && chat->messageID() > 0 && lastAmount(*chat) == 12.5; }, 30));
}
