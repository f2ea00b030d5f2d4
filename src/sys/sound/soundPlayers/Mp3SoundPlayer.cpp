#include "sys/sound/soundPlayers/Mp3SoundPlayer.h"

void Mp3SoundPlayer::play(const Order& order)
{
    setOrder(order);
    if (!order.file.isEmpty()) {
        m_sound = make<Sound>(order.file);
        m_sound->onEnd = order.onComplete;
        m_sound->onError = order.onError;
    } else if (m_sound) {
        m_sound->setPaused(false);
    }
    onStartPlaying();
}

void Mp3SoundPlayer::stop(bool)
{
    m_sound.reset();
    forget();
}

void Mp3SoundPlayer::pause()
{
    if (m_sound)
        m_sound->setPaused(true);
    rest();
}
