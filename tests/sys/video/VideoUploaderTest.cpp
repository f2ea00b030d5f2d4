/*
 * Sends videos through the uploader and follows them at three places: the last message of the
 * chat, the calls that reach the server and the file stored there. A video can be handed over
 * before its file is ready; its message then shows the encoding, and a second call with the path
 * starts the transfer. Until the server knows the message it has a negative local id, by which it
 * can be cancelled. The tests interrupt this path at different points and check what is kept,
 * repeated or dropped.
 */
#include "sys/video/VideoUploader.h"

#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/Pixels.h"
#include "support/EngineTest.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/chat/VideoMessageVO.h"

#include <QFile>

namespace {
std::vector<double> percents;
void notePercent(const VideoUploader::Uploader&, const VideoUploader::Media& video)
{
    // The same percent may be told several times, so just the changes are noted and their number
    // can be compared.
    if (percents.empty() || percents.back() != video->percent)
        percents.push_back(video->percent);
}

class VideoUploaderTest : public EngineTest {
protected:
    VideoUploaderTest()
    {
        percents.clear();
        VideoUploader::S_FILE_UPLOADED_PROGRESS.add(&notePercent);
        Files::write(video->thumb, Pixels(640, 480, false, 0xFF336699).toJpeg(80));
        Files::write(path, bytes);
        server.tell("echo off");
        signIn();
        loadList();
        chat = open();
    }

    std::shared_ptr<VideoMessageVO> shown()
    {
        const auto message = chat->messages().back();
        // The content of a message can be read after it is decrypted with the key of the chat.
        message->decrypt(chat->chatSecurityKey());
        return message->systemMessageVO() ? message->systemMessageVO()->videoVO() : nullptr;
    }
    bool untilShown(const std::function<bool(const VideoMessageVO&)>& condition)
    {
        return untilTrue([&] {
            frames();
            // Fetched anew on each try, because the last message of the chat may have been
            // replaced in the meantime.
            const auto video = shown();
            return video && condition(*video);
        });
    }
    void upload() { VideoUploader::uploadVideo(video, chat->uid(), "", chat->getImageString()); }
    QByteArray stored(const QString& uid)
    {
        // A file the server does not have reads as empty, which fails the comparison with the real
        // bytes.
        return Files::read(server.dataFolder() + "/files/" + uid).value_or(QByteArray());
    }

