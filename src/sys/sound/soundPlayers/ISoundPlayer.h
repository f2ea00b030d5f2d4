#pragma once

#include "data/SoundStatusData.h"
#include "platform/Callback.h"
#include "sys/sound/PlaySoundTicket.h"

#include <memory>
#include <optional>

// Plays one voice message. A second play() goes on where it was paused.
class ISoundPlayer : public Object {
public:
    struct Order {
        std::shared_ptr<PlaySoundTicket> ticket {};
        QByteArray file {}; // empty where the phone fetches it itself
        Callback<> onComplete {};
        Callback<> onError {};
    };
    virtual void play(const Order& order) = 0;
    virtual void stop(bool changeRoute = true) = 0; // for good
    virtual void pause() = 0;
    virtual void switchSpeaker(const QString& speakerType) = 0;
    virtual std::optional<SoundStatusData> getStatus() const = 0;
};
