/*
 * Follows one press at a time from onPress() through onMove() to its end in release() or letGo(),
 * and moves the object along the main axis. A press counts as a possible tap until the pointer
 * leaves the tap offset; then the direction is fixed and the rest is a drag. Speeds come from a
 * reference point that is renewed as it ages, and a fast release hands the object to onFrame(),
 * which slows it down frame by frame. Callbacks may stop or dispose of the instance, so the state
 * is checked again after some of them.
 */
#include "sys/tapper/TapperInstance.h"

#include "Config.h"
#include "platform/Clock.h"
#include "platform/Stage.h"
#include "sys/pointerManager/PointerManager.h"
#include "utils/Loop.h"

#include <QRect>
#include <cmath>
#include <utility>

namespace {
constexpr qint64 maxSwipeTime = 300;
constexpr qint64 holdTime = 1000;

constexpr double coastingSpeed = 0.7; // from here on a release lets the object coast
constexpr double restingSpeed = 0.05;
// The part of the speed that is left after each frame.
constexpr double friction = 0.9;
constexpr double pixelsPerFrame = 10; // at speed 1
constexpr double wheelSpeed = 0.3;
constexpr double swipeMargin = 3; // by which the speed across the axis must win

QPointF wholePixels(QPointF point) { return {std::trunc(point.x()), std::trunc(point.y())}; }
}

// Any axis but "x", in either case of the letter, counts as vertical. A tap may stray by four
// fifths of a finger, cut to whole pixels.
TapperInstance::TapperInstance(Stage* stage, const std::shared_ptr<Node>& movingObject, const MoveCallback& onMove,
    QSize size, const QString& axis, bool fading)
    : m_stage(shared(stage))
    , m_object(movingObject)
    , m_onMove(onMove)
    , m_size(size)
    , m_isVertical(axis.compare(QLatin1String("x"), Qt::CaseInsensitive) != 0)
    , m_fading(fading)
    , m_tapOffset(int(Config::FINGER_SIZE() * 0.8))
    , m_samplingTimer(maxSwipeTime)
    , m_holdTimer(holdTime)
{
}

void TapperInstance::construct()
{
    m_samplingTimer.setCallback(bind<&TapperInstance::onSamplingTimer>(this));
    m_holdTimer.setCallback(bind<&TapperInstance::onHoldTimer>(this));
}

void TapperInstance::activate()
{
    const auto stage = m_stage.lock();
    if (m_isDisposed || !stage)
        return;
    PointerManager::addDown(stage.get(), bind<&TapperInstance::onPress>(this));
    // neadMove is read here, so switching it on later brings no wheel before the next activate().
    // Switching it off works at once, since onWheel() checks it too.
    if (Config::PLATFORM_WINDOWS() && neadMove)
        PointerManager::addWheel(stage.get(), bind<&TapperInstance::onWheel>(this));
}

void TapperInstance::deactivate()
{
    if (m_isDisposed)
        return;
    if (const auto stage = m_stage.lock()) {
        PointerManager::removeDown(stage.get(), bind<&TapperInstance::onPress>(this));
        PointerManager::removeMove(stage.get(), bind<&TapperInstance::onMove>(this));
        PointerManager::removeUp(stage.get(), bind<&TapperInstance::onRelease>(this));
        PointerManager::removeWheel(stage.get(), bind<&TapperInstance::onWheel>(this));
    }
    endCoasting();
}

void TapperInstance::dispose()
{
    if (m_isDisposed)
        return;
    // Has to come before the flag and before the stage is dropped: deactivate() returns early once
    // disposed and needs the stage to remove the listeners.
    deactivate();
    m_isDisposed = true;
    S_MOVING_OPPOSITE.dispose();
    m_samplingTimer.stop();
    m_holdTimer.stop();
    m_onMove = nullptr;
    m_onTap = nullptr;
    m_onHold = nullptr;
    m_onSwipe = nullptr;
    m_onDown = nullptr;
    m_onUp = nullptr;
    m_object.reset();
    m_stage.reset();
}

void TapperInstance::setMovingObject(const std::shared_ptr<Node>& object)
{
    if (!m_isDisposed)
        m_object = object;
}

void TapperInstance::setMoveCallback(const MoveCallback& callback)
{
    if (!m_isDisposed)
        m_onMove = callback;
}

void TapperInstance::setTapCallback(const PointerHandler& callback)
{
    if (!m_isDisposed)
        m_onTap = callback;
}

void TapperInstance::setHoldCallback(const Callback<>& callback)
{
    if (!m_isDisposed)
        m_onHold = callback;
}

void TapperInstance::setSwipeCallBack(const Callback<double>& callback)
{
    if (!m_isDisposed)
        m_onSwipe = callback;
}

// Negative sizes become 0, and a box with no width or height contains no press.
void TapperInstance::setBounds(QSize size) { m_size = size.expandedTo({0, 0}); }

