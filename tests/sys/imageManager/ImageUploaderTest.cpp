/*
 * Tests sending a picture into a chat through a test server: a small preview goes first, then the
 * picture itself, in pieces if it is large. The tests steer the server by text orders that hold,
 * fail or release replies, and so stop an upload at a chosen point to remove its message, leave
 * the chat, go offline or end the session. What happened is read from the statuses gathered by
 * note, the number of files.uploadChunk calls, the alerts, and the record of unsent pictures in
 * the store. Orders must be given before the call they are meant for.
 */
#include "sys/imageManager/ImageUploader.h"

#include "platform/Background.h"
#include "platform/Files.h"
#include "platform/Reachability.h"
#include "platform/Settings.h"
#include "support/EngineTest.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ForwardingManager.h"
#include "sys/crypter/ImageCrypterOld.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/store/Store.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"

#include <QSemaphore>

namespace {
QStringList statuses;
UploadProgress last;
int alerts;
bool goesOffline;

const char* const api = "URL_PHP_CORE_SERVER";

// Being a plain function, it keeps its findings in file-wide variables that outlive a test.
// Progress has to grow strictly and stay below the total, as the end is told by "completed"
// instead. The last progress is reset per test, not per upload.
void note(const QString& status, const std::shared_ptr<FileUploader>&, const UploadProgress& progress)
{
    statuses += status;
    if (status == ImageUploader::STATUS_PROGRESS) {
        EXPECT_GT(progress.sent, last.sent);
        EXPECT_LT(progress.sent, progress.total);
        last = progress;
        // Changing the address after the first piece leaves the following calls without a server,
        // in the middle of the picture.
        if (goesOffline)
            Settings::set(api, "http://127.0.0.1:1/");
    }
}

// Colours that no JPEG makes small.
std::shared_ptr<ImageBitmapData> confetti(int width, int height)
{
    const auto picture = make<ImageBitmapData>("confetti", width, height);
    quint32 colour = 1;
    // The product wraps at 32 bits and its upper 24 bits become the colour: the first step gives
    // 0x3C88596C, thus 0xFF3C8859. The start is fixed, so pictures of one size are alike in every
    // run.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture->setPixel(x, y, 0xFF000000 | (colour = colour * 1664525 + 1013904223) >> 8);
    // A plain red corner survives JPEG nearly unchanged and can be recognised after the whole
    // journey. A picture of 100 x 100 or less is red throughout.
    picture->fill({0, 0, 100, 100}, 0xFFFF0000);
    return picture;
}

class Shown : public Object {
public:
    void show(const QString& url) { ImageManager::loadImage(url, bind<&Shown::onPicture>(this)); }
    ImageUse picture {};
    int answers = 0;

private:
    void onPicture(const QString&, ImageUse& use)
    {
        ++answers;
        // Taking over the use keeps the picture beyond this callback, until load asks for its
        // bitmap.
        picture = std::move(use);
    }
};

class ImageUploaderTest : public EngineTest {
protected:
    ImageUploaderTest()
    {
        statuses.clear();
        last = {};
        goesOffline = false;
        ImageUploader::S_FILE_UPLOAD_STATUS.add(&note);
        DialogManager::S_SHOW.add(+[] { ++alerts; });
        server.tell("echo off");
        signIn();
        loadList();
        chat = open();
        // Reset last, so that alerts from signing in or opening the chat do not count.
        alerts = 0;
    }

