/*
 * Removes the played sound from what the microphone heard, one frame at a time, with two Speex
 * states. The canceller subtracts the echo, then the preprocessor, which is linked to it, reduces
 * what remains.
 */
#include "platform/media/module/Echo.h"

namespace {
constexpr int rate = SpeechCodec::format.rate;
constexpr int frameSamples = SpeechCodec::frameSize / 2;
constexpr int longestEcho = rate * 3 / 10; // with the time that the sound spends in the devices
}

Echo::Echo()
    : m_echo(speex_echo_state_init(frameSamples, longestEcho))
    , m_rest(speex_preprocess_state_init(frameSamples, rate))
{
    int samplesPerSecond = rate;
    speex_echo_ctl(m_echo, SPEEX_ECHO_SET_SAMPLING_RATE, &samplesPerSecond);
    speex_preprocess_ctl(m_rest, SPEEX_PREPROCESS_SET_ECHO_STATE, m_echo);
}

Echo::~Echo()
{
    // The preprocessor points to the canceller's state, so it goes first.
    speex_preprocess_state_destroy(m_rest);
    speex_echo_state_destroy(m_echo);
}

QByteArray Echo::clean(const QByteArray& heard, const QByteArray& played)
{
    QByteArray frame(SpeechCodec::frameSize, Qt::Uninitialized);
    auto* const samples = reinterpret_cast<spx_int16_t*>(frame.data());
    // Speex gets no lengths here: both inputs must hold a whole frame of SpeechCodec::frameSize
    // bytes.
    speex_echo_cancellation(m_echo, reinterpret_cast<const spx_int16_t*>(heard.constData()),
        reinterpret_cast<const spx_int16_t*>(played.constData()), samples);
    speex_preprocess_run(m_rest, samples);
    return frame;
}
