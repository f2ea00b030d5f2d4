/*
 * Frames forwarded contents with two quote marks and a caption below that tells from whom and
 * when. coverDisplayObject() fills and places all three around a content of known size and works
 * out the size of the whole. Afterwards contentPlace() tells where the content itself belongs, so
 * it is of use only once the view has been covered and positioned.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererForwardView.h"

#include "Config.h"
#include "data/ChatMessageInvoiceData.h"
#include "gui/lightbox/UIFactory.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/Auth.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "type/ChatMessageType.h"
#include "utils/DateUtils.h"
#include "utils/TextUtils.h"
#include "utils/isolated.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"

namespace {
constexpr int gutter = 2; // of a text field, on each side

int captionSize() { return int(0.2 * Config::FINGER_SIZE()); }

QString captionFrom(const QString& name, const QDateTime& moment)
{
    return isolated(name) + QLatin1Char(' ') + DateUtils::getComfortDateRepresentationWithMinutes(moment);
}

// A forwarded message names the author of the message inside it; another message may carry a
// forwarded invoice, which names its forwarder. In other cases the caption is empty.
QString captionOf(const ChatMessageVO& message)
{
    const auto& payload = message.systemMessageVO();
    if (!payload)
        return {};
    if (message.typeEnum() == ChatMessageType::FORWARDED) {
        const auto inner = payload->forwardVO();
        if (!inner)
            return {};
        const bool isOwn = inner->isOwn();
        // For one's own message the name comes from the signed-in account and not from the
        // message.
        return captionFrom(isOwn ? Auth::username() : inner->name(), inner->datePrecence());
    }
    const auto invoice = payload->invoiceVO();
    if (invoice && !invoice->forwardedFromUserID.isNull())
        return captionFrom(invoice->forwarderIn(message.chatUID()), invoice->getForwardedMessageDate());
    return {};
}
}

int ChatMessageRendererForwardView::quoteWidth() { return int(0.15 * Config::FINGER_SIZE()); }

int ChatMessageRendererForwardView::textMargin() { return int(std::ceil(0.2 * Config::FINGER_SIZE())); }

int ChatMessageRendererForwardView::textCommentHeight()
{
    // Kept for all views together and measured again only when the caption size changes, which
    // spares making a text field at each call.
    static int measuredFor = 0;
    static int height = 0;
    if (measuredFor != captionSize()) {
        measuredFor = captionSize();
        const auto sample = UIFactory::createTextField(measuredFor);
        sample->setText(QStringLiteral("|"));
        height = int(std::ceil(sample->textHeight())) + 2 * gutter;
    }
    return height;
}

void ChatMessageRendererForwardView::construct()
{
    Sprite::construct();
    m_opening = make<Picture>();
    m_closing = make<Picture>();
    m_caption = UIFactory::createTextField(captionSize());
    for (const auto& part : Nodes {m_opening, m_closing, m_caption})
        addChild(part);
}

// In the coordinates of the parent, since the view's own position is included: the content is a
// neighbour of this view and not its child.
QPointF ChatMessageRendererForwardView::contentPlace() const { return {x() + m_contentX + textMargin(), y()}; }

void ChatMessageRendererForwardView::coverDisplayObject(const Content& content, const ChatMessageVO& message,
    int longestCaption, const Colours& colours, bool isAlignQuotesToRight)
{
    const int quote = quoteWidth();
    m_opening->setBitmap(makeIcon(IconId::Quotes2, quote, quote, colours.quotes));
    m_closing->setBitmap(makeIcon(IconId::Quotes1, quote, quote, colours.quotes));

    TextFormat format = m_caption->format();
    format.colour = colours.caption;
    m_caption->setFormat(format);
    m_caption->setAutoSize(AutoSize::None);
    m_caption->setText(captionOf(message));
    // The field first gets the longest width allowed, as the limit for truncate(), and then
    // shrinks to the text that is left. Shrinking first would lose that limit.
    m_caption->setWidth(longestCaption);
    TextUtils::truncate(*m_caption);
    const int captionWidth = int(std::ceil(m_caption->textWidth())) + 2 * gutter;
    m_caption->setWidth(captionWidth);
    m_caption->setHeight(textCommentHeight());

    // The narrower of quotes and caption keeps to its own side.
    const int quotedWidth = 2 * quote + content.width + 2 * textMargin();
    // How far the caption sticks out beyond the quotes. With quotes of 10, a content of 100 and
    // margins of 15 the quoted part is 150 wide, so a caption of 200 leaves 50. Aligned right, the
    // quotes then stand at 50 and 190; otherwise at 0 and 140.
    const int spare = std::max(0, captionWidth - quotedWidth);
    const int openingX = isAlignQuotesToRight ? spare : 0;
    const int closingX = openingX + quotedWidth - quote;
    int captionX = 0;
    if (isAlignQuotesToRight)
        captionX = spare > 0 ? gutter : 0;
    else if (spare == 0)
        captionX = quotedWidth - captionWidth + gutter;

    m_opening->setX(openingX);
    m_closing->setX(closingX);
    m_caption->setPosition(captionX, content.height + textMargin());
    // Just behind the opening quote; contentPlace() adds the margin.
    m_contentX = openingX + quote;
    // Either part may be the wider one, so the width covers both.
    m_width = std::max(closingX + quote, captionWidth);
    m_height = content.height + textMargin() + textCommentHeight();
}
