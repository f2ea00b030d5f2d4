#pragma once

#include "platform/media/MediaLibrary.h"
#include "platform/media/SampleSource.h"

#include <optional>

// A sound file on its way to the loudspeaker. All but its making happens on the sound thread.
class SoundFeed {
public:
    SoundFeed(const QByteArray& file, int times);

    void start(double volume, const std::function<void(bool good)>& onEnd);
    void setVolume(double volume);
    void setPaused(bool paused);

private:
    std::optional<SoundFormat> open();
    qint64 read(char* to, qint64 most);
    bool refill();

    QByteArray m_bytes; // the file, then samples
    int m_times;
    std::unique_ptr<SoundFile> m_file {}; // gives more samples; null when all are there
    qint64 m_position = 0;
    bool m_ended = false;
    std::function<void(bool good)> m_onEnd {};
    std::unique_ptr<SampleSource> m_source {};
    std::unique_ptr<MediaDevices::Output> m_output {};
};
