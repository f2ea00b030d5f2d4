/*
 * Pairs the sound last played with what the microphone heard, frame by frame, so that the
 * canceller can take the one out of the other. The playing side finds the newest object through a
 * static pointer.
 */
#include "platform/media/EchoPath.h"

#include <algorithm>

namespace {
constexpr int frameSize = SpeechCodec::frameSize;
constexpr int mostUnheard = 6 * frameSize; // what is older comes too late to be recognised
}

EchoPath::EchoPath()
{
    if (MediaLibrary* const library = MediaLibrary::load())
        m_canceller = library->echoCanceller();
    s_path = this;
}

EchoPath::~EchoPath()
{
    // A newer object may have taken the pointer over; it must keep it.
    if (s_path == this)
        s_path = nullptr;
}

void EchoPath::play(const char* samples, qint64 size)
{
    if (!s_path)
        return;
    QByteArray& played = s_path->m_played;
    played.append(samples, size);
    if (played.size() > mostUnheard)
        played.remove(0, played.size() - mostUnheard);
}

QByteArray EchoPath::clean(const QByteArray& heard)
{
    if (!m_canceller)
        return heard;
    QByteArray cleaned;
    m_heard += heard;
    for (; m_heard.size() >= frameSize; m_heard.remove(0, frameSize)) {
        const QByteArray played = m_played.first(std::min<qsizetype>(frameSize, m_played.size()));
        m_played.remove(0, played.size());
        // Silence fills what was not played: with 200 bytes there, 440 zeros follow.
        cleaned += m_canceller->clean(m_heard.first(frameSize), played + QByteArray(frameSize - played.size(), 0));
    }
    return cleaned;
}
