/*
 * Plays AAC by address instead of from bytes. play() builds the address from the ticket, and the
 * native side answers with status events, which are matched against that address and passed to a
 * handler.
 */
#include "sys/sound/soundPlayers/AacSoundPlayer.h"

#include "Config.h"
#include "platform/NativeBridge.h"
#include "sys/auth/Auth.h"
#include "utils/Json.h"
#include "utils/Urls.h"

#include <QJsonObject>

void AacSoundPlayer::play(const Order& order)
{
    setOrder(order);
    ticket().currentPlayed = secondsPlayed();
    m_address = Urls::file(Config::URL_PHP_CORE_SERVER(), Auth::key(), ticket().soundLink);
    playFile();
}

void AacSoundPlayer::stop(bool changeRoute)
{
    forget();
    stopFile(changeRoute);
    // Keeps the ticket but drops the callbacks of the order.
    setOrder({.ticket = order().ticket});
}

void AacSoundPlayer::pause()
{
    pauseFile();
    rest();
}

void AacSoundPlayer::onStatus(StatusEvent& event)
{
    const std::pair<const char*, void (AacSoundPlayer::*)()> reports[] = {
        {"startLoading", &AacSoundPlayer::onStartLoading},
        {"startPlaying", &AacSoundPlayer::onStarting},
        {"didFinishPlaying", &AacSoundPlayer::onFinishPlaying},
        {"errorDidOccur", &AacSoundPlayer::onFailure},
        {"loadingError", &AacSoundPlayer::onFailure},
        {"decodeErrorDidOccur", &AacSoundPlayer::onFailure},
    };
    // Without an address each report has to be dropped here: a name missing from the JSON reads as
    // an empty string and would match the empty address.
    if (event.code != QLatin1String("audioPlayer") || m_address.isEmpty())
        return;
    const QJsonObject level = Json::parse(event.level).toObject();
    for (const auto& [name, react] : reports)
        if (level[QLatin1String(name)].toString() == m_address)
            return (this->*react)();
}

void AacSoundPlayer::onStarting()
{
    onStarted();
    onStartPlaying();
}

void AacSoundPlayer::onFinishPlaying()
{
    rest();
    onFinished();
    forget();
    // Comes last, because the callback can lead back to stop() on this player.
    order().onComplete();
}

void AacSoundPlayer::onFailure()
{
    forget();
    order().onError();
}
