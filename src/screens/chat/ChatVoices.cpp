/*
 * Turns taps on voice messages into tickets for the sound player, and the player's signals back
 * into what the message rows show. Both directions share the loading, playing and time fields of
 * the voice object inside the message. The signal handlers go through change, which finds the
 * message in the open chat and redraws its row; update does the same on demand from the player's
 * present state.
 */
#include "screens/chat/ChatVoices.h"

#include "gui/list/List.h"
#include "sys/chatManager/ChatManager.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"

namespace {
using Message = std::shared_ptr<ChatMessageVO>;

std::shared_ptr<VoiceMessageVO> voiceOf(const Message& message)
{
    const auto payload = message ? message->systemMessageVO() : nullptr;
    return payload ? payload->voiceVO() : nullptr;
}

// Copies the voice's fields as they are now, so they must be changed before this call. The message
// id becomes a 64-bit integer here and is turned back into a double when change looks the message
// up.
SoundController::Ticket ticketFor(const ChatMessageVO& message, const VoiceMessageVO& voice, const char* action)
{
    const auto ticket = std::make_shared<PlaySoundTicket>();
    ticket->soundLink = voice.uid;
    ticket->chatUID = message.chatUID();
    ticket->messageUID = Convert::toInt64(message.id());
    ticket->action = action;
    ticket->format = voice.codec;
    ticket->duration = voice.duration;
    ticket->speakerType = voice.speakerMode;
    return ticket;
}
}

void ChatVoices::construct()
{
    SoundController::S_SOUND_PLAY_LOADING.add(bind<&ChatVoices::onLoading>(this));
    SoundController::S_SOUND_PLAY_START.add(bind<&ChatVoices::onStart>(this));
    SoundController::S_SOUND_PLAY_PROGRESS.add(bind<&ChatVoices::onProgress>(this));
    SoundController::S_SOUND_PLAY_STOP.add(bind<&ChatVoices::onStop>(this));
}

void ChatVoices::play(const Message& message)
{
    const auto voice = voiceOf(message);
    if (!voice)
        return;
    const char* action = PlaySoundTicket::ACTION_PLAY;
    // Playing leads to pause, loading to stop, anything else to play. A pause keeps currentTime;
    // on play the flags are left for the player's signals to set.
    if (voice->isPlaying) {
        voice->isPlaying = false;
        action = PlaySoundTicket::ACTION_PAUSE;
    } else if (voice->isLoading) {
        voice->currentTime = 0;
        action = PlaySoundTicket::ACTION_STOP;
    }
    m_list->updateItem(message);
    SoundController::playTicket(ticketFor(*message, *voice, action));
}

void ChatVoices::switchSpeaker(const Message& message)
{
    const auto voice = voiceOf(message);
    if (!voice)
        return;
    const bool isInEarpiece = voice->speakerMode == VoiceMessageVO::SPEAKER_VOICE;
    // Flipped before the ticket is made, so the ticket carries the new mode.
    voice->speakerMode = isInEarpiece ? VoiceMessageVO::SPEAKER_MEDIA : VoiceMessageVO::SPEAKER_VOICE;
    m_list->updateItem(message);
    SoundController::playTicket(ticketFor(*message, *voice, PlaySoundTicket::ACTION_SWITCH_SPEAKER));
}

// --- What the player tells ---

// False when the voice is none of this chat.
template <class Change> bool ChatVoices::change(const Ticket& ticket, Change change)
{
    // The player also reports sounds of other callers and other chats; those end with a null
    // message and change nothing.
    const auto chat = ChatManager::getCurrentChat();
    const bool isHere
        = chat && ticket->caller == QLatin1String(PlaySoundTicket::CALLER_CHAT) && ticket->chatUID == chat->uid();
    const Message message = isHere ? chat->getMessageById(double(ticket->messageUID)) : nullptr;
    const auto voice = voiceOf(message);
    if (!voice)
        return false;
    change(*voice);
    m_list->updateItem(message);
    return true;
}

void ChatVoices::onLoading(const Ticket& ticket)
{
    change(ticket, [](VoiceMessageVO& voice) { voice.isLoading = true; });
}

void ChatVoices::onStart(const Ticket& ticket)
{
    change(ticket, [](VoiceMessageVO& voice) {
        voice.isLoading = false;
        voice.isPlaying = true;
        // The time counts down, so zero means a fresh start and becomes the full duration. After a
        // pause the remaining time is not zero and stays.
        if (voice.currentTime == 0)
            voice.currentTime = voice.duration;
    });
}

void ChatVoices::onProgress(const Ticket& ticket)
{
    // With a duration of 30 and 12 played, 18 is shown as left.
    change(ticket, [&](VoiceMessageVO& voice) { voice.currentTime = voice.duration - ticket->currentPlayed; });
}

void ChatVoices::onStop(const Ticket& ticket)
{
    change(ticket, [](VoiceMessageVO& voice) {
        voice.isLoading = voice.isPlaying = false;
        // Zero makes the next onStart begin from the full duration again.
        voice.currentTime = 0;
    });
}

void ChatVoices::update()
{
    const Ticket current = SoundController::getCurrentSoundTicket();
    const auto status = current ? SoundController::getSoundStatus(current) : std::nullopt;
    // Nothing is playing or loading that the player can tell of, so the rows stay as they are.
    if (!status)
        return;
    const bool isKnown = change(current, [&](VoiceMessageVO& voice) {
        voice.isLoading = status->isLoading;
        voice.isPlaying = status->isPlaying;
        voice.currentTime = voice.duration - current->currentPlayed;
    });
    if (isKnown)
        return;
    // The current sound belongs to no voice of the open chat, so its own ticket is sent back with
    // the stop action.
    current->action = PlaySoundTicket::ACTION_STOP;
    SoundController::playTicket(current);
}
