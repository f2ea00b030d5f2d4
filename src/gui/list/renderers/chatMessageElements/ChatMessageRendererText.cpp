/*
 * Shows a text in a bubble, with a lock beside it or a forward frame around it where the message
 * asks for them. Both getHeight and draw go through measure, which narrows the text for these
 * extras and keeps the wrap width and text height. The drawing and the hit zone then use these two
 * fields, so they hold for the message measured last.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererText.h"

#include "Config.h"
#include "gui/megaText/MegaText.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "type/ChatMessageType.h"
#include "type/HitZoneType.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"

namespace {
constexpr double smileSize = 1.5;
constexpr int leastWidth = 100; // where there is no room at all
constexpr ChatMessageRendererForwardView::Colours ownFrame {AppTheme::GREY_SEMI_LIGHT, AppTheme::WHITE};
constexpr ChatMessageRendererForwardView::Colours othersFrame {AppTheme::GREY_MEDIUM, AppTheme::GREY_MEDIUM};

int lockSide() { return int(0.4 * Config::FINGER_SIZE()); }

std::shared_ptr<ChatMessageVO> forwardedIn(const ChatMessageVO& message)
{
    const auto& payload = message.systemMessageVO();
    return payload && message.typeEnum() == ChatMessageType::FORWARDED ? payload->forwardVO() : nullptr;
}

QString textOf(const ChatMessageVO& message)
{
    if (message.crypted())
        return Lang::cryptedMessage;
    // A null text and an empty one mean different things here. An empty check is true for both, so
    // the null check has to come first.
    QString text = message.text();
    if (text.isNull())
        return Lang::noText;
    if (text.isEmpty())
        return Lang::deletedMessage;
    return text.replace(QLatin1Char('\t'), QLatin1Char(' '));
}
}

void ChatMessageRendererText::construct()
{
    ChatMessageRendererBase::construct();
    m_text = make<MegaText>();
    m_text->getTextField()->setDeepest(tallest);
    m_lock = make<Picture>();
    addChild(m_text);
    addChild(m_lock);
}

int ChatMessageRendererText::layOutText(ChatMessageVO& shown, int width)
{
    const int height = m_text->setText({
        .width = width,
        .text = textOf(shown).left(longestText),
        .color = colorText(),
        .size = std::max(minFontSize, int(std::ceil(0.28 * Config::FINGER_SIZE()))),
        .smileColor = getBackColor(),
        .smileSize = smileSize,
        .wasSmile = shown.wasSmile,
    });
    // The finding is kept in the message, 2 for smiles and 1 for none, and is handed to the text
    // field at its next layout.
    shown.wasSmile = m_text->getWasSmile() ? 2 : 1;
    return height;
}

int ChatMessageRendererText::getHeight(const Message& message, int maxWidth, ListItem&)
{
    return message ? measure(message, maxWidth) : 0;
}

// With a width of 400, margins of 10 and a lock of 20, a locked text has 370 left; if it is also
// forwarded with a quote of 5, both sides take 15 more and 340 remain. When nothing remains,
// leastWidth keeps the wrap width positive. The height comes from the forwarded message's text
// when there is one.
int ChatMessageRendererText::measure(const Message& message, int maxWidth)
{
    int width = maxWidth;
    if (message->paranoic())
        width -= hTextMargin() + lockSide();
    const auto forwarded = forwardedIn(*message);
    if (forwarded)
        width -= 2 * (ChatMessageRendererForwardView::quoteWidth() + hTextMargin());
    m_wrapWidth = width > 0 ? width : leastWidth;
    m_textHeight = layOutText(forwarded ? *forwarded : *message, m_wrapWidth);
    const int frame = forwarded ? ChatMessageRendererForwardView::textCommentHeight() + 2 * vTextMargin() : 0;
    return m_textHeight + 2 * vTextMargin() + frame;
}

void ChatMessageRendererText::draw(const Message& message, int maxWidth, ListItem*)
{
    // The colours come before measuring, because layOutText reads the text and background colours
    // while it sets the text.
    updateBubbleColors(*message);
    measure(message, maxWidth);
    const bool isOwn = message->isOwn();
    const auto forwarded = forwardedIn(*message);
    const int lock = message->paranoic() ? hTextMargin() + lockSide() : 0;

    QPointF textPlace(hTextMargin() + lock, vTextMargin());
    // Takes the width the text really fills, not the wrap width, so a short text gets a small
    // bubble.
    int width = int(std::ceil(m_text->tfTextWidth())) + 2 * hTextMargin();
    int height = m_textHeight + 2 * vTextMargin();
    if (forwarded) {
        auto& frame = forwardView();
        frame.coverDisplayObject(
            {int(m_text->tfTextWidth()), m_textHeight}, *message, maxWidth, isOwn ? ownFrame : othersFrame, !isOwn);
        showForwardView(textPlace);
        // The frame decides where its content stands, so the text's place is asked for again once
        // the frame has been sized and shown.
        textPlace = frame.contentPlace();
        width = int(frame.width()) + 2 * hTextMargin();
        height = int(frame.height()) + 2 * vTextMargin();
    } else {
        removeForwardView();
    }
    m_text->setPosition(textPlace.x(), textPlace.y());

    m_lock->setVisible(lock > 0);
    if (lock > 0) {
        const IconId picture = message->crypted() ? IconId::LockIcon : IconId::UnlockIcon;
        m_lock->setBitmap(makeIcon(picture, lockSide(), lockSide(), isOwn ? AppTheme::WHITE : AppTheme::BLACK));
        // Centred on the text rather than on the bubble, which may include the frame's lines: a
        // text of 60 and a lock of 20 leave 20 above it.
        m_lock->setPosition(hTextMargin(), textPlace.y() + (m_textHeight - lockSide()) / 2);
        width += lock + hTextMargin();
    }
    drawBubble(width, height);
    if (m_text->getWasSmile())
        m_text->render(tallest);
}

void ChatMessageRendererText::updateHitzones(std::vector<HitZoneData>& zones) const
{
    // The zone is as wide as the text was allowed to be, so it can reach beyond the bubble of a
    // short text.
    zones.push_back(
        {.type = HitZoneType::BALLOON, .x = int(x()), .y = int(y()), .width = m_wrapWidth, .height = m_textHeight});
}
