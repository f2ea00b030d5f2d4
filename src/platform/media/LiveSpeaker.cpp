/*
 * Buffers decoded speech and hands it to the output device, which pulls it through the sample
 * source. Sound starts once 80 ms lie ready, and waits for that much again whenever the buffer
 * runs dry. Sound that stays unused is cut off, so that the delay does not grow.
 */
#include "platform/media/LiveSpeaker.h"

#include "platform/media/EchoPath.h"

#include <algorithm>
#include <cstring>

namespace {
constexpr int bytesPerMillisecond = SpeechCodec::format.rate * 2 / 1000;
constexpr int reserve = 80 * bytesPerMillisecond;
constexpr int second = 1000 * bytesPerMillisecond;
constexpr int mostBehind = 10 * second; // without a loudspeaker nobody reads
}

LiveSpeaker::LiveSpeaker()
    : m_source([this](char* to, qint64 most) { return read(to, most); })
{
    if (MediaLibrary* const library = MediaLibrary::load())
        m_speech = library->speech();
}

void LiveSpeaker::hear(const QByteArray& packet)
{
    if (!m_speech)
        return;
    if (!m_output)
        m_output = MediaDevices::all().output(SpeechCodec::format, &m_source);
    m_samples += m_speech->decode(packet);
    if (m_samples.size() > mostBehind)
        m_samples.remove(0, m_samples.size() - mostBehind);
    m_waits = m_waits && m_samples.size() < reserve;
}

qint64 LiveSpeaker::read(char* to, qint64 most)
{
    const qint64 count = m_waits ? 0 : std::min<qint64>(most, m_samples.size());
    std::memcpy(to, m_samples.constData(), std::size_t(count));
    // The device always gets the full amount, with silence for what is missing; the echo path is
    // given the same bytes.
    std::memset(to + count, 0, std::size_t(most - count));
    EchoPath::play(to, most);
    m_samples.remove(0, count);
    m_waits = m_waits || m_samples.isEmpty();
    catchUp(most);
    return most;
}

// What lay here all the time has only made the sound late. What comes and goes bridges the network's pauses.
void LiveSpeaker::catchUp(qint64 played)
{
    m_least = std::min(m_least, m_samples.size());
    m_played += played;
    if (m_played < second)
        return;
    // If 4000 bytes were left over even at the lowest point of the second, 1440 go (45 ms) and the
    // reserve of 2560 stays.
    m_samples.remove(0, std::max<qsizetype>(0, m_least - reserve));
    m_least = m_samples.size();
    m_played = 0;
}
