#pragma once

#include "gui/list/renderers/chatMessageElements/IMessageRenderer.h"

class MoneyTransferMessageVO;
class Picture;
class TextField;

// Money that was sent: the amount, and the sender's comment in quotes. Both sides see the same card.
class ChatMessageRendererMoney : public IMessageRenderer {
public:
    int getHeight(const Message& message, int maxWidth, ListItem& item) override;
    void draw(const Message& message, int maxWidth, ListItem* item) override;
    int getWidth() const override { return m_width; }
    int getContentHeight() const override { return m_height; }
    Rgb getBackColor() const override;

protected:
    void construct() override;

private:
    void layOut(const MoneyTransferMessageVO* transfer, int maxWidth);

    std::shared_ptr<Picture> m_icon {};
    std::shared_ptr<TextField> m_title {};
    std::shared_ptr<TextField> m_amount {};
    std::shared_ptr<TextField> m_comment {};
    int m_width = 0;
    int m_height = 0;
};
