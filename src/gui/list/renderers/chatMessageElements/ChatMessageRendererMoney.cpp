/*
 * Shows a money transfer as a card with an icon, a title, the amount and, if there is one, a
 * quoted comment below a line. construct makes the child fields once, and layOut fills and places
 * them and sets m_width and m_height. getHeight and draw both go through layOut, so the measured
 * and the drawn height agree; draw then paints the card behind the fields.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererMoney.h"

#include "Config.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/TextUtils.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/chat/MoneyTransferMessageVO.h"

namespace {
constexpr Rgb cardColour = 0x525F72;
constexpr Rgb lineColour = 0x747F8E;
constexpr Rgb commentColour = 0x979FAA;
constexpr int gutters = 4; // of a text field, both sides
constexpr int longestComment = 1500; // more does not fit

double finger() { return Config::FINGER_SIZE(); }
int cardCorner() { return 2 * int(std::ceil(0.1 * finger())); }
int spacing() { return int(1.3 * Config::MARGIN()); }
int iconSide() { return int(0.8 * finger()); }
int leastHeight() { return int(1.2 * finger()); }
double tallestComment() { return 4 * finger(); }

// Null for a message without payload or with another method; layOut and draw both accept that.
std::shared_ptr<MoneyTransferMessageVO> transferIn(const ChatMessageVO& message)
{
    const auto& payload = message.systemMessageVO();
    const bool isTransfer = payload && payload->method() == QLatin1String(ChatSystemMsgVO::METHOD_MONEY_TRANSFER);
    return isTransfer ? payload->moneyTransferVO() : nullptr;
}
}

void ChatMessageRendererMoney::construct()
{
    IMessageRenderer::construct();
    const auto field = [this](double size, bool isWrapped, Rgb colour) {
        const auto text = UIFactory::createTextField(int(size * finger()), isWrapped, true, colour);
        addChild(text);
        return text;
    };
    m_icon = make<Picture>();
    m_icon->setPosition(spacing(), spacing());
    addChild(m_icon);
    m_title = field(0.26, false, AppTheme::WHITE);
    m_amount = field(0.32, false, AppTheme::WHITE);
    // The field must not size itself, or the width set in layOut would not hold.
    m_amount->setAutoSize(AutoSize::None);
    m_comment = field(0.28, true, commentColour);
}

Rgb ChatMessageRendererMoney::getBackColor() const { return cardColour; }

void ChatMessageRendererMoney::layOut(const MoneyTransferMessageVO* transfer, int maxWidth)
{
    const int textX = 2 * spacing() + iconSide();
    // These stand when there is no transfer. A transfer without a comment keeps the height and
    // gets its own width.
    m_height = leastHeight();
    m_width = 0;
    if (!transfer)
        return;
    m_title->setText(Lang::moneyTransfer);
    m_title->setPosition(textX, spacing());
    m_amount->setPosition(textX, m_title->y() + m_title->height());
    m_amount->setText(
        Convert::numberText(transfer->amount) + QLatin1Char(' ') + transfer->currency.left(longestCurrency));
    // The width has to be set before the text is shortened to it. With 400 to fill, spacing of 13
    // and an icon of 48, textX is 74 and the amount gets at most 400 - 74 - 26 = 300.
    m_amount->setWidth(std::min(m_amount->textWidth() + gutters, double(maxWidth - textX - 2 * spacing())));
    TextUtils::truncate(*m_amount);
    m_width = int(textX + 2 * spacing() + std::max(m_title->width(), m_amount->width()));

    m_comment->setVisible(!transfer->comment.isEmpty());
    if (!m_comment->visible())
        return;
    m_comment->setWidth(maxWidth - Config::DOUBLE_MARGIN());
    m_comment->setText(QStringLiteral("\" %1 \"").arg(transfer->comment.left(longestComment)));
    // The gap also holds the dividing line, which draw puts one margin below the amount.
    m_comment->setPosition(spacing(), m_amount->y() + m_amount->height() + Config::DOUBLE_MARGIN());
    // A long comment is cut off at four fingers by the clip, and the card's height counts only
    // what shows.
    const double height = std::min(m_comment->height(), tallestComment());
    const double width = std::min(m_comment->width(), m_comment->textWidth() + 6);
    m_comment->setClip(QRectF(0, 0, m_comment->width(), height));
    m_width = std::max(m_width, int(width + Config::DOUBLE_MARGIN()));
    m_height = int(m_comment->y() + height + Config::MARGIN());
}

int ChatMessageRendererMoney::getHeight(const Message& message, int maxWidth, ListItem&)
{
    layOut(transferIn(*message).get(), maxWidth);
    return m_height;
}

void ChatMessageRendererMoney::draw(const Message& message, int maxWidth, ListItem*)
{
    const auto transfer = transferIn(*message);
    layOut(transfer.get(), maxWidth);
    for (const auto& part : Nodes {m_icon, m_title, m_amount})
        part->setVisible(bool(transfer));
    // Without a transfer layOut returns before it touches the comment, so the one from an earlier
    // message would stay visible.
    m_comment->setVisible(transfer && !transfer->comment.isEmpty());
    // Comes before the return, so that no earlier card is left behind.
    graphics().clear();
    if (!transfer)
        return;
    m_icon->setBitmap(makeIcon(IconId::MoneyTransferIcon, iconSide(), iconSide()));
    graphics().beginFill(cardColour);
    graphics().drawRoundRect(0, 0, m_width, m_height, cardCorner());
    graphics().endFill();
    // At least one pixel high: with a finger of 40 the factor alone would give 0.8.
    if (m_comment->visible())
        graphics().fillRect(0, int(m_amount->y() + m_amount->height() + Config::MARGIN()), m_width,
            std::max(1.0, 0.02 * finger()), lineColour);
}
