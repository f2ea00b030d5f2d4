#include "platform/simulator/Finger.h"

#include "platform/Stage.h"

namespace {
constexpr int id = 1;
}

void Finger::press(Stage& stage, QPointF point)
{
    stage.touch(PointerKind::TouchBegin, id, point);
    stage.press(point);
}

void Finger::move(Stage& stage, QPointF point)
{
    if (stage.pointerIsDown())
        stage.touch(PointerKind::TouchMove, id, point);
    stage.move(point);
}

void Finger::release(Stage& stage, QPointF point)
{
    stage.touch(PointerKind::TouchEnd, id, point);
    stage.release(point);
}
