/*
 * Reports a finger to the stage as a raw touch, and also as press, move and release if it is the
 * stage's pointer. The stage holds which fingers are down, and a finger that it doesn't know can't
 * be ended.
 */
#include "platform/simulator/Finger.h"

#include "platform/Stage.h"

namespace {
// Who was taken away may still be lifted.
void end(Stage& stage, QPointF point, int number, bool isTaken)
{
    if (!stage.fingers().contains(number))
        return;
    const bool isPointer = stage.pointerFinger() == number;
    stage.touch(PointerKind::TouchEnd, number, point, isTaken);
    if (isPointer)
        stage.release(point, isTaken);
}
}

void Finger::press(Stage& stage, QPointF point, int number)
{
    // Without a pointer so far, value_or() makes this finger the one; while finger 1 is the
    // pointer, finger 2 compares 1 with 2 and stays a raw touch.
    const bool isPointer = stage.pointerFinger().value_or(number) == number;
    stage.touch(PointerKind::TouchBegin, number, point);
    if (isPointer)
        stage.press(point, number);
}

void Finger::move(Stage& stage, QPointF point, int number)
{
    if (stage.fingers().contains(number))
        stage.touch(PointerKind::TouchMove, number, point);
    if (stage.pointerFinger().value_or(number) == number)
        stage.move(point);
}

void Finger::release(Stage& stage, QPointF point, int number) { end(stage, point, number, false); }

void Finger::take(Stage& stage)
{
    // A copy, since ending a touch may change the stage's own fingers during the loop.
    const auto fingers = stage.fingers();
    for (const auto& [number, point] : fingers)
        end(stage, point, number, true);
}
