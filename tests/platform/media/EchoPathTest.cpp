/*
 * Checks that EchoPath takes the device's own sound out of what the microphone hears. Made-up
 * speech is played frame by frame, and the microphone gets the same samples 1600 later at half
 * strength and nothing else, so whatever cleaning leaves is echo. Energy is summed over the second
 * half, which gives the path the first half to settle.
 */
#include "platform/media/EchoPath.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numeric>
#include <random>

namespace {
constexpr int frames = 250; // 5 seconds
constexpr int frameSamples = SpeechCodec::frameSize / 2;
constexpr int delay = 1600; // samples

double energy(const QByteArray& samples)
{
    const auto* const first = reinterpret_cast<const qint16*>(samples.constData());
    return std::accumulate(
        first, first + samples.size() / 2, 0.0, [](double sum, qint16 s) { return sum + double(s) * s; });
}

// Something like speech: noise that comes and goes.
std::vector<qint16> speech(unsigned seed)
{
    // The standard fixes what this generator yields for a seed, so runs can be compared.
    std::minstd_rand random(seed);
    std::vector<qint16> samples(std::size_t(frames) * frameSamples + delay);
    double last = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        // A weighted mean of values within 10'000 stays within 10'000, so the cast below can't
        // overflow.
        last = 0.7 * last + 0.3 * (double(random() % 20'000) - 10'000);
        samples[i] = qint16(last * std::pow(std::sin(double(i) / 3000), 2));
    }
    return samples;
}
}

TEST(EchoPathTest, theFarSideDoesNotHearItself)
{
    const std::vector<qint16> far = speech(1);
    EchoPath path;
    double before = 0;
    double after = 0;
    for (int frame = 0; frame < frames; ++frame) {
        const qint16* const played = far.data() + std::ptrdiff_t(frame) * frameSamples;
        QByteArray heard(SpeechCodec::frameSize, 0);
        for (int i = 0; i < frameSamples; ++i) {
            const std::ptrdiff_t source = std::ptrdiff_t(frame) * frameSamples + i - delay;
            reinterpret_cast<qint16*>(heard.data())[i] = source < 0 ? 0 : qint16(far[std::size_t(source)] / 2);
        }
        EchoPath::play(reinterpret_cast<const char*>(played), SpeechCodec::frameSize);
        const QByteArray cleaned = path.clean(heard);
        if (frame > frames / 2) {
            before += energy(heard);
            after += energy(cleaned);
        }
    }
    // A hundredth of the energy is 20 dB less.
    EXPECT_LT(after, before / 100) << 10 * std::log10(before / after) << " dB";
}
