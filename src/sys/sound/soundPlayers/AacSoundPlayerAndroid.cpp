#include "sys/sound/soundPlayers/AacSoundPlayerAndroid.h"

#include "MobileGui.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "platform/AudioRoute.h"
#include "platform/Clock.h"
#include "platform/Device.h"

void AacSoundPlayerAndroid::construct()
{
    AacSoundPlayer::construct();
    if (MobileGui::androidExtension)
        MobileGui::androidExtension->onStatus().add(bind<&AacSoundPlayerAndroid::onStatus>(this));
}

void AacSoundPlayerAndroid::switchSpeaker(const QString& speakerType)
{
    const bool loud = speakerType == QLatin1String(AudioRoute::MEDIA);
    if (MobileGui::androidExtension && (loud || speakerType == QLatin1String(AudioRoute::VOICE)))
        MobileGui::androidExtension->switchSound(address(), loud);
}

void AacSoundPlayerAndroid::playFile()
{
    if (MobileGui::androidExtension)
        MobileGui::androidExtension->play(address(), ticket().soundLink, Device::cacheFolder(),
            ticket().speakerType == QLatin1String(AudioRoute::MEDIA));
}

void AacSoundPlayerAndroid::pauseFile()
{
    m_pausedAt = position();
    tellProgress();
    if (MobileGui::androidExtension)
        MobileGui::androidExtension->pause(address(), ticket().soundLink);
}

void AacSoundPlayerAndroid::stopFile(bool)
{
    m_pausedAt = 0;
    if (!MobileGui::androidExtension)
        return;
    MobileGui::androidExtension->stop(address(), ticket().soundLink);
    MobileGui::androidExtension->onStatus().remove(bind<&AacSoundPlayerAndroid::onStatus>(this));
}

void AacSoundPlayerAndroid::onStarted() { m_startTime = Clock::now(); }

void AacSoundPlayerAndroid::onFinished()
{
    m_pausedAt = 0;
    tellProgress();
    tellStop();
}

qint64 AacSoundPlayerAndroid::position() const { return m_pausedAt + (isPlaying() ? Clock::now() - m_startTime : 0); }

int AacSoundPlayerAndroid::secondsPlayed() const { return int(position() / 1000); }
