#pragma once

#include <memory>

class ChatMessageVO;
class ScreenData;

// Keeps one message until the user has chosen where it goes.
class ForwardingManager {
public:
    // `backData`: where the chat screen leads back to.
    static void openSelectAdresseeScreenForForwardingMessage(
        const std::shared_ptr<ChatMessageVO>& message, const std::shared_ptr<ScreenData>& backData);
    static std::shared_ptr<ChatMessageVO> currentForwardingMessage();
    static void forwardForwardingMessageToCurrentChat();
    static void clearForwardingMessage();
};
