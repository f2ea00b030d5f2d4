/*
 * Draws the card shared by gift messages; subclasses give the words, the button's zone and a look
 * whose measures are in fingers. The layout runs downwards from title to sentence, comment and
 * button, each placed by the bottom of the one before. Both getHeight and draw run it, and it
 * leaves the gift type, width and bottom that the card, its colour and its zone are taken from.
 * The space above the card, given by the look's top, belongs to the row's height but stays
 * unpainted.
 */
#include "gui/list/renderers/chatMessageElements/GiftCardRenderer.h"

#include "Config.h"
#include "data/GiftData.h"
#include "gui/lightbox/UIFactory.h"
#include "platform/Picture.h"
#include "shapes/RoundedFill.h"
#include "sys/Gifts.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "type/GiftType.h"
#include "utils/Amounts.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "utils/fitInto.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"

namespace {
constexpr Rgb beforeTheFirst = AppTheme::GREY_DARK;
constexpr double confettiAlpha = 0.2;
constexpr double sentenceAlpha = 0.75;
constexpr double pictureWidthInside = 0.7;
constexpr int longestWords = 1000; // more does not fit

double finger() { return Config::FINGER_SIZE(); }
// Already the whole ellipse, twice the radius, as the drawing calls take it.
int corner() { return 2 * int(std::ceil(0.1 * finger())); }
double commentGap() { return 0.1 * finger(); }
double tallestComment() { return 3 * finger(); }
int labelMargin() { return int(0.06 * finger()); }

double bottomOf(const Node& node) { return node.y() + node.height(); }
}

void GiftCardRenderer::construct()
{
    IMessageRenderer::construct();
    const auto field = [this](double size, bool isWrapped) {
        auto text = UIFactory::createTextField(int(size * finger()), isWrapped, isWrapped, AppTheme::WHITE);
        TextFormat format = text->format();
        format.align = Align::Center;
        text->setFormat(format);
        addChild(text);
        return text;
    };
    m_title = field(0.54, false);
    m_sentence = field(m_look.sentenceSize, true);
    m_sentence->setAlpha(sentenceAlpha);
    m_comment = field(0.27, true);
    m_button = make<Sprite>();
    addChild(m_button);
    m_label = UIFactory::createTextField(int(0.28 * finger()), false, true);
    // The label's top stays fixed; layOutButton adds the same margin twice to the label's height,
    // so the text stands in the middle.
    m_label->setY(labelMargin());
    m_button->addChild(m_label);
}

QString GiftCardRenderer::currencyMark(const GiftData& gift)
{
    // Only these two types show the gift's own currency; for others signBefore gets an empty one.
    const bool isChosen = gift.type == GiftType::GIFT_X || gift.type == GiftType::FIXED_TIPS;
    return Amounts::signBefore(isChosen ? gift.currency.left(longestCurrency) : QString());
}

void GiftCardRenderer::layOut(const ChatMessageVO& message, int maxWidth)
{
    // Stands in for a message without a gift, so that the layout needs no null checks. It is
    // static because gift refers to it.
    static const GiftData none;
    const auto payload = message.systemMessageVO();
    const auto sent = payload ? payload->giftVO() : nullptr;
    const GiftData& gift = sent ? *sent : none;
    const Words words = wordsOf(message, gift);
    const double margin = Config::MARGIN();
    // Type and width are set before the parts are laid out: the button's label takes the card's
    // colour from the type, and its place from the width.
    m_giftType = gift.type;
    m_width = maxWidth;

    // The widths must be set before the texts, as wrapping decides the heights that the next parts
    // are placed by.
    for (const auto& field : {m_title, m_sentence, m_comment}) {
        field->setX(margin);
        field->setWidth(maxWidth - 2 * margin);
    }
    m_title->setY(int((m_look.top + m_look.titleGap) * finger()));
    m_title->setText(currencyMark(gift) + Convert::numberText(gift.getValue()));
    TextUtils::truncate(*m_title);
    m_sentence->setY(bottomOf(*m_title) + m_look.sentenceGap * finger());
    m_sentence->setText(words.sentence.left(longestWords));

    const double bottom = layOutComment(words.comment, bottomOf(*m_sentence));
    m_bottom = int(layOutButton(words.button, bottom));
}

double GiftCardRenderer::layOutComment(const QString& comment, double top)
{
    m_comment->setVisible(!comment.isEmpty());
    m_comment->setText(comment.left(longestWords));
    if (comment.isEmpty())
        return top;
    m_comment->setY(int(top + commentGap()));
    // A long comment is clipped, and the clipped height counts for what follows. With a finger of
    // 100 and a top of 200, a comment 420 high starts at 210 and ends at 510.
    const double height = std::min(m_comment->height(), tallestComment());
    m_comment->setClip(QRectF(0, 0, m_comment->width(), height));
    return m_comment->y() + height;
}

