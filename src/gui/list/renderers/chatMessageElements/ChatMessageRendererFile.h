#pragma once

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererCard.h"

// A document: its kind's icon and its name.
class ChatMessageRendererFile : public ChatMessageRendererCard {
protected:
    QSize layOut(const Message& message, int maxWidth, ListItem* item) override;
};
