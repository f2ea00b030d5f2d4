#pragma once

#include "data/MediaFileData.h"
#include "sys/signals/Signal.h"

#include <limits>

// Sends a video into a chat, after a small picture of it.
class VideoUploader : public Object {
public:
    using Uploader = std::shared_ptr<VideoUploader>;
    using Media = std::shared_ptr<MediaFileData>;

    QString chatUID {};
    // Of the message that shows the way of the video. The message is made within S_FILE_UPLOADED, and
    // WSClient::S_MESSAGE_SENT_ADDITIONAL then tells its `mid`: until it is sent the id is minus that.
    double messageID = std::numeric_limits<double>::quiet_NaN();

    // Whether the app is sending the video of this message.
    static bool existUploaderWithId(double messageId);

    static inline constinit Signal<Uploader, Media> S_FILE_UPLOADED {
        "VideoUploader.S_FILE_UPLOADED"}; // the small picture
    static inline constinit Signal<Uploader, Media> S_FILE_UPLOADED_PROGRESS {"VideoUploader.S_FILE_UPLOADED_PROGRESS"};
    static inline constinit Signal<Uploader, Media> S_FILE_UPLOADED_FINISH {"VideoUploader.S_FILE_UPLOADED_FINISH"};
};
