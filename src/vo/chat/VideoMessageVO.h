#pragma once

#include "data/SentVideo.h"
#include "platform/Object.h"

// A video in a message, and how far it is sent.
class VideoMessageVO : public Object, public SentVideo {
public:
    VideoMessageVO() = default;
    // `isOwn`: the signed-in user sends it. Nobody else may name a file of this device, which would be shown and
    // sent from here.
    VideoMessageVO(const QString& thumbUID, const QJsonObject& data, bool isOwn);
    void dispose() { thumbUID = title = QString(); }

    QString title {}; // the file's name
    bool saveAvaliable = true; // the user has not saved it yet

    QString getSize() const; // "1.50 MB"
    QString getVideo() const; // carries the session key
};
