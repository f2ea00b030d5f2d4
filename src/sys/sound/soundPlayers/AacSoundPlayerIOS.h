#pragma once

#include "sys/sound/soundPlayers/AacSoundPlayer.h"

// An iPhone leaves it to the app where the sound comes out.
class AacSoundPlayerIOS : public AacSoundPlayer {
public:
    void switchSpeaker(const QString& speakerType) override;

protected:
    void construct() override;
    void playFile() override;
    void pauseFile() override;
    void stopFile(bool changeRoute) override;
    void onStarted() override { switchSpeaker(ticket().speakerType); }
};
