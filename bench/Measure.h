#pragma once

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <vector>

// Processor time of the middle run in milliseconds: what else the machine does must not count.
template <class Work> double middleMilliseconds(int runs, Work work)
{
    std::vector<double> times;
    for (int run = 0; run < runs; ++run) {
        const std::clock_t start = std::clock();
        work(run);
        times.push_back(double(std::clock() - start) * 1e3 / CLOCKS_PER_SEC);
    }
    std::nth_element(times.begin(), times.begin() + runs / 2, times.end());
    return times[std::size_t(runs / 2)];
}

// Prints what was measured; false when it is more than allowed.
inline bool check(const char* what, double value, double most, const char* unit = "times")
{
    std::printf("%s: %.1f %s, %.1f allowed\n", what, value, unit, most);
    return value <= most;
}