    QString path = Device::facts().storageFolder + "/film.mp4";
    // Long enough for three chunks, and the different ending shows whether the last one arrived in
    // its place.
    QByteArray bytes = QByteArray(700'000, 'v') + "end";
    std::shared_ptr<MediaFileData> video = [this] {
        const auto media = make<MediaFileData>();
        media->id = "media 7";
        media->thumb = Device::facts().storageFolder + "/film.jpg";
        return media;
    }();
    ChatManager::Chat chat {};
};
}

TEST_F(VideoUploaderTest, theMessageFollowsTheVideo)
{
    // No path is set yet, so this begins the message but not the transfer.
    upload();
    EXPECT_EQ(VideoUploader::getProcessingVideos().size(), 1);
    ASSERT_TRUE(untilShown([](const VideoMessageVO& video) { return video.encodeProgress > 1; }));
    EXPECT_TRUE(VideoUploader::getProcessingVideos().empty());
    const double localId = chat->messages().back()->id();
    // The video is no longer listed as processing, yet its uploader is still found by the local
    // id.
    EXPECT_TRUE(VideoUploader::existUploaderWithId(localId));
    EXPECT_FALSE(shown()->rejected);
    const auto messages = messagesAtServer(chat->uid()).size();

    // Now the phone has it ready; told twice, it still goes once.
    video->path = path;
    upload();
    upload();
    ASSERT_TRUE(untilShown([](const VideoMessageVO& video) { return video.loaded; }));
    // Three values for three chunks; the second and third are about 143 apart.
    ASSERT_EQ(percents.size(), 3);
    EXPECT_NEAR(percents[1], 143, 2);
    EXPECT_NEAR(percents[2], 287, 2);
    EXPECT_EQ(callsOf("files.uploadVideoChunk"), 3);
    EXPECT_FALSE(VideoUploader::existUploaderWithId(localId));
    ASSERT_TRUE(untilShown([&](const VideoMessageVO& video) {
        // A positive id means that the server has taken the message.
        return chat->messages().back()->id() > 0 && video.size == quint32(bytes.size());
    }));
    // The message begun during the encoding is the one that is sent, so the chat gains one and not
    // two.
    EXPECT_EQ(messagesAtServer(chat->uid()).size(), messages + 1);
    // The page of the chat that was asked for at its opening may come only now.
    ASSERT_TRUE(untilShown([](const VideoMessageVO& video) { return video.loaded; }));
    EXPECT_EQ(stored(shown()->thumbUID), bytes);
}

TEST_F(VideoUploaderTest, whatWasCancelledCanBeSentAgain)
{
    video->path = video->localResource = path;
    upload();
    // Two percents mean that the transfer is under way but not complete.
    ASSERT_TRUE(untilTrue([] { return percents.size() == 2; }));
    const auto message = chat->messages().back();
    VideoUploader::cancelUploadVideo(message->id());
    EXPECT_TRUE(shown()->rejected);
    const int thumbs = callsOf("files.uploadChunk");
    // A chunk that was on its way may still be answered now, and that must not bring the message
    // back to life.
    seconds(1);
    EXPECT_TRUE(shown()->rejected);
    EXPECT_FALSE(VideoUploader::existUploaderWithId(message->id()));

    VideoUploader::resendVideo(message);
    EXPECT_FALSE(shown()->rejected);
    ASSERT_TRUE(untilShown([](const VideoMessageVO& video) { return video.loaded; }));
    // The preview picture reached the server before the cancelling, so sending again needs the
    // video alone.
    EXPECT_EQ(callsOf("files.uploadChunk"), thumbs);
    EXPECT_EQ(stored(shown()->thumbUID), bytes);
}

TEST_F(VideoUploaderTest, whatWasGivenUpIsGoneInTheNextRun)
{
    const QString uid = chat->uid();
    const double last = chat->messageID();
    upload();
    // The chat now ends with the local message, whose id is below zero.
    ASSERT_TRUE(untilTrue([&] { return chat->messageID() < 0; }));
    VideoUploader::cancelUploadVideo(chat->messageID());
    seconds(2);
    untilTrue([] { return false; }, 0.5); // until the list is stored
    startAnew();
    // After the restart the chat must end with the message it had before the upload.
    EXPECT_TRUE(untilTrue([&] { return ChatManager::getChatByUID(uid)->messageID() == last; }));
}

TEST_F(VideoUploaderTest, whatWasCancelledBeforeItWasReadyStaysHere)
{
    upload();
    ASSERT_TRUE(untilShown([](const VideoMessageVO& video) { return video.encodeProgress > 0; }));
    VideoUploader::cancelUploadVideo(chat->messages().back()->id());
    const int thumbs = callsOf("files.uploadChunk");
    video->path = path;
    // The file becomes ready after the cancelling; neither a picture nor a chunk may go out for
    // it.
    upload();
    seconds(1);
    EXPECT_TRUE(shown()->rejected);
    EXPECT_EQ(callsOf("files.uploadChunk"), thumbs);
    EXPECT_EQ(callsOf("files.uploadVideoChunk"), 0);
}

TEST_F(VideoUploaderTest, aVideoEndsWithItsChat)
{
    video->path = video->localResource = path;
    server.tell("hold files.uploadVideoChunk");
    upload();
    // With the first chunk held, the chat is left in the middle of the transfer.
    ASSERT_TRUE(untilTrue([this] { return callsOf("files.uploadVideoChunk") == 1; }));
    EXPECT_TRUE(hasKept("unsentVideos"));
    const QString uid = leaveChatWith("u2000");
    server.tell("release");
    // Long enough for a next chunk or a repeat to show, if the uploader had gone on.
    seconds(6);
    EXPECT_FALSE(hasKept("unsentVideos"));
    // This wait is meant to fail: an upload that ends late must not bring the chat back.
    EXPECT_FALSE(untilTrue([&] { return ChatManager::getChatByUID(uid) != nullptr; }, 0.5));
    EXPECT_EQ(callsOf("files.uploadVideoChunk"), 1);
}

TEST_F(VideoUploaderTest, anIPhoneKeepsTheVideoThatTheChatPlays)
{
    pose("ios");
    MobileGui::mte = make<MorvaneExtension>();
    const QString copy = Device::facts().storageFolder + "/copy.mp4";
    Files::write(copy, bytes);
    // The copy is what is sent, while the chat plays the file in localResource.
    video->path = copy;
    video->localResource = path;
    server.tell("fail files.uploadVideoChunk file.05 Disk full");
    upload();
    ASSERT_TRUE(untilShown([](const VideoMessageVO& video) { return video.error; }));
    // After a failure the copy has to stay, because sending again reads it.
    EXPECT_TRUE(QFile::exists(copy));

    VideoUploader::resendVideo(chat->messages().back());
    ASSERT_TRUE(untilShown([](const VideoMessageVO& video) { return video.loaded; }));
    // Once the video has arrived, the file that the chat plays must still be there.
    EXPECT_TRUE(QFile::exists(path));
    MobileGui::mte = nullptr;
}

TEST_F(VideoUploaderTest, aMissingFileShowsInTheMessage)
{
    video->path = path + "x";
    upload();
    ASSERT_TRUE(untilShown([](const VideoMessageVO& video) { return video.error; }));
    video->path = path;
    upload();
    // The second call clears the error at once, before the transfer has run.
    EXPECT_FALSE(shown()->error);
    EXPECT_TRUE(untilShown([](const VideoMessageVO& video) { return video.loaded; }));
}
