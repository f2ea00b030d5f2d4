#pragma once

#include "platform/Sound.h"
#include "sys/sound/soundPlayers/TimedSoundPlayer.h"

// Plays a file that the app has fetched.
class Mp3SoundPlayer : public TimedSoundPlayer {
public:
    void play(const Order& order) override;
    void stop(bool changeRoute = true) override;
    void pause() override;
    void switchSpeaker(const QString&) override {}

private:
    std::shared_ptr<Sound> m_sound {};
};
