#pragma once

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererCard.h"

class ChatSystemMessageData;

// A notice that the app itself puts into a chat, with buttons.
class ChatMessageRendererSystemMessage : public ChatMessageRendererCard {
protected:
    QSize layOut(const Message& message, int maxWidth, ListItem* item) override;

private:
    int layOutButtons(const ChatSystemMessageData& notice, int width, int top); // gives their bottom
};