bool TapperInstance::isInside(QPointF point) const
{
    const auto object = m_object.lock();
    const auto view = object ? object->parent() : nullptr;
    if (!view || !view->stage())
        return false;
    // Both sides are cut to whole pixels: a view at 10.6 with a width of 100 takes presses from 10
    // up to, but not including, 110.
    const QRect bounds(wholePixels(view->toStage({})).toPoint(), m_size);
    return bounds.contains(wholePixels(point).toPoint());
}

void TapperInstance::stop()
{
    if (m_isDisposed)
        return;
    endCoasting();
    leavePress();
    // Bars coasting until the next press or wheel turn inside the bounds. Clearing m_wasDown makes
    // endPress() refuse a late release, so m_onUp is not called either.
    m_wasStopped = true;
    m_wasDown = false;
}

// Locking leaves a running coasting to end at its next frame. Unlocking drops the speed and bars
// coasting for the press under way, so that nothing gathered while locked moves the object.
void TapperInstance::setLockMove(bool locked)
{
    m_isLocked = locked;
    if (locked)
        return;
    m_speed = 0;
    endCoasting();
    m_wasStopped = true;
    m_isOpposite = false;
}

void TapperInstance::onPress(PointerEvent& event)
{
    const auto stage = m_stage.lock();
    if (!stage || !isInside(event.stage))
        return;
    // A press catches an object that still coasts, before its place is taken as the start.
    endCoasting();
    m_wasStopped = false;
    m_wasDown = true;
    m_mayBeTap = true;
    m_wasHeld = false;
    m_pointer = event.stage;
    m_reference = event.stage;
    m_referenceTime = Clock::now();
    m_samplingTimer.start();
    PointerManager::addMove(stage.get(), bind<&TapperInstance::onMove>(this));
    PointerManager::addUp(stage.get(), bind<&TapperInstance::onRelease>(this));
    m_start = wholePixels(event.stage);
    renewObjectStart();
    m_onDown(event);
    // Asked only after m_onDown: a callback that disposes of this instance has cleared m_onHold,
    // and the timer stays off.
    if (m_onHold)
        m_holdTimer.start();
}

void TapperInstance::renewObjectStart()
{
    if (const auto object = m_object.lock())
        m_objectStart = int(main({object->x(), object->y()}));
    // A possible tap keeps its start, because the tap offset is measured from there. In a drag the
    // start follows the pointer along the main axis only, so the object goes on from its new place
    // without a jump.
    if (m_mayBeTap)
        return;
    const QPointF now = wholePixels(m_pointer);
    m_isVertical ? m_start.setY(now.y()) : m_start.setX(now.x());
}

// Keeps the measured stretch short: after more than 300 ms the pointer's present place becomes the
// reference. A finger that rests before it lifts therefore gives a speed of about 0 and no
// coasting.
void TapperInstance::renewReference()
{
    if (Clock::now() - m_referenceTime <= maxSwipeTime)
        return;
    m_reference = m_pointer;
    m_referenceTime = Clock::now();
}

// A resting finger sends no moves, so the timer has to renew the reference in their place.
void TapperInstance::onSamplingTimer()
{
    renewReference();
    m_samplingTimer.start();
}

void TapperInstance::onMove(PointerEvent& event)
{
    m_pointer = event.stage;
    renewReference();
    if (m_mayBeTap) {
        const double along = std::abs(main(m_start) - main(m_pointer));
        const double across = m_listensOpposite ? std::abs(cross(m_start) - cross(m_pointer)) : 0;
        // Settled anew at each move until the tap offset is left, then kept for the whole drag.
        // Unless opposite moving is listened to, `across` is 0 and the drag always goes along the
        // axis.
        m_isOpposite = across > along;
        if (std::max(along, across) <= m_tapOffset)
            return;
        // The drag begins here, so that the object does not jump by the way a tap may go.
        m_mayBeTap = false;
        const QPointF now = wholePixels(m_pointer);
        // The drag runs along x when it crosses a vertical view or follows a horizontal one. Only
        // that coordinate starts anew; the other keeps the place of the press.
        if (m_isOpposite == m_isVertical)
            m_start.setX(now.x());
        else
            m_start.setY(now.y());
    }
    const auto object = m_object.lock();
    if (object && !m_isOpposite && !m_isLocked) {
        // An object at -100, pressed at 300 and dragged to 260, goes to -100 - 40 = -140.
        const double place = m_objectStart - (main(m_start) - main(m_pointer));
        m_isVertical ? object->setY(place) : object->setX(place);
    }
    report(false);
}

void TapperInstance::report(bool stopped)
{
    if (m_listensOpposite && m_isOpposite)
        S_MOVING_OPPOSITE.invoke(cross(m_start) - cross(m_pointer), stopped);
    else
        m_onMove(stopped);
}

