#pragma once

#include "platform/Timer.h"
#include "sys/sound/soundPlayers/ISoundPlayer.h"

// Tells where the voice message stands, each second while it is heard.
class TimedSoundPlayer : public ISoundPlayer {
public:
    std::optional<SoundStatusData> getStatus() const override { return m_status; }

protected:
    void setOrder(const Order& order) { m_order = order; }
    const Order& order() const { return m_order; }
    PlaySoundTicket& ticket() const { return *m_order.ticket; }
    bool isPlaying() const { return m_status.isPlaying; }

    void onStartLoading();
    void onStartPlaying();
    void rest(); // until it plays again
    void forget();

    virtual int secondsPlayed() const { return m_ticks; } // some players know it better
    void tellProgress() const;
    void tellStop() const;

private:
    void onTick();

    Order m_order {};
    SoundStatusData m_status {};
    Timer m_timer {1000, true};
    int m_ticks = 0;
};
