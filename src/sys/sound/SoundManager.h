#pragma once

#include "platform/Sound.h"

#include <QHash>

// Short sounds under names. Each plays once at a time, at a share of the common volume.
class SoundManager {
public:
    // The first file under a name stays.
    void add_sound(const QString& path, const QString& key, double maxVolume = 1);
    // From the beginning, also when it plays already.
    void play(const QString& key, int loops = 0);
    void pause(const QString& key); // for good
    double volume() const { return m_volume; }
    void setVolume(double volume);

private:
    struct Entry {
        QString path {};
        double maxVolume = 1;
        std::shared_ptr<Sound> channel {};
    };

    QHash<QString, Entry> m_sounds {};
    double m_volume = 1;
};
