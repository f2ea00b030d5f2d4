/*
 * Rings and chat sounds go through one shared SoundManager, voice messages through a SoundPlayer
 * for each ticket. playTicket() picks a handler by the ticket's action, and the handlers work on
 * the current ticket, whose player they find by pointer. Players report their end or an error
 * through signals, upon which the ticket and its player are dropped. init() has to come first,
 * since it names the sound files and connects those signals.
 */
#include "sys/sound/SoundController.h"

#include "MobileGui.h"
#include "sys/errors/tellFailure.h"
#include "sys/settings/GlobalSettings.h"
#include "sys/sound/SoundManager.h"
#include "sys/sound/SoundPlayer.h"
#include "utils/findFirst.h"

#include <algorithm>
#include <vector>

namespace {
constexpr int ringLoops = 100;
constexpr double chatVolume = 0.1;

struct BuiltInSound {
    const char* key;
    double maxVolume;
};
constexpr BuiltInSound incomingCall {"in_call", 1};
constexpr BuiltInSound outgoingCall {"out_call", 1};
constexpr BuiltInSound chatSent {"chatSent", chatVolume};
constexpr BuiltInSound chatReceived {"chatRecieve", chatVolume};

struct SoundState {
    std::shared_ptr<SoundManager> library = make<SoundManager>();
    double volume = 1;
    bool onCalls = true;
    bool incomingRings = false;
    bool outgoingRings = false;
    SoundController::Ticket current {};
    std::vector<std::shared_ptr<SoundPlayer>> players {};
};

SoundState& sounds()
{
    // Made on first use and never deleted, so no static destructor can take it away while other
    // code is still shutting down.
    static auto* one = new SoundState;
    return *one;
}

// Switching sounds off leaves the chosen volume alone: 0.5 becomes 0 in the library, and 0.5 again
// when they are switched on.
void setLibraryVolume() { sounds().library->setVolume(sounds().onCalls ? sounds().volume : 0); }

void startRing(bool& isRinging, const BuiltInSound& sound)
{
    // The flag records that a ring was asked for, not that it is heard. It stays set when the
    // loops have run out, until stopRing() clears it.
    if (!std::exchange(isRinging, true))
        sounds().library->play(QLatin1String(sound.key), ringLoops);
}

void stopRing(bool& isRinging, const BuiltInSound& sound)
{
    sounds().library->pause(QLatin1String(sound.key));
    isRinging = false;
}

void playChatSound(const BuiltInSound& sound)
{
    if (GlobalSettings::soundOnMessages() && MobileGui::isActive)
        sounds().library->play(QLatin1String(sound.key));
}

std::shared_ptr<SoundPlayer> playerOf(const SoundController::Ticket& ticket)
{
    // Compares pointers, not contents. A second ticket for the same message finds nothing here,
    // which is why the handlers look up the current ticket once isIdentical() has matched. Null
    // when there is no player.
    return findFirst(sounds().players, [&ticket](const auto& player) { return player->getTicket() == ticket; });
}

// The caller needs a shared_ptr of its own, not a reference into the list, as erasing may drop the
// last other owner. The player leaves the list before it stops, because stop() sends a signal and
// listeners should no longer find it.
void endPlayer(const std::shared_ptr<SoundPlayer>& player, bool changeRoute = true)
{
    std::erase(sounds().players, player);
    player->stop(changeRoute);
}

// Its own copy: the current one is forgotten here.
void stopTicket(SoundController::Ticket ticket, bool changeRoute = true)
{
    // Forgotten before the player stops, so that listeners to the stop signal don't see it as
    // current any more.
    if (sounds().current == ticket)
        sounds().current.reset();
    if (const auto player = playerOf(ticket))
        endPlayer(player, changeRoute);
}

void onTicketEnd(const SoundController::Ticket& ticket) { stopTicket(ticket); }

void onTicketError(const SoundController::Ticket& ticket)
{
    stopTicket(ticket);
    if (ticket->caller == QLatin1String(PlaySoundTicket::CALLER_CHAT))
        tellFailure();
}

template <class Wanted> void stopChatSounds(Wanted wanted)
{
    // A copy, because endPlayer() takes players out of the list during the loop. The current
    // ticket is kept: if the same message is played again, startTicket() makes a new player for
    // it.
    const auto players = sounds().players;
    for (const auto& player : players)
        if (player->getTicket()->caller == QLatin1String(PlaySoundTicket::CALLER_CHAT) && wanted(*player->getTicket()))
            endPlayer(player);
}

void startTicket(const SoundController::Ticket& ticket)
{
    // Held here because stopTicket() resets the current one.
    const auto before = sounds().current;
    if (before && before->isIdentical(*ticket)) {
        // Only the order and the speaker are taken over. The old ticket object has to stay, as its
        // player is found by it and it carries the seconds already played.
        before->action = ticket->action;
        before->speakerType = ticket->speakerType;
    } else {
        // If A plays and a ticket for B arrives, A is stopped with changeRoute false, since B
        // follows at once. Then B becomes current and gets a player of its own.
        if (before)
            stopTicket(before, false);
        sounds().current = ticket;
    }
    const auto current = sounds().current;
    auto player = playerOf(current);
    if (!player) {
        player = make<SoundPlayer>(current);
        // Listed before play(), which can send signals at once: a handler that ends this ticket
        // must be able to find its player.
        sounds().players.push_back(player);
    }
    player->play();
}

void pauseTicket(const SoundController::Ticket& ticket)
{
    const auto current = sounds().current;
    if (!current)
        return;
    // A pause meant for another message ends the current one altogether; only a matching ticket
    // pauses it.
    if (!current->isIdentical(*ticket))
        stopTicket(current);
    else if (const auto player = playerOf(current))
        player->pause();
}

void switchSpeaker(const SoundController::Ticket& ticket)
{
    const auto player = sounds().current ? playerOf(sounds().current) : nullptr;
    if (!player || !sounds().current->isIdentical(*ticket))
        return;
    sounds().current->speakerType = ticket->speakerType; // it may still be loading
    player->switchSpeaker(ticket->speakerType);
}

void stopIfCurrent(const SoundController::Ticket& ticket)
{
    // A stop for a message that is not the current one does nothing.
    if (sounds().current && sounds().current->isIdentical(*ticket))
        stopTicket(sounds().current);
}
}

