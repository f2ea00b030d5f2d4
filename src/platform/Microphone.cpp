/*
 * Opens its feed on the sound thread, while gain and level are read and set directly in the feed,
 * without a task for that thread.
 */
#include "platform/Microphone.h"

#include "platform/media/MediaThread.h"
#include "platform/media/MicrophoneFeed.h"

#include <algorithm>

Microphone::Microphone(Kind kind)
    : m_feed(MediaThread::sound().make<MicrophoneFeed>())
{
    MediaThread::sound().run([feed = m_feed, kind] { feed->open(kind == EchoCancelling); });
}

int Microphone::gain() const { return m_feed->gain; }

void Microphone::setGain(int gain) { m_feed->gain = std::clamp(gain, 0, 100); }

int Microphone::level() const { return m_feed->level; }
