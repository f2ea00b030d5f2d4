#pragma once

#include "platform/Timer.h"
#include "sys/sound/soundPlayers/ISoundPlayer.h"

struct StatusEvent;

// The phone's own player, which fetches the file itself: what both phones share.
class AacSoundPlayer : public ISoundPlayer {
public:
    void play(const Order& order) override;
    void stop(bool changeRoute = true) override;
    void pause() override;
    std::optional<SoundStatusData> getStatus() const override { return m_status; }

protected:
    virtual void playFile() = 0;
    virtual void pauseFile() = 0;
    virtual void stopFile(bool changeRoute) = 0;
    virtual int secondsPlayed() const = 0;
    virtual void onStarted() = 0;
    virtual void onFinished() {}

    // What the phone reports.
    void onStatus(StatusEvent& event);

    PlaySoundTicket& ticket() const { return *m_order.ticket; }
    const QString& address() const { return m_address; }
    int ticks() const { return m_ticks; }
    bool isPlaying() const { return m_status.isPlaying; }
    void tellProgress() const;
    void tellStop() const;

private:
    void startTicking();
    void stopTicking();
    void onTick();
    void onStartLoading();
    void onStartPlaying();
    void onFinishPlaying();
    void onFailure();

    Order m_order {};
    QString m_address {};
    SoundStatusData m_status {};
    Timer m_timer {1000, true};
    int m_ticks = 0;
};
