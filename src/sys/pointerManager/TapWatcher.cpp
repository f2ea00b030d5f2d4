/*
 * Recognises a tap from three events. A press on the target starts listening to the whole stage,
 * moves there may spoil the tap, and the release ends the listening and calls the handler if
 * nothing has spoilt it. Between taps the Down listener is the only one in place.
 */
#include "sys/pointerManager/TapWatcher.h"

#include "Config.h"
#include "platform/Stage.h"

#include <cmath>

TapWatcher::TapWatcher(const std::shared_ptr<Node>& target, const PointerHandler& callback)
    : m_target(target)
    , m_callback(callback)
{
}

void TapWatcher::construct() { m_target.lock()->addPointer(PointerKind::Down, bind<&TapWatcher::onDown>(this)); }

bool TapWatcher::watches(const Node* target, const PointerHandler& callback) const
{
    return m_target.lock().get() == target && m_callback == callback;
}

void TapWatcher::dispose()
{
    if (const auto target = m_target.lock())
        target->removePointer(PointerKind::Down, bind<&TapWatcher::onDown>(this));
    leaveStage();
    m_callback = nullptr;
    m_target.reset();
}

void TapWatcher::onDown(PointerEvent& event)
{
    const auto target = m_target.lock();
    Stage* stage = target ? target->stage() : nullptr;
    if (!stage)
        return;
    // Remembered, because the target may have left the stage before the release, and the listeners
    // must come off the same stage.
    m_stage = shared<Node>(stage);
    m_start = event.stage;
    stage->addPointer(PointerKind::Up, bind<&TapWatcher::onUp>(this));
    stage->addPointer(PointerKind::Move, bind<&TapWatcher::onMove>(this));
}

void TapWatcher::onMove(PointerEvent& event)
{
    const QPointF way = m_start - event.stage;
    // Fractions are cut off first: a way of (3.9, -4.9) counts as (3, -4), a distance of 5. Once
    // set, the flag stays until the release, so coming back to the start doesn't restore the tap.
    if (std::hypot(std::trunc(way.x()), std::trunc(way.y())) > Config::FINGER_SIZE())
        m_wasMoved = true;
}

void TapWatcher::onUp(PointerEvent& event)
{
    // Copied first, as leaveStage() resets the flag. Listening ends before the handler runs,
    // whatever that does.
    const bool wasMoved = m_wasMoved;
    leaveStage();
    if (!wasMoved && !event.isTaken)
        m_callback(event);
}

// Does nothing to a stage that is gone or was never entered, so dispose() may call it between
// taps.
void TapWatcher::leaveStage()
{
    if (const auto stage = m_stage.lock()) {
        stage->removePointer(PointerKind::Up, bind<&TapWatcher::onUp>(this));
        stage->removePointer(PointerKind::Move, bind<&TapWatcher::onMove>(this));
    }
    m_stage.reset();
    m_wasMoved = false;
}