    void upload(const std::shared_ptr<ImageBitmapData>& picture)
    {
        ImageUploader::uploadChatImage(picture, chat->uid(), "", chat->getImageString());
    }
    // Looks for a final status anywhere in the list, so a test that uploads again has to clear the
    // statuses first, or the wait ends at once.
    bool isOver()
    {
        return untilTrue(
            [this] {
                frames(10);
                return statuses.contains("completed") || statuses.contains("error") || statuses.contains("unwanted");
            },
            30);
    }
    // The number counts from the start of the test and must be met exactly; callers add the calls
    // made before.
    bool hasCalled(int times)
    {
        return untilTrue([&] {
            frames();
            return callsOf("files.uploadChunk") == times;
        });
    }
    // The message is there, and the reply to the first piece of the whole picture is held back.
    void uploadHalf(int width, int height)
    {
        const double before = chat->messageID();
        const int calls = callsOf("files.uploadChunk");
        server.tell("hold files.uploadChunk");
        upload(confetti(width, height));
        ASSERT_TRUE(hasCalled(calls + 1));
        // The second hold must be in place before the first reply is released, since that reply
        // sets off the next call, which would otherwise be answered straight away.
        server.tell("hold files.uploadChunk");
        server.tell("release");
        ASSERT_TRUE(hasCalled(calls + 2));
        ASSERT_TRUE(untilTrue([&] { return chat->messageID() > before; }));
    }
    bool isKept() { return hasKept("unsentPictures"); }
    std::shared_ptr<ImageBitmapData> load(const QString& url)
    {
        const auto view = make<Shown>();
        view->show(url);
        EXPECT_TRUE(untilTrue([&] {
            frames(10);
            return view->answers == 1;
        }));
        return view->picture.bitmap();
    }

    ChatManager::Chat chat {};
};
}

