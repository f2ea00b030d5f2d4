#pragma once

#include "platform/Callback.h"

#include <QByteArray>

class SoundFeed;

// A sound that plays, beside any others. Freed, it stops.
class Sound : public Object {
public:
    // The file's content: WAV, MP3 or AAC.
    explicit Sound(const QByteArray& file, int times = 1, double volume = 1);

    double volume() const { return m_volume; }
    void setVolume(double volume); // 0 to 1, at once
    void setPaused(bool paused);

    // One of them comes in the end, but for a sound that is freed before.
    Callback<> onEnd {};
    Callback<> onError {}; // nothing in the file can be played

protected:
    void construct() override;

private:
    void finish(bool good);

    std::shared_ptr<SoundFeed> m_feed;
    double m_volume;
};
