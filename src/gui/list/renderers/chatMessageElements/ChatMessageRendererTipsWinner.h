#pragma once

#include "gui/list/renderers/chatMessageElements/GiftCardRenderer.h"

// The tips of a question were paid. The row lays the winner's face over the free space above the card.
class ChatMessageRendererTipsWinner : public GiftCardRenderer {
public:
    ChatMessageRendererTipsWinner();

protected:
    Words wordsOf(const ChatMessageVO& message, const GiftData& gift) const override;
    QString buttonZone() const override;
};
