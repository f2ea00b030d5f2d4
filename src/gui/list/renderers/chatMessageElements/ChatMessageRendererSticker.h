#pragma once

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererBase.h"
#include "sys/theme/AppTheme.h"

class Picture;

// A sticker, without a bubble. One that this app does not have leaves its place empty.
class ChatMessageRendererSticker : public ChatMessageRendererBase {
public:
    int getHeight(const Message& message, int maxWidth, ListItem& item) override;
    void draw(const Message& message, int maxWidth, ListItem* item) override;
    int getWidth() const override { return m_width; }
    int getContentHeight() const override { return m_height; }
    Rgb getBackColor() const override { return AppTheme::WHITE; }

protected:
    void construct() override;

private:
    std::shared_ptr<Picture> m_picture {};
    int m_width = 0;
    int m_height = 0;
};
