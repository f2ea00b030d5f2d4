#pragma once

#include "data/SoundStatusData.h"
#include "sys/signals/Signal.h"
#include "sys/sound/PlaySoundTicket.h"

#include <memory>
#include <optional>

// All that the app lets sound outside a call's talk: rings, the short sounds of chats, voice messages.
class SoundController {
public:
    static void init();

    // Rings. One that plays is not started again.
    static void startIncommingCall();
    static void stopIncommingCall();
    static void startOutgoingCall();
    static void stopOutgoingCall();
    static void stopAllSounds(); // the rings alone

    // Heard while the user wants message sounds and has the app in front of him.
    static void playChatMessageNotification();
    static void playChatMessageReceive();
    static void playChatMessageSent();

    // Off silences the chat sounds as well.
    static bool soundOnCalls();
    static void setSoundOnCalls(bool on);
    static double volume(); // 0 to 1
    static void setVolume(double volume);

    // Voice messages, one at a time. The first ticket of a message stays the current one; later ones only say what to
    // do with it.
    using Ticket = std::shared_ptr<PlaySoundTicket>;
    static void playTicket(const Ticket& ticket);
    static Ticket getCurrentSoundTicket();
    static std::optional<SoundStatusData> getSoundStatus(const Ticket& ticket);
    static void stopAllChatSounds();
    static void stopSoundsByChat(const QString& chatUID);

    static inline constinit Signal<Ticket> S_SOUND_PLAY_LOADING {"SoundController.S_SOUND_PLAY_LOADING"};
    static inline constinit Signal<Ticket> S_SOUND_PLAY_START {"SoundController.S_SOUND_PLAY_START"};
    static inline constinit Signal<Ticket> S_SOUND_PLAY_PROGRESS {"SoundController.S_SOUND_PLAY_PROGRESS"};
    static inline constinit Signal<Ticket> S_SOUND_PLAY_STOP {"SoundController.S_SOUND_PLAY_STOP"};
    static inline constinit Signal<Ticket> S_SOUND_PLAY_COMPLETE {"SoundController.S_SOUND_PLAY_COMPLETE"};
    static inline constinit Signal<Ticket> S_SOUND_PLAY_ERROR {"SoundController.S_SOUND_PLAY_ERROR"};
};
