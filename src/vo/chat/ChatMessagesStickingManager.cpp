/*
 * Decides whether a message is drawn close to the one above it and writes the answer into the
 * message itself.
 */
#include "vo/chat/ChatMessagesStickingManager.h"

#include "type/ChatMessageType.h"
#include "vo/ChatMessageVO.h"

#include <cmath>

void ChatMessagesStickingManager::updateMessagesStickingByIndex(ChatMessageVO& message, const ChatMessageVO& previous)
{
    const bool areTexts = message.typeEnum() == ChatMessageType::TEXT && previous.typeEnum() == ChatMessageType::TEXT;
    // Messages without a time count as written at once.
    const bool isLater = std::abs(message.created() - previous.created()) >= stickingMessageTimeLimitSeconds;
    const bool sticks = areTexts && message.userUID() == previous.userUID() && !isLater;
    message.stiking = sticks ? ChatMessageVO::STICKING_YES : ChatMessageVO::STICKING_NO;
}
