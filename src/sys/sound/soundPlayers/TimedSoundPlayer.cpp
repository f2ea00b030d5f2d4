#include "sys/sound/soundPlayers/TimedSoundPlayer.h"

#include "sys/sound/SoundController.h"

void TimedSoundPlayer::onStartLoading()
{
    m_status.isLoading = true;
    SoundController::S_SOUND_PLAY_LOADING.invoke(m_order.ticket);
}

// Never longer than the message says that it is.
void TimedSoundPlayer::onStartPlaying()
{
    m_status = {.isLoading = false, .isPlaying = true};
    m_timer.setCallback(bind<&TimedSoundPlayer::onTick>(this));
    if (ticket().duration == 0 || m_ticks < ticket().duration)
        m_timer.start();
    SoundController::S_SOUND_PLAY_START.invoke(m_order.ticket);
}

void TimedSoundPlayer::rest()
{
    m_status.isPlaying = false;
    m_timer.stop();
}

void TimedSoundPlayer::forget()
{
    m_status = {};
    m_timer.stop();
    m_ticks = 0;
}

void TimedSoundPlayer::onTick()
{
    if (++m_ticks == ticket().duration)
        m_timer.stop();
    ticket().currentPlayed = secondsPlayed();
    tellProgress();
}

void TimedSoundPlayer::tellProgress() const { SoundController::S_SOUND_PLAY_PROGRESS.invoke(m_order.ticket); }

void TimedSoundPlayer::tellStop() const { SoundController::S_SOUND_PLAY_STOP.invoke(m_order.ticket); }
