/*
 * Polls by frames: while the pointer is down the callback is put off by one frame, where it should
 * ask again.
 */
#include "sys/pointerManager/waitForFinger.h"

#include "platform/Delayed.h"
#include "platform/Stage.h"

bool waitForFinger(const Callback<>& callback)
{
    Delayed::cancel(callback);
    const bool isDown = Stage::current()->pointerIsDown();
    if (isDown)
        Delayed::frames(1, callback);
    return isDown;
}
