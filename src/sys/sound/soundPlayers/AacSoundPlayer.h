#pragma once

#include "sys/sound/soundPlayers/TimedSoundPlayer.h"

struct StatusEvent;

// The phone's own player, which fetches the file itself: what both phones share.
class AacSoundPlayer : public TimedSoundPlayer {
public:
    void play(const Order& order) override;
    void stop(bool changeRoute = true) override;
    void pause() override;

protected:
    virtual void playFile() = 0;
    virtual void pauseFile() = 0;
    virtual void stopFile(bool changeRoute) = 0;
    virtual void onStarted() = 0;
    virtual void onFinished() {}

    // What the phone reports.
    void onStatus(StatusEvent& event);

    const QString& address() const { return m_address; }

private:
    void onStarting();
    void onFinishPlaying();
    void onFailure();

    QString m_address {};
};
