/*
 * Runs one slice at each Loop callback until a slice reports no more work or throws, then leaves
 * the loop and lets go of itself.
 */
#include "utils/FrameWork.h"

#include "utils/Loop.h"

FrameWork::FrameWork(std::function<bool()> slice, std::function<void()> done)
    : m_slice(std::move(slice))
    , m_done(std::move(done))
{
}

void FrameWork::run(std::function<bool()> slice, std::function<void()> done)
{
    make<FrameWork>(std::move(slice), std::move(done));
}

void FrameWork::construct()
{
    // This reference to itself keeps the work alive without an owner.
    m_self = shared(this);
    Loop::add(bind<&FrameWork::onFrame>(this));
}

void FrameWork::onFrame()
{
    try {
        if (m_slice())
            return;
    } catch (...) {
        // Or it would fail again in each frame, for ever.
        end();
        throw;
    }
    // Held until the return, so that the object outlives its own `m_done` call.
    const auto self = end();
    m_done();
}

std::shared_ptr<Object> FrameWork::end()
{
    Loop::remove(bind<&FrameWork::onFrame>(this));
    return std::exchange(m_self, nullptr);
}