TEST_F(ImageUploaderTest, theOtherOneSeesThePicture)
{
    const auto picture = confetti(1100, 800);
    const double before = chat->messageID();
    const QString address = Settings::text(api);
    goesOffline = true;
    upload(picture);
    EXPECT_EQ(ImageUploader::getProcessingImages().size(), 1);
    ASSERT_TRUE(untilTrue([&] {
        frames(10);
        return statuses.contains("uploading");
    }));
    EXPECT_TRUE(picture->isDisposed());
    seconds(6);
    // While the server is out of reach the upload neither fails nor gets further; it waits and
    // goes on once the address is back.
    EXPECT_EQ(statuses, QStringList({"startCrypt", "startUploading", "uploading"}));
    goesOffline = false;
    Settings::set(api, address);
    ASSERT_TRUE(isOver());
    EXPECT_EQ(statuses.last(), "completed");
    EXPECT_TRUE(ImageUploader::getProcessingImages().empty());
    ASSERT_TRUE(untilTrue([&] { return chat->messageID() > before && WS::connected(); }));
    chat->message();
    const QString uid = chat->messageVO()->systemMessageVO()->imageUID();
    const QByteArray stored = Files::read(server.dataFolder() + "/files/" + uid).value_or(QByteArray());
    EXPECT_GT(stored.size(), 2 * 280'000);
    EXPECT_TRUE(stored.endsWith(ImageCrypterOld::getJpegXORFlag()));
    // What the server stores must not be readable as a picture, neither as it is nor without its
    // first byte.
    EXPECT_FALSE(Pixels::decode(stored) || Pixels::decode(stored.mid(1)));

    Auth::clearAuthorization("");
    // The next user may sign in only when the store has been emptied of the first one's data.
    untilTrue([] { return Auth::key() == "web" && !Store::isClearing(); });
    signIn("41790002000");
    chat = open("u1000");
    const auto message = chat->messages().back();
    message->decrypt(chat->chatSecurityKey());
    const auto seen = load(message->imageURLWithKey());
    ASSERT_TRUE(seen);
    EXPECT_EQ(seen->rect().size(), QSize(1100, 800));
    EXPECT_GT(seen->pixel(50, 50) >> 16 & 0xFF, 240);
    const auto thumb = load(message->imageThumbURLWithKey());
    ASSERT_TRUE(thumb);
    // The preview is 230 high and keeps the proportions: 1100 x 230 / 800 = 316.25, cut to 316.
    EXPECT_EQ(thumb->rect().size(), QSize(316, 230));
}

TEST_F(ImageUploaderTest, thePreviewOfAPuzzleGivesNothingAway)
{
    const auto contrast = [this](const QJsonObject& puzzle) {
        statuses.clear();
        const double before = chat->messages().back()->id();
        ImageUploader::uploadChatImage(confetti(230, 230), chat->uid(), "", chat->getImageString(), "", puzzle);
        EXPECT_TRUE(isOver());
        EXPECT_TRUE(untilTrue([&] { return chat->messages().back()->id() > before; }));
        const auto message = chat->messages().back();
        message->decrypt(chat->chatSecurityKey());
        const auto thumb = load(message->imageThumbURLWithKey());
        EXPECT_TRUE(thumb) << message->imageThumbURLWithKey().toStdString();
        int sum = 0;
        // Adds up the steps in blue between 100 neighbouring pairs in one row, right of the red
        // corner. Confetti gives a large sum, a blurred preview a small one.
        for (int x = 120; thumb && x < 220; ++x)
            sum += std::abs(int(thumb->pixel(x, 150) & 0xFF) - int(thumb->pixel(x + 1, 150) & 0xFF));
        return sum;
    };
    const int sharp = contrast({});
    // A sum of 5000 for the open picture would allow the puzzle less than 500.
    EXPECT_LT(10 * contrast({{"amount", 5}, {"currency", "EUR"}}), sharp);
}

TEST_F(ImageUploaderTest, aFailureIsToldAndLeavesNoMessage)
{
    const double before = chat->messageID();
    const auto freed = make<ImageBitmapData>("freed", 10, 10);
    freed->dispose();
    upload(freed);
    // Compared without waiting, because this failure is told within the call itself, before
    // anything is sent.
    EXPECT_EQ(statuses, QStringList({"startCrypt", "error"}));
    EXPECT_EQ(alerts, 1);
    statuses.clear();
    // Nobody closes the dialog of the failure before, so the mark is taken back by hand to let the
    // next alert show.
    DialogManager::hasOpenedDialog = false;
    ImageUploader::uploadChatImage(confetti(10, 10), chat->uid(), "", "");
    EXPECT_EQ(statuses, QStringList({"startCrypt", "error"}));
    EXPECT_EQ(callsOf("files.uploadChunk"), 0);

    // A refusal, a completion marked as an error and a completion without its data must end alike:
    // one error, one alert, no message.
    for (const auto& [order, warnings] : {std::pair {"fail files.uploadChunk file.05 Disk full", 1},
             {R"(answer files.uploadChunk {"status":"complete","err":true,"completionData":{"uid":"f1"}})", 1},
             {R"(answer files.uploadChunk {"status":"complete"})", 1}}) {
        statuses.clear();
        alerts = 0;
        DialogManager::hasOpenedDialog = false;
        server.tell(order);
        upload(confetti(230, 230));
        ASSERT_TRUE(isOver());
        EXPECT_EQ(statuses, QStringList({"startCrypt", "startUploading", "error"})) << order;
        EXPECT_EQ(alerts, warnings) << order;
        EXPECT_TRUE(ImageUploader::getProcessingImages().empty());
    }
    EXPECT_EQ(chat->messageID(), before);
}

TEST_F(ImageUploaderTest, nonsenseIsNoAnswer)
{
    const double before = chat->messageID();
    server.tell("nonsense on");
    upload(confetti(230, 230));
    ASSERT_TRUE(untilTrue([&] {
        frames();
        return callsOf("files.uploadChunk") > 0;
    }));
    // An unreadable reply counts as none: the upload stays alive without an error and completes
    // when proper replies return.
    seconds(3);
    EXPECT_FALSE(statuses.contains("error"));
    server.tell("nonsense off");
    ASSERT_TRUE(isOver());
    EXPECT_EQ(statuses.last(), "completed");
    EXPECT_TRUE(untilTrue([&] { return chat->messageID() > before; }));
}

TEST_F(ImageUploaderTest, aPuzzleWithoutItsPictureIsNotForSale)
{
    const double before = chat->messageID();
    // The preview is stored, but its answer waits until the order for the picture is given.
    const auto send = [&](const QString& orderForPicture, int calls) {
        statuses.clear();
        alerts = 0;
        server.tell("hold files.uploadChunk");
        ImageUploader::uploadChatImage(
            confetti(230, 230), chat->uid(), "", chat->getImageString(), "", {{"amount", 5}, {"currency", "EUR"}});
        EXPECT_TRUE(hasCalled(calls + 1));
        server.tell(orderForPicture);
        server.tell("release");
        EXPECT_TRUE(hasCalled(calls + 2));
    };
    send("fail files.uploadChunk file.05 Disk full", 0);
    ASSERT_TRUE(isOver());
    EXPECT_EQ(statuses.last(), "error");
    EXPECT_EQ(alerts, 1);
    send("hold files.uploadChunk", 2);
    // Unlike an ordinary picture, whose message appears after the preview, a puzzle shows none
    // until the picture itself has arrived.
    EXPECT_EQ(chat->messageID(), before);
    server.tell("release");
    ASSERT_TRUE(isOver());
    EXPECT_EQ(statuses.last(), "completed");
    EXPECT_TRUE(untilTrue([&] { return chat->messageID() > before; }));
}

TEST_F(ImageUploaderTest, whatIsOnItsWayIsForwardedWhole)
{
    uploadHalf(1100, 800);
    chat->message();
    const auto message = chat->messageVO();
    ForwardingManager::openSelectAdresseeScreenForForwardingMessage(message, nullptr);
    open("u2003");
    ForwardingManager::forwardForwardingMessageToCurrentChat();
    const auto isForwarded = [this] { return callsOf("files.forwardImage") == 1; };
    // Removing the message deletes the record, but the upload must run on, because the forwarded
    // copy still waits for the whole picture.
    ChatManager::removeMessage(message);
    EXPECT_TRUE(untilTrue([&] { return chat->messageID() != message->id(); }));
    EXPECT_FALSE(isKept());
    EXPECT_FALSE(untilTrue(isForwarded, 0.5));
    server.tell("release");
    EXPECT_TRUE(untilTrue(isForwarded));
}

TEST_F(ImageUploaderTest, aRemovedPictureStaysRemoved)
{
    uploadHalf(1100, 800);
    EXPECT_TRUE(isKept());
    ChatManager::removeMessage(chat->messageVO());
    ASSERT_TRUE(isOver());
    EXPECT_EQ(statuses.last(), "unwanted");
    EXPECT_FALSE(isKept());
    // The late reply to the first piece must not set off the next one; the count stays at the two
    // calls of uploadHalf.
    server.tell("release");
    seconds(6);
    EXPECT_FALSE(untilTrue([this] { return callsOf("files.uploadChunk") > 2; }, 0.5));
    EXPECT_EQ(alerts, 0);
}

TEST_F(ImageUploaderTest, aPictureRemovedOfflineNeverAppears)
{
    const auto before = messagesAtServer(chat->uid()).size();
    server.tell("hold files.uploadChunk");
    upload(confetti(230, 230));
    ASSERT_TRUE(hasCalled(1));
    Reachability::setNetwork(false);
    server.tell("release");
    // Offline, the message gets a negative number of its own, as the server has not given it one
    // yet. Removing it now must also keep it from being sent on reconnecting.
    ASSERT_TRUE(untilTrue([this] { return chat->messageID() < 0; }));
    ChatManager::removeMessage(chat->messageVO());
    ASSERT_TRUE(isOver());
    EXPECT_FALSE(isKept());
    Reachability::setNetwork(true);
    EXPECT_TRUE(untilTrue([] { return WS::connected(); }));
    seconds(6);
    EXPECT_EQ(messagesAtServer(chat->uid()).size(), before);
    EXPECT_EQ(alerts, 0);
}

// It may have been removed on another phone meanwhile.
TEST_F(ImageUploaderTest, theNextRunSendsThePictureWithoutItsMessage)
{
    uploadHalf(1100, 800);
    ASSERT_TRUE(untilTrue([this] { return chat->messageID() > 0; }));
    const auto load = [this](const QString& key) {
        // Shared, since the answer may come after this function has given up waiting; the optional
        // tells no answer yet from a stored null.
        const auto value = std::make_shared<std::optional<QJsonValue>>();
        Store::load(key, [value](const QJsonValue& stored) { *value = stored; });
        EXPECT_TRUE(untilTrue([&] { return value->has_value(); }));
        return value->value_or(QJsonValue());
    };
    const QJsonObject records = load("unsentPictures").toObject();
    // The record and the picture's data lie under separate keys joined by the record's name, so
    // both have to move to the new name together.
    ASSERT_EQ(records.size(), 1);
    // This run would take its own for done.
    Store::save("unsentPicture1", load("unsentPicture" + records.begin().key()));
    Store::save("unsentPictures", QJsonObject {{"1", records.begin().value()}});

    // Static because a lambda turned into a plain function pointer cannot capture; set to zero
    // apart, so that a repeated run starts afresh.
    static int copies;
    copies = 0;
    WSClient::S_CHAT_MSG.add(+[] { ++copies; });
    server.tell("release");
    startAnew();
    ASSERT_TRUE(isOver());
    EXPECT_EQ(statuses.last(), "completed");
    // The message reached the server before the restart. Only the rest of the picture may follow,
    // not the message a second time.
    EXPECT_EQ(copies, 0);
}

TEST_F(ImageUploaderTest, whoLeavesTheChatHearsNoMoreOfItsPictures)
{
    uploadHalf(1100, 800);
    upload(confetti(300, 300));
    ASSERT_TRUE(hasCalled(3));
    untilTrue([] { return false; }, 0.2); // its large picture waits for the first one's
    leaveChatWith("u2000");
    server.tell("release");
    ASSERT_TRUE(isOver());
    seconds(6);
    EXPECT_EQ(statuses.last(), "unwanted");
    // Two calls for the first picture and one for the second's preview make 3. Leaving must stop
    // both the running upload and the one in the queue.
    EXPECT_FALSE(untilTrue([this] { return callsOf("files.uploadChunk") > 3; }, 0.5));
    EXPECT_EQ(alerts, 0);
    EXPECT_FALSE(isKept());
}

TEST_F(ImageUploaderTest, largePicturesLeaveOneAfterTheOther)
{
    for (const bool isRemoved : {false, true}) {
        uploadHalf(300, 300);
        // Fetched before the next uploads, whose messages take its place as the chat's latest.
        const auto first = chat->messageVO();
        const int calls = callsOf("files.uploadChunk");
        upload(confetti(300, 300));
        upload(confetti(300, 300));
        EXPECT_TRUE(hasCalled(calls + 2)) << "the small ones";
        // Previews do not queue, but the two large pictures must stay behind the one whose reply
        // is held.
        EXPECT_FALSE(untilTrue([&] { return callsOf("files.uploadChunk") > calls + 2; }, 0.5));
        statuses.clear();
        if (isRemoved)
            ChatManager::removeMessage(first);
        server.tell("release");
        // Whether the first completes or is removed, it has to make way for the next, or the three
        // would not all reach an end.
        EXPECT_TRUE(untilTrue([&] { return statuses.count("completed") + statuses.count("unwanted") == 3; }))
            << isRemoved;
    }
}

TEST_F(ImageUploaderTest, nothingGoesOnInTheNameOfTheNextUser)
{
    upload(confetti(100, 100));
    // A full store takes its time to empty, and the managers hear of the end only then.
    const auto isEmpty = std::make_shared<QSemaphore>();
    // Occupies the background work on the store directory, so that emptying it cannot finish. The
    // time limit frees the thread even if the test stops early, and the shared semaphore lives as
    // long as the task.
    Background::run(Store::storeDirectory(), [isEmpty] { return isEmpty->tryAcquire(1, 20'000); });
    Auth::clearAuthorization("");
    seconds(2);
    EXPECT_TRUE(Store::isClearing());
    isEmpty->release();
    ASSERT_TRUE(untilTrue([] { return !Store::isClearing(); }));
    seconds(2);
    // Not even the preview may leave, neither while the store is being emptied nor afterwards.
    EXPECT_EQ(callsOf("files.uploadChunk"), 0);
}
