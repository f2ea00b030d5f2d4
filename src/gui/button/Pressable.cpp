/*
 * Follows one press from the finger's landing to its end and tells the subclass through hooks. A
 * down calls pressed() and starts listening for the release on the stage; a release then calls
 * released(), or cancelled() when the event was taken. Deactivating or disposing in the middle of
 * a press also ends in cancelled().
 */
#include "gui/button/Pressable.h"

#include "gui/button/DoubleTap.h"
#include "platform/Stage.h"
#include "sys/pointerManager/PointerManager.h"
#include "utils/Loop.h"

#include <numbers>

void Pressable::construct()
{
    Sprite::construct();
    setTakesPointer(false);
}

void Pressable::activate()
{
    if (m_isDisposed)
        return;
    PointerManager::addDown(this, bind<&Pressable::onDown>(this));
    setTakesPointer(true);
}

void Pressable::deactivate()
{
    PointerManager::removeDown(this, bind<&Pressable::onDown>(this));
    setTakesPointer(false);
    cancelPress();
}

void Pressable::dispose()
{
    if (m_isDisposed)
        return;
    // Goes first so that a press in progress still reaches cancelled() before the object leaves
    // its parent.
    deactivate();
    m_isDisposed = true;
    graphics().clear();
    removeFromParent();
}

void Pressable::setHitZone(int width, int height)
{
    m_zoneWidth = width;
    m_zoneHeight = height;
    Graphics& zone = graphics();
    zone.clear();
    // Alpha 0: the rectangle is not seen and only gives the sprite an area, margins included.
    zone.fillRect(-LEFT_OVERFLOW, -TOP_OVERFLOW, width + LEFT_OVERFLOW + RIGHT_OVERFLOW,
        height + TOP_OVERFLOW + BOTTOM_OVERFLOW, 0, 0);
}

void Pressable::setOverflow(int top, int left, int right, int bottom)
{
    TOP_OVERFLOW = top;
    LEFT_OVERFLOW = left;
    RIGHT_OVERFLOW = right;
    BOTTOM_OVERFLOW = bottom;
    setHitZone(m_zoneWidth, m_zoneHeight);
}

bool Pressable::buttonHitTest(const Pressable& object, double x, double y, double rotationAdded)
{
    const QPointF origin = object.toStage({0, 0});
    // Turns the point back around the object's origin, so that an upright rectangle can be
    // compared.
    const QPointF turned
        = Matrix::rotation(-rotationAdded * std::numbers::pi / 180).map(QPointF(x, y) - origin) + origin;
    // With the origin at x 50, a face 100 wide and a left margin of 10, x counts from 40 up to but
    // not including 150.
    const QRect zone(int(origin.x() - object.LEFT_OVERFLOW), int(origin.y() - object.TOP_OVERFLOW),
        int(object.fullWidth()), int(object.fullHeight()));
    return turned.x() >= zone.x() && turned.x() < zone.x() + zone.width() && turned.y() >= zone.y()
        && turned.y() < zone.y() + zone.height();
}

void Pressable::toTop()
{
    if (const auto above = parent())
        above->addChild(shared<Node>(this));
}

void Pressable::onDown(PointerEvent& event)
{
    if (usePreventOnDown)
        event.stop();
    m_isPressed = true;
    m_pressPoint = {int(event.stage.x()), int(event.stage.y())};
    PointerManager::addUp(Stage::current(), bind<&Pressable::onUp>(this));
    if (followsFinger())
        Loop::add(bind<&Pressable::onFrame>(this));
    pressed();
}

void Pressable::onFrame() { held(Stage::current()->pointer() - m_pressPoint); }

void Pressable::onUp(PointerEvent& event)
{
    if (event.isTaken)
        return cancelPress();
    // Before released(), so a subclass that disposes itself there does not get cancelled() as
    // well.
    endPress();
    const QPointF point = Stage::current()->pointer();
    const bool inside = containsCords(point.x(), point.y());
    if (inside)
        DoubleTap::began(shared<Node>(this));
    released(inside);
}

void Pressable::endPress()
{
    m_isPressed = false;
    Loop::remove(bind<&Pressable::onFrame>(this));
    PointerManager::removeUp(Stage::current(), bind<&Pressable::onUp>(this));
}

void Pressable::cancelPress()
{
    if (!m_isPressed)
        return;
    endPress();
    cancelled();
}
