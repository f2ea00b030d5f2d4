#pragma once

#include "platform/Sound.h"

#include <QHash>

// Short sounds under names. Each plays once at a time, at a share of the common volume.
class SoundManager : public Object {
public:
    // The first file under a name stays.
    void add_sound(const QString& path, const QString& key, double maxVolume = 1);
    // From the beginning, also when it plays already.
    void play(const QString& key, int loops = 0);
    void pause(const QString& key); // for good
    void dispose(); // forgets all sounds

    double volume() const { return m_volume; }
    void setVolume(double volume);
    // Of one sound, until the common one changes: a share of its largest. NaN for an unknown one.
    double get_volume(const QString& key) const;
    void set_volume(const QString& key, double level);

    // The sound that plays grows silent and plays on, or comes back. Without a key the common volume fades.
    void fade_out(const QString& key = {}, double seconds = 1);
    void fade_in(const QString& key = {}, double seconds = 1);

private:
    struct Entry {
        QString path {};
        double maxVolume = 1;
        double volume = 1;
        std::shared_ptr<Sound> channel {};

        void setVolume(double level);
        void fade(double to, double seconds) const;
    };
    void applyVolume(double volume);

    QHash<QString, Entry> m_sounds {};
    double m_volume = 1;
};
