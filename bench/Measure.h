#pragma once

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <malloc.h>
#include <vector>

// Processor time: what else the machine does must not count.
template <class Work> double workTime(Work work)
{
    const std::clock_t start = std::clock();
    work();
    return double(std::clock() - start) * 1e3 / CLOCKS_PER_SEC;
}

inline double middle(std::vector<double> times)
{
    const auto middle = times.begin() + std::ptrdiff_t(times.size() / 2);
    std::nth_element(times.begin(), middle, times.end());
    return *middle;
}

template <class Work> double middleMilliseconds(int runs, Work work)
{
    std::vector<double> times;
    for (int run = 0; run < runs; ++run)
        times.push_back(workTime([&] { work(run); }));
    return middle(times);
}

// All memory in use.
inline double heldBytes()
{
    const auto memory = mallinfo2();
    return double(memory.uordblks + memory.hblkhd);
}

// Prints what was measured; false when it is more than allowed.
inline bool check(const char* what, double value, double most, const char* unit = "times")
{
    std::printf("%s: %.1f %s, %.1f allowed\n", what, value, unit, most);
    return value <= most;
}

// The same for what may take so many times as long as something else; both in milliseconds.
inline bool check(const char* what, double cost, double base, double most)
{
    std::printf("%s: %.2f ms beside %.2f ms, %.1f times, %.1f allowed\n", what, cost, base, cost / base, most);
    return cost <= most * base;
}
