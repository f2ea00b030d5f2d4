/*
 * Steers a feed that works on the sound thread. Each call becomes a job with its own hold on the
 * feed, so the feed outlasts this object while a job is waiting. The feed's outcome comes back
 * through finish(), which picks the callback.
 */
#include "platform/Sound.h"

#include "platform/media/MediaThread.h"
#include "platform/media/SoundFeed.h"

Sound::Sound(const QByteArray& file, int times, double volume)
    : m_feed(MediaThread::sound().make<SoundFeed>(file, times))
    , m_volume(volume)
{
}

void Sound::construct()
{
    MediaThread::sound().run([feed = m_feed, volume = m_volume, finish = MediaThread::tell<&Sound::finish>(this)] {
        feed->start(volume, finish);
    });
}

void Sound::setVolume(double volume)
{
    m_volume = volume;
    MediaThread::sound().run([feed = m_feed, volume] { feed->setVolume(volume); });
}

void Sound::setPaused(bool paused)
{
    MediaThread::sound().run([feed = m_feed, paused] { feed->setPaused(paused); });
}

void Sound::finish(bool good) { good ? onEnd() : onError(); }
