#pragma once

#include "data/MediaFileData.h"
#include "sys/imageManager/FileUploader.h"

#include <limits>

class ChatMessageVO;
class ChatVO;

// Sends a video into a chat. Once its thumbnail is on the server the chat has a message for it, which then shows
// how far the video is. Until the server has that message the next run goes on with it.
class VideoUploader : public FileUploader {
public:
    using Uploader = std::shared_ptr<VideoUploader>;
    using Media = std::shared_ptr<MediaFileData>;

    // The phone may need time to make the video ready: it comes with a second call for the same media id.
    static void uploadVideo(const Media& video, const QString& chatUID, const QString& title, const QString& imageKey,
        const QString& unicalID = {});
    // What has no message yet in the open chat.
    static std::vector<Uploader> getProcessingVideos();

    // By the message that shows the video
    static bool existUploaderWithId(double messageId);
    static Uploader getUploaderByMessageId(double messageId); // null when none is under way
    static void cancelUploadVideo(double messageId);
    // Once more, from the file on this device.
    static void resendVideo(const std::shared_ptr<ChatMessageVO>& message);

    // What an earlier run left unfinished goes on, with each connection.
    static void resume();
    static bool isKept(double messageId); // it will
    // Removes the messages of videos that nobody sends any more, once that is known.
    static void dropGivenUp(const std::shared_ptr<ChatVO>& chat);
    static void forget(qint64 mid); // nothing is left to do for this message

    // NaN until there is a message, which is made within S_FILE_UPLOADED: until it is sent the id is minus its `mid`.
    double messageID = std::numeric_limits<double>::quiet_NaN();
    qint64 messageMid() const { return m_mid; }

    static inline constinit Signal<Uploader, Media> S_FILE_UPLOADED {"VideoUploader.S_FILE_UPLOADED"}; // the thumbnail
    static inline constinit Signal<Uploader, Media> S_FILE_UPLOADED_PROGRESS {"VideoUploader.S_FILE_UPLOADED_PROGRESS"};
    static inline constinit Signal<Uploader, Media> S_FILE_UPLOADED_FINISH {"VideoUploader.S_FILE_UPLOADED_FINISH"};

private:
    void take(const MediaFileData& video);
    void keep(const Answer<>& stored = {});
    void goOn(const QJsonObject& kept);
    void showMessage();
    void finish();
    void sendPreview();
    void sendVideo();
    void countUp();
    void showState();
    void onPieceStored(qint64 sent) override;
    void onThumbStored(const QJsonObject& file) override;
    void onFileStored() override;
    void onFailed() override;
    void giveUp() override;
    void removeFiles();

    Media m_video = make<MediaFileData>();
    qint64 m_mid = 0;
};
