/*
 * Records what is to be painted, paints it, and finds where two records differ. The caller sets
 * `state` before each add(), which copies it into the item together with the node's version and
 * its box on the target. paint() needs the nodes alive; difference() works from the copies alone.
 */
#include "platform/DisplayList.h"

#include "platform/Canvas.h"
#include "platform/Node.h"

#include <QPainter>
#include <algorithm>

namespace {
// Beyond so many boxes one around them all is cheaper.
constexpr int mostBoxes = 12;
}

void DisplayList::add(const Node& node, const QRectF& ownDrawing)
{
    // A hair more than the exact box: smooth edges reach into the next pixel.
    QRectF box = state.matrix.map(ownDrawing).adjusted(-1, -1, 1, 1);
    if (state.clip)
        box = box.intersected(*state.clip);
    if (!box.isEmpty())
        m_items.push_back({&node, node.objectId(), node.contentVersion(), state, box});
}

void DisplayList::paint(QPainter& painter, Quality quality, const QRegion& area, std::vector<SeenText>* texts) const
{
    Canvas canvas(painter);
    canvas.setQuality(quality);
    canvas.collect(texts);
    // Neighbours with the same clip share one save() and restore(), which must stay in pairs.
    std::optional<QRectF> clip;
    bool clipped = false;
    for (const Item& item : m_items) {
        if (!area.intersects(item.box.toAlignedRect()))
            continue;
        if (item.state.clip != clip) {
            if (clipped)
                painter.restore();
            clip = item.state.clip;
            clipped = clip.has_value();
            if (clipped) {
                painter.save();
                // The clip is in target coordinates, so the matrix of the last object must not act
                // on it.
                painter.resetTransform();
                painter.setClipRect(*clip, Qt::IntersectClip);
            }
        }
        canvas.setMatrix(item.state.matrix);
        canvas.setColour(item.state.colour, item.state.alpha, item.state.saturation);
        item.node->paint(canvas);
    }
    if (clipped)
        painter.restore();
}

QRegion DisplayList::difference(const DisplayList& other, const QRect& stage) const
{
    const auto& now = m_items;
    const auto& before = other.m_items;
    // Skips what is equal at both ends, so one insertion doesn't shift all the rest: from A B C to
    // A X B C the head is 1, the tail 2, and only X is left. The tail stops at the head, so no
    // item counts twice.
    const std::size_t shorter = std::min(now.size(), before.size());
    std::size_t head = 0;
    while (head < shorter && now[head].looksLike(before[head]))
        ++head;
    std::size_t tail = 0;
    while (tail < shorter - head && now[now.size() - 1 - tail].looksLike(before[before.size() - 1 - tail]))
        ++tail;

    QRegion changed;
    const auto add = [&](const Item& item) {
        if (changed.rectCount() < mostBoxes)
            changed += item.box.toAlignedRect().intersected(stage);
        else
            changed = changed.boundingRect().united(item.box.toAlignedRect().intersected(stage));
    };
    // With equal counts the rest is compared place by place; otherwise all of it counts as
    // changed.
    const bool paired = now.size() == before.size();
    for (std::size_t i = head; i + tail < now.size(); ++i)
        if (!paired || !now[i].looksLike(before[i]))
            add(now[i]);
    // Old boxes count as well, since what moved or went must be painted over where it was. Here
    // `paired` also keeps now[i] within its range.
    for (std::size_t i = head; i + tail < before.size(); ++i)
        if (!paired || !now[i].looksLike(before[i]))
            add(before[i]);
    return changed;
}
