#pragma once

#include "sys/imageManager/ImageBitmapData.h"
#include "sys/signals/Signal.h"

#include <QJsonObject>
#include <QString>

// Sends a picture into a chat.
class ImageUploader : public Object {
public:
    // Uses the picture during the call only.
    static void uploadChatImage(const std::shared_ptr<ImageBitmapData>& image, const QString& chatUID,
        const QString& title, const QString& imageKey, const QString& unicalID = {},
        const QJsonObject& puzzleData = {});

    QString chatUID {}; // "que": into a question that is being written
    QJsonObject puzzleData {}; // what the picture costs; empty = nothing

    // The small picture is on the server: {uid, name, width, height}, the size of the whole one.
    static inline constinit Signal<std::shared_ptr<ImageUploader>, QJsonObject> S_FILE_UPLOADED {
        "ImageUploader.S_FILE_UPLOADED"};
};
