#pragma once

#include "sys/sound/soundPlayers/AacSoundPlayer.h"

// An Android phone's player is told with each call where the sound comes out, and does not tell where it stands.
class AacSoundPlayerAndroid : public AacSoundPlayer {
public:
    void switchSpeaker(const QString& speakerType) override;

protected:
    void construct() override;
    void playFile() override;
    void pauseFile() override;
    void stopFile(bool changeRoute) override;
    int secondsPlayed() const override;
    void onStarted() override;
    void onFinished() override;

private:
    qint64 position() const;

    qint64 m_startTime = 0;
    qint64 m_pausedAt = 0; // milliseconds into the file
};
