#pragma once

#include <QString>

#include <memory>

class ChatVO;

// The chats of the signed-in user.
class ChatManager {
public:
    // Null for who is not known.
    static std::shared_ptr<ChatVO> getChatByUID(const QString& uid);
    // The one on screen; null without any.
    static std::shared_ptr<ChatVO> getCurrentChat();
};
