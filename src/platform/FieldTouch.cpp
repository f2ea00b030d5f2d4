/*
 * Follows a touch through pointer handlers on the stage, from construct() to the first release
 * heard. Movement past a threshold makes it a drag, whose positions go to the field; a release
 * without one may give the field the focus. Stage and field are held weakly, so either may go
 * meanwhile.
 */
#include "platform/FieldTouch.h"

#include "platform/Device.h"
#include "platform/Stage.h"
#include "platform/TextField.h"

#include <QLineF>

namespace {
constexpr double tremble = 0.1; // inches
}

FieldTouch::FieldTouch(Stage& stage, TextField& field, QPointF at)
    : m_stage(shared(&stage))
    , m_field(shared(&field))
    , m_start(at)
{
}

void FieldTouch::construct() { follow(true); }

// Who hears of the release later finds the focus where it belongs: capturing comes first, except on the bare stage.
void FieldTouch::follow(bool on)
{
    const auto stage = m_stage.lock();
    if (!stage)
        return;
    const auto each = [&](PointerKind kind, const PointerHandler& handler, bool captures) {
        on ? stage->addPointer(kind, handler, captures) : stage->removePointer(kind, handler, captures);
    };
    each(PointerKind::Move, bind<&FieldTouch::onMove>(this), false);
    each(PointerKind::Up, bind<&FieldTouch::onRelease>(this), false);
    each(PointerKind::Up, bind<&FieldTouch::onRelease>(this), true);
}

void FieldTouch::onMove(PointerEvent& event)
{
    // Once a drag, it stays one, even when the finger comes back. At a density of 160 it begins
    // beyond 16 units.
    m_isDrag = m_isDrag || QLineF(m_start, event.stage).length() > tremble * Device::facts().density;
    if (const auto field = m_field.lock(); field && m_isDrag)
        field->pointerPressed(field->fromStage(event.stage), true);
}

void FieldTouch::onRelease(PointerEvent& event)
{
    follow(false);
    const auto stage = m_stage.lock();
    const auto field = m_field.lock();
    // The field may have left this stage since the press.
    if (!m_isDrag && !event.isTaken && stage && field && field->stage() == stage.get())
        stage->setFocus(field);
}
