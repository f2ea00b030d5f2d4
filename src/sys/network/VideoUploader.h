#pragma once

// Sends videos into chats.
class VideoUploader {
public:
    // Whether the app is sending the video of this message.
    static bool existUploaderWithId(double messageId);
};
