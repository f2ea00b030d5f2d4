#pragma once

#include "vo/chat/VoiceMessageVO.h"

#include <QString>

// Asks for something to happen to one voice message of a chat.
struct PlaySoundTicket {
    static constexpr const char* TYPE_REMOTE_UID = "remoteUid";
    static constexpr const char* ACTION_PLAY = "play";
    static constexpr const char* ACTION_STOP = "stop";
    static constexpr const char* ACTION_PAUSE = "actionPause";
    static constexpr const char* ACTION_SWITCH_SPEAKER = "actionSwitchSpeaker";
    static constexpr const char* CALLER_CHAT = "callerChat";
    static constexpr const char* AUDIO_FORMAT_AAC = "audioFormatAac";
    static constexpr const char* AUDIO_FORMAT_MP3 = "audioFormatMp3";

    QString type = TYPE_REMOTE_UID;
    QString soundLink {}; // uid of the voice file
    QString chatUID {};
    qint64 messageUID = 0;
    QString action {};
    QString caller = CALLER_CHAT;
    QString format = AUDIO_FORMAT_AAC;
    int duration = 0; // seconds
    int currentPlayed = 0; // seconds; the player counts here
    QString speakerType = VoiceMessageVO::SPEAKER_VOICE;

    // The same message of the same chat.
    bool isIdentical(const PlaySoundTicket& other) const
    {
        return caller == QLatin1String(CALLER_CHAT) && other.caller == caller && other.chatUID == chatUID
            && other.messageUID == messageUID;
    }
};
