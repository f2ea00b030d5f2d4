/*
 * Cancels the callback's pending run before it schedules another, so repeated calls during one
 * press don't pile up.
 */
#include "sys/pointerManager/waitsForFinger.h"

#include "platform/Delayed.h"
#include "platform/Stage.h"

bool waitsForFinger(const Callback<>& callback)
{
    Delayed::cancel(callback);
    const bool isDown = Stage::current()->pointerIsDown();
    if (isDown)
        Delayed::frames(1, callback);
    return isDown;
}
