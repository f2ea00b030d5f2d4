#pragma once

#include "platform/Object.h"

#include <QJsonObject>
#include <QString>

// A video in a message, and how far it is sent.
class VideoMessageVO : public Object {
public:
    VideoMessageVO() = default;
    // `isOwn`: the signed-in user sends it. Nobody else may name a file of this device, which would be shown and
    // sent from here.
    VideoMessageVO(const QString& thumbUID, const QJsonObject& data, bool isOwn);
    void dispose() { thumbUID = title = QString(); }

    QString thumbUID {}; // the file on the server, also of the video itself
    QString title {}; // the file's name
    quint32 size = 0; // bytes
    double duration = 0; // milliseconds
    qint32 percent = 0; // of the way to the server, as an angle up to 360
    quint32 encodeProgress = 0; // counts up while the video is made ready
    qint32 thumbWidth = 0;
    qint32 thumbHeight = 0;
    bool loaded = false; // all of it is on the server
    bool rejected = false; // the way to the server was given up
    bool error = false;
    QString localResource {}; // the file on this device
    bool saveAvaliable = true; // the user has not saved it yet

    QString getSize() const; // "1.50 MB"
    QString getVideo() const; // carries the session key
};
