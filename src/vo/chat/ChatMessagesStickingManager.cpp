#include "vo/chat/ChatMessagesStickingManager.h"

#include "type/ChatMessageType.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"

#include <cstdlib>

void ChatMessagesStickingManager::updateMessagesStickingByIndex(ChatMessageVO& message, const ChatMessageVO& previous)
{
    const bool areTexts = message.typeEnum() == ChatMessageType::TEXT && previous.typeEnum() == ChatMessageType::TEXT;
    const int seconds = std::abs(Convert::toInt(message.created() - previous.created()));
    const bool sticks
        = areTexts && message.userUID() == previous.userUID() && seconds < stickingMessageTimeLimitSeconds;
    message.stiking = sticks ? ChatMessageVO::STICKING_YES : ChatMessageVO::STICKING_NO;
}
