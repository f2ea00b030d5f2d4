#pragma once

#include "platform/Object.h"

#include <QString>

// A picture or video that the user picked, on its way into a chat.
class MediaFileData : public Object {
public:
    static constexpr const char* MEDIA_TYPE_IMAGE = "image";
    static constexpr const char* MEDIA_TYPE_VIDEO = "video";

    QString type {};
    QString id {}; // of the picker, or the time in milliseconds
    QString path {};
    QString localResource {}; // the file to play, or to send once more
    QString thumb {}; // the file of the small picture
    qint32 thumbWidth = 0;
    qint32 thumbHeight = 0;
    QString thumbUID {}; // the small picture on the server
    quint32 size = 0; // bytes
    double duration = 0; // milliseconds

    bool loaded = false; // all of it is on the server
    double percent = 0; // of the way to the server, as an angle up to 360
    quint32 encodeProgress = 0; // counts up while the video is made ready
    bool rejected = false; // the way to the server was given up
    bool error = false;

    // Ends in ".mp4" whatever the file is called.
    QString name() const { return m_name.isEmpty() ? thumbUID + ".mp4" : m_name; }
    void setName(const QString& name);

private:
    QString m_name {};
};
