#pragma once

#include "platform/Sprite.h"
#include "sys/theme/AppTheme.h"

class ChatMessageVO;
class Picture;
class TextField;

// Frames forwarded content: quotation marks before and behind it, and below it a line with whose words these are and
// how old. The content itself is placed by who owns it.
class ChatMessageRendererForwardView : public Sprite {
public:
    struct Colours {
        Rgb quotes = AppTheme::WHITE;
        Rgb caption = AppTheme::WHITE;
    };
    struct Content {
        int width = 0;
        int height = 0;
    };
    // The caption is shortened only where it would be wider than that.
    void coverDisplayObject(const Content& content, const ChatMessageVO& message, int longestCaption,
        const Colours& colours, bool isAlignQuotesToRight = false);

    // Of the frame laid out last
    double width() const override { return m_width; }
    double height() const override { return m_height; }
    int leftQuoteOffset() const { return m_contentX; } // where the opening mark ends
    QPointF contentPlace() const; // for the content's top left corner, in the parent

    static int quoteWidth();
    static int textMargin(); // around the content
    static int textCommentHeight();

protected:
    void construct() override;

private:
    std::shared_ptr<Picture> m_opening {};
    std::shared_ptr<Picture> m_closing {};
    std::shared_ptr<TextField> m_caption {};
    int m_width = 0;
    int m_height = 0;
    int m_contentX = 0;
};
