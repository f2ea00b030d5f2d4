#pragma once

#include "platform/Object.h"

#include <QJsonObject>
#include <QString>

// A voice record in a message, and how far it is played.
class VoiceMessageVO : public Object {
public:
    static constexpr const char* SPEAKER_VOICE = "voice"; // the earpiece
    static constexpr const char* SPEAKER_MEDIA = "media";

    explicit VoiceMessageVO(const QJsonObject& data = {});
    void dispose(); // leaves nothing to play

    QString uid {}; // of the file
    int duration = 0; // seconds
    QString codec = "audioFormatAac";
    bool isPlaying = false;
    bool isLoading = false;
    int currentTime = 0; // seconds
    QString speakerMode = SPEAKER_VOICE;
};
