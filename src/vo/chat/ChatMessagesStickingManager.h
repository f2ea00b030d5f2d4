#pragma once

class ChatMessageVO;

// Draws what one user writes in a row close together.
class ChatMessagesStickingManager {
public:
    static constexpr int stickingMessageTimeLimitSeconds = 900;
    // `previous` is the message above. Both must be deciphered.
    static void updateMessagesStickingByIndex(ChatMessageVO& message, const ChatMessageVO& previous);
};
