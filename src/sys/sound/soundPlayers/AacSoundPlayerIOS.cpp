#include "sys/sound/soundPlayers/AacSoundPlayerIOS.h"

#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "platform/AudioRoute.h"

void AacSoundPlayerIOS::construct()
{
    AacSoundPlayer::construct();
    if (MobileGui::mte)
        MobileGui::mte->onStatus().add(bind<&AacSoundPlayerIOS::onStatus>(this));
}

void AacSoundPlayerIOS::switchSpeaker(const QString& speakerType) { AudioRoute::setPlaybackMode(speakerType); }

void AacSoundPlayerIOS::playFile()
{
    if (MobileGui::mte)
        MobileGui::mte->startPlayingRecordedVoice(address());
}

void AacSoundPlayerIOS::pauseFile()
{
    AudioRoute::setPlaybackMode(AudioRoute::MEDIA);
    if (MobileGui::mte)
        MobileGui::mte->pauseRecordedVoice();
}

void AacSoundPlayerIOS::stopFile(bool changeRoute)
{
    if (changeRoute)
        AudioRoute::setPlaybackMode(AudioRoute::MEDIA);
    if (!MobileGui::mte)
        return;
    MobileGui::mte->stopRecordedVoice();
    MobileGui::mte->onStatus().remove(bind<&AacSoundPlayerIOS::onStatus>(this));
}
