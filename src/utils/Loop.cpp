/*
 * Passes the stage's frame event on to a signal of its own. The stage listener is added with a
 * callback and taken off once the signal has none left. init must run first.
 */
#include "utils/Loop.h"

#include "platform/Application.h"
#include "platform/Stage.h"
#include "sys/echo/echo.h"
#include "sys/signals/Signal.h"

namespace {
// Weak, so the loop doesn't keep the stage alive.
std::weak_ptr<Stage> stage;
constinit Signal<> onFrameSignal {"Loop.S_ON_FRAME"};

void onFrame(StageEvent& event)
{
    event.stop();
    if (onFrameSignal.callBacksCount() > 0)
        // One that fails at each frame must not keep the rest from running.
        onFrameSignal.invokeBy([](const Callback<>& callback) { Application::guarded([&] { callback(); }); });
    else if (const auto now = stage.lock())
        now->onFrame().remove(&onFrame);
}
}

void Loop::init(Stage* newStage) { stage = Object::shared(newStage); }

void Loop::add(const Callback<>& callback)
{
    const auto now = stage.lock();
    // The callback is dropped here, not kept for a later stage.
    if (!now) {
        echo(QStringLiteral("Loop"), QStringLiteral("add"), QStringLiteral("Loop error -> no stage!"), true);
        return;
    }
    onFrameSignal.add(callback);
    now->onFrame().add(&onFrame);
}

void Loop::remove(const Callback<>& callback)
{
    onFrameSignal.remove(callback);
    // Removing the last callback stops the frame listener at once, without waiting for another
    // frame.
    if (const auto now = stage.lock(); now && onFrameSignal.callBacksCount() == 0)
        now->onFrame().remove(&onFrame);
}
