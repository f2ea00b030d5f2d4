/*
 * Feeds input and clock ticks to the display tree and keeps one image of it up to date. Pointer
 * input goes through send(), which finds the node under the point and offers the event along its
 * chain of parents; keys go to the listeners first and to the focused field after them. A tick
 * runs the frame's work, then paints only what differs from the display list of the last painting.
 * The image and that list belong together: whatever makes the image stale has to go through
 * repaintAll().
 */
#include "platform/Stage.h"

#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/Device.h"
#include "platform/DisplayList.h"
#include "platform/HeldKeys.h"
#include "platform/TextField.h"
#include "platform/Timer.h"
#include "platform/Tween.h"

#include <QImage>
#include <QPainter>

#include <utility>

namespace {
Stage* theStage = nullptr;
constexpr QRgb ground = 0xFFFFFFFF;

int keyCode(int qtKey, const QString& text)
{
    switch (qtKey) {
    case Qt::Key_Back:
        return KeyEvent::back;
    case Qt::Key_Backspace:
        return KeyEvent::backspace;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return KeyEvent::enter;
    case Qt::Key_Escape:
        return KeyEvent::escape;
    default:
        // A single UTF-16 unit gives its capital, so "a" and "A" are both 65; no text, or a
        // character of two units, gives 0.
        return text.size() == 1 ? text[0].toUpper().unicode() : 0;
    }
}

// Each round has an event of its own, so a stop() silences later listeners for this round only.
void raise(Listeners<StageEvent&>& listeners)
{
    Application::guarded([&] {
        StageEvent event;
        listeners.callWhile([&event] { return !event.stopped; }, event);
    });
}
}

Stage::Stage(QSize size)
{
    theStage = this;
    setSize(size);
}

Stage::~Stage()
{
    // A stage made before this one ended has already taken the place and must keep it.
    if (theStage == this)
        theStage = nullptr;
}

Stage* Stage::current() { return theStage; }

void Stage::resize(QSize size)
{
    if (size == m_size)
        return;
    setSize(size);
    m_resized.call();
}

void Stage::setSize(QSize size)
{
    m_size = size;
    // At least one pixel each way, since a QPainter cannot paint on an empty image: 0 by 600
    // becomes 1 by 600, while m_size keeps the 0.
    m_image = std::make_unique<QImage>(m_size.expandedTo({1, 1}), QImage::Format_RGB32);
    m_image->fill(ground);
    repaintAll();
}

void Stage::repaintAll()
{
    // Without a list to compare with, the next paintChanges() takes the whole stage as changed.
    m_shown.reset();
    m_needsPaint = true;
}

void Stage::setQuality(Quality quality)
{
    if (quality == m_quality)
        return;
    m_quality = quality;
    // Quality is applied at painting, so even nodes that did not change have to be drawn again.
    repaintAll();
}

void Stage::setOrientation(const QString& orientation)
{
    m_orientation = orientation;
    m_turned.call();
}

void Stage::setFocus(const std::shared_ptr<TextField>& field)
{
    // An input method writes the word that it holds back to whoever has the focus.
    if (const auto last = m_focus.lock(); last && last != field)
        last->settle();
    // Read again, so that a focus which moved during settle() is the one that hears of its loss.
    const auto old = m_focus.lock();
    if (old == field)
        return;
    // Set before either field is told, so both find the new state when they ask.
    m_focus = field;
    if (old)
        old->focusChanged(false);
    // The old field's listeners may have moved the focus on; then this field no longer has it and
    // is not told so.
    if (field && m_focus.lock() == field)
        field->focusChanged(true);
}

QRectF Stage::contentBox() const { return {0, 0, double(m_size.width()), double(m_size.height())}; }

// Where no child is hit the stage itself is the target, so send() has a node to start from even on
// empty ground.
std::shared_ptr<Node> Stage::hit(QPointF own)
{
    const auto found = Sprite::hit(own);
    return found ? found : shared<Node>(this);
}

void Stage::press(QPointF point, int finger)
{
    m_pointer = point;
    // Set before the focus and the event, so whoever hears of them finds the pointer down;
    // release() likewise clears it before Up is sent.
    m_pointerFinger = finger;
    Application::guarded([&] { focusAt(point); });
    send({.kind = PointerKind::Down, .stage = point, .touchId = finger});
}

