/*
 * Swings a view between x -10 and 10 in steps of 0.1 seconds, back at 0 after half a second.
 */
#include "gui/tools/shake.h"

#include "platform/Tween.h"

void shake(const std::shared_ptr<Node>& view)
{
    constexpr double stepTime = 0.1; // seconds
    Tween::stop(view.get());
    double delay = 0;
    for (const double x : {-10.0, 10.0, -10.0, 10.0, 0.0}) {
        Tween::to(view, {.time = stepTime, .delay = delay, .ease = Ease::QuintInOut, .x = x});
        delay += stepTime;
    }
}
