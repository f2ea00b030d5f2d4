#pragma once

#include <QString>

// Where the phone lets its sound out: a desktop only remembers it.
class AudioRoute {
public:
    static constexpr const char* MEDIA = "media"; // the loudspeaker
    static constexpr const char* VOICE = "voice"; // the earpiece

    static QString playbackMode() { return QLatin1String(s_playbackMode); }
    static void setPlaybackMode(const QString& mode) { s_playbackMode = mode == QLatin1String(VOICE) ? VOICE : MEDIA; }

    // Android's own switch for calls.
    static bool isSpeakerphoneOn() { return s_speakerphone; }
    static void setSpeakerphoneOn(bool on) { s_speakerphone = on; }

private:
    static inline const char* s_playbackMode = MEDIA;
    static inline bool s_speakerphone = false;
};
