#include "sys/sound/soundPlayers/AacSoundPlayer.h"

#include "Config.h"
#include "platform/NativeBridge.h"
#include "sys/auth/Auth.h"
#include "sys/sound/SoundController.h"
#include "utils/Json.h"
#include "utils/Urls.h"

#include <QJsonObject>

void AacSoundPlayer::play(const Order& order)
{
    m_order = order;
    ticket().currentPlayed = secondsPlayed();
    m_address = Urls::file(Config::URL_PHP_CORE_SERVER(), Auth::key(), ticket().soundLink);
    playFile();
}

void AacSoundPlayer::stop(bool changeRoute)
{
    m_status = {};
    stopTicking();
    stopFile(changeRoute);
    m_order.onComplete = m_order.onError = nullptr;
}

void AacSoundPlayer::pause()
{
    pauseFile();
    m_status.isPlaying = false;
    m_timer.stop();
}

void AacSoundPlayer::onStatus(StatusEvent& event)
{
    constexpr std::pair<const char*, void (AacSoundPlayer::*)()> reports[] = {
        {"startLoading", &AacSoundPlayer::onStartLoading},
        {"startPlaying", &AacSoundPlayer::onStartPlaying},
        {"didFinishPlaying", &AacSoundPlayer::onFinishPlaying},
        {"errorDidOccur", &AacSoundPlayer::onFailure},
        {"loadingError", &AacSoundPlayer::onFailure},
        {"decodeErrorDidOccur", &AacSoundPlayer::onFailure},
    };
    if (event.code != QLatin1String("audioPlayer") || m_address.isEmpty())
        return;
    const QJsonObject level = Json::parse(event.level).toObject();
    for (const auto& [name, react] : reports)
        if (level[QLatin1String(name)].toString() == m_address)
            return (this->*react)();
}

void AacSoundPlayer::onStartLoading()
{
    m_status.isLoading = true;
    SoundController::S_SOUND_PLAY_LOADING.invoke(m_order.ticket);
}

void AacSoundPlayer::onStartPlaying()
{
    m_status = {.isLoading = false, .isPlaying = true};
    onStarted();
    startTicking();
    SoundController::S_SOUND_PLAY_START.invoke(m_order.ticket);
}

void AacSoundPlayer::onFinishPlaying()
{
    m_status = {};
    onFinished();
    stopTicking();
    m_order.onComplete();
}

void AacSoundPlayer::onFailure()
{
    m_status = {};
    m_order.onError();
}

// Never longer than the message says that it is.
void AacSoundPlayer::startTicking()
{
    m_timer.setCallback(bind<&AacSoundPlayer::onTick>(this));
    if (ticket().duration == 0 || m_ticks < ticket().duration)
        m_timer.start();
}

void AacSoundPlayer::stopTicking()
{
    m_timer.stop();
    m_ticks = 0;
}

void AacSoundPlayer::onTick()
{
    if (++m_ticks == ticket().duration)
        m_timer.stop();
    ticket().currentPlayed = secondsPlayed();
    tellProgress();
}

void AacSoundPlayer::tellProgress() const { SoundController::S_SOUND_PLAY_PROGRESS.invoke(m_order.ticket); }

void AacSoundPlayer::tellStop() const { SoundController::S_SOUND_PLAY_STOP.invoke(m_order.ticket); }
