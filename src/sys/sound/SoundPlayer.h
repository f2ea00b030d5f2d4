/*
 * Ties one ticket to the player that sounds it and to the loader that may have to fetch its file
 * first.
 */
#pragma once

#include "sys/sound/soundPlayers/ISoundPlayer.h"

class FileLoader;
struct LoadFileData;

// Plays what a ticket asks for, by whatever plays its format on this device.
class SoundPlayer : public Object {
public:
    explicit SoundPlayer(std::shared_ptr<PlaySoundTicket> ticket);
    ~SoundPlayer() override;

    void play();
    void stop(bool changeRoute = true);
    void pause();
    void switchSpeaker(const QString& speakerType);
    std::optional<SoundStatusData> getStatus() const;
    const std::shared_ptr<PlaySoundTicket>& getTicket() const { return m_ticket; }

private:
    std::shared_ptr<ISoundPlayer> makePlayer() const;
    void start(const QByteArray& file);
    void load();
    void onLoad(const LoadFileData& data);
    void onComplete();
    void onError();

    std::shared_ptr<PlaySoundTicket> m_ticket;
    // Null until start() has run; until then pause() and switchSpeaker() do nothing and
    // getStatus() has no value.
    std::shared_ptr<ISoundPlayer> m_player {};
    // Set only while the file is being fetched.
    std::shared_ptr<FileLoader> m_loader {};
};
