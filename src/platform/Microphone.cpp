#include "platform/Microphone.h"

#include "platform/media/MediaThread.h"
#include "platform/media/MicrophoneFeed.h"

#include <algorithm>

Microphone::Microphone(Kind kind)
    : m_feed(std::make_shared<MicrophoneFeed>())
{
    MediaThread::sound().run([feed = m_feed, kind] { feed->open(kind == EchoCancelling); });
}

Microphone::~Microphone() { MediaThread::sound().free(m_feed); }

int Microphone::gain() const { return m_feed->gain; }

void Microphone::setGain(int gain) { m_feed->gain = std::clamp(gain, 0, 100); }

int Microphone::level() const { return m_feed->level; }
