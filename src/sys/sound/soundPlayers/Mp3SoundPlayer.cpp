#include "sys/sound/soundPlayers/Mp3SoundPlayer.h"

void Mp3SoundPlayer::play(const Order& order)
{
    if (order.file.isEmpty())
        return; // it plays on
    m_sound = make<Sound>(order.file);
    m_sound->onEnd = order.onComplete;
    m_sound->onError = order.onError;
}

void Mp3SoundPlayer::stop(bool) { m_sound.reset(); }
