#pragma once

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererCard.h"

class ChatMessageInvoiceData;

// A request for money: a receipt with a torn edge that says who asks whom, for what, and what became of it.
class ChatMessageRendererInvoice : public ChatMessageRendererCard {
protected:
    QSize layOut(const Message& message, int maxWidth, ListItem* item) override;

private:
    struct Receipt; // what is being laid out

    void layOutTexts(Receipt& receipt);
    void layOutButtons(Receipt& receipt);
    void layOutOutcome(Receipt& receipt);
    void addButton(const QString& label, const char* type, const QRect& box, bool isMain = false);
    void addPaper(const Receipt& receipt);
};
