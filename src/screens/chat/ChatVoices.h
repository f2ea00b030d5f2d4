#pragma once

#include "sys/sound/SoundController.h"

class ChatMessageVO;
class List;

// Plays the voices of a chat, one at a time, and shows in their rows how far they are.
class ChatVoices : public Object {
public:
    explicit ChatVoices(const std::shared_ptr<List>& list)
        : m_list(list)
    {
    }

    // Starts the message's voice, or stops it.
    void play(const std::shared_ptr<ChatMessageVO>& message);
    void switchSpeaker(const std::shared_ptr<ChatMessageVO>& message);
    // The rows are new: one of them may be playing.
    void update();

protected:
    void construct() override;

private:
    using Ticket = SoundController::Ticket;

    void onLoading(const Ticket& ticket);
    void onStart(const Ticket& ticket);
    void onProgress(const Ticket& ticket);
    void onStop(const Ticket& ticket);
    template <class Change> bool change(const Ticket& ticket, Change change);

    std::shared_ptr<List> m_list;
};
