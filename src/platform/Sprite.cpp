/*
 * Keeps an ordered list of children, the last one on top, above an optional drawing made at first
 * use. Adding and removing bring the list and the child's parent into step before the child hears
 * that it came onto the stage or left it. Hits are looked for from the top down, while the display
 * list is filled from the bottom up.
 */
#include "platform/Sprite.h"

#include "platform/DisplayList.h"

#include <algorithm>

Sprite::~Sprite() = default;

Graphics& Sprite::graphics()
{
    if (!m_graphics)
        m_graphics = std::make_unique<Graphics>();
    // Whoever asks is about to draw.
    changed();
    return *m_graphics;
}

void Sprite::addChild(const std::shared_ptr<Node>& child) { addChildAt(child, childCount()); }

void Sprite::addChildAt(const std::shared_ptr<Node>& child, int index)
{
    // An object cannot go into itself or into anything below it: the ring would keep itself alive
    // and every walk through it would be endless.
    if (!child || isInside(child.get()))
        return;
    const bool wasOnStage = child->stage();
    if (const auto old = child->parent()) {
        auto& siblings = old->m_children;
        const auto at = std::find(siblings.begin(), siblings.end(), child);
        // The index counts places before the move. With A, B, C, moving A to 2 becomes 1 once A is
        // taken out, which gives B, A, C.
        if (old.get() == this && at - siblings.begin() < index)
            --index;
        siblings.erase(at);
        old->changed();
    }
    m_children.insert(m_children.begin() + std::clamp(index, 0, childCount()), child);
    child->m_parent = shared(this);
    changed();
    const bool isOnStage = stage();
    // A move between two parents that are both on the stage, or both off it, is not told.
    if (isOnStage != wasOnStage)
        child->stageChanged(isOnStage);
}

void Sprite::removeChild(const std::shared_ptr<Node>& child)
{
    const auto at = std::find(m_children.begin(), m_children.end(), child);
    if (!child || at == m_children.end())
        return;
    // The list may hold the last pointer to the child, and the argument may be the very element
    // that is erased, as it is from removeChildren().
    const auto kept = *at;
    const bool wasOnStage = stage();
    m_children.erase(at);
    kept->m_parent.reset();
    changed();
    if (wasOnStage)
        kept->stageChanged(false);
}

void Sprite::removeChildren()
{
    while (!m_children.empty())
        removeChild(m_children.back());
}

std::shared_ptr<Node> Sprite::childAt(int index) const
{
    return index >= 0 && index < childCount() ? m_children[std::size_t(index)] : nullptr;
}

int Sprite::indexOf(const Node* child) const
{
    const auto at
        = std::find_if(m_children.begin(), m_children.end(), [child](const auto& c) { return c.get() == child; });
    return at == m_children.end() ? -1 : int(at - m_children.begin());
}

QRectF Sprite::contentBox() const
{
    QRectF box = m_graphics ? m_graphics->bounds() : QRectF();
    for (const auto& child : m_children)
        box = box.united(child->measure());
    return box;
}

std::shared_ptr<Node> Sprite::hit(QPointF own)
{
    const auto self = takesPointer() ? shared<Node>(this) : nullptr;
    for (auto it = m_children.rbegin(); it != m_children.rend(); ++it) {
        Node& child = **it;
        const Matrix place = child.matrix();
        // A child scaled to 0 has no inverse and cannot be hit. If this object takes no pointer,
        // only children that stand alone are tried.
        if (!place.isInvertible() || (!child.standsAlone() && !self))
            continue;
        const QPointF inside = place.inverted().map(own);
        if (!child.takesPress(inside))
            continue;
        if (const auto found = child.hit(inside)) {
            if (m_childrenTakePointer)
                return found;
            if (self)
                return self;
        }
    }
    return self && m_graphics && m_graphics->contains(own) ? self : nullptr;
}

// Needs a drawing; listContent() lists this object only when there is one.
void Sprite::paint(Canvas& canvas) const { m_graphics->paint(canvas); }

quint64 Sprite::contentVersion() const { return m_graphics ? m_graphics->version() : 0; }

void Sprite::stageChanged(bool attached)
{
    Node::stageChanged(attached);
    // A copy, since a child that hears this may change the list during the loop.
    const auto now = m_children;
    for (const auto& child : now)
        child->stageChanged(attached);
}

void Sprite::listContent(DisplayList& list) const
{
    if (m_graphics && !m_graphics->isEmpty())
        list.add(*this, m_graphics->bounds());
    for (const auto& child : m_children)
        child->list(list);
}
