#pragma once

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererCard.h"

// A row that does something when it is tapped: an icon, a text like a link, and perhaps what is promised for it.
class ChatMessageRendererAction : public ChatMessageRendererCard {
protected:
    QSize layOut(const Message& message, int maxWidth, ListItem* item) override;
};
