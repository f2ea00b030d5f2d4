/*
 * Shows the text of a system message, wrapped, on a dark rounded box. getHeight() and draw() both
 * go through layOut(), which sets text and size and returns early when payload and text are those
 * of the last time. Both need a message that is not null.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererChatSystemMessage.h"

#include "Config.h"
#include "gui/lightbox/UIFactory.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"

namespace {
int verticalMargin() { return int(0.15 * Config::FINGER_SIZE()); }
int horizontalMargin() { return int(0.2 * Config::FINGER_SIZE()); }
int corner() { return int(std::ceil(0.2 * Config::FINGER_SIZE())); }
}

void ChatMessageRendererChatSystemMessage::construct()
{
    IMessageRenderer::construct();
    m_text = UIFactory::createTextField(int(0.22 * Config::FINGER_SIZE()), true, true, AppTheme::WHITE);
    m_text->setWordWrap(true);
    m_text->setPosition(horizontalMargin(), verticalMargin());
    addChild(m_text);
}

int ChatMessageRendererChatSystemMessage::getHeight(const Message& message, int maxWidth, ListItem&)
{
    layOut(*message, maxWidth);
    return m_height;
}

void ChatMessageRendererChatSystemMessage::layOut(const ChatMessageVO& message, int maxWidth)
{
    const auto& payload = message.systemMessageVO();
    const QString text = payload ? payload->text() : QString();
    // A name may have become known since.
    if (payload && payload == m_payload && text == m_shown)
        return;
    // Keeping the payload alive also makes the comparison above reliable: no new payload can get
    // its address meanwhile.
    m_payload = payload;
    m_shown = text;
    // Six fingers at most: with a finger of 50, a row of 400 gives a box of 300.
    m_width = std::min(maxWidth, 6 * Config::FINGER_SIZE());
    m_text->setVisible(!text.isEmpty());
    // The width has to be set before the height is read, because it decides where the text wraps.
    m_text->setWidth(m_width - 2 * horizontalMargin());
    m_text->setText(text.left(longestText));
    m_height = 2 * verticalMargin() + (text.isEmpty() ? 0 : int(std::ceil(m_text->height())));
}

void ChatMessageRendererChatSystemMessage::draw(const Message& message, int maxWidth, ListItem*)
{
    layOut(*message, maxWidth);
    // The box is drawn on the renderer's own graphics at each call, so the previous one must go
    // first.
    graphics().clear();
    graphics().beginFill(AppTheme::GREY_DARK);
    graphics().drawRoundRect(0, 0, m_width, m_height, corner());
    graphics().endFill();
}
