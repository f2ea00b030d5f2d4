#include "sys/sound/SoundManager.h"

#include "platform/Files.h"
#include "sys/echo/echo.h"

#include <algorithm>

namespace {
double clampedVolume(double volume) { return std::clamp(volume, 0.0, 1.0); }

void soundNotFound(const char* method, const QString& key) { echo("SoundManager", method, key + " Sound Not Found"); }
}

void SoundManager::add_sound(const QString& path, const QString& key, double maxVolume)
{
    if (!m_sounds.contains(key))
        m_sounds.insert(key, {path, clampedVolume(maxVolume)});
}

void SoundManager::play(const QString& key, int loops)
{
    const auto sound = m_sounds.find(key);
    if (sound == m_sounds.end())
        return soundNotFound("play", key);
    const QByteArray file = Files::read(sound->path).value_or(QByteArray());
    sound->channel = make<Sound>(file, std::max(1, loops), m_volume * sound->maxVolume);
}

void SoundManager::pause(const QString& key)
{
    const auto sound = m_sounds.find(key);
    if (sound == m_sounds.end() || !sound->channel)
        return soundNotFound("pause", key);
    sound->channel.reset();
}

void SoundManager::setVolume(double volume)
{
    m_volume = clampedVolume(volume);
    for (const Entry& sound : std::as_const(m_sounds))
        if (sound.channel)
            sound.channel->setVolume(m_volume * sound.maxVolume);
}
