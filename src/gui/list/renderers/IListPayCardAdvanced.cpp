/*
 * Draws a payment card with its texts, logo and mark into one sprite that is used again for each
 * drawing. getView and fillWithData both have faceOf turn the record into a Face and hand it to
 * draw; they differ only in the gap kept around the card. draw empties the sprite, lays the
 * ground, then adds logo, mark and texts on top, so a later child covers an earlier one. The
 * sprite is made in construct, which has to run before anything else.
 */
#include "gui/list/renderers/IListPayCardAdvanced.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "gui/list/ListItem.h"
#include "platform/Picture.h"
#include "shapes/BlikBox.h"
#include "shapes/PatternShapeBox.h"
#include "shapes/RoundedFill.h"
#include "sys/assets/Assets.h"
#include "sys/assets/makeIcon.h"
#include "sys/payments/CardCommon.h"
#include "sys/payments/PayNumbers.h"
#include "sys/payments/vo/PayRecord.h"
#include "sys/theme/AppTheme.h"

#include <cmath>

namespace {
constexpr Rgb glareColour = AppTheme::GREY_MEDIUM_LIGHT;
constexpr int below = 2; // where the shadow lies
constexpr int above = -2;

int cardHeight() { return Config::fingers(4); }
int outerGap() { return Config::fingers(0.3); }
int innerGap() { return Config::fingers(0.5); }
int textSize() { return int(Config::fingers(0.9) * 0.7 - 2 * Config::MARGIN()); }
double markWidth() { return 1.25 * Config::FINGER_SIZE(); }
// Centres a block of two text heights plus 8 in the row: a row of 400 with texts of 50 gives (400
// - 108) / 2 = 146, and the title then starts at 146 - 50 - 10 = 86.
double numberLine() { return std::round((cardHeight() - (2 * textSize() + 8)) / 2.0); }
int titleLine() { return int(numberLine() - textSize() - 10); }
}

void IListPayCardAdvanced::construct()
{
    IListRenderer::construct();
    m_view = make<Sprite>();
}

int IListPayCardAdvanced::getHeight(ListItem&, int) { return cardHeight(); }

std::shared_ptr<Node> IListPayCardAdvanced::getView(ListItem& item, int, int width, bool)
{
    if (const auto card = item.dataAs<PayRecord>())
        draw(faceOf(*card), {.width = width, .gap = outerGap()});
    return m_view;
}

std::shared_ptr<Node> IListPayCardAdvanced::fillWithData(const PayRecord& card, int width)
{
    draw(faceOf(card), {.width = width});
    return m_view;
}

void IListPayCardAdvanced::draw(const Face& face, const Frame& frame)
{
    // The sprite still holds the last card drawn, so it is emptied before anything is added.
    dispose();
    const double width = frame.width - 2 * frame.gap;
    // The row is one outer gap higher than the card, which leaves the space to the next row below
    // it.
    const double height = cardHeight() - outerGap();
    // Pattern and glare are cut to the card's corners together.
    const auto ground = make<Sprite>();
    const QRectF box(frame.gap, 0, width, height);
    // Layers are shifted to the box, because the ground is cut out in the box's coordinates and
    // not from zero.
    const auto lay = [&ground, &box](const std::shared_ptr<Node>& layer) {
        layer->setX(box.x());
        ground->addChild(layer);
    };
    lay(make<PatternShapeBox>(Assets::getAsset(face.pattern), width, height));
    if (face.glare > 0)
        lay(make<BlikBox>(glareColour, width, height, face.glare));
    RoundedFill::content(m_view->graphics(), *ground, box, Config::fingers(0.3));
    const double left = frame.gap + innerGap();
    if (face.logo != IconId::None) {
        // The logo starts one outer gap down and gets the height that is left above the title
        // line.
        const int room = int(0.6 * frame.width) - 2 * frame.gap;
        // On a wide screen it would grow into the title.
        const auto logo = make<Picture>(makeIcon(face.logo, room, titleLine() - outerGap()));
        logo->setPosition(left, outerGap());
        m_view->addChild(logo);
    }
    addMark(face, frame.width);
    // left already holds the outer gap, so taking it off twice leaves equal margins on both sides.
    addTexts(face, left, frame.width - 2 * left);
}

void IListPayCardAdvanced::addMark(const Face& face, int width)
{
    // A number without a known picture simply gives a card without a mark.
    const auto picture = CardCommon::getBitmapDataCardByNumberCard(face.number);
    if (!picture)
        return;
    const auto mark = make<Picture>(picture, true);
    // Scaled before it is placed, since the place is reckoned from the mark's size. With a finger
    // of 80 the mark is 100 wide, so a picture of 200 is scaled by 0.5.
    mark->setScale(markWidth() / picture->width());
    mark->setPosition(width - 2 * outerGap() - mark->width(), cardHeight() - 2 * outerGap() - mark->height());
    m_view->addChild(mark);
}

void IListPayCardAdvanced::addTexts(const Face& face, double left, double room)
{
    const int size = textSize();
    // Each text starts at the left edge and is cut off at the room; the picture is returned so
    // that the caller can set its height and place the next text by it.
    const auto add = [&](const QString& text, double fontSize, int shadow, bool isBold = false) {
        const auto picture = make<Picture>(UI::renderTextShadowed(
            {
                .text = text,
                .width = room,
                .bold = isBold,
                .align = Align::Left,
                .fontSize = fontSize,
                .textColor = face.shadowColour,
                .isTransparent = true,
                .truncate = true,
            },
            {.shadowColor = face.textColour, .shadowYOffset = shadow}));
        picture->setX(left);
        m_view->addChild(picture);
        return picture;
    };

    add(face.title, size, below)->setY(titleLine());
    const auto number = add(PayNumbers::grouped(face.number), size + 6, below);
    number->setY(numberLine());

    const auto caption = add(face.caption, int(0.45 * size), below);
    caption->setPosition(left + 0.1 * size, number->y() + number->height());
    const auto date = add(face.date, size, below);
    // The date follows the caption by half a text size, 20 for a size of 40. Without a caption it
    // moves back to the left edge.
    const double besideCaption = caption->x() + caption->width() + 0.5 * size;
    date->setPosition(face.caption.isEmpty() ? left : besideCaption, caption->y() - 0.1 * size);

    const double last = cardHeight() - outerGap() - innerGap();
    const auto balance = add(face.balance, size, above, true);
    const auto currency = add(face.currency, size, above);
    // A large sum stays beside the mark.
    const double scale = std::min(1.0, (room - markWidth()) / (balance->width() + currency->width()));
    balance->setScale(scale);
    currency->setScale(scale);
    // Placed after scaling, so that both stand on the same bottom line and the currency follows
    // the balance directly.
    balance->setY(last - balance->height());
    currency->setPosition(left + balance->width(), last - currency->height());
}

// The texts' bitmaps are the face's own; pattern, logo and mark belong to all.
void IListPayCardAdvanced::dispose()
{
    // The ground is painted into the sprite's own graphics, so removing the children alone would
    // leave it. The sprite itself stays for the next drawing.
    m_view->removeChildren();
    m_view->graphics().clear();
}
