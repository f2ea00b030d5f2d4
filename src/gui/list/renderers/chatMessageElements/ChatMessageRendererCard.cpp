/*
 * Runs the layOut() of a derived class in two ways: getHeight() wants the size alone, draw() also
 * puts the parts on the element. While measuring, add(), addIcon() and addBox() do nothing, but
 * zones are collected in both passes. Zones are kept in the element's own coordinates and moved to
 * its position when they are handed out. Size and zones belong to the last pass, whichever kind it
 * was.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererCard.h"

#include "Config.h"
#include "gui/lightbox/UIFactory.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/fittingLength.h"

void ChatMessageRendererCard::construct()
{
    ChatMessageRendererBase::construct();
    m_parts = make<Sprite>();
    addChild(m_parts);
}

void ChatMessageRendererCard::run(const Message& message, int maxWidth, ListItem* item, bool paints)
{
    // Must be set before layOut(), since paints() and the functions that add parts read it.
    m_paints = paints;
    m_zones.clear();
    // Measuring leaves the drawn parts alone; painting starts from nothing and undoes the shift of
    // an earlier moveParts().
    if (paints) {
        m_parts->removeChildren();
        m_parts->setPosition(0, 0);
        removeForwardView();
    }
    // A null message stops here, so layOut() may use its message unchecked.
    m_size = message ? layOut(message, maxWidth, item) : QSize();
}

int ChatMessageRendererCard::getHeight(const Message& message, int maxWidth, ListItem& item)
{
    run(message, maxWidth, &item, false);
    return m_size.height();
}

void ChatMessageRendererCard::draw(const Message& message, int maxWidth, ListItem* item)
{
    run(message, maxWidth, item, true);
}

void ChatMessageRendererCard::add(const std::shared_ptr<Node>& part, QPointF place)
{
    if (!m_paints)
        return;
    part->setPosition(place.x(), place.y());
    m_parts->addChild(part);
}

// Unlike add() this does not look at the pass: a caller has to check paints() first, or measuring
// would leave a part among the drawn ones.
void ChatMessageRendererCard::addBelow(const std::shared_ptr<Node>& part) { m_parts->addChildAt(part, 0); }

// The parts get a new place but the zones are shifted, so call it once in a layout, after the last
// zone was added. A second call would shift the zones again.
void ChatMessageRendererCard::moveParts(QPointF place)
{
    m_parts->setPosition(place.x(), place.y());
    for (HitZoneData& zone : m_zones) {
        zone.x += int(place.x());
        zone.y += int(place.y());
    }
}

void ChatMessageRendererCard::addIcon(const Icon& icon, QPointF place)
{
    if (!m_paints)
        return;
    const auto picture = make<Picture>(makeIcon(icon.id, icon.side, icon.side, icon.colour));
    picture->setAlpha(icon.alpha);
    // The picture may be smaller than its square: 31 wide in a side of 40, it moves right by 9 / 2
    // = 4 whole pixels.
    add(picture, place + QPointF(int(icon.side - picture->width()) / 2, int(icon.side - picture->height()) / 2));
}

void ChatMessageRendererCard::addBox(const Box& box)
{
    if (!m_paints)
        return;
    const auto shape = make<Sprite>();
    if (box.outline)
        shape->graphics().lineStyle(1, *box.outline);
    shape->graphics().beginFill(box.colour, box.alpha);
    shape->graphics().drawRoundRect(0, 0, box.place.width(), box.place.height(), box.corner);
    shape->graphics().endFill();
    add(shape, box.place.topLeft());
}

std::shared_ptr<TextField> ChatMessageRendererCard::makeLine(const Line& line)
{
    // Small screens keep a readable size: with a finger of 30, 0.26 gives 7, which is raised to 9.
    const int size = std::max(minFontSize, int(line.size * Config::FINGER_SIZE()));
    const auto field = UIFactory::createTextField(size, line.wrapWidth > 0, true, line.colour);
    if (line.wrapWidth > 0) {
        TextFormat format = field->format();
        format.align = line.align;
        field->setFormat(format);
        field->setWordWrap(true);
        field->setWidth(line.wrapWidth);
    }
    field->setText(line.text.left(longestWords));
    return field;
}

void ChatMessageRendererCard::keepLines(TextField& field, int lines, bool dots)
{
    // A text that fits stays as it is. `lines` must be at least 1, as the last kept line is looked
    // up by lines - 1.
    if (field.lineCount() <= lines)
        return;
    const TextField::Line last = field.line(lines - 1);
    if (!dots) {
        field.setAutoSize(AutoSize::None);
        field.setHeight(std::floor(last.y + last.height)); // nothing of the next line
        return;
    }
    // Three characters make room for the dots: a last line that starts at 40 and has 20 characters
    // leaves 57. The limit of 0 guards texts shorter than the dots.
    const QString kept = field.text().left(std::max(0, last.from + last.length - 3)).trimmed();
    // The dots may go on to the next line with their word.
    fittingLength(kept, int(kept.size()), [&](int length) {
        field.setText(kept.left(length) + QStringLiteral("..."));
        return field.lineCount() <= lines;
    });
}

int ChatMessageRendererCard::addLine(const Line& line, QPointF place)
{
    const auto field = makeLine(line);
    add(field, place);
    // Given in both passes, also when the line was not added, so that the caller counts the same
    // heights.
    return int(std::ceil(field->height()));
}

HitZoneData ChatMessageRendererCard::zone(const QString& type, const QRectF& box)
{
    return {.type = type, .x = int(box.x()), .y = int(box.y()), .width = int(box.width()), .height = int(box.height())};
}

void ChatMessageRendererCard::updateHitzones(std::vector<HitZoneData>& zones) const
{
    // Each zone is copied before it is shifted, so the stored ones stay relative to the element
    // and repeated calls give the same result.
    for (HitZoneData own : m_zones) {
        own.x += int(x());
        own.y += int(y());
        zones.push_back(own);
    }
}
