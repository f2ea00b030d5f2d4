#pragma once

#include "gui/list/renderers/chatMessageElements/GiftCardRenderer.h"

// A gift: who gave whom how much, for the receiver also the giver's comment.
class ChatMessageRendererGift : public GiftCardRenderer {
public:
    ChatMessageRendererGift();

protected:
    Words wordsOf(const ChatMessageVO& message, const GiftData& gift) const override;
    QString buttonZone() const override;
};