void TapperInstance::onRelease(PointerEvent& event)
{
    m_pointer = event.stage;
    // A taken release still ends the press and calls m_onUp, but becomes no tap, hold, swipe or
    // coasting.
    if (event.isTaken)
        letGo();
    else
        release(&event);
}

void TapperInstance::leavePress()
{
    if (const auto stage = m_stage.lock()) {
        PointerManager::removeMove(stage.get(), bind<&TapperInstance::onMove>(this));
        PointerManager::removeUp(stage.get(), bind<&TapperInstance::onRelease>(this));
    }
    m_samplingTimer.stop();
    m_holdTimer.stop();
}

// False when nobody wants to hear more of the press.
bool TapperInstance::endPress()
{
    leavePress();
    // At most one m_onUp for each press, whichever way it ends.
    if (!std::exchange(m_wasDown, false))
        return false;
    m_onUp();
    // m_onUp may have disposed of this instance, and then the callers must not go on.
    return !m_isDisposed;
}

// The object comes to rest where it is; a swipe goes back to where it began.
void TapperInstance::letGo()
{
    if (!endPress())
        return;
    m_speed = 0;
    m_crossSpeed = 0;
    // Makes the way across 0 in the report below. m_isOpposite is cleared only after it, because
    // report() chooses the listener by it.
    m_start = m_pointer;
    report(true);
    m_isOpposite = false;
}

void TapperInstance::release(PointerEvent* event)
{
    if (!endPress())
        return;
    if (m_mayBeTap) {
        // Only the hold timer passes no event. m_onUp may have taken m_onHold away meanwhile,
        // hence the check of `event` before the tap.
        if (m_wasHeld && m_onHold)
            m_onHold();
        else if (event)
            m_onTap(*event);
        return;
    }

    renewReference();
    m_speed = speed(main(m_reference), main(m_pointer));
    m_crossSpeed = speed(cross(m_reference), cross(m_pointer));
    if (std::abs(m_speed) > coastingSpeed && !m_isOpposite) {
        startCoasting();
        return;
    }
    if (!isFrame)
        report(true);
    // The report may have disposed of this instance.
    if (m_isDisposed)
        return;
    m_isOpposite = false;
    // Across the axis 80 pixels in 100 ms make 3.2, which wins by more than 3 only if the speed
    // along it is below 0.2.
    if (std::abs(m_crossSpeed) - std::abs(m_speed) > swipeMargin && !m_wasHeld)
        m_onSwipe(m_crossSpeed);
}

double TapperInstance::speed(double from, double to) const
{
    const qint64 time = Clock::now() - m_referenceTime;
    // From 300 to 265 in 100 ms gives 4 * 35 / 100 = 1.4, enough to coast. No time passed gives 0
    // instead of a division by zero.
    return time == 0 ? 0 : 4 * std::trunc(from - to) / double(time);
}

void TapperInstance::startCoasting()
{
    if (isFrame || m_wasStopped || !m_fading)
        return;
    isFrame = true;
    Loop::add(bind<&TapperInstance::onFrame>(this));
}

void TapperInstance::endCoasting()
{
    isFrame = false;
    Loop::remove(bind<&TapperInstance::onFrame>(this));
}

void TapperInstance::onFrame()
{
    // From speed 1 it takes 29 frames to fall below 0.05, and the object goes about 86 pixels.
    m_speed *= friction;
    const auto object = m_object.lock();
    if (!object || m_isLocked) {
        if (m_isLocked)
            m_speed = 0;
        endCoasting();
        return;
    }
    const double way = pixelsPerFrame * m_speed;
    m_isVertical ? object->setY(object->y() - way) : object->setX(object->x() - way);
    const bool ends = std::abs(m_speed) < restingSpeed;
    // Comes before endCoasting(), so the owner still finds isFrame set when the last movement is
    // reported.
    report(ends);
    if (ends)
        endCoasting();
}

void TapperInstance::onWheel(PointerEvent& event)
{
    // The mouse points at what is to scroll: a chat, not the emojis below it.
    if (m_isDisposed || !neadMove || !isInside(event.stage))
        return;
    m_wasStopped = false;
    m_speed = -event.delta;
    const bool isFast = std::abs(m_speed) > wheelSpeed;
    if (isFast)
        startCoasting();
    // A coasting reports its own end in onFrame(). Without one it is reported here: after a fast
    // turn with fading off, or a slow turn while nothing coasts.
    if (isFast ? !m_fading : !isFrame)
        report(true);
}

void TapperInstance::onHoldTimer()
{
    if (!m_onHold)
        return;
    // Set during a drag as well, where it keeps release() from telling a swipe. A press that may
    // still be a tap ends right here, with the finger still down.
    m_wasHeld = true;
    if (m_mayBeTap)
        release(nullptr);
}
