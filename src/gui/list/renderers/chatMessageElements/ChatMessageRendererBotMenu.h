#pragma once

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererCard.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererText.h"

// What a bot offers: its words in a bubble, and below them a button for each thing to ask for.
class ChatMessageRendererBotMenu : public ChatMessageRendererCard {
public:
    int getWidth() const override { return m_bubble->getWidth(); }
    int getCustomContentHeight() const override { return m_bubbleHeight; }
    Rgb getBackColor() const override { return m_bubble->getBackColor(); }

protected:
    QSize layOut(const Message& message, int maxWidth, ListItem* item) override;
    void construct() override;

private:
    int addButton(const QJsonValue& item, QPoint at, int width, Corners rounded); // gives its height

    std::shared_ptr<ChatMessageRendererText> m_bubble {};
    int m_bubbleHeight = 0;
};