void SoundController::init()
{
    for (const BuiltInSound& sound : {incomingCall, outgoingCall, chatSent, chatReceived}) {
        // The key is also the file's name: in_call is read from :/assets/sounds/in_call.wav.
        const QString key = QLatin1String(sound.key);
        sounds().library->add_sound(QStringLiteral(":/assets/sounds/%1.wav").arg(key), key, sound.maxVolume);
    }
    setLibraryVolume();
    S_SOUND_PLAY_COMPLETE.add(&onTicketEnd);
    S_SOUND_PLAY_ERROR.add(&onTicketError);
}

void SoundController::startIncommingCall() { startRing(sounds().incomingRings, incomingCall); }

void SoundController::stopIncommingCall() { stopRing(sounds().incomingRings, incomingCall); }

void SoundController::startOutgoingCall() { startRing(sounds().outgoingRings, outgoingCall); }

void SoundController::stopOutgoingCall() { stopRing(sounds().outgoingRings, outgoingCall); }

void SoundController::stopAllSounds()
{
    stopIncommingCall();
    stopOutgoingCall();
}

void SoundController::playChatMessageNotification() { playChatSound(chatSent); }

void SoundController::playChatMessageReceive() { playChatSound(chatReceived); }

void SoundController::playChatMessageSent() { playChatSound(chatReceived); }

bool SoundController::soundOnCalls() { return sounds().onCalls; }

void SoundController::setSoundOnCalls(bool on)
{
    sounds().onCalls = on;
    setLibraryVolume();
}

double SoundController::volume() { return sounds().volume; }

void SoundController::setVolume(double volume)
{
    sounds().volume = volume;
    setLibraryVolume();
}

void SoundController::playTicket(const Ticket& ticket)
{
    constexpr std::pair<const char*, void (*)(const Ticket&)> actions[] = {
        {PlaySoundTicket::ACTION_PLAY, &startTicket},
        {PlaySoundTicket::ACTION_PAUSE, &pauseTicket},
        {PlaySoundTicket::ACTION_STOP, &stopIfCurrent},
        {PlaySoundTicket::ACTION_SWITCH_SPEAKER, &switchSpeaker},
    };
    // An action that is not in the table is ignored.
    for (const auto& [name, act] : actions)
        if (ticket->action == QLatin1String(name))
            return act(ticket);
}

SoundController::Ticket SoundController::getCurrentSoundTicket() { return sounds().current; }

std::optional<SoundStatusData> SoundController::getSoundStatus(const Ticket& ticket)
{
    // Needs the very ticket object that the player holds, such as the one from
    // getCurrentSoundTicket(). An equal copy gives no status.
    const auto player = playerOf(ticket);
    return player ? player->getStatus() : std::nullopt;
}

void SoundController::stopAllChatSounds()
{
    stopChatSounds([](const PlaySoundTicket&) { return true; });
}

void SoundController::stopSoundsByChat(const QString& chatUID)
{
    stopChatSounds([&chatUID](const PlaySoundTicket& ticket) { return ticket.chatUID == chatUID; });
}
