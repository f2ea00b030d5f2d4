#pragma once

#include "data/SentVideo.h"
#include "platform/Object.h"

// A picture or video that the user picked, on its way into a chat.
class MediaFileData : public Object, public SentVideo {
public:
    static constexpr const char* MEDIA_TYPE_IMAGE = "image";
    static constexpr const char* MEDIA_TYPE_VIDEO = "video";

    QString type {};
    QString id {}; // of the picker, or the time in milliseconds
    QString path {};
    QString thumb {}; // the file of the small picture

    // Ends in ".mp4" whatever the file is called.
    QString name() const { return m_name.isEmpty() ? thumbUID + ".mp4" : m_name; }
    void setName(const QString& name);

private:
    QString m_name {};
};
