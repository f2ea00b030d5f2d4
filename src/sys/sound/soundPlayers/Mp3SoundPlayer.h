#pragma once

#include "platform/Sound.h"
#include "sys/sound/soundPlayers/ISoundPlayer.h"

// Plays a file that the app has fetched. Nobody hears of its progress, only of its end.
class Mp3SoundPlayer : public ISoundPlayer {
public:
    void play(const Order& order) override;
    void stop(bool changeRoute = true) override;
    void pause() override {}
    void switchSpeaker(const QString&) override {}
    std::optional<SoundStatusData> getStatus() const override { return std::nullopt; }

private:
    std::shared_ptr<Sound> m_sound {};
};
