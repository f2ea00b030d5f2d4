#pragma once

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererCard.h"

// A recorded voice: play or stop, how much is left, and where it is heard.
class ChatMessageRendererVoice : public ChatMessageRendererCard {
protected:
    QSize layOut(const Message& message, int maxWidth, ListItem* item) override;
};
