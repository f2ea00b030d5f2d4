#pragma once

#include "platform/media/MediaLibrary.h"

// The way of the sound from the loudspeaker into the microphone, which takes it out again. It lives on the sound
// thread.
class EchoPath {
public:
    EchoPath();
    ~EchoPath();
    EchoPath(const EchoPath&) = delete;
    EchoPath& operator=(const EchoPath&) = delete;

    // For whoever lets the far side be heard.
    static void play(const char* samples, qint64 size);

    // What the microphone heard, without that; it comes in whole frames.
    QByteArray clean(const QByteArray& heard);

private:
    static inline EchoPath* s_path = nullptr;

    std::unique_ptr<EchoCanceller> m_canceller {};
    QByteArray m_played {};
    QByteArray m_heard {};
};
