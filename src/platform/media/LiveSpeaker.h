#pragma once

#include "platform/media/MediaLibrary.h"
#include "platform/media/SampleSource.h"

// Lets speech sound that comes over the network, now early, now late. It lives on the sound thread.
class LiveSpeaker {
public:
    LiveSpeaker();

    void hear(const QByteArray& packet);

private:
    qint64 read(char* to, qint64 most);
    void catchUp(qint64 played);

    std::unique_ptr<SpeechCodec> m_speech {};
    QByteArray m_samples {};
    bool m_waits = true; // until enough is there to bridge a late packet
    qsizetype m_least = 0; // that was there, and not needed, within the last second
    qint64 m_played = 0; // of that second
    SampleSource m_source;
    std::unique_ptr<MediaDevices::Output> m_output {};
};
