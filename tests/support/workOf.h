#pragma once

#include <ctime>

// The seconds of work that a step costs, however busy the machine is. Under sanitizers it takes about ten times as
// much.
template <class Step> double workOf(const Step& step)
{
#ifdef __SANITIZE_ADDRESS__
    constexpr double slowness = 10;
#else
    constexpr double slowness = 1;
#endif
    const std::clock_t start = std::clock();
    step();
    return double(std::clock() - start) / CLOCKS_PER_SEC / slowness;
}
