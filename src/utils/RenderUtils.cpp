/*
 * Collects callbacks in a queue and runs them in order at the stage's next render event, after
 * which the listener is gone until something is queued again.
 */
#include "utils/RenderUtils.h"

#include "platform/Application.h"
#include "platform/Stage.h"

#include <deque>

Stage* RenderUtils::stageRef = nullptr;

namespace {
std::deque<Callback<>>& queue()
{
    static auto* functions = new std::deque<Callback<>>;
    return *functions;
}

void onRender()
{
    if (RenderUtils::stageRef)
        RenderUtils::stageRef->onRender().remove(&onRender);
    while (!queue().empty()) {
        const Callback<> function = queue().front();
        queue().pop_front();
        // After a failure the rest must be redrawn all the same.
        Application::guarded([&] { function(); });
    }
}
}

void RenderUtils::addFunction(const Callback<>& function)
{
    std::erase(queue(), function);
    queue().push_back(function);
    // Without a stage the function stays queued and runs once a later call finds one.
    if (!stageRef)
        return;
    stageRef->onRender().add(&onRender);
    stageRef->invalidate();
}