double GiftCardRenderer::layOutButton(const QString& label, double top)
{
    // This visibility also tells updateHitzones whether there is a zone.
    m_button->setVisible(!label.isEmpty());
    if (label.isEmpty())
        return top + m_look.bottomGapUnderSentence * finger();
    TextFormat format = m_label->format();
    format.colour = getBackColor();
    m_label->setFormat(format);
    m_label->setAutoSize(AutoSize::Left);
    m_label->setText(label);
    const int widest = m_width - int(2 * Config::MARGIN());
    fitInto(*m_label, widest - 2 * Config::MARGIN());
    // The button is a finger wider than its label, but leaves a margin on either side of the card.
    // With a width of 400 and margins of 10 it may be 380 wide: a label of 200 with a finger of
    // 100 makes 300, while one of 360 is held at 380.
    const int width = std::min(int(m_label->width() + finger()), widest);
    m_label->setX((width - m_label->width()) / 2);
    const int height = int(m_label->height()) + 2 * labelMargin();
    // The shape is drawn anew in every layout, and the old one would stay under it.
    m_button->graphics().clear();
    m_button->graphics().beginFill(AppTheme::WHITE);
    // An ellipse as large as the height makes both ends half circles.
    m_button->graphics().drawRoundRect(0, 0, width, height, height);
    m_button->graphics().endFill();
    // Reads the comment's visibility, so layOutComment has to run first.
    const double gap = m_comment->visible() ? m_look.buttonGapUnderComment : m_look.buttonGap;
    m_button->setPosition((m_width - width) / 2, int(top + gap * finger()));
    return m_button->y() + height + m_look.bottomGap * finger();
}

int GiftCardRenderer::getHeight(const Message& message, int maxWidth, ListItem&)
{
    layOut(*message, maxWidth);
    return m_bottom;
}

void GiftCardRenderer::draw(const Message& message, int maxWidth, ListItem*)
{
    layOut(*message, maxWidth);
    drawCard();
}

void GiftCardRenderer::drawCard()
{
    const double top = m_look.top * finger();
    const QRectF card(0, top, m_width, m_bottom - top);
    const Gifts::Colours colours = Gifts::getColors(m_giftType);
    // The renderer is drawn again for other messages, so the former card is wiped. The gradient
    // then goes in before the decoration, which would otherwise be covered.
    graphics().clear();
    graphics().beginLinearFill(card.topLeft(), card.bottomLeft(), {{colours.top, 1, 0}, {colours.bottom, 1, 1}});
    graphics().drawRoundRect(card.x(), card.y(), card.width(), card.height(), corner());
    graphics().endFill();

    const auto decoration = make<Sprite>();
    const auto confetti = make<Picture>(makeIcon(IconId::Confeti, m_width, m_width));
    confetti->setAlpha(confettiAlpha);
    confetti->setY(top);
    decoration->addChild(confetti);
    // Some types may have no image; their card has just the confetti.
    if (const auto icon = Gifts::getGiftImage(m_giftType)) {
        const int side = int(m_look.pictureSide * finger());
        const auto picture = make<Picture>(makeIcon(*icon, side, side), true);
        // Part of the picture hangs over the right edge and is cut off by the card's shape: on a
        // card 400 wide, a picture of 200 begins at 260, with 140 inside.
        picture->setPosition(card.right() - pictureWidthInside * picture->width(),
            card.bottom() - m_look.pictureHeightInside * picture->height());
        picture->setRotation(m_look.pictureTurn);
        picture->setColour(ColourTransform::tint(colours.bottom, m_look.pictureTint));
        decoration->addChild(picture);
    }
    RoundedFill::content(graphics(), *decoration, card, corner());
}

Rgb GiftCardRenderer::getBackColor() const
{
    // A negative type stands for no gift laid out yet, and no colours are looked up for it.
    return m_giftType < 0 ? beforeTheFirst : Gifts::getColors(m_giftType).bottom;
}

void GiftCardRenderer::updateHitzones(std::vector<HitZoneData>& zones) const
{
    if (m_button->visible())
        zones.push_back({.type = buttonZone(),
            .x = int(x() + m_button->x()),
            .y = int(y() + m_button->y()),
            .width = int(m_button->width()),
            .height = int(m_button->height())});
}
