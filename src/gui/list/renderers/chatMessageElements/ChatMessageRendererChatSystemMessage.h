#pragma once

#include "gui/list/renderers/chatMessageElements/IMessageRenderer.h"

class ChatSystemMsgVO;
class TextField;

// A notice in the middle of the chat: who came, who left, who gave whom a gift.
class ChatMessageRendererChatSystemMessage : public IMessageRenderer {
public:
    int getHeight(const Message& message, int maxWidth, ListItem& item) override;
    void draw(const Message& message, int maxWidth, ListItem* item) override;
    int getWidth() const override { return m_width; }
    int getContentHeight() const override { return m_height; }
    Rgb getBackColor() const override { return 0xFFFFFF; }

protected:
    void construct() override;

private:
    void layOut(const ChatMessageVO& message, int maxWidth);

    std::shared_ptr<TextField> m_text {};
    std::shared_ptr<ChatSystemMsgVO> m_payload {}; // laid out last
    QString m_shown {};
    int m_width = 0;
    int m_height = 0;
};
