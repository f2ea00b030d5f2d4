/*
 * Moves the mark of a DotRow on by a timer: each step shows one state and schedules the next,
 * until stopAnim() cancels it.
 */
#include "screens/dialogs/loader/DotLoader.h"

#include "Config.h"
#include "platform/Delayed.h"

namespace {
constexpr int dots = 3;
constexpr double stepTime = 0.3;
}

void DotLoader::construct()
{
    const int radius = Config::fingers(0.1);
    std::vector<int> places;
    for (int dot = 0; dot < dots; ++dot)
        places.push_back(radius + dot * 3 * radius); // the gaps are as wide as a radius
    drawDots(places, radius);
    mark(1);
}

void DotLoader::startAnim()
{
    // A second start would set off a second chain of steps beside the first.
    if (m_isAnimating)
        return;
    m_isAnimating = true;
    step();
}

void DotLoader::stopAnim()
{
    m_isAnimating = false;
    // step() does not look at m_isAnimating, so only this ends the chain.
    Delayed::cancel(bind<&DotLoader::step>(this));
}

// First, second, third dot, none.
void DotLoader::step()
{
    m_step < dots ? mark(m_step) : unmark();
    // Runs 0, 1, 2, 3 and back to 0; at 3 no dot is marked, and a round takes 1.2 seconds.
    m_step = (m_step + 1) % (dots + 1);
    Delayed::seconds(stepTime, bind<&DotLoader::step>(this));
}

void DotLoader::dispose()
{
    stopAnim();
    DotRow::dispose();
}
