/*
 * Keeps the place, scale and look of an object and turns them into matrices, boxes, hit tests and
 * display list entries. The setters store a new value and ask the current stage for a paint
 * through changed(). Painting goes from list() through listInside() to the virtual listContent();
 * the first two adapt the state of the list and put it back, so that the next object starts from
 * its parent's. Parent and mask are held weakly, so each use locks them first and copes with their
 * being gone.
 */
#include "platform/Node.h"

#include "platform/DisplayList.h"
#include "platform/Sprite.h"
#include "platform/Stage.h"

#include <array>
#include <numbers>

struct Node::Handlers {
    // Two lists for each kind, the capturing one second: kind 3 has slots 6 and 7, and the 14
    // slots serve kinds 0 to 6.
    std::array<Listeners<PointerEvent&>, 14> lists {};
    Listeners<PointerEvent&>& of(PointerKind kind, bool capture) { return lists[std::size_t(kind) * 2 + capture]; }
};

Node::Node() = default;
Node::~Node() = default;

void Node::changed() const
{
    if (Stage* stage = Stage::current())
        stage->needPaint();
}

void Node::setX(double x) { setPosition(x, m_y); }

void Node::setY(double y) { setPosition(m_x, y); }

void Node::setPosition(double x, double y)
{
    if (x == m_x && y == m_y)
        return;
    m_x = x;
    m_y = y;
    changed();
}

double Node::width() const { return measure().width(); }

double Node::height() const { return measure().height(); }

void Node::setWidth(double width)
{
    // Measured against the unscaled content, so the old scale does not matter: content 50 wide set
    // to 100 gets scale 2. Empty content would divide by zero and keeps its scale.
    if (const double own = contentBox().width(); own > 0)
        setRealScale(width / own, m_scaleY);
}

void Node::setHeight(double height)
{
    if (const double own = contentBox().height(); own > 0)
        setRealScale(m_scaleX, height / own);
}

void Node::setScaleX(double scale) { setRealScale(scale, m_scaleY); }

void Node::setScaleY(double scale) { setRealScale(m_scaleX, scale); }

void Node::setScale(double scale)
{
    setScaleX(scale);
    setScaleY(scale);
}

void Node::setRealScale(double x, double y)
{
    if (x == m_scaleX && y == m_scaleY)
        return;
    m_scaleX = x;
    m_scaleY = y;
    changed();
}

void Node::setRotation(double degrees)
{
    if (degrees == m_rotation)
        return;
    m_rotation = degrees;
    changed();
}

void Node::setAlpha(double alpha)
{
    if (alpha == m_alpha)
        return;
    m_alpha = alpha;
    changed();
}

void Node::setVisible(bool visible)
{
    if (visible == m_visible)
        return;
    m_visible = visible;
    changed();
}

void Node::setColour(const ColourTransform& colour)
{
    if (colour == m_colour)
        return;
    m_colour = colour;
    changed();
}

void Node::setSaturation(double saturation)
{
    if (saturation == m_saturation)
        return;
    m_saturation = saturation;
    changed();
}

void Node::setClip(std::optional<QRectF> box)
{
    if (box == m_clip)
        return;
    m_clip = box;
    changed();
}

void Node::setMask(const std::shared_ptr<Node>& mask)
{
    // The old mask is let go first: when the same one is set again, the other order would leave it
    // unmarked and drawn as well.
    if (const auto old = m_mask.lock())
        old->m_isMask = false;
    m_mask = mask;
    if (mask)
        mask->m_isMask = true;
    changed();
}

Stage* Node::stage() const
{
    const auto parent = m_parent.lock();
    return parent ? parent->stage() : nullptr;
}

void Node::removeFromParent()
{
    if (const auto parent = m_parent.lock())
        parent->removeChild(shared(this));
}

bool Node::isInside(const Node* ancestor) const
{
    if (this == ancestor)
        return true;
    const auto parent = m_parent.lock();
    return parent && parent->isInside(ancestor);
}

Matrix Node::matrix() const
{
    Matrix own = Matrix::scale(m_scaleX, m_scaleY);
    if (m_rotation != 0)
        own = own.then(Matrix::rotation(m_rotation * std::numbers::pi / 180));
    // Scale, then turn, then place: with scale 2 at x 100, the own point 10 of an unturned object
    // lands at 120.
    own.tx = m_x;
    own.ty = m_y;
    return own;
}

Matrix Node::stageMatrix() const
{
    const auto parent = m_parent.lock();
    return parent ? matrix().then(parent->stageMatrix()) : matrix();
}

QRectF Node::measure(const Node* space) const
{
    // The parent is one matrix away. Any other space is reached over the topmost ancestor, so both
    // objects must hang in the same tree.
    if (!space || space == m_parent.lock().get())
        return matrix().map(contentBox());
    return stageMatrix().then(space->stageMatrix().inverted()).map(contentBox());
}

void Node::addPointer(PointerKind kind, const PointerHandler& handler, bool capture)
{
    if (!m_handlers)
        m_handlers = std::make_unique<Handlers>();
    m_handlers->of(kind, capture).add(handler);
}

void Node::removePointer(PointerKind kind, const PointerHandler& handler, bool capture)
{
    if (m_handlers)
        m_handlers->of(kind, capture).remove(handler);
}

bool Node::deliver(PointerEvent& event, bool capture)
{
    if (m_handlers)
        m_handlers->of(event.kind, capture).callWhile([&event] { return !event.stopped; }, event);
    return !event.stopped;
}

bool Node::takesPress(QPointF own) const
{
    if (!m_visible || m_isMask || (m_clip && !m_clip->contains(own)))
        return false;
    const auto mask = m_mask.lock();
    // A mask counts by its box, brought into own coordinates, not by its shape.
    return !mask || mask->measure(this).contains(own);
}

std::shared_ptr<Node> Node::hit(QPointF own)
{
    // Visibility, clip and mask are not looked at here; takesPress() answers for those.
    return m_takesPointer && contentBox().contains(own) ? shared(this) : nullptr;
}

void Node::stageChanged(bool attached) { (attached ? m_added : m_removed).call(); }

void Node::list(DisplayList& list) const
{
    if (!m_visible || m_alpha <= 0 || m_isMask)
        return;
    const DisplayList::State outside = list.state;
    list.state.matrix = matrix().then(outside.matrix);
    // Multiplies down the tree: 0.5 within 0.5 is listed as 0.25.
    list.state.alpha *= m_alpha;
    list.state.saturation *= m_saturation;
    if (!m_colour.isIdentity())
        list.state.colour = outside.colour.over(m_colour);
    listInside(list);
    list.state = outside;
}

void Node::listInside(DisplayList& list) const
{
    const auto clip = list.state.clip;
    const auto narrow = [&list](const QRectF& own) {
        const QRectF box = list.state.matrix.map(own);
        list.state.clip = list.state.clip ? list.state.clip->intersected(box) : box;
    };
    if (m_clip)
        narrow(*m_clip);
    if (const auto mask = m_mask.lock())
        narrow(mask->measure(this));
    // No clip means no limit, while an empty one leaves nothing to be seen, so the content is not
    // even listed.
    if (!list.state.clip || !list.state.clip->isEmpty())
        listContent(list);
    // Callers may come here without list(), so the clip is restored here too.
    list.state.clip = clip;
}

void Node::listContent(DisplayList& list) const { list.add(*this, contentBox()); }
