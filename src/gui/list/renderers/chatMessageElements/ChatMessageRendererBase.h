#pragma once

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererForwardView.h"
#include "gui/list/renderers/chatMessageElements/IMessageRenderer.h"

// An element that draws a bubble: its colours by what the message is, its margins, and the frame around forwarded
// contents.
class ChatMessageRendererBase : public IMessageRenderer {
public:
    Rgb getBackColor() const override { return m_bubbleColour; }
    int getWidth() const override { return m_bubbleWidth; }
    int getContentHeight() const override { return m_bubbleHeight; }

protected:
    static constexpr int minFontSize = 9;
    static int vTextMargin(); // between the bubble's edge and its content
    static int hTextMargin();
    static int textBoxRadius();

    void construct() override;

    // Chooses the colours of bubble and text; the bubble takes its own with the next drawBubble().
    void updateBubbleColors(const ChatMessageVO& message);
    void setBubbleColour(Rgb colour) { m_bubbleColour = colour; }
    Rgb colorText() const { return m_textColour; }

    struct Corners {
        bool top = true;
        bool bottom = true;
    };
    // Below all that was added to the element.
    void drawBubble(int width, int height, Corners rounded = {true, true});

    // Made at its first use, and in the element only while a forwarded message is drawn.
    ChatMessageRendererForwardView& forwardView();
    void showForwardView(QPointF place);
    void removeForwardView();

private:
    std::shared_ptr<Sprite> m_bubble {};
    std::shared_ptr<ChatMessageRendererForwardView> m_forwardView {};
    Rgb m_bubbleColour = 0;
    Rgb m_textColour = 0;
    int m_bubbleWidth = 0;
    int m_bubbleHeight = 0;
};
