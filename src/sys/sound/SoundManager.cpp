/*
 * Keeps sounds by name and builds a new Sound from the file at each play(). An entry's volume is
 * remembered without a channel too, so the next play() starts with it. Fades are tweens: those of
 * a single sound belong to its channel, the one of the common volume belongs to the manager. A key
 * that is not known is reported and otherwise ignored.
 */
#include "sys/sound/SoundManager.h"

#include "platform/Files.h"
#include "platform/Tween.h"
#include "sys/echo/echo.h"

#include <algorithm>
#include <limits>

namespace {
double clampedVolume(double volume) { return std::clamp(volume, 0.0, 1.0); }

void soundNotFound(const char* method, const QString& key) { echo("SoundManager", method, key + " Sound Not Found"); }
}

void SoundManager::Entry::setVolume(double level)
{
    // A level of 0.5 with a maxVolume of 0.1 gives 0.05.
    volume = level * maxVolume;
    if (!channel)
        return;
    // A fade still running would overwrite the new volume at its next step.
    Tween::stop(channel.get());
    channel->setVolume(volume);
}

// Needs a channel, which the callers check. Only the channel's loudness moves; the entry's volume
// stays, and that is the level fade_in() returns to.
void SoundManager::Entry::fade(double to, double seconds) const
{
    Tween::stop(channel.get());
    Tween::number(channel.get(), channel->volume(), to, {.time = seconds}, bind<&Sound::setVolume>(channel.get()));
}

void SoundManager::add_sound(const QString& path, const QString& key, double maxVolume)
{
    const double largest = clampedVolume(maxVolume);
    if (!m_sounds.contains(key))
        m_sounds.insert(key, {path, largest, m_volume * largest});
}

void SoundManager::play(const QString& key, int loops)
{
    const auto sound = m_sounds.find(key);
    if (sound == m_sounds.end())
        return soundNotFound("play", key);
    const QByteArray file = Files::read(sound->path).value_or(QByteArray());
    // Replaces the channel of a sound that still plays. The default of 0 loops becomes 1, and a
    // file that could not be read arrives as empty bytes.
    sound->channel = make<Sound>(file, std::max(1, loops), sound->volume);
}

void SoundManager::pause(const QString& key)
{
    const auto sound = m_sounds.find(key);
    if (sound == m_sounds.end() || !sound->channel)
        return soundNotFound("pause", key);
    // No position is kept, so a second pause() finds no channel and is reported like an unknown
    // key.
    sound->channel.reset();
}

void SoundManager::dispose()
{
    Tween::stop(this);
    m_sounds.clear();
}

void SoundManager::setVolume(double volume)
{
    Tween::stop(this);
    applyVolume(volume);
}

// Apart from setVolume() because the common fade calls this at each step: stopping the manager's
// tween here would end the fade at its first one.
void SoundManager::applyVolume(double volume)
{
    m_volume = clampedVolume(volume);
    for (Entry& sound : m_sounds)
        sound.setVolume(m_volume);
}

double SoundManager::get_volume(const QString& key) const
{
    const auto sound = m_sounds.find(key);
    if (sound != m_sounds.end())
        return sound->volume;
    soundNotFound("get_volume", key);
    return std::numeric_limits<double>::quiet_NaN();
}

void SoundManager::set_volume(const QString& key, double level)
{
    const auto sound = m_sounds.find(key);
    if (sound == m_sounds.end())
        return soundNotFound("set_volume", key);
    sound->setVolume(clampedVolume(level));
}

void SoundManager::fade_out(const QString& key, double seconds)
{
    if (key.isEmpty()) {
        Tween::stop(this);
        Tween::number(this, m_volume, 0, {.time = seconds}, bind<&SoundManager::applyVolume>(this));
        return;
    }
    const auto sound = m_sounds.find(key);
    if (sound == m_sounds.end() || !sound->channel)
        return soundNotFound("fade_out", key);
    sound->fade(0, seconds);
}

void SoundManager::fade_in(const QString& key, double seconds)
{
    if (key.isEmpty())
        return;
    const auto sound = m_sounds.find(key);
    if (sound == m_sounds.end() || !sound->channel)
        return soundNotFound("fade_in", key);
    sound->fade(sound->volume, seconds);
}
