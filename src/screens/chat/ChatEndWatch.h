#pragma once

#include "sys/chatManager/ChatManager.h"

// Leads home when the chat or channel ends under a screen about it: somebody has removed the user, or closed it. The
// screen holds the watch for as long as it is on show.
class ChatEndWatch : public Object {
public:
    explicit ChatEndWatch(const std::shared_ptr<ChatVO>& chat)
        : m_chat(chat)
    {
    }

protected:
    void construct() override;

private:
    void onEnded(const ChatManager::Chat& chat);
    void goHome();

    std::shared_ptr<ChatVO> m_chat;
};
