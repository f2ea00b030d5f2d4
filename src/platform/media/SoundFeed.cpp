/*
 * Plays a sound file one or more times by letting the output pull samples. start() finds the
 * format and opens the output, whose reads arrive in read(). That copies from m_bytes and calls
 * refill() when the buffer is used up, so a compressed file is decoded only as fast as it is
 * heard.
 */
#include "platform/media/SoundFeed.h"

#include "platform/media/WaveFile.h"

#include <QTimer>

#include <algorithm>
#include <cstring>

SoundFeed::SoundFeed(const QByteArray& file, int times)
    : m_bytes(file)
    , m_times(times)
{
}

void SoundFeed::start(double volume, const std::function<void(bool good)>& onEnd)
{
    m_onEnd = onEnd;
    const auto format = open();
    if (!format || (m_bytes.isEmpty() && !refill()))
        return m_onEnd(false);
    // The output gets a bare pointer to the source, so the source is made first and, being
    // declared before m_output, is destroyed after it.
    m_source = std::make_unique<SampleSource>([this](char* to, qint64 most) { return read(to, most); });
    m_output = MediaDevices::all().output(*format, m_source.get());
    if (m_output)
        m_output->setVolume(volume);
    else
        m_onEnd(false);
}

void SoundFeed::setVolume(double volume)
{
    if (m_output)
        m_output->setVolume(volume);
}

void SoundFeed::setPaused(bool paused)
{
    if (m_output)
        m_output->setPaused(paused);
}

std::optional<SoundFormat> SoundFeed::open()
{
    const WaveFile wave = WaveFile::read(m_bytes);
    if (!wave.samples.isEmpty()) {
        m_bytes = wave.samples;
        return wave.format;
    }
    constexpr SoundFormat format {.rate = 44'100};
    if (MediaLibrary* const library = MediaLibrary::load())
        m_file = library->open(m_bytes, format);
    m_bytes.clear();
    return m_file ? std::optional(format) : std::nullopt;
}

// What has been heard is kept only if it will be heard again.
bool SoundFeed::refill()
{
    const QByteArray more = m_file ? m_file->next() : QByteArray();
    // With m_times at 2, the first round appends each piece and m_position runs on. The second
    // finds all samples in m_bytes and needs no decoder.
    if (m_times > 1) {
        m_bytes += more;
    } else if (!more.isEmpty()) {
        m_bytes = more;
        m_position = 0;
    }
    return !more.isEmpty();
}

qint64 SoundFeed::read(char* to, qint64 most)
{
    qint64 count = 0;
    while (count < most && !m_ended) {
        if (m_position >= m_bytes.size() && !refill()) {
            m_position = 0;
            m_ended = --m_times <= 0;
            m_file.reset();
            continue;
        }
        const qint64 part = std::min(most - count, m_bytes.size() - m_position);
        std::memcpy(to + count, m_bytes.constData() + m_position, std::size_t(part));
        m_position += part;
        count += part;
    }
    // The last samples still wait in the output's buffer, so the end is told after its delay. The
    // exchange makes this happen once, and destroying m_source cancels the timer.
    if (m_ended && m_onEnd)
        QTimer::singleShot(m_output ? m_output->delay() : 0, m_source.get(),
            [onEnd = std::exchange(m_onEnd, nullptr)] { onEnd(true); });
    return count;
}
