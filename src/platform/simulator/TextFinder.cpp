/*
 * Finds the texts that can be seen on the stage by painting its display list again, item by item,
 * through a canvas that collects them. The list runs from bottom to top, and what lies over a
 * point is judged by the alpha of that single pixel. The constructor drops texts that later items
 * cover; overwritten() and halfHidden() use the same test to find texts that collide or are half
 * hidden. Boxes and points are all in pixels of the stage.
 */
#include "platform/simulator/TextFinder.h"

#include "platform/Canvas.h"
#include "platform/DisplayList.h"
#include "platform/Stage.h"
#include "platform/simulator/FrameTimes.h"

#include <QImage>
#include <QPainter>
#include <QRegularExpression>

namespace {
// Dimmed texts are still read; what lies under more than this is gone.
constexpr int covering = 230;

// The origin is the stage's point that lands on the image's top left pixel. Without a list of
// texts it only paints.
void paintAt(const DisplayList::Item& item, QPointF origin, QImage& image, std::vector<SeenText>* texts)
{
    QPainter painter(&image);
    Canvas canvas(painter);
    canvas.setMatrix(item.state.matrix.then(Matrix::translation(-origin.x(), -origin.y())));
    canvas.setColour(item.state.colour, item.state.alpha, item.state.saturation);
    canvas.collect(texts);
    item.node->paint(canvas);
}

bool covers(const DisplayList::Item& item, QPointF point)
{
    if (!item.box.contains(point))
        return false;
    // Starting from a transparent pixel, its alpha afterwards is what this item alone puts there:
    // a dimmer of alpha 128 does not cover, an opaque ground with 255 does.
    QImage image(1, 1, QImage::Format_ARGB32_Premultiplied);
    image.fill(0);
    paintAt(item, {std::floor(point.x()), std::floor(point.y())}, image, nullptr);
    return qAlpha(image.pixel(0, 0)) > covering;
}

// A line is higher than its letters, so what is cut may be free.
bool isCut(const SeenText& text)
{
    const QRectF& whole = text.whole;
    const double free = 0.3 * std::min(whole.height(), text.box.height());
    return !text.box.adjusted(-free, -free, free, free).contains(whole);
}

DisplayList itemsOf(const Stage& stage)
{
    DisplayList list;
    list.state.clip = QRectF({}, stage.size());
    stage.list(list);
    return list;
}

// Letters that are only touched can be read: half a line must lie in the other one.
QRectF sharedBox(const TextFinder::Found& one, const TextFinder::Found& other)
{
    const QRectF box = one.box.intersected(other.box);
    const double line = std::min(one.box.height(), other.box.height());
    return box.height() * 2 > line && box.width() * 4 > line ? box : QRectF();
}

// Whether something between the two texts, or the ground of the upper one, hides the lower one.
bool isHidden(const DisplayList& list, const Node& lower, const Node& upper, const QRectF& box)
{
    // Both nodes must be in the list, the lower one not after the upper; else the walk below would
    // run past the end. For one and the same node nothing lies between, and the answer is false.
    const auto& items = list.items();
    const auto of = [&items](const Node& node) {
        return std::find_if(items.begin(), items.end(), [&node](const auto& item) { return item.node == &node; });
    };
    // One point may lie on a letter.
    int hidden = 0;
    for (const double part : {0.1, 0.3, 0.5, 0.7, 0.9}) {
        const QPointF point(box.x() + part * box.width(), box.y() + part * box.height());
        const auto last = of(upper);
        // Looks at the item after the current one, so the lower text's own item is left out and
        // the upper one's is included.
        for (auto item = of(lower); item != last; ++item)
            if (covers(*std::next(item), point)) {
                ++hidden;
                break;
            }
    }
    return hidden >= 3;
}

struct HalfHider {
    const Node* node = nullptr;
    QPointF inSight {}; // a point of the other half
};

// The single thing that hides the upper or the lower half of a line, if there is one.
HalfHider halfHiderOf(const DisplayList& list, const DisplayList::Item& item, const QRectF& line)
{
    // A paragraph is one text; a line is higher than its letters.
    const double edge = std::min(0.25 * line.height(), std::max(6.0, 0.1 * line.height()));
    const QPointF upper(line.center().x(), line.top() + edge);
    const QPointF lower(line.center().x(), line.bottom() - edge);
    HalfHider half;
    // Items are compared by address, which is their order of painting, so the given item must be a
    // reference into this very list and not a copy.
    for (const DisplayList::Item& above : list.items())
        if (&above > &item)
            for (const QPointF& hidden : {upper, lower})
                if (covers(above, hidden)) {
                    // A second hit means that both halves are hidden or that two things take part,
                    // and neither is the case looked for.
                    if (half.node)
                        return {};
                    half = {above.node, hidden == upper ? lower : upper};
                }
    return half;
}

QRegularExpression wholeWords(const QString& wanted)
{
    // "send" is found in "Send money" but not in "sender". \b would not do for a text that begins
    // or ends with a sign, such as "(3)", as it wants a letter or digit beside it. Escaping keeps
    // such signs from being read as a pattern.
    return QRegularExpression(
        QStringLiteral("(?<!\\w)") + QRegularExpression::escape(wanted) + QStringLiteral("(?!\\w)"),
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
}
}

TextFinder::TextFinder(const Stage& stage)
{
    const FrameTimes::Pause pause;
    const DisplayList list = itemsOf(stage);
    QImage image(1, 1, QImage::Format_RGB32); // nobody looks at it
    for (const DisplayList::Item& item : list.items()) {
        // Done before the item's own texts are added, since its own ground would remove them.
        std::erase_if(m_texts, [&item](const Found& text) { return covers(item, text.box.center()); });
        std::vector<SeenText> texts;
        paintAt(item, {}, image, &texts);
        for (const SeenText& text : texts) {
            const QRectF visible = text.box.intersected(item.box);
            // Less than half a line can't be read.
            if (!visible.isEmpty() && visible.height() * 2 >= text.box.height())
                m_texts.push_back({text.text.simplified(), visible, Object::shared(const_cast<Node*>(item.node)),
                    item.state.alpha, text.whole, isCut(text)});
        }
    }
}

bool TextFinder::says(const QString& text, const QString& wanted)
{
    return wholeWords(wanted.simplified()).match(text.simplified()).hasMatch();
}

std::optional<TextFinder::Found> TextFinder::find(const QString& text) const
{
    const QString wanted = text.simplified();
    const QRegularExpression words = wholeWords(wanted);
    std::optional<Found> found;
    // From the top down, so the uppermost match wins. With "send" below "Send money", a search for
    // "Send" first remembers the upper text, then returns the lower one, as it says just that.
    for (auto it = m_texts.rbegin(); it != m_texts.rend(); ++it) {
        if (it->text.compare(wanted, Qt::CaseInsensitive) == 0)
            return *it;
        if (!found && words.match(it->text).hasMatch())
            found = *it;
    }
    return found;
}

std::vector<std::pair<TextFinder::Found, TextFinder::Found>> TextFinder::overwritten(const Stage& stage)
{
    const std::vector<Found> texts = TextFinder(stage).texts();
    const DisplayList list = itemsOf(stage);
    std::vector<std::pair<Found, Found>> found;
    // The texts run from bottom to top, so each pair is looked at once, with the lower one first.
    for (auto upper = texts.begin(); upper != texts.end(); ++upper)
        for (auto lower = texts.begin(); lower != upper; ++lower) {
            const QRectF box = sharedBox(*lower, *upper);
            // The same text twice is a shadow and its letters, and three dots end a text that was cut.
            const bool belongs
                = lower->text == upper->text || upper->text.isEmpty() || upper->text == QLatin1String("...");
            if (!box.isEmpty() && !belongs && !isHidden(list, *lower->node, *upper->node, box))
                found.emplace_back(*lower, *upper);
        }
    return found;
}

std::vector<std::pair<TextFinder::Found, std::shared_ptr<Node>>> TextFinder::halfHidden(const Stage& stage)
{
    const DisplayList list = itemsOf(stage);
    QImage image(1, 1, QImage::Format_RGB32);
    std::vector<std::pair<Found, std::shared_ptr<Node>>> found;
    for (const DisplayList::Item& item : list.items()) {
        std::vector<SeenText> texts;
        paintAt(item, {}, image, &texts);
        for (const SeenText& text : texts) {
            const QRectF line = text.box.intersected(item.box);
            // A line that its own item already clips is left out: of 20 pixels 18 must be there.
            if (line.height() < 0.9 * text.box.height())
                continue;
            // The box has no size and lies at the point still in sight, so its centre, where
            // takesPress() tries, is that point.
            if (const HalfHider half = halfHiderOf(list, item, line); half.node)
                found.emplace_back(Found {.text = text.text.simplified(),
                                       .box = QRectF(half.inSight, QSizeF()),
                                       .node = Object::shared(const_cast<Node*>(item.node)),
                                       .whole = line},
                    Object::shared(const_cast<Node*>(half.node)));
        }
    }
    return found;
}

bool TextFinder::Found::takesPress() const
{
    Stage* stage = node->stage();
    const auto hit = stage ? stage->hit(box.center()) : nullptr;
    // A hit on the text's node, on something within it or on something around it counts as its
    // own. Without a stage or a hit the answer is false.
    if (!hit || hit->isInside(node.get()) || node->isInside(hit.get()))
        return hit != nullptr;
    // Something foreign was hit. Only if it fills the whole stage is the press refused; a smaller
    // thing may be in the way and the answer is still true.
    return !hit->measure(stage).contains(QRectF({}, stage->size()));
}
