/*
 * Paints the ground under an input's text and takes the touches that land on it. Each draw()
 * clears and refills the box first, then renders the tag into a bitmap if there is one, and
 * returns the room the text has to leave for it. setTag() only stores the content and hangs in an
 * empty sprite, so a new or changed tag appears with the next draw().
 */
#include "gui/input/InputFrame.h"

#include "Config.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "utils/Convert.h"
#include "utils/FastUtils.h"

namespace {
constexpr double tagCorner = 10;
}

InputFrame::InputFrame(const std::shared_ptr<Node>& field)
    : corner(Config::DOUBLE_MARGIN())
    , m_field(field)
{
}

// The text is half as high as its box, and fingers aim at the box.
std::shared_ptr<Node> InputFrame::hit(QPointF own)
{
    // Only a hit on the bare frame passes to the field. A hit on a child such as the tag stays
    // with that child, and a field that takes no pointer leaves the hit with the frame.
    const auto found = Sprite::hit(own);
    return found.get() == this && m_field->takesPointer() ? m_field : found;
}

double InputFrame::draw(int width)
{
    drawBox(width);
    return m_tag ? drawTag() : 0;
}

void InputFrame::drawBox(int width)
{
    graphics().clear();
    const BoxDrawing background {.colour = backgroundColor,
        .width = double(width),
        .height = double(Input::inputHeight()),
        .corner = hasBorder && isRound ? corner : 0,
        .alpha = double(backgroundAlpha)};
    // The line starts as a copy of the background, so it shares its corner and alpha: a
    // backgroundAlpha of 0 hides the frame as well.
    BoxDrawing line = background;
    line.colour = AppTheme::GREY_SEMI_LIGHT;
    if (!hasBorder) {
        FastUtils::addBox(graphics(), background);
    } else if (hasDownBorder && !isRound) {
        FastUtils::addBox(graphics(), background);
        line.y = line.height - 1;
        line.height = 1;
        FastUtils::addBox(graphics(), line);
    } else {
        // The grey box is filled whole and the background, one unit smaller on each side, goes
        // over it, which leaves a grey ring.
        FastUtils::addBox(graphics(), line);
        FastUtils::addBox(graphics(), background.inset(1));
    }
}

double InputFrame::drawTag()
{
    const int height = Input::inputHeight();
    const int padding = Input::padding();
    const double left = Convert::roundHalfUp(padding / 2.0);
    const auto text = make<TextField>();
    text->setAutoSize(AutoSize::Left);
    text->setFormat({.size = 0.3 * height, .colour = m_box.textColor});
    text->setText(m_box.text);
    text->setPosition(left, Convert::roundHalfUp((height - text->height()) / 2));

    // With a padding of 10 and a text 40 wide, left is 5, the tag is 50 wide and the method
    // returns 55.
    const QSize size(int(text->width() + 2 * left), height);
    const auto drawing = make<Sprite>();
    drawing->graphics().beginFill(m_box.backgroundColor);
    drawing->graphics().drawRoundRect(0, padding, size.width(), size.height() - 2 * padding, tagCorner);
    drawing->addChild(text);

    // A bitmap of the right size is used again, but has to be cleared, or the old text would
    // remain under the new one. Any other size needs a new bitmap and a new picture to show it.
    if (m_tagBitmap && m_tagBitmap->rect().size() == size) {
        m_tagBitmap->clear();
    } else {
        UI::disposeBMD(m_tagBitmap);
        m_tagBitmap = make<ImageBitmapData>(QStringLiteral("infobox.bitmap"), size.width(), size.height());
        m_tag->removeChildren();
        m_tag->addChild(make<Picture>(m_tagBitmap));
    }
    m_tagBitmap->draw(*drawing, {.quality = Quality::High});
    return size.width() + padding / 2.0;
}

void InputFrame::setTag(const InfoBox& box)
{
    m_box = box;
    if (m_tag)
        return;
    m_tag = make<Sprite>();
    m_tag->setX(Input::padding());
    addChildAt(m_tag, 0);
}

void InputFrame::removeTag()
{
    if (!m_tag)
        return;
    m_tag->removeFromParent();
    m_tag = nullptr;
    UI::disposeBMD(m_tagBitmap);
    m_tagBitmap = nullptr;
    m_box.text = QString();
}
