#pragma once

#include "platform/media/EchoPath.h"

#include <atomic>
#include <map>

// What a microphone hears, for all who want it. But for its making it lives on the sound thread; the numbers may be
// read and set anywhere.
class MicrophoneFeed {
public:
    static constexpr SoundFormat format {.rate = 16'000};

    void open(bool cancelsEcho);

    // `who` is any address; samples come until he is taken off again.
    void attach(const void* who, const MediaDevices::OnSamples& onSamples) { m_listeners[who] = onSamples; }
    void detach(const void* who) { m_listeners.erase(who); }

    std::atomic<int> gain = 50; // 0 to 100; 50 leaves the sound as it is
    std::atomic<int> level = 0; // 0 to 100

private:
    void take(QByteArray samples);

    std::map<const void*, MediaDevices::OnSamples> m_listeners {};
    std::unique_ptr<EchoPath> m_echo {};
    std::unique_ptr<MediaDevices::Input> m_input {};
};
