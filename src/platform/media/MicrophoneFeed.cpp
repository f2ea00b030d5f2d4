/*
 * Takes samples from the microphone, removes the echo if wanted, applies the gain, measures the
 * peak and hands the result to the listeners.
 */
#include "platform/media/MicrophoneFeed.h"

#include <algorithm>
#include <limits>

namespace {
constexpr int loudest = std::numeric_limits<qint16>::max();
constexpr int neutralGain = 50;
}

void MicrophoneFeed::open(bool cancelsEcho)
{
    if (cancelsEcho)
        m_echo = std::make_unique<EchoPath>();
    m_input = MediaDevices::all().microphone(format, [this](const QByteArray& samples) { take(samples); });
}

void MicrophoneFeed::take(QByteArray samples)
{
    if (m_echo)
        samples = m_echo->clean(samples);
    if (samples.isEmpty())
        return;
    auto* const first = reinterpret_cast<qint16*>(samples.data());
    int peak = 0;
    const int factor = gain;
    std::for_each(first, first + samples.size() / 2, [&peak, factor](qint16& sample) {
        // At gain 100 a sample of 20000 would be 40000 and is held at 32767. The lower limit is
        // -32767, so the level cannot pass 100.
        sample = qint16(std::clamp(sample * factor / neutralGain, -loudest, loudest));
        peak = std::max(peak, std::abs(int(sample)));
    });
    level = peak * 100 / loudest;
    // A copy, so that a listener may detach himself while he is called.
    const auto listeners = m_listeners;
    for (const auto& [who, onSamples] : listeners)
        onSamples(samples);
}