// A press beside such a field takes the focus away at once, on a phone too.
void Stage::focusAt(QPointF point)
{
    const auto field = std::dynamic_pointer_cast<TextField>(hit(point));
    const bool takesFocus = field && (field->editing().editable || field->editing().selectable);
    // The caret comes first: who hears of the focus may select something else.
    if (takesFocus)
        field->pointerPressed(field->fromStage(point), false);
    // On a phone the field takes it when the finger leaves (FieldTouch).
    if (!takesFocus || !Device::facts().isPhone)
        setFocus(takesFocus ? field : nullptr);
}

void Stage::move(QPointF point)
{
    if (point == m_pointer)
        return;
    m_pointer = point;
    // While the finger is down a move extends the selection that the press began, before listeners
    // hear of the move.
    if (const auto field = m_focus.lock(); field && m_pointerFinger)
        Application::guarded([&] { field->pointerPressed(field->fromStage(point), true); });
    send({.kind = PointerKind::Move, .stage = point});
}

void Stage::release(QPointF point, bool isTaken)
{
    m_pointer = point;
    m_pointerFinger.reset();
    send({.kind = PointerKind::Up, .stage = point, .isTaken = isTaken});
}

void Stage::wheel(QPointF point, double lines)
{
    m_pointer = point;
    send({.kind = PointerKind::Wheel, .stage = point, .delta = lines});
}

void Stage::touch(PointerKind kind, int finger, QPointF point, bool isTaken)
{
    // A finger that ends has left the map when its event arrives.
    if (kind == PointerKind::TouchEnd)
        m_fingers.erase(finger);
    else
        m_fingers[finger] = point;
    send({.kind = kind, .stage = point, .touchId = finger, .isTaken = isTaken});
}

void Stage::send(PointerEvent event)
{
    Application::guarded([&] {
        event.target = hit(event.stage);
        // The path is fixed before the first delivery and holds its nodes, so a listener may take
        // one out of the tree without breaking the walk.
        std::vector<std::shared_ptr<Node>> path;
        for (std::shared_ptr<Node> node = event.target; node; node = node->parent())
            path.push_back(node);
        // From the root down to the target's parent: with three nodes i is 2, then 1. The target,
        // at 0, comes first in the way back up. A deliver() that gives false ends both walks.
        for (std::size_t i = path.size(); i-- > 1;)
            if (!path[i]->deliver(event, true))
                return;
        for (const auto& node : path)
            if (!node->deliver(event, false))
                return;
    });
}

bool Stage::key(int code, const QString& text)
{
    KeyEvent event {.code = code, .text = text};
    Application::guarded([&] { m_keys.callWhile([&event] { return !event.stopped; }, event); });
    return event.prevented;
}

void Stage::type(int qtKey, int modifiers, const QString& text)
{
    HeldKeys::set(modifiers & Qt::ControlModifier);
    if (key(keyCode(qtKey, text), text))
        return;
    // Stopping the event does not keep the key from the field, only preventing it does. The focus
    // is read after the listeners, so one that moves it also redirects this key.
    if (const auto field = m_focus.lock())
        Application::guarded([&] { field->keyPressed(qtKey, modifiers, text); });
}

void Stage::tick()
{
    runFrame();
    paintFrame();
}

void Stage::runFrame()
{
    Clock::countTick();
    Timer::tick();
    Tween::tick();
    Delayed::tick();
    raise(m_frame);
    // Cleared before the call, so an invalidate() from a render listener counts for the next
    // frame.
    if (std::exchange(m_invalidated, false))
        raise(m_render);
}

void Stage::paintFrame()
{
    paintChanges();
    Object::freeEnded();
}

const QImage& Stage::image() const { return *m_image; }

void Stage::paintChanges()
{
    // Emptied even when there is nothing to paint, so painted() does not repeat the last tick's
    // region.
    m_painted = {};
    if (!m_needsPaint)
        return;
    // Cleared before the tree is listed, so a needPaint() raised meanwhile leads to another
    // painting.
    m_needsPaint = false;
    auto now = std::make_unique<DisplayList>();
    listInside(*now);
    const QRect everything({}, m_size);
    m_painted = m_shown ? now->difference(*m_shown, everything) : everything;
    if (!m_painted.isEmpty()) {
        QPainter painter(m_image.get());
        // The clip keeps the fill to the changed parts: two small changes in opposite corners have
        // nearly the whole stage as their bounding box.
        painter.setClipRegion(m_painted);
        painter.fillRect(m_painted.boundingRect(), QColor(ground));
        now->paint(painter, m_quality, m_painted);
    }
    m_shown = std::move(now);
}
