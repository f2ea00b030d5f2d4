/*
 * Brings the voice message of one ticket to sound and turns the outcome into SoundController
 * signals that carry the ticket. AAC on a phone goes directly to a native player; anything else is
 * loaded first, and onLoad() passes the bytes to start(). The player is made at the first start
 * and kept until stop(), so that a later play() reaches the same one.
 */
#include "sys/sound/SoundPlayer.h"

#include "Config.h"
#include "sys/localFiles/FileLoader.h"
#include "sys/sound/SoundController.h"
#include "sys/sound/soundPlayers/AacSoundPlayerAndroid.h"
#include "sys/sound/soundPlayers/AacSoundPlayerIOS.h"
#include "sys/sound/soundPlayers/Mp3SoundPlayer.h"

namespace {
constexpr qint64 largestRecording = 32 * 1024 * 1024; // bytes, more than an hour of speech

bool isPhone() { return Config::PLATFORM_APPLE() || Config::PLATFORM_ANDROID(); }
}

SoundPlayer::SoundPlayer(std::shared_ptr<PlaySoundTicket> ticket)
    : m_ticket(std::move(ticket))
{
}

SoundPlayer::~SoundPlayer() = default;

void SoundPlayer::play()
{
    // A player that exists is called again without bytes, as they are handed over once, after
    // loading. While a loader is at work, a further play() does nothing, so the file isn't fetched
    // twice.
    if (m_player)
        start({});
    else if (isPhone() && m_ticket->format == QLatin1String(PlaySoundTicket::AUDIO_FORMAT_AAC))
        start({});
    else if (!m_loader)
        load();
}

// Phones play AAC by themselves; whatever else the app can play, it plays like MP3.
std::shared_ptr<ISoundPlayer> SoundPlayer::makePlayer() const
{
    if (m_ticket->format == QLatin1String(PlaySoundTicket::AUDIO_FORMAT_AAC)) {
        if (Config::PLATFORM_APPLE())
            return make<AacSoundPlayerIOS>();
        if (Config::PLATFORM_ANDROID())
            return make<AacSoundPlayerAndroid>();
    }
    return make<Mp3SoundPlayer>();
}

void SoundPlayer::start(const QByteArray& file)
{
    if (!m_player)
        m_player = makePlayer();
    // Keeps the player alive during the call: an error reported from inside play() can lead to
    // stop(), which empties m_player.
    const auto player = m_player;
    player->play({.ticket = m_ticket,
        .file = file,
        .onComplete = bind<&SoundPlayer::onComplete>(this),
        .onError = bind<&SoundPlayer::onError>(this)});
}

void SoundPlayer::load()
{
    m_loader = make<FileLoader>(bind<&SoundPlayer::onLoad>(this));
    SoundController::S_SOUND_PLAY_LOADING.invoke(m_ticket);
    // A listener to the loading signal may have called stop(), which takes the loader away.
    if (m_loader)
        m_loader->loadRemoteFile(m_ticket->soundLink, QStringLiteral("voice"), largestRecording);
}

void SoundPlayer::onLoad(const LoadFileData& data)
{
    const bool complete = data.status == QLatin1String(FileLoader::COMPLETE);
    // Any other status is not final, and the loader goes on.
    if (!complete && data.status != QLatin1String(LocalFileStatus::LOAD_ERROR)
        && data.status != QLatin1String(FileLoader::LOAD_IO_ERROR))
        return;
    m_loader.reset();
    // A file that arrives complete but empty counts as an error.
    if (complete && !data.data.isEmpty())
        start(data.data);
    else
        onError();
}

void SoundPlayer::stop(bool changeRoute)
{
    // The members are emptied before the calls, so a stop() that comes back in here finds nothing
    // to stop a second time.
    if (const auto player = std::exchange(m_player, nullptr))
        player->stop(changeRoute);
    if (const auto loader = std::exchange(m_loader, nullptr))
        loader->dispose();
    // Sent on each stop(), also when the file was still loading.
    SoundController::S_SOUND_PLAY_STOP.invoke(m_ticket);
}

void SoundPlayer::pause()
{
    if (m_player)
        m_player->pause();
}

void SoundPlayer::switchSpeaker(const QString& speakerType)
{
    if (m_player)
        m_player->switchSpeaker(speakerType);
}

std::optional<SoundStatusData> SoundPlayer::getStatus() const
{
    return m_player ? m_player->getStatus() : std::nullopt;
}

void SoundPlayer::onComplete() { SoundController::S_SOUND_PLAY_COMPLETE.invoke(m_ticket); }

void SoundPlayer::onError() { SoundController::S_SOUND_PLAY_ERROR.invoke(m_ticket); }
